/*
 * Mounts the add-to-cart box over faked server answers and checks which cart requests its taps
 * send. The fake server and the tests share one running count per mount: requests change it, the
 * cart list reports it, and a log of requests is compared with what was expected. The store is
 * filled before mounting, because the box and the assertions read the held quantity from there.
 */
import { expect, it, vi } from 'vitest'
import type { GoodsRecord, LevelRule } from '@/common/api/goods'
import { HttpFailure } from '@/platform/http'
import { mountComponent } from '../../../tests/support/mount'
import { type Answers, freshServices } from '../../../tests/support/services'
import AddDirectIntoCart from './addDirectIntoCart.vue'

const spec = { spec_id: 11, price: 1000, n_available: 50 }

/** The box of a goods of which the cart holds `num`, on a server that keeps count. */
async function mountBox(num: number, rule?: LevelRule, more: GoodsRecord['spec'] = [], answers?: Answers) {
  const goods = { goods_id: 1, shop_id: 7, spec: [spec, ...more] }
  // The rule is put on the detail answer alone; the goods passed as a prop lacks it, so the box
  // can learn of it only by loading the detail.
  const ruled = { ...spec, spec_config: rule && { vipLevelList: [rule] } }
  const changes: string[] = []
  const count =
    (name: string) =>
    ({ params }: { params: Record<string, unknown> }) => {
      changes.push(`${name} ${params.num}`)
      // The requests carry a difference, not a total: with 12 held, "update 6" leaves 18.
      num += Number(params.num)
      return { data: { spec_id: 11, num } }
    }
  const { services, feedback } = freshServices({
    token: 'signed-in',
    answers: {
      '/api/app/config/template': { data: { mine: { category: { addNumberToCart: 1 } } } },
      '/api/user/profile': { data: { info: { user_id: 1, vip_level: 3 } } },
      '/api/goods/detail': { data: { ...goods, spec: [ruled, ...more] } },
      '/api/cart/goods/list': () => ({ data: num ? [{ id: 90, goods_id: 1, num, spec }] : [] }),
      '/api/cart/goods/add': count('add'),
      '/api/cart/goods/update': count('update'),
      '/api/cart/goods/remove': ({ params }) => {
        changes.push(`remove ${params.ids}`)
        num = 0
        return {}
      },
      ...answers,
    },
  })
  const { store } = services
  await store.getHomeConfig()
  await store.getProfile()
  store.shop = { shop_id: 7, name: '小店' }
  await store.getCartList(true)
  const onAddCart = vi.fn()
  const { element } = mountComponent(AddDirectIntoCart, services, { props: { goods, onAddCart } })
  async function tap(label: string) {
    const buttons = [...element.querySelectorAll('button')]
    // The last match wins where several buttons carry the label. Where none does, nothing is
    // clicked and no error is raised, so the assertions have to notice.
    buttons.findLast((one) => (one.getAttribute('aria-label') ?? one.textContent)?.includes(label))?.click()
    // Gives the click a turn to take effect first; otherwise the wait below could be met by the
    // idle state from before the tap.
    await new Promise((resolve) => setTimeout(resolve))
    await vi.waitUntil(() => element.querySelector('[aria-busy="false"]'))
  }
  // Read from the store, not from the server's count, so it shows whether the box has brought the
  // store up to date.
  const held = () => store.cartList[0]?.num ?? 0
  const changeElsewhere = (to: number) => {
    num = to
  }
  return { tap, changes, feedback, onAddCart, element, held, changeElsewhere }
}

// In these rows type 2 steps by the rule's number, while type 1 uses it as a minimum and then
// steps by one: 3, 4, 3, then removal. A step that would leave less than the number removes the
// row, as with 4 held under a rule of 6.
it.each<[number, LevelRule | undefined, string, string[], number]>([
  [0, undefined, '++', ['add 1', 'update 1'], 2],
  [0, { level: 3, num: 6, type: 2 }, '++--', ['add 6', 'update 6', 'update -6', 'remove 90'], 0],
  [0, { level: 3, num: 3, type: 1 }, '++--+', ['add 3', 'update 1', 'update -1', 'remove 90', 'add 3'], 3],
  [12, { level: 3, num: 6, type: 2 }, '+', ['update 6'], 18],
  [4, { level: 3, num: 6, type: 2 }, '-', ['remove 90'], 0],
])('steps from %i by the rule %o: %s', async (num, rule, taps, sent, left) => {
  const { tap, changes, held } = await mountBox(num, rule)
  for (const sign of taps) await tap(sign === '+' ? '增加' : '减少')
  expect(changes).toEqual(sent)
  expect(held()).toBe(left)
})

it('has what it shows in the cart, though another device has changed the quantity', async () => {
  const { tap, changes, held, changeElsewhere } = await mountBox(2)
  // The store still says 2 while the server holds 5. Adding 1 makes 6 there, but the user was
  // shown 3, so a second update of -3 follows.
  changeElsewhere(5)
  await tap('增加')
  expect([changes, held()]).toEqual([['update 1', 'update -3'], 3])
})

it('sends nothing for a level that may not buy', async () => {
  const { tap, changes, feedback } = await mountBox(0, { level: 1 })
  await tap('增加')
  expect(feedback.toast).toHaveBeenCalledWith('当前等级限制购买')
  expect(changes).toEqual([])
})

it('hands a goods of several specs back', async () => {
  const { tap, changes, onAddCart, element } = await mountBox(2, undefined, [{ ...spec, spec_id: 12 }])
  expect(element.querySelector('.badge')?.textContent).toBe('2')
  await tap('选规格')
  expect(onAddCart).toHaveBeenCalledWith(expect.objectContaining({ goods_id: 1 }))
  expect(changes).toEqual([])
})

it('tells that its goods could not be loaded', async () => {
  const { tap, feedback } = await mountBox(0, undefined, [], {
    '/api/goods/detail': new HttpFailure('network'),
  })
  await tap('增加')
  expect(feedback.toast).toHaveBeenCalledWith('网络异常')
})
