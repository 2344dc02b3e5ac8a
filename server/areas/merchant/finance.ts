/*
 * Lets users follow their applications for a recharge, and lets the auditor named in each decide
 * on it. The applications belong to the wallet's code, and the decision is handed back to it.
 * Every route for a single application passes through one search that knows only the applicant and
 * the auditor. Looking before deciding and deciding itself share a stricter one, so they refuse in
 * the same cases.
 */
import {
  type Area,
  type Call,
  endpoint,
  id,
  number,
  oneOf,
  optional,
  paged,
  paging,
  Refusal,
  text,
  type Values,
} from '../../endpoint'
import { yuanText } from '../../model/amounts'
import { timeText } from '../../model/clock'
import { findPerson } from '../../people'
import type { Place } from '../../world'
import {
  decideRecharge,
  describeFields,
  type RechargeApplication,
  rechargeApplications,
} from '../wallet/applying'
import { accountName, checkOperator } from '../wallet/kinds'

const AUDIT_STATES = { waiting: 0, passed: 1, refused: -1 }

const toRow = (place: Place, { id, userId, state, amount, account, time }: RechargeApplication) => ({
  applyId: id,
  auditState: AUDIT_STATES[state],
  typeName: '上账申请',
  amount,
  accountName: accountName(place, account),
  applyUserName: findPerson(place, userId)?.info.nickname,
  createdTime: timeText(time),
})

/**
 * Both lists take the same parameters, and differ just in the role the user has to play in an
 * application.
 */
const listRules = { ...paging, state: oneOf(0, 1), type: number(), policyId: optional(id()) }

function listFor(call: Call<Values<typeof listRules>>, role: 'userId' | 'auditorId') {
  const { state, type, policyId } = call.params
  // Type 0 is the one that has applications here; others give an empty list. State 0 asks for
  // those still waiting and 1 for all that are decided, passed as well as refused. A policyId
  // narrows the list to accounts of that pool.
  const found = rechargeApplications(call).filter(
    (one) =>
      type === 0 &&
      one[role] === call.userId &&
      (one.state === 'waiting') === (state === 0) &&
      (!policyId || one.account.poolId === policyId),
  )
  return paged(
    found.map((one) => toRow(call, one)),
    call.params,
  )
}

function findVisible(call: Call<{ applyId: number }>) {
  const found = rechargeApplications(call).find(({ id }) => id === call.params.applyId)
  // Outsiders get the same answer as for an unknown id, so they do not learn that the application
  // exists.
  if (!found || ![found.userId, found.auditorId].includes(call.userId)) throw new Refusal(404, '申请不存在')
  return found
}

function findToReview(call: Call<{ applyId: number }>) {
  const found = findVisible(call)
  // Only the applicant gets this far without being the auditor, and already knows of the
  // application, so a plain 403 gives nothing away.
  if (found.auditorId !== call.userId) throw new Refusal(403, '无权审核该申请')
  // Keeps an application from being decided twice, and with it the amount from being moved again.
  if (found.state !== 'waiting') throw new Refusal(400, '该申请已处理')
  return found
}

export const endpoints: Area = {
  'GET /api/apply/audit/apply/list': endpoint({
    params: listRules,
    answer: (call) => listFor(call, 'userId'),
  }),
  'GET /api/apply/audit/reviewer/list': endpoint({
    params: listRules,
    answer: (call) => listFor(call, 'auditorId'),
  }),
  'GET /api/apply/audit/detail': endpoint({
    params: { applyId: id() },
    answer(call) {
      const application = findVisible(call)
      const { userId, auditorId, profile, reason, decidedAt } = application
      const applicant = findPerson(call, userId)
      const reviewer = findPerson(call, auditorId)
      // The row of the lists is extended with both people. Without a known reviewer the company's
      // finance department is named, and the vouchers become a list whether the profile holds one,
      // several or none.
      return {
        ...toRow(call, application),
        competence: auditorId === call.userId,
        applyUserImage: applicant?.info.avatar,
        applyUserLevel: applicant?.agent?.level_name,
        applyUserPhone: applicant?.info.phone,
        parentUserImage: reviewer?.info.avatar,
        parentUserName: reviewer?.info.nickname ?? '公司财务',
        parentAgentLevel: reviewer?.agent?.level_name,
        parentUserPhone: reviewer?.info.phone,
        payVoucher: [profile.payVoucher ?? []].flat().map(String),
        extFields: describeFields(profile),
        auditTime: decidedAt ? timeText(decidedAt) : undefined,
        reason,
      }
    },
  }),
  'GET /api/apply/audit/reviewer/check': endpoint({
    params: { applyId: id() },
    // Changes nothing. It runs the checks of an approval in advance and gives the question to
    // confirm.
    answer(call) {
      const { amount, account } = findToReview(call)
      checkOperator(call)
      return `请确认已收到 ${yuanText(amount)}，通过后将从您的${accountName(call, account)}划出`
    },
  }),
  'POST /api/apply/audit/reviewer/submit': endpoint({
    params: { applyId: id(), type: oneOf(1, -1), reason: optional(text()) },
    answer(call) {
      const application = findToReview(call)
      const { type, reason } = call.params
      // The operator is checked for an approval only, so a refusal stays possible for an auditor
      // who would not pass.
      if (type === 1) checkOperator(call)
      if (type === -1 && !reason) throw new Refusal(400, '请输入拒绝原因')
      // The last argument alone carries the decision. A reason sent along with an approval is
      // therefore dropped, as passing it on would make it look like a refusal.
      decideRecharge(call, application, type === 1 ? undefined : reason)
    },
  }),
}
