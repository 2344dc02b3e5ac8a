/*
 * Answers which shop a call is about, which one the user owns and which ones they manage, and
 * moves the user from shop to shop. The shop a user is in is state kept by the shops model: a
 * visit or a switch writes it through `enterShop`, and `currentShop` reads it back on later calls.
 * The home page only reads that state, whereas asking for a shop's info by id also writes it.
 */
import type { ShopRecord } from '@/common/api/shop'
import { type Area, type Call, endpoint, flag, id, optional, Refusal, text } from '../../endpoint'
import { orders } from '../../model/orders'
import { currentShop, enterShop, findOpenShop, findOwnShop, findShop, shops } from '../../model/shops'
import { me } from '../../people'
import { shopBalance } from '../funds/balances'
import { isOnlineSale } from '../order/roles'
import { countOrders } from '../order/stages'

/** The user's own shop, and the one that a dealer works from. */
export const managedShops = (call: Call<unknown>) =>
  shops(call).filter(
    ({ shop_id, user_id, is_delete }) =>
      !is_delete && (user_id === call.userId || shop_id === me(call).agent?.shop_id),
  )

/**
 * The flag is added for the wire; it is not part of the shop record.
 */
type OwnShop = ShopRecord & { has_manage_auth: boolean }

/** The user's own shop, beside the one that is shown. */
function ownShop(call: Call<unknown>): OwnShop | null {
  // Visitors have no user id, so the lookup is skipped and they get null. The spread makes a new
  // object, which keeps the added flag out of the stored record.
  const own = call.userId ? findOwnShop(call) : undefined
  return own ? { ...own, has_manage_auth: true } : null
}

/**
 * Narrows the record to the fields that the home page sends, with the company reduced to its id.
 */
const toOwnShop = ({ shop_id, name, company, config, has_manage_auth, user_state, is_delete }: OwnShop) => ({
  shop_id,
  name,
  company_id: company?.company_id,
  config,
  has_manage_auth,
  user_state,
  is_delete,
})

/** The shop that the app asks for by its id, to show it. */
function namedShop(call: Call<{ shop_id?: number }>) {
  // Gives undefined without an id, or with 0, so the caller can fall back to the current shop. The
  // shop is entered only once it has been found.
  const { shop_id } = call.params
  const shop = shop_id ? findShop(call, shop_id) : undefined
  if (shop) enterShop(call, shop.shop_id)
  return shop
}

export const endpoints: Area = {
  'GET /api/manager/shops': endpoint({
    // The shop that `findShop` gives without an id is marked 'toBC', and the others 'toC'.
    answer: (call) =>
      managedShops(call).map(({ shop_id, name }) => ({
        shop_id,
        shop_name: name,
        shop_mode: shop_id === findShop(call).shop_id ? 'toBC' : 'toC',
      })),
  }),
  'GET /api/seller/profile': endpoint({
    answer(call) {
      // The balance and the order counts come from the funds and order areas; only orders that
      // count as online sales for this caller go into the stages.
      return {
        info: { level: { name: '金牌卖家' } },
        account: { amt_total: shopBalance(call).amt_balance },
        order: countOrders(
          call,
          orders(call).filter((order) => isOnlineSale(call, order)),
        ),
      }
    },
  }),
  /** Whether the user is an agent, with the shop that agents get. */
  'POST /api/agent/auth': endpoint({
    answer(call) {
      const shop = findOwnShop(call)
      return { is_agent: shop ? 1 : 0, shop: shop ?? null }
    },
  }),
  'POST /api/shop/switch': endpoint({
    params: { shopId: id() },
    answer(call) {
      // The shop is looked up first and tested for being open second, so a closed shop gets its
      // own message and the user stays where they were.
      const { shop_id } = findShop(call, call.params.shopId)
      if (!findOpenShop(call, shop_id)) throw new Refusal(403, '该门店已停止营业')
      enterShop(call, shop_id)
    },
  }),
  'POST /api/shop/update/shopName': endpoint({
    params: { shopId: id(), name: text(/^.{1,16}$/) },
    answer(call) {
      const own = findOwnShop(call)
      // A user without a shop has no `shop_id` to compare and is refused here, so `own` is known
      // to exist below.
      if (own?.shop_id !== call.params.shopId) throw new Refusal(403, '没有权限')
      own.name = call.params.name
    },
  }),
  /** Only a look: whoever enters the shop says so by a visit. */
  'GET /api/home/conf': endpoint({
    login: 'optional',
    params: { shop_id: optional(id()), company_id: optional(id()), onlyshop: optional(flag()) },
    answer(call) {
      const isStaff = call.tenant.config.app?.purpose === 'admin'
      const { shop_id } = call.params
      // Outside the staff app the id, or its absence, goes straight to `findShop`. Staff who name
      // no shop get the one they are in.
      const shop = shop_id || !isStaff ? findShop(call, shop_id) : currentShop(call)
      const own = isStaff ? ownShop(call) : null
      return { shop: { ...shop, my_shop: own && toOwnShop(own) } }
    },
  }),
  'GET /api/shop/info': endpoint({
    login: 'optional',
    params: { shop_id: optional(id()), company_id: optional(id()) },
    answer(call) {
      // The order matters: `namedShop` may move the user, and `currentShop` is asked only when no
      // shop was named.
      return {
        shop: namedShop(call) ?? currentShop(call),
        my_shop: ownShop(call),
      }
    },
  }),
}
