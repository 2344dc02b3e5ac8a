import type { Trade } from '@/common/api/pay'
import {
  type Area,
  type Call,
  endpoint,
  id,
  json,
  listOf,
  oneOf,
  optional,
  Refusal,
  text,
  type Values,
} from '../../endpoint'
import { ACCOUNT_TYPES, type AccountKey, type AccountType, userAccount } from '../../model/accounts'
import { checkWhole } from '../../model/amounts'
import { atomically } from '../../model/atomically'
import {
  findPayment,
  openPayment,
  type Payment,
  type PaymentDraft,
  pay,
  waitingPart,
} from '../../model/payments'
import { pools } from '../../model/pools'
import { checkPayPassword } from '../../passwords'
import { alipayOrder, providerPage, wxpayRecord } from '../../providers'
import { charge, findWay, needsPassword, originOf, toPayAnswer, toShare } from './charge'
import { businessWays, orderWays, type Payer } from './ways'

/** The rules of `TradeParams`, for every endpoint that opens a business payment. */
export const tradeParams = {
  payment: text(),
  paymentDetail: text(),
  accountCardId: optional(id()),
  password: optional(text()),
}

/** What the app needs to go on with a business payment. */
export function toTrade(call: Call<unknown>, payment: Payment): Trade {
  const part = waitingPart(payment)
  return {
    transId: payment.id,
    ...(part?.channel === 'wxpay' && wxpayRecord(part)),
    ...(part?.channel === 'alipay' && { sign: alipayOrder(part) }),
    ...(part?.channel === 'alipayH5' && { jumpUrl: originOf(call) + providerPage(part) }),
  }
}

/** Opens a payment that is no order and starts paying it. Listen to `paymentPaid` for its end. */
export function payTrade(
  call: Call<Values<typeof tradeParams>>,
  draft: Omit<PaymentDraft, 'payerId'>,
  { withoutPassword = false } = {},
): Trade {
  const { params } = call
  const share = toShare(
    findWay(businessWays(call), params.payment, params.paymentDetail),
    params.accountCardId,
  )
  if (needsPassword(share) && !withoutPassword) checkPayPassword(call, params.password)
  return atomically(call, () => {
    const payment = openPayment(call, { ...draft, payerId: call.userId })
    pay(call, payment, share)
    return toTrade(call, payment)
  })
}

function findTrade(payer: Payer, transId: number): Payment {
  const payment = findPayment(payer, transId)
  if (payment.payerId !== payer.userId || payment.purpose === 'order') throw new Refusal(404, '交易不存在')
  return payment
}

const RECHARGEABLE: AccountType[] = ['common', 'freight', 'goods', 'deposit', 'fee']

function rechargedAccount(payer: Payer, accountType: number, poolId?: number): AccountKey {
  if (poolId) {
    if (!pools(payer).find(({ id }) => id === poolId)?.hasFunds) throw new Refusal(1, '该政策已停止充值')
    return userAccount(payer.userId, 'pool', poolId)
  }
  const type = RECHARGEABLE.find((name) => ACCOUNT_TYPES[name] === accountType)
  if (!type) throw new Refusal(400, '该账户不支持充值')
  return userAccount(payer.userId, type)
}

export const endpoints: Area = {
  'POST /api/recharge/pay': endpoint({
    params: {
      ...tradeParams,
      type: optional(oneOf(0, 1)),
      accountType: id(),
      amount: id(),
      policyId: optional(id()),
    },
    answer(call) {
      const { accountType, amount, policyId, payment } = call.params
      checkWhole(amount, '金额', 1)
      const payee = rechargedAccount(call, accountType, policyId)
      if (payee.type === 'common' && payment === 'balance') throw new Refusal(400, '不能用余额为余额充值')
      return payTrade(call, { purpose: 'recharge', title: '账户充值', amount, payee })
    },
  }),
  'GET /api/scan/recharge/result': endpoint({
    params: { transId: id() },
    answer(call) {
      const payment = findTrade(call, call.params.transId)
      return payment.state === 'paid' ? 'successful' : waitingPart(payment) ? 'waiting' : 'failed'
    },
  }),
  'POST /api/order/pay/new/engine': endpoint({
    params: {
      orderNo: text(),
      amountTotal: id(),
      payTransId: id(),
      payment: optional(text()),
      paymentDetail: optional(text()),
      payPassword: optional(text()),
      reverseScanCode: optional(text()),
      unionPayParams: optional(listOf(json<{ payment: string; paymentDetail: string; amount: number }>())),
    },
    answer(call) {
      const { params } = call
      const payment = findTrade(call, params.payTransId)
      if (params.amountTotal !== payment.amount) throw new Refusal(400, '支付金额与应付金额不一致')
      charge(call, payment, orderWays(call), {
        payment: params.payment,
        payment_detail: params.paymentDetail,
        pay_password: params.payPassword,
        reverse_scan_code: params.reverseScanCode,
        union_pay_params: params.unionPayParams?.map((one) => ({
          ...one,
          payment_detail: one.paymentDetail,
        })),
      })
      return toPayAnswer(call, payment)
    },
  }),
  'GET /api/order/pay/new/getPay': endpoint({
    params: { transId: id() },
    answer: (call) => ({ state: findTrade(call, call.params.transId).state === 'paid' ? 1 : 0 }),
  }),
}
