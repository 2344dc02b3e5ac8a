/*
 * Carries out what the user does to cart lines: asks where a whole group of them would go, calls
 * the server, then brings the store in line. Quantity and spec changes run through `awaited`,
 * which keeps their promises in `updates` until they settle, so that `atRest` can wait for them.
 * The actions on several lines share `remove` or empty the cart, and those begun from the ticked
 * lines leave edit mode when they are done.
 */
import { ADDED_TO_CART, cartCalls } from '@/areas/cart/cartCalls'
import type { ChosenSpec } from '@/areas/goods/chooser/choice'
import type { Id } from '@/common/api'
import type { CartLine } from '@/common/api/cart'
import { useApp } from '@/common/services'
import { holdQuantity } from '@/common/store/cart'
import { type Steps, useAction } from '@/components/action/action'
import type VModal from '@/components/dialog/vModal.vue'
import type { Placed } from '@/components/page/placed'
import { platform } from '@/platform'
import { getDisabled, ruleOf } from './lineRules'
import type { CartLines } from './lines'

type Choice = ChosenSpec & { num: number }

/**
 * Leaves out the spec: two lines with different specs of one goods share a key.
 */
const goodsKey = ({ goods_id, shop_id }: CartLine) => `${shop_id}:${goods_id}`
const succeed = (title: string) => platform.feedback.toast(title, { icon: 'success' })

/** What the user changes in the cart. The store's lines follow once the server has agreed. */
export function useCartChanges(cart: CartLines, modal: Placed<typeof VModal>) {
  const services = useApp()
  const { $ajax, $report, METHOD, store } = services
  const calls = cartCalls(services)

  const question = (content: string, confirmText = '确认', cancelText = '取消') =>
    modal.value?.show({ content, confirmText, cancelText, cancelTextGrey: true })

  async function remove(lines: readonly CartLine[]) {
    const ids = lines.map(({ id }) => id)
    await calls.remove(ids, { loading: true })
    store.removeCartList(ids)
  }

  /** Resolves with what keeps the line from being bought in the new quantity. */
  async function update(changed: CartLine, num: number) {
    // `before` is read ahead of `holdQuantity`, which may write to this very line. From 2 to 5,
    // the report then says 3.
    const { id, num: before, goods_name } = changed
    const answer = await calls.update(changed, num)
    const line = holdQuantity(store, id, num)
    // Only an increase is reported as added to the cart.
    if (num > before) {
      const { goods_id, spec_id } = answer ?? {}
      $report('other', { ...ADDED_TO_CART, goods_id, spec_id, goods_name, i_val: num - before })
    }
    // The store holds no such line any more, so there is nothing to tick or to judge.
    if (!line) return null
    // To be deleted, it may stay ticked.
    line._check = !getDisabled(line, store) || (cart.isEdit && line._check)
    return ruleOf(line, store).msg
  }

  async function replace(lineId: Id, { shop_id, goods_id, spec_id, num, buy_unit }: Choice) {
    const unit_id = buy_unit?.unit_id
    await calls.change(lineId, { shop_id, goods_id, spec_id, num, unit_id })
    // The line may now be another spec or unit, so the list is loaded again for the new one
    // instead of patched.
    await store.getCartList({ id: spec_id, unit_id })
    return null
  }

  /** The quantities and specs that are on their way. */
  const updates = new Set<Promise<string | null>>()
  // The set holds the change itself, and it leaves the set whether it succeeds or fails.
  // `Promise.all` in `atRest` takes those present at its call; later ones are not waited for.
  function awaited(change: Promise<string | null>) {
    updates.add(change)
    return change.finally(() => updates.delete(change))
  }

  // Quantities travel as differences: a second one before the answer would start from the wrong number.
  const numChange = useAction((_, line: CartLine, num: number) => awaited(update(line, num)), {
    key: ({ id }) => id,
  })

  const changeSpec = useAction((_, lineId: Id, choice: Choice) => awaited(replace(lineId, choice)), {
    key: (lineId) => lineId,
  })

  const delCartItem = useAction(
    async (_, line: CartLine) => {
      await remove([line])
      platform.feedback.say('已删除')
    },
    { key: ({ id }) => id },
  )

  async function deleteTicked({ ask }: Steps) {
    // Read once, so that the number in the question and the removal speak of the same list.
    const lines = cart.checkList
    await ask(question(`确认将这${lines.length}个宝贝删除？`))
    await remove(lines)
    platform.feedback.say('已删除')
    cart.isEdit = false
  }

  const clearCart = useAction(async ({ ask }) => {
    await ask(question('确认清空购物车？', '清空', '我再想想'))
    await calls.empty(store.shop?.shop_id ?? '')
    store.removeCartList(store.cartList.map(({ id }) => id))
    cart.isEdit = false
  })

  const clearDisabledList = useAction(async ({ ask }) => {
    await ask(question('确认要请空失效商品？'))
    // Read only after the answer, so that it holds what is disabled by then.
    await remove(cart.disabledList)
    succeed('清空成功')
  })

  const collect = ({ goods_id, shop_id }: CartLine) =>
    $ajax(
      '/api/goods/collection',
      { goods_id, shop_id, is_collection: 1 },
      { type: 'post', loading: true, noAlert: true },
    ).promise()

  const moveFav = useAction(async ({ ask }) => {
    const lines = cart.checkList
    await ask(question(`确认要将这${lines.length}种商品移入收藏吗？`))
    const collected = new Set<string>()
    // Several lines may hold specs of one goods.
    const goods = [...new Map(lines.map((line) => [goodsKey(line), line])).values()]
    // A key enters `collected` only after its own request has succeeded, so the set tells exactly
    // which goods may leave the cart.
    await METHOD.requestControl(goods, undefined, async (line) => {
      await collect(line)
      collected.add(goodsKey(line))
    })
    // Goes back from goods to lines: all specs of a collected goods leave together.
    const moved = lines.filter((line) => collected.has(goodsKey(line)))
    if (moved.length) await remove(moved)
    // After a partial failure edit mode stays on, and the lines that are left can be tried again.
    if (moved.length < lines.length)
      return platform.feedback.toast(`${lines.length - moved.length}种商品移入收藏失败，请重试`)
    cart.isEdit = false
    succeed('移入成功')
  })

  return {
    numChange,
    changeSpec,
    delCartItem,
    deleteTicked,
    clearCart,
    clearDisabledList,
    moveFav,
    /** Waits for the quantities and specs on their way. Tells what keeps one from being bought; a refusal rejects. */
    atRest: async () => (await Promise.all(updates)).find(Boolean),
  }
}

export type CartChanges = ReturnType<typeof useCartChanges>
