/*
 * Answers with a dealer's own record and with the policies of their tenant, adding up the
 * policies' available and total amounts.
 */
import { type Area, endpoint } from '../endpoint'
import { findPerson, me } from '../people'

const sum = (amounts: (number | undefined)[]) =>
  amounts.reduce<number>((total, amount = 0) => total + amount, 0)

export const endpoints: Area = {
  'GET /api/agent/detail': endpoint({
    answer: (call) => me(call).agent ?? null,
  }),
  'GET /api/policy/bank/allaccount': endpoint({
    login: 'optional',
    answer(call) {
      // Signing in is optional here, so a caller for whom no agent is found gets an empty list and
      // sums of 0.
      const policyList = findPerson(call, call.userId)?.agent ? call.tenant.policies : []
      return {
        policyList,
        amtAvailable: sum(policyList.map(({ amtAvailable }) => amtAvailable)),
        amtTotal: sum(policyList.map(({ amtTotal }) => amtTotal)),
      }
    },
  }),
}
