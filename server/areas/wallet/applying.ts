/*
 * Takes in applications to book money that was paid outside the app, and decides them. A
 * submission is read and checked by readApplication, then waits in the shared list until
 * decideRecharge books or refuses it. Applications for the goods account are for the company to
 * decide, the others for the applicant's superior. Waiting ones are also offered as errands, whose
 * outcome leads to the same decideRecharge.
 */
import { isDeepStrictEqual } from 'node:util'
import type { ExtendField } from '@/common/api/common'
import type { ApplyProfile } from '@/common/api/wallet/actions'
import {
  type Area,
  type Call,
  endpoint,
  id,
  json,
  oneOf,
  optional,
  Refusal,
  type Values,
} from '../../endpoint'
import { ACCOUNT_TYPES, type AccountKey, OUTSIDE, postMoney, userAccount } from '../../model/accounts'
import { checkWhole, yuanText } from '../../model/amounts'
import { now } from '../../model/clock'
import { superiorOf } from '../../model/dealers'
import { nextId } from '../../model/ids'
import { findPerson } from '../../people'
import { errandsWanted } from '../../providers'
import { memory, type Place } from '../../world'
import { accountName, checkRight, namedAccount } from './kinds'
import { handOver } from './transfers'

/** Asks that money which was paid outside the app be booked into an account. */
export interface RechargeApplication {
  id: number
  userId: number
  /** None: the company decides. */
  auditorId?: number
  /**
   * The account and the auditor are settled at filing and used as stored when the decision falls.
   */
  account: AccountKey
  amount: number
  profile: ApplyProfile
  state: 'waiting' | 'passed' | 'refused'
  time: number
  /**
   * Unset while the application waits.
   */
  decidedAt?: number
  /** Why it was refused. */
  reason?: string
}

/**
 * The newest first, as submitting puts each at the front. A decision changes the entry in place
 * and leaves it in the list.
 */
export const rechargeApplications = memory((): RechargeApplication[] => [])

const RECEIPT_ACCOUNTS = [
  { id: 71, bankName: '招商银行杭州分行（尾号 6688）' },
  { id: 72, bankName: '工商银行西湖支行（尾号 0192）' },
]

/**
 * Fields are visible and required unless `more` says otherwise; it is spread last and so wins, as
 * with `required: 0` for the remark.
 */
const field = (fieldName: string, frontFieldName: string, frontType: string, more?: Partial<ExtendField>) =>
  ({ fieldName, frontFieldName, frontType, visible: 1, required: 1, ...more }) satisfies ExtendField

const COMPANY_FIELDS = [
  field('receiptAccountId', '收款账户', 'option'),
  field('payWay', '付款方式', 'option', {
    ranges: [
      { name: '对公转账', value: 'company' },
      { name: '个人网银', value: 'person' },
    ],
  }),
  field('paidAt', '付款时间', 'date_time'),
  field('remark', '备注', 'string', { required: 0, limited: { min: 2, max: 50 } }),
  field('payVoucher', '银行回单', 'image', { limited: { min: 1, max: 3 } }),
]

/** Money for goods is paid to the company, all other to the superior. */
const isToCompany = (accountType: number) => accountType === ACCOUNT_TYPES.goods

/**
 * Shared by the check and the submission, so that both accept the same input.
 */
const applyRules = {
  type: oneOf(0),
  amount: id(),
  accountType: id(),
  policyId: optional(id()),
  applyProfile: optional(json<ApplyProfile>()),
}

/**
 * Both the check and the submission go through here, so what would be refused on submitting is
 * already refused on checking. The first problem found is thrown.
 */
function readApplication(call: Call<Values<typeof applyRules>>) {
  const { amount, accountType, policyId, applyProfile: profile = {} } = call.params
  const account = namedAccount(call, accountType, policyId)
  checkRight(call, account, 'applyRecharge')
  checkWhole(amount, '金额', 1)
  const fields = isToCompany(accountType) ? COMPANY_FIELDS : [field('payVoucher', '支付凭证', 'image')]
  // Missing, null and empty values all count as not filled in, while a number 0 becomes "0" and
  // passes. Only the first gap is named to the user.
  const missing = fields.find(({ required, fieldName }) => required && !String(profile[fieldName] ?? ''))
  if (missing) throw new Refusal(400, `${missing.frontFieldName}不能为空`)
  // Without an auditor, decideRecharge books the money from OUTSIDE instead of from a superior's
  // account.
  const auditorId = isToCompany(accountType) ? undefined : superiorOf(call, call.userId)
  return { userId: call.userId, auditorId, account, amount, profile }
}

/** Books the money, unless there is a reason to refuse. A superior, who has been paid, gives it out of the own account. */
export function decideRecharge(place: Place, application: RechargeApplication, reason?: string) {
  // Callers must pass an application that is still waiting: the state is not looked at here, and a
  // second call would book the money again.
  const { account: to, amount, auditorId } = application
  const posting = { to, amount, reason: '申请上账' }
  // The superior pays from the account of the same type and pool, so an application for pool 5
  // draws on the superior's own pool 5 account.
  if (!reason && auditorId) handOver(place, { ...posting, from: userAccount(auditorId, to.type, to.poolId) })
  else if (!reason) postMoney(place, { ...posting, from: OUTSIDE })
  // Marked after the booking, so that a throw above leaves the application waiting. An empty
  // reason counts as none, here as in the tests above.
  Object.assign(application, { state: reason ? 'refused' : 'passed', reason, decidedAt: now(place) })
}

/** The company's fields in words, without the pictures. */
export const describeFields = (profile: ApplyProfile) =>
  COMPANY_FIELDS.flatMap(({ fieldName, frontFieldName: name, frontType, ranges }) => {
    const given = String(profile[fieldName] ?? '')
    if (!given || frontType === 'image') return []
    // Options are shown by their names: a receiptAccountId of 71 gives its bank name, a payWay of
    // "company" gives 对公转账. A value without a match, or a field without ranges such as the remark,
    // is shown as it was given.
    const chosen =
      fieldName === 'receiptAccountId'
        ? RECEIPT_ACCOUNTS.find(({ id }) => String(id) === given)?.bankName
        : ranges?.find(({ value }) => value === given)?.name
    return { name, value: chosen ?? given }
  })

// The errands are built from the waiting applications on each request, so a decided one drops out
// by itself.
errandsWanted.listen((place, errands) => {
  for (const application of rechargeApplications(place).filter(({ state }) => state === 'waiting')) {
    const { id, account, amount, auditorId } = application
    errands.push({
      id,
      title: `${auditorId ? '上级' : '公司'}审核上账 · ${accountName(place, account)} ${yuanText(amount)}`,
      orderIds: [],
      choices: { passed: '同意上账', refused: '驳回' },
      // Any outcome but "passed" refuses, since only an undefined reason lets the money be booked.
      end: (outcome) =>
        decideRecharge(place, application, outcome === 'passed' ? undefined : '未查到该笔款项'),
    })
  }
})

export const endpoints: Area = {
  'GET /api/page/extends/applyFields': endpoint({
    params: { pageName: oneOf('apply_recharge'), accountType: id() },
    // The form's fields are sent for the goods account alone. The others get an empty list, though
    // readApplication still demands their payVoucher.
    answer: ({ params }) =>
      isToCompany(params.accountType)
        ? { applyRechage: 0, pageExtFieldVoList: COMPANY_FIELDS }
        : { applyRechage: 1, pageExtFieldVoList: [] },
  }),
  'GET /api/apply/audit/superior': endpoint({
    answer(call) {
      const superior = findPerson(call, superiorOf(call, call.userId))
      if (!superior) return null
      const { user_id, nickname, avatar, phone } = superior.info
      return {
        userId: user_id,
        nickName: nickname,
        image: avatar,
        phone,
        agentLevel: superior.agent?.level_name,
      }
    },
  }),
  'GET /api/apply/audit/apply/receipt/list': endpoint({
    params: { accountType: id() },
    answer: ({ params }) => (isToCompany(params.accountType) ? RECEIPT_ACCOUNTS : []),
  }),
  'POST /api/apply/audit/submit/check': endpoint({
    params: applyRules,
    answer(call) {
      const { userId, amount } = readApplication(call)
      // Only the applicant and the amount are compared, so an application for another account
      // counts as a repeat too.
      const isRepeated = rechargeApplications(call).some(
        (one) => one.state === 'waiting' && one.userId === userId && one.amount === amount,
      )
      // This is a question and no refusal: the text is the answer, and the user may still submit.
      return isRepeated ? '您有一笔相同金额的申请正在审核，是否继续提交？' : null
    },
  }),
  'POST /api/apply/audit/submit': endpoint({
    params: applyRules,
    answer(call) {
      const draft = readApplication(call)
      // Laying the draft over a filed application changes nothing exactly when all the draft's
      // fields are equal, the profile included. The id, state and time come from the filed one and
      // cannot differ. A refused application may be filed again unchanged; one with another remark
      // counts as new.
      const isFiled = (one: RechargeApplication) =>
        one.state !== 'refused' && isDeepStrictEqual({ ...one, ...draft }, one)
      if (rechargeApplications(call).some(isFiled)) throw new Refusal(1, '该申请已提交，请勿重复提交')
      rechargeApplications(call).unshift({ ...draft, id: nextId(call), state: 'waiting', time: now(call) })
    },
  }),
}
