/*
 * Gives the signed-in user's dealer record with their phone, and works out from the deposit
 * account whether the deposit still has to be paid.
 */
import type { AgentRecord } from '@/common/api/dealer'
import { type Area, type Call, endpoint } from '../../endpoint'
import { readAccount, userAccount } from '../../model/accounts'
import { me } from '../../people'

/** It is due until its account holds it. */
function depositOf(call: Call<unknown>, { deposit }: AgentRecord): AgentRecord['deposit'] {
  // A record without a deposit passes through unchanged. Otherwise an account holding 500 of 800
  // gives 1, and one holding exactly 800 gives 0.
  if (!deposit) return deposit
  const { available } = readAccount(call, userAccount(call.userId, 'deposit'))
  return { ...deposit, is_need_pay_deposit: available < (deposit.pay_deposit_amt ?? 0) ? 1 : 0 }
}

export const endpoints: Area = {
  'GET /api/agent/detail': endpoint({
    answer(call) {
      const { agent, info } = me(call)
      return agent ? { phone: info.phone, ...agent, deposit: depositOf(call, agent) } : null
    },
  }),
}
