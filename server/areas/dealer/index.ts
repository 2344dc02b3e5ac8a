import { type Area, type Call, endpoint } from '../../endpoint'
import { readAccount, userAccount } from '../../model/accounts'
import { sum } from '../../model/amounts'
import { type Pool, pools } from '../../model/pools'
import { findPerson, me } from '../../people'

function toPolicy(call: Call<unknown>, pool: Pool) {
  const { total, available, credit } = readAccount(call, userAccount(call.userId, 'pool', pool.id))
  return {
    policyId: pool.id,
    policyName: pool.name,
    policyEnable: pool.isEnabled ? 1 : 0,
    rechargeShow: pool.hasFunds ? 1 : 0,
    rechargeEnable: pool.hasFunds ? 1 : 0,
    hasStock: pool.hasStock ? 1 : 0,
    recharge: pool.hasFunds ? 1 : 0,
    isCredit: credit > 0,
    amtCredit: credit,
    amtTotal: total,
    amtAvailable: available,
  } as const
}

export const endpoints: Area = {
  'GET /api/agent/detail': endpoint({
    answer(call) {
      const { agent, info } = me(call)
      return agent ? { phone: info.phone, ...agent } : null
    },
  }),
  'GET /api/policy/bank/allaccount': endpoint({
    login: 'optional',
    answer(call) {
      const policyList = findPerson(call, call.userId)?.agent
        ? pools(call).map((pool) => toPolicy(call, pool))
        : []
      return {
        policyList,
        amtAvailable: sum(policyList, ({ amtAvailable }) => amtAvailable),
        amtTotal: sum(policyList, ({ amtTotal }) => amtTotal),
      }
    },
  }),
}
