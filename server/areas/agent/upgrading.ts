/*
 * Lets an agent apply for a higher level and learn beforehand what it takes. fileUpgrade is called
 * by the shared apply route, while the routes here tell the strategy, test the team size and show
 * who the superior would be. checkThreshold serves both the early test and the filing, so they
 * agree on the size needed. A rejected upgrade is marked as reset and not deleted.
 */
import { type Area, type Call, endpoint, id, optional, Refusal } from '../../endpoint'
import { currentApplication, fileApplication, findApplication } from '../../model/applications'
import { activeDealer, leaderFor, superiorOf, teamOf } from '../../model/dealers'
import { type Condition, findCondition, LEVELS } from '../../model/levels'
import { toAgentPerson } from './records'

/**
 * Set apart from the 400 used by the other refusals of an upgrade, so a client can recognize this
 * case.
 */
const BELOW_THRESHOLD = 100221

/** The lowest level buys its way up; the others are reviewed. */
const risesByPurchase = (call: Call<unknown>) => activeDealer(call).agent.level === LEVELS.length

function checkThreshold(call: Call<unknown>, { teamSize = 0 }: Condition) {
  // One is taken off because the team includes the caller. If 5 are needed and teamOf gives 4, the
  // caller leads 3 and lacks 2. A condition without a teamSize needs nobody.
  const lacking = teamSize - (teamOf(call, call.userId).size - 1)
  if (lacking > 0) throw new Refusal(BELOW_THRESHOLD, `团队还差${lacking}人，暂未达到升级门槛`)
}

/**
 * Nothing is filed until all checks pass: the team size, then the voucher if the condition needs
 * one, then the way of rising. An agent who must buy their way up can only take a condition with
 * pieces.
 */
export function fileUpgrade(call: Call<unknown>, level: number, conditionId?: number, voucher?: string) {
  const isByPurchase = risesByPurchase(call)
  const condition = findCondition(level, conditionId)
  checkThreshold(call, condition)
  if (condition.needsVoucher && !voucher) throw new Refusal(400, '请上传支付凭证')
  if (isByPurchase && !condition.pieces) throw new Refusal(400, '当前级别只能通过进货升级')
  const { userId } = call
  return fileApplication(call, { kind: 'upgrade', userId, level, conditionId, voucher, isByPurchase })
}

export const endpoints: Area = {
  'GET /api/agent/get_upgrade_strategy': endpoint({
    params: { apply_id: optional(id()) },
    answer(call) {
      const own = currentApplication(call, call.userId)
      // A rejected upgrade still counts as open, so its id is given until it no longer is the
      // current application; a passed one is not.
      const isOpen = own?.kind === 'upgrade' && own.state !== 'passed'
      return { apply_id: isOpen ? own.id : undefined, strategy: risesByPurchase(call) ? 1 : 0 }
    },
  }),
  'GET /api/agent/upgrade/check_threshold': endpoint({
    params: { conditionId: id() },
    answer(call) {
      const { conditionId } = call.params
      // The request names only the condition, so its level is searched for first.
      const level = LEVELS.find(({ conditions }) => conditions.some(({ id }) => id === conditionId))
      checkThreshold(call, findCondition(level?.level ?? 0, conditionId))
    },
  }),
  'GET /api/agent/upgrade/parent': endpoint({
    params: { level: id() },
    answer(call) {
      const superiorId = superiorOf(call, activeDealer(call).info.user_id)
      // leaderFor gets the present superior as its starting point. Where either id is undefined,
      // the company is shown.
      return {
        new_parent: toAgentPerson(call, leaderFor(call, call.params.level, superiorId)),
        old_parent: toAgentPerson(call, superiorId),
      }
    },
  }),
  'POST /api/agent/reset_upgrade': endpoint({
    params: { apply_id: id() },
    answer(call) {
      const application = findApplication(call, call.params.apply_id)
      // Only the applicant may reset, and only after a rejection.
      if (application.userId !== call.userId || application.state !== 'rejected')
        throw new Refusal(409, '当前申请不能重新发起')
      application.isReset = true
    },
  }),
}
