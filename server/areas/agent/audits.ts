/*
 * Lets a dealer open an agent account for somebody's phone number, list what they opened, and pass
 * or reject the applications they are to review. The preview and the filing both run readOpening,
 * so its checks are the same for both. Passing and rejecting first run findReview, which ties the
 * application to the caller's own reviews. Waiting applications are also offered as errands, which
 * end in the same two model functions.
 */
import type { AgentAnswer } from '@/common/api/agent'
import {
  type Area,
  type Call,
  endpoint,
  id,
  json,
  listOf,
  oneOf,
  paged,
  paging,
  Refusal,
  text,
  type Values,
} from '../../endpoint'
import {
  type Application,
  applications,
  fileApplication,
  findApplication,
  passApplication,
  rejectApplication,
  reviewsOf,
} from '../../model/applications'
import { atomically } from '../../model/atomically'
import { activeDealer } from '../../model/dealers'
import { findCondition } from '../../model/levels'
import { errandsWanted } from '../../providers'
import { findByPhone, register } from '../account/login'
import { checkOperator } from '../wallet/kinds'
import { readAnswers } from './form'
import { checkInviter } from './invitations'
import { checkOffered } from './levels'
import { toApplicationRow } from './records'

const opening = {
  phone: text(/^1\d{10}$/),
  level: id(),
  condition_id: id(),
  fields: listOf(json<AgentAnswer>()),
}

/**
 * Refuses in a fixed order: the caller's permission to invite, the level, a phone that already
 * belongs to an agent, and last the condition and the form. A phone known without an agent passes,
 * and its account is then used for the application.
 */
function readOpening(call: Call<Values<typeof opening>>) {
  const { phone, level, condition_id, fields } = call.params
  checkInviter(call)
  checkOffered(call, 'open', level)
  if (findByPhone(call, phone)?.agent) throw new Refusal(409, '该手机号已经是代理')
  return { condition: findCondition(level, condition_id), ...readAnswers(fields) }
}

function findReview(call: Call<{ apply_id: number }>) {
  const application = findApplication(call, call.params.apply_id)
  // Compared by identity, so findApplication and reviewsOf must hand out the same objects and not
  // copies.
  if (!reviewsOf(call, call.userId).includes(application)) throw new Refusal(403, '您不是该申请的审核人')
  return application
}

/**
 * toReversed works on a copy, so the model's own list keeps its order.
 */
const rowsOf = (call: Call<Values<typeof paging>>, list: Application[]) =>
  paged(
    list.toReversed().map((one) => toApplicationRow(call, one)),
    call.params,
  )

errandsWanted.listen((place, errands) => {
  for (const application of reviewsOf(place, undefined).filter(({ state }) => state === 'waiting'))
    errands.push({
      id: application.id,
      title: `代理申请 · ${application.name}`,
      orderIds: [],
      choices: { pass: '通过', reject: '拒绝' },
      // Whatever choice is not 'pass' ends in a rejection, with this fixed remark since no
      // reviewer types one here.
      end: (choice) =>
        choice === 'pass'
          ? passApplication(place, application)
          : rejectApplication(application, '资料不符合要求'),
    })
})

export const endpoints: Area = {
  'POST /api/agent/open_preview': endpoint({
    params: opening,
    answer: (call) => ({ auto_acct_transfer: !!readOpening(call).condition.grant }),
  }),
  'POST /api/agent/open': endpoint({
    params: opening,
    // A new account may be registered before the application is filed, so both steps belong to one
    // atomic run.
    answer: (call) =>
      atomically(call, () => {
        const { phone, level } = call.params
        // Splits the condition from the rest, because the application takes only its id while the
        // answers and the name are spread in whole.
        const { condition, ...form } = readOpening(call)
        const userId = (findByPhone(call, phone) ?? register(call, phone)).info.user_id
        // A condition that asks for pieces makes this an opening by purchase, answered as strategy
        // 1; without pieces, or with 0, it is strategy 0.
        const isByPurchase = !!condition.pieces
        const terms = { level, conditionId: condition.id, isByPurchase, inviterId: call.userId }
        const filed = fileApplication(call, { kind: 'open', userId, ...terms, ...form })
        return { apply_id: filed.id, strategy: isByPurchase ? 1 : 0 }
      }),
  }),
  'GET /api/agent/open_list': endpoint({
    params: paging,
    answer: (call) =>
      rowsOf(
        call,
        applications(call).filter(({ kind, inviterId }) => kind === 'open' && inviterId === call.userId),
      ),
  }),
  'GET /api/agent/audit_list': endpoint({
    params: { ...paging, state: oneOf('to_handle', 'handled') },
    answer(call) {
      const isWaiting = call.params.state === 'to_handle'
      const reviews = reviewsOf(call, activeDealer(call).info.user_id)
      // For 'handled' isWaiting is false, which keeps every application in a state other than
      // 'waiting', so passed and rejected ones alike.
      return rowsOf(
        call,
        reviews.filter(({ state }) => (state === 'waiting') === isWaiting),
      )
    },
  }),
  'POST /api/agent/apply_pass': endpoint({
    params: { apply_id: id() },
    answer(call) {
      const application = findReview(call)
      // A condition with a grant needs the operator check before anything is passed; rejecting
      // skips it.
      if (application.condition.grant) checkOperator(call)
      return passApplication(call, application)
    },
  }),
  'POST /api/agent/apply_reject': endpoint({
    params: { apply_id: id(), remark: text() },
    answer: (call) => rejectApplication(findReview(call), call.params.remark),
  }),
}
