/*
 * Answers the seller and agent pages, and the questions of which shop to show and which one a user
 * owns, from the tenant's own list of shops. Two lookups carry it: one takes an id and refuses
 * when nothing matches, the other goes by owner and gives undefined instead. Handlers rely on that
 * difference, since having no shop is an ordinary answer for a user.
 */
import { type Area, type Call, endpoint, flag, id, optional, Refusal } from '../endpoint'
import { me } from '../people'
import { orders } from './account/profile'

/**
 * An id that is missing or 0 gives the tenant's first shop, so the order of `tenant.shops` decides
 * the default.
 */
function findShop({ tenant }: Pick<Call, 'tenant'>, { shop_id }: { shop_id?: number }) {
  const shop = shop_id ? tenant.shops.find((known) => known.shop_id === shop_id) : tenant.shops[0]
  if (!shop) throw new Refusal(404, '店铺不存在')
  return shop
}

/** The shop of a user, as agents have one. */
const findOwnShop = ({ tenant, userId }: Pick<Call, 'tenant' | 'userId'>) =>
  userId ? tenant.shops.find(({ user_id }) => user_id === userId) : undefined

export const endpoints: Area = {
  'GET /api/seller/profile': endpoint({
    answer(call) {
      const { account } = me(call)
      const count = (state: number) => orders(call).filter(({ order_state }) => order_state === state).length
      return {
        info: { level: { name: '金牌卖家' } },
        account: { amt_total: account?.amt_balance ?? 0 },
        order: { to_pay: count(1), to_deliver: count(2), delivered: count(3) },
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
  'GET /api/agent/get_strategy': endpoint({
    answer: () => ({ process: 3 }),
  }),
  'POST /api/shop/switch': endpoint({
    params: { shopId: id() },
    answer(call) {
      // A user without a shop compares undefined with the id asked for, and so is refused too.
      if (findOwnShop(call)?.shop_id !== call.params.shopId) throw new Refusal(403, '没有权限')
    },
  }),
  'GET /api/home/conf': endpoint({
    login: 'optional',
    params: { shop_id: optional(id()), company_id: optional(id()), onlyshop: optional(flag()) },
    answer: (call) => ({ shop: findShop(call, call.params) }),
  }),
  'GET /api/shop/info': endpoint({
    login: 'optional',
    params: { shop_id: optional(id()), company_id: optional(id()) },
    answer(call) {
      const own = findOwnShop(call)
      // A deleted shop, or one whose `user_state` is 2, is passed over as the start page but still
      // returned as `my_shop`.
      const isOpen = own && !own.is_delete && own.user_state !== 2
      // Owners begin in their own shop.
      return {
        shop: !call.params.shop_id && isOpen ? own : findShop(call, call.params),
        my_shop: own ?? null,
      }
    },
  }),
}
