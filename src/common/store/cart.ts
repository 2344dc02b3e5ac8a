/*
 * Loads the cart from the server and holds it in the root store, together with what only the
 * screens know: ticks and edited quantities. getCartList answers from the held list while that
 * belongs to the cart in use; otherwise it asks, asks again if login, cart or quantities have
 * changed meanwhile, and only then replaces the list. A list carries the key of its cart in _cart.
 * Ticks also go to window storage, from which the first list after a reload takes them.
 */
import { watch } from 'vue'
import { platform } from '@/platform'
import { NO_REASON } from '../ajax/answer'
import type { Failure, Id, ResponseEnvelope } from '../api'
import type { CartLine, CartType } from '../api/cart'
import { fillPictures } from '../goodsPictures'
import { choiceKey } from '../market/units'
import type { Services } from '../services'
import { watchLogin } from './login'
import type { State } from './state'
import type { CartItem, CartList, RootActions, RootState } from './types'

const choiceOf = ({ spec_id, spec, buy_unit }: CartLine) => choiceKey(spec?.spec_id ?? spec_id, buy_unit)

/**
 * A missing shop or pool leaves an empty place, as in 'reserve,5,', so keys can be compared as
 * plain text.
 */
const keyOf = (type: CartType, shopId?: Id, policyId?: Id) => [type, shopId, policyId].join()

const quantitiesOf = (lines: CartList) => lines.map(({ id, num }) => `${id}x${num}`).join()

/** Every stock mode, shop and selling pool has a cart of its own. */
export const cartInUse = ({ store, warehouse }: Pick<Services, 'store' | 'warehouse'>) =>
  keyOf(store.cart_type, store.shop?.shop_id, warehouse.policy?.policyId)

const TICKS = 'cart_ticks'

const ticksOf = (list: CartList) => ({
  cart: list._cart,
  choices: list.filter(({ _check }) => _check).map(choiceOf),
})

/** The server's lines as the screens edit them. Ticks survive by spec and unit, within one cart. */
function toCartList(lines: CartLine[], cart: string, held: CartList, chosen?: string): CartList {
  // Storage counts only while no loaded list is held. The empty list of holdNothing has no _one,
  // so it is neither stored over the kept ticks nor preferred to them.
  const kept = held._one ? undefined : platform.windowStorage.get<ReturnType<typeof ticksOf>>(TICKS)
  const ticks = kept ?? ticksOf(held)
  const ticked = new Set(ticks.cart === cart ? ticks.choices : [])
  if (chosen) ticked.add(chosen)
  const list = lines.map((line): CartItem => {
    const { spec } = line
    return {
      ...line,
      spec: spec && { ...spec, img: fillPictures(spec.img, line.head) },
      _check: Boolean(spec && ticked.has(choiceOf(line))),
      _left: 0,
      _num: line.num,
    }
  })
  return Object.assign(list, { _one: true as const, _cart: cart })
}

function indexLines(lines: CartList): RootState['cartObj'] {
  const index: NonNullable<RootState['cartObj']> = {}
  for (const line of lines) {
    const { id, goods_id, shop_id, num, _num, spec } = line
    // Spreading the earlier entry keeps a second spec or unit of the same goods beside the first.
    if (spec) index[goods_id] = { ...index[goods_id], [choiceOf(line)]: { id, shop_id, num, _num } }
  }
  return index
}

/** Gives a line the quantity that the server has agreed to. */
export function holdQuantity(store: Pick<RootState, 'cartList' | 'cartObj'>, id: number, num: number) {
  const line = store.cartList.find((held) => held.id === id)
  if (line) Object.assign(line, { num, _num: num })
  if (store.cartObj) store.cartObj = indexLines(store.cartList)
  return line
}

export function createCartLoader(
  services: Services,
  { cartList }: Pick<State, 'cartList'>,
): Pick<RootActions, 'getCartList'> {
  // A phone may drop the app, and the cart with it.
  watch(
    () => (cartList.value._one ? ticksOf(cartList.value) : undefined),
    (ticks) => ticks && platform.windowStorage.set(TICKS, ticks),
  )

  // Without a pool the id is 0, which leads to the ordinary cart.
  async function askLines(cart_type: CartType, shop_id: number, policyId: Id): Promise<CartLine[]> {
    const { $ajax } = services
    const params = { shop_id, cart_type }
    const answer: ResponseEnvelope<CartLine[] | null> = await (Number(policyId) > 0
      ? $ajax('/api/policy/cart/list', { ...params, policyId }, { transferParam: 'camel' })
      : $ajax('/api/cart/goods/list', params, { transferParam: 'lower' })
    ).promise()
    return answer.data ?? []
  }

  // Leaves out _one, so that the next call asks the server instead of taking this for an empty
  // cart.
  function holdNothing(): CartList {
    const { store } = services
    store.setCartList(Object.assign([], { _cart: cartInUse(services) }))
    store.cartObj = null
    return store.cartList
  }

  /** The mark of `changes` at which the held lines were asked for. */
  let askedAt = 0

  async function getCartList(change?: Parameters<RootActions['getCartList']>[0]): Promise<CartList> {
    const { store, warehouse, changes } = services
    const { cart_type: type, shop } = store
    if (!shop) return holdNothing()
    const { _one, _cart, _failure } = store.cartList
    const isHeld = _one && _cart === cartInUse(services) && !_failure
    // What a lost answer stands for may have changed them.
    if (change === undefined && isHeld && askedAt >= changes.lostAt) return store.cartList

    const isSameLogin = watchLogin(services)
    const [mark, before] = [changes.mark(), quantitiesOf(store.cartList)]
    let cart = cartInUse(services)
    const lines = await warehouse
      .requirePolicy()
      .then((pool) => {
        // The pool may be known only now. With the earlier key, the check below would take its
        // arrival for a change of cart and ask again.
        cart = keyOf(type, shop.shop_id, pool?.policyId)
        return askLines(type, shop.shop_id, pool?.policyId ?? 0)
      })
      .catch((failure?: Failure) => failure ?? { msg: NO_REASON })
    // Without a login no cart can be had, and asking again could open the login page.
    if (!services.token.token) return holdNothing()
    // A quantity that has changed meanwhile may be missing in the answer.
    const isOutdated = changes.mark() !== mark && quantitiesOf(store.cartList) !== before
    // Passing true keeps the repeated call from being answered with the held lines.
    if (isOutdated || !isSameLogin() || cartInUse(services) !== cart) return getCartList(change ?? true)
    if (!Array.isArray(lines)) {
      const held = store.cartList._one && store.cartList._cart === cart ? store.cartList : holdNothing()
      held._failure = { ...lines, msg: lines.msg || NO_REASON }
      return held
    }

    // The mark dates from before the request, so an answer lost while it was under way still makes
    // the next call ask.
    askedAt = mark
    const { id, unit_id } = typeof change === 'object' ? change : {}
    const ticked = id === undefined ? undefined : choiceKey(id, { unit_id })
    // The old list is read for its ticks before the new one takes its place.
    store.setCartList(toCartList(lines, cart, store.cartList, ticked))
    if (store.mine.category?.addNumberToCart) store.cartObj = indexLines(store.cartList)
    return store.cartList
  }

  return { getCartList }
}
