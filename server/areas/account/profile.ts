import { type Area, endpoint, id, optional, Refusal } from '../../endpoint'
import { orders } from '../../model/orders'
import { me } from '../../people'
import { logIn, logOut } from '../../sessions'
import { tenants } from '../../tenants'
import { ownBalance } from '../funds/balances'
import { countUnread } from '../message'
import { countOrders } from '../order/stages'

export const endpoints: Area = {
  'GET /api/user/profile': endpoint({
    answer(call) {
      const { addresses, agent, tie, joinsByPurchase, forward, ...profile } = me(call)
      return {
        ...profile,
        app_code: call.tenant.code,
        stations: { un_read_total: countUnread(call) },
        account: ownBalance(call),
        order: countOrders(orders(call).filter(({ buyerId }) => buyerId === call.userId)),
      }
    },
  }),
  'POST /api/user/login_by_company': endpoint({
    params: { company_id: id() },
    answer(call) {
      const isKnown = tenants.some(({ companyId }) => companyId === call.params.company_id)
      if (!isKnown) throw new Refusal(404, '品牌不存在')
      return { token: logIn(call, call.userId) }
    },
  }),
  'POST /api/user/logout': endpoint({
    answer: (call) => void logOut(call, call.token),
  }),
  'GET /api/user/config/check': endpoint({
    params: { shopId: optional(id()) },
    answer(call) {
      const { forward = '' } = me(call)
      return { isForward: forward ? 1 : 0, url: forward }
    },
  }),
}
