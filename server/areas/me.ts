/*
 * Answers short lookups for sellers, agents and members from the user's own record, orders and
 * shop, plus a goods lookup by id. The handlers don't depend on one another or on an order of
 * calls.
 */
import { type Area, endpoint, id, Refusal, text } from '../endpoint'
import { me } from '../people'
import { findOwnShop } from './home'
import { orders } from './user'

export const personal: Area = {
  'GET /api/seller/profile': endpoint({
    answer(call) {
      const { account } = me(call)
      // Goes through the orders again for each state, so an order counts in one of the figures at
      // most.
      const count = (state: number) => orders(call).filter(({ order_state }) => order_state === state).length
      return {
        info: { level: { name: '金牌卖家' } },
        account: { amt_total: account?.amt_balance ?? 0 },
        order: { to_pay: count(1), to_deliver: count(2), delivered: count(3) },
      }
    },
  }),
  'GET /api/vip/code/get_code': endpoint({
    // The id is padded with zeros to twelve digits: user 10045 gives 6201000000010045.
    answer: (call) => ({ content: `6201${String(me(call).info.user_id).padStart(12, '0')}` }),
  }),
  'POST /api/vip/auth_sync': endpoint({
    answer: (call) => void me(call),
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
      // A user without a shop is refused too, because undefined never equals the requested id.
      if (findOwnShop(call)?.shop_id !== call.params.shopId) throw new Refusal(403, '没有权限')
    },
  }),
  'GET /api/goods/config/list': endpoint({
    login: 'optional',
    params: { goodsIds: text(/^\d+(,\d+)*$/), shop_id: id() },
    answer({ tenant, params }) {
      const ids = params.goodsIds.split(',').map(Number)
      // The goods come in the tenant's order, and ids that match none are left out.
      return tenant.goods.filter(({ goods_id }) => ids.includes(goods_id))
    },
  }),
}
