/*
 * Shows withdrawals to those who filed them and those who audit them, and ends the ones that wait.
 * A user who is the auditor decides through the audit endpoint; with 'company' as auditor, the
 * withdrawal becomes an errand for the staff. Both ways end in endWithdrawal. The last listener
 * fills a newly opened dealer world with samples, filed and ended through the same model calls.
 */
import type { WithdrawApplication } from '@/common/api/withdraw'
import {
  type Area,
  endpoint,
  id,
  listOf,
  oneOf,
  optional,
  paged,
  paging,
  Refusal,
  text,
} from '../../endpoint'
import { square } from '../../media'
import { OUTSIDE, postMoney, userAccount } from '../../model/accounts'
import { yuanText } from '../../model/amounts'
import { maskedNumber, payoutCardsOf } from '../../model/bankCards'
import { ago, DAY, timeText } from '../../model/clock'
import type { Shopper } from '../../model/purchases'
import { worldOpened } from '../../model/signal'
import {
  endWithdrawal,
  fileWithdrawal,
  WITHDRAWAL_STATES,
  type Withdrawal,
  withdrawals,
} from '../../model/withdrawals'
import { findPerson } from '../../people'
import { errandsWanted } from '../../providers'
import { termsOf } from './terms'

/**
 * The `state` parameter of the list is the index: 0 for waiting, 1 for accepted, 2 for turned
 * down.
 */
const TABS: Withdrawal['state'][][] = [['waiting'], ['approved', 'paid'], ['refused', 'failed']]

/** Who is to pay by hand sees the whole number of the card. */
function toApplication(viewer: Shopper, one: Withdrawal): WithdrawApplication {
  const { card } = one
  // The fee shown and the sum paid out need not add up to the amount. With an amount of 10000, a
  // fee of 700 and a serviceFee of 600, amtFee is 600 and amtActual 9300. A serviceFee of 0 is
  // shown as 0, since ?? replaces only a missing one.
  return {
    id: one.id,
    orderNo: one.number,
    amtTrade: one.amount,
    amtFee: one.serviceFee ?? one.fee,
    amtActual: one.amount - one.fee,
    state: WITHDRAWAL_STATES[one.state],
    withdrawType: one.withdrawType,
    picUrl: one.vouchers.join(','),
    remark: one.remark,
    nickname: findPerson(viewer, one.userId)?.info.nickname,
    username: card?.username,
    bankName: card?.bankName,
    bankCardNo: card && (one.auditor === viewer.userId ? card.number : maskedNumber(card)),
    createdTime: timeText(one.time),
  }
}

function findWithdrawal(viewer: Shopper, name: string) {
  // Takes the id as text or the order number, so one lookup serves the links of both kinds.
  const found = withdrawals(viewer).find(({ id, number }) => String(id) === name || number === name)
  // An outsider gets the same answer as for a withdrawal that does not exist.
  if (!found || ![found.userId, found.auditor].includes(viewer.userId))
    throw new Refusal(404, '提现申请不存在')
  return found
}

export const endpoints: Area = {
  'GET /api/bank/cash_out/list': endpoint({
    params: { ...paging, state: oneOf(0, 1, 2), type: text() },
    answer(call) {
      const { state, type } = call.params
      // Type '0' lists what the user has filed; other values list what the user has to audit,
      // newest first in both cases.
      const rows = withdrawals(call)
        .filter(
          (one) =>
            (type === '0' ? one.userId : one.auditor) === call.userId && TABS[state]?.includes(one.state),
        )
        .toSorted((a, b) => b.time - a.time)
      return paged(
        rows.map((one) => toApplication(call, one)),
        call.params,
      )
    },
  }),
  'GET /api/bank/cash_out/info': endpoint({
    params: { id: text() },
    answer: (call) => toApplication(call, findWithdrawal(call, call.params.id)),
  }),
  'POST /api/bank/cash_out/audit': endpoint({
    params: {
      withdrawId: id(),
      state: oneOf(1, 3),
      picUrl: listOf({ read: String }),
      remark: optional(text()),
    },
    answer(call) {
      const { withdrawId, state, picUrl, remark } = call.params
      const withdrawal = findWithdrawal(call, String(withdrawId))
      // Empty entries are dropped first, so a list of one empty text does not pass for a voucher.
      const vouchers = picUrl.filter(Boolean)
      // findWithdrawal also lets the applicant through, who must not decide on their own request.
      if (withdrawal.auditor !== call.userId) throw new Refusal(403, '无权审核该申请')
      if (state === 1 && !vouchers.length) throw new Refusal(400, '请上传打款凭证')
      // Ended before the vouchers and the remark are written, so if this call throws, the record
      // keeps what it had.
      endWithdrawal(call, withdrawal, state === 1 ? 'approved' : 'refused')
      Object.assign(withdrawal, { vouchers, remark })
    },
  }),
}

errandsWanted.listen((place, errands) => {
  // Withdrawals with a user as auditor are left out, as that user decides on them.
  for (const one of withdrawals(place))
    if (one.state === 'waiting' && one.auditor === 'company')
      errands.push({
        id: one.id,
        title: `提现审核 · ${findPerson(place, one.userId)?.info.nickname} ${yuanText(one.amount)}`,
        orderIds: [],
        choices: { approved: '通过并打款', refused: '拒绝' },
        // Anything but 'approved' refuses, and no vouchers are asked for here.
        end: (outcome) => endWithdrawal(place, one, outcome === 'approved' ? 'approved' : 'refused'),
      })
})

// The main dealer has applied to the superior thrice, and a junior to the main dealer.
worldOpened.listen((place) => {
  const { companyId, config } = place.tenant
  if (config.app?.purpose !== 'dealer') return
  // `digit` and `payer` are added to companyId: with 2000, the first seed is filed by 2001 and
  // audited by 2004. `days` is its age, and a seed without `end` stays waiting.
  const seeds = [
    {
      digit: 1,
      payer: 4,
      amount: 50_000,
      days: 40,
      end: 'approved',
      vouchers: [square('receipt')],
    },
    { digit: 1, payer: 4, amount: 20_000, days: 12, end: 'refused', remark: '请先结清上月货款' },
    { digit: 1, payer: 4, amount: 36_800, days: 2 },
    { digit: 11, payer: 1, amount: 120_000, days: 1 },
  ] as const
  for (const [at, seed] of seeds.entries())
    ago(place, seed.days * DAY, () => {
      const user = { ...place, userId: companyId + seed.digit }
      const account = userAccount(user.userId)
      const { amount } = seed
      const isRefused = 'remark' in seed
      // The refused seed brings in no deposit, so the deposits match what was paid out or still
      // waits: 50,000 and 36,800 for the first user.
      if (!isRefused) postMoney(place, { from: OUTSIDE, to: account, amount, reason: '充值' })
      const one = fileWithdrawal(place, {
        userId: user.userId,
        account,
        withdrawType: termsOf(user, account).withdrawType,
        auditor: companyId + seed.payer,
        amount,
        fee: 0,
        card: payoutCardsOf(user, false)[0],
      })
      // Replaces the given id with a predictable one, 2901 to 2904 for a companyId of 2000.
      one.id = companyId + 901 + at
      if ('end' in seed) endWithdrawal(place, one, seed.end)
      // The seeds are constant, so the record gets a list of its own that can be changed.
      if ('vouchers' in seed) one.vouchers = [...seed.vouchers]
      if (isRefused) one.remark = seed.remark
    })
})
