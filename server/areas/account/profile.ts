import { type Area, endpoint, id, optional, Refusal } from '../../endpoint'
import { findPerson, me } from '../../people'
import { logIn, logOut } from '../../sessions'
import { type Order, tenants } from '../../tenants'
import { memory } from '../../world'

export const orders = memory(({ orders }) => structuredClone(orders))

const count = (list: Order[], order_state: number) =>
  list.filter((order) => order.order_state === order_state).length

export const endpoints: Area = {
  'GET /api/user/profile': endpoint({
    answer(call) {
      const { addresses, agent, forward, audit, ...profile } = me(call)
      const mine = orders(call).filter(({ user_id }) => user_id === call.userId)
      return {
        ...profile,
        app_code: call.tenant.code,
        order: { to_pay: count(mine, 1), to_deliver: count(mine, 2), delivered: count(mine, 3) },
      }
    },
  }),
  'POST /api/user/login_by_company': endpoint({
    params: { company_id: id() },
    answer(call) {
      const isKnown = tenants.some(({ shops }) => shops[0]?.company?.company_id === call.params.company_id)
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
  'GET /api/vip/audit/apply/result': endpoint({
    login: 'optional',
    answer(call) {
      const person = findPerson(call, call.userId)
      return person ? { state: person.audit ?? 1 } : null
    },
  }),
}
