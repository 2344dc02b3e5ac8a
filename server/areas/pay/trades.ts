/*
 * Opens payments that are no order, starts paying them and reports how they end. `payTrade` opens
 * and charges in one step, and `toTrade` hands the app the payment's id with what the provider
 * needs. Later calls come back with that id: `findTrade` admits only the payer, and `askProvider`
 * runs before the state is read or more is charged, so a late notice is taken into account.
 */
import type { Trade } from '@/common/api/pay'
import {
  type Area,
  type Call,
  endpoint,
  id,
  json,
  listOf,
  optional,
  Refusal,
  text,
  type Values,
} from '../../endpoint'
import { atomically } from '../../model/atomically'
import {
  askProvider,
  findPayment,
  openPayment,
  type Payment,
  type PaymentDraft,
  pay,
  waitingPart,
} from '../../model/payments'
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
  // A condition that fails spreads nothing, so a payment that is settled, or waits on a channel
  // not named below, gives the `transId` alone.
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
  // The share has no `amount`, so it stands for the whole payment. An unknown way or a missing
  // card is refused here, before a payment is opened.
  const share = toShare(
    findWay(businessWays(call), params.payment, params.paymentDetail),
    params.accountCardId,
  )
  // `withoutPassword` skips the check even if a password is sent, so a caller that sets it answers
  // for the payer's consent.
  if (needsPassword(share) && !withoutPassword) checkPayPassword(call, params.password)
  // If `pay` refuses, for too small a balance say, the payment just opened is undone with it.
  return atomically(call, () => {
    const payment = openPayment(call, { ...draft, payerId: call.userId })
    pay(call, payment, share)
    return toTrade(call, payment)
  })
}

export function findTrade(payer: Payer, transId: number): Payment {
  const payment = findPayment(payer, transId)
  // Another user's payment and the payment of an order get the same 404, so these endpoints can't
  // be used to pay or look up an order.
  if (payment.payerId !== payer.userId || payment.purpose === 'order') throw new Refusal(404, '交易不存在')
  return payment
}

export const endpoints: Area = {
  'GET /api/scan/recharge/result': endpoint({
    params: { transId: id() },
    answer(call) {
      const payment = askProvider(call, findTrade(call, call.params.transId))
      // "failed" covers whatever is neither paid nor waiting, so also a payment whose attempt was
      // withdrawn.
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
    ignored: ['title'],
    answer(call) {
      const { params } = call
      const payment = askProvider(call, findTrade(call, params.payTransId))
      // Compared with the full amount, not the unpaid rest, so the app sends the same total after
      // a share is paid.
      if (params.amountTotal !== payment.amount) throw new Refusal(400, '支付金额与应付金额不一致')
      // Renames the fields to those of `PayParams`. The ways are those of an order without a pool,
      // and no freight share is passed, so the shares must cover the rest by themselves.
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
    answer(call) {
      const { state } = askProvider(call, findTrade(call, call.params.transId))
      return { state: state === 'paid' ? 1 : 0 }
    },
  }),
}
