/*
 * Starts payments into accounts and sells the plans for stored value. The endpoint checks that
 * type, account and amount fit together and passes the trade to payTrade, or to rechargeCard for
 * store cards. A plan's gift does not come with the request: the listener books it once
 * paymentPaid reports the payment, finding the plan again by the id that the trade carried as its
 * subject.
 */
import type { DepositDetail } from '@/common/api/wallet/actions'
import { type Area, endpoint, id, oneOf, optional, Refusal } from '../../endpoint'
import { ACCOUNT_TYPES, companyAccount, postMoney, userAccount } from '../../model/accounts'
import { checkWhole, yuanText } from '../../model/amounts'
import { checkSigned } from '../../model/contracts'
import { paymentPaid } from '../../model/payments'
import { giveCoupons } from '../coupon'
import { payTrade, tradeParams } from '../pay/trades'
import { rechargeCard } from '../storeCard/holder'
import { checkRight, limitsOf, namedAccount, poolOfAccount } from './kinds'

/**
 * These two are values of `type` in the request, for a pool's account and for a plan.
 */
const POOL = 1
const PLAN = 3

/**
 * Takes yuan and keeps fen: plan 803 costs 300 yuan, so payAmount is 30,000 and giftAmount 3,000.
 */
const plan = (depositId: number, yuan: number, gift: number, couponIds: number[] = []) =>
  ({
    depositId,
    payAmount: yuan * 100,
    giftAmount: gift * 100,
    couponEnable: couponIds.length > 0,
    couponIds,
    description: '储值余额长期有效，不可提现或转赠。赠送的金额与优惠券在支付成功后到账。',
  }) satisfies DepositDetail

const PLANS = [
  plan(801, 100, 5, [602]),
  plan(802, 200, 15),
  plan(803, 300, 30, [604, 602]),
  plan(804, 500, 60, [605, 601]),
  plan(805, 1000, 150, [603, 605]),
  plan(806, 2000, 360),
  plan(807, 10_000, 2000, [605]),
]

/**
 * Throws also without an id. The listener relies on it too, so a plan must stay in the list while
 * payments for it may still arrive.
 */
function findPlan(depositId?: number) {
  const found = PLANS.find((one) => one.depositId === depositId)
  if (!found) throw new Refusal(404, '储值方案不存在')
  return found
}

paymentPaid.listen((place, { purpose, subjectId, payerId, payee }) => {
  if (purpose !== 'stored') return
  const { giftAmount, couponIds } = findPlan(subjectId)
  // Only the gift is booked here. It goes to the account that was paid into, the coupons to the
  // person who paid.
  postMoney(place, { from: companyAccount(), to: payee, amount: giftAmount, reason: '储值赠送' })
  giveCoupons({ ...place, userId: payerId }, couponIds)
})

export const endpoints: Area = {
  'POST /api/recharge/pay': endpoint({
    params: {
      ...tradeParams,
      type: optional(oneOf(0, POOL, PLAN)),
      accountType: id(),
      amount: id(),
      policyId: optional(id()),
      depositId: optional(id()),
      storeCardId: optional(id()),
      ruleId: optional(id()),
    },
    answer(call) {
      const { type, accountType, amount, policyId, depositId, payment } = call.params
      checkWhole(amount, '金额', 1)
      // A policyId must come exactly with the pool type: type 1 without one is refused, and so is
      // type 0 with one. A plan fits the stored account alone.
      if ((type === POOL) !== !!policyId || (type === PLAN && accountType !== ACCOUNT_TYPES.stored))
        throw new Refusal(400, '充值类型与账户不一致')
      if (accountType === ACCOUNT_TYPES.storeCard) return rechargeCard(call)
      if (type === PLAN) {
        // The amount comes from the client, so it is held against the plan: 801 is sold for 10,000
        // fen and nothing else.
        if (amount !== findPlan(depositId).payAmount) throw new Refusal(400, '支付金额与储值方案不一致')
        // This branch returns before checkRight, as the stored account has no right to recharge
        // and would be refused there.
        const payee = userAccount(call.userId, 'stored')
        return payTrade(call, { purpose: 'stored', subjectId: depositId, title: '储值充值', amount, payee })
      }
      const payee = namedAccount(call, accountType, policyId)
      checkRight(call, payee, 'recharge')
      checkSigned(call, poolOfAccount(call, payee))
      // Goods accounts take 100 to 50,000 yuan at a time. For the others both limits are 0, and
      // without the test of `most` every amount would be too high.
      const [least, most] = limitsOf(payee)
      if (amount < least) throw new Refusal(400, `单笔最少充值${yuanText(least)}`)
      if (most && amount > most) throw new Refusal(400, `单笔最多充值${yuanText(most)}`)
      if (payee.type === 'common' && payment === 'balance') throw new Refusal(400, '不能用余额为余额充值')
      return payTrade(call, { purpose: 'recharge', title: '账户充值', amount, payee })
    },
  }),
  'GET /api/stored/list': endpoint({
    params: { state: oneOf(1) },
    answer: () => PLANS.map(({ depositId, payAmount, giftAmount }) => ({ depositId, payAmount, giftAmount })),
  }),
  'GET /api/stored/detail': endpoint({
    params: { depositId: id() },
    answer: ({ params }) => findPlan(params.depositId),
  }),
}
