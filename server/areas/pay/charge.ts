/*
 * Turns the pay params of a request into shares of a payment, charges them and tells the app how
 * to go on. `charge` matches the request against the ways on offer, then checks the payer's code
 * and the password, and calls `pay` last, so a refusal made here comes before any share is
 * charged. `toPayAnswer` is for afterwards: it reads the part that still waits and picks the data,
 * page or image that its channel needs.
 */
import type { PayAnswer, PayParams, ShareParams } from '@/common/api/pay'
import { json, listOf, optional, Refusal, text } from '../../endpoint'
import { sum } from '../../model/amounts'
import { isDeclined } from '../../model/bankCards'
import {
  type Payment,
  type PaymentPart,
  paidParts,
  pay,
  payments,
  type Share,
  unpaidRest,
  waitingPart,
} from '../../model/payments'
import { checkPayPassword } from '../../passwords'
import { alipayOrder, payeeCode, providerPage, wxpayRecord } from '../../providers'
import type { Place } from '../../world'
import { type Payer, paysInMiniProgram, type Way } from './ways'

/** The rules of `PayParams`, for every endpoint that pays. */
export const payParams = {
  payment: optional(text()),
  payment_detail: optional(text()),
  union_pay_params: optional(listOf(json<ShareParams>())),
  pay_password: optional(text()),
  reverse_scan_code: optional(text()),
}

/**
 * Goes by channel, not by way, so a pool's account and the stored balance, which both use
 * `balance`, need the password too.
 */
export const needsPassword = ({ channel }: Share) => ['balance', 'storeCard', 'zhongjin'].includes(channel)

/**
 * Without a `detail` the payment's own mark is looked for: `wxpay` finds the way whose detail is
 * `wxpay`. A store card's detail carries its id, so its payment alone doesn't find it.
 */
export function findWay(ways: Way[], payment?: string, detail = payment): Way {
  if (!payment) throw new Refusal(400, '请选择支付方式')
  // Marks such as "cash" may stand for the detail of an offline payment.
  const way = ways.find((one) => one.payment === payment && (one.detail === detail || payment === 'offline'))
  if (!way) throw new Refusal(400, '不支持该支付方式')
  // A hindered way is on offer but can't pay now, so the payer gets its own reason instead of "not
  // supported".
  if (way.hindrance) throw new Refusal(1, way.hindrance)
  return way
}

export function toShare({ channel, account, payment, detail, cards }: Way, cardId?: number): Share {
  // Without a `cardId` the first card serves. A way with no `cards` list needs no card, while an
  // empty list is refused below.
  const card = cards?.find(({ id }) => !cardId || id === cardId)
  if (cards && !card) throw new Refusal(1, '请先绑定快捷支付银行卡')
  return { channel, account, way: { payment, detail }, isDeclined: card && isDeclined(card) }
}

/** A payer's code has 18 digits and serves once. The bank declines those that end in 4444. */
function withPayerCode(place: Place, share: Share, code = ''): Share {
  if (share.channel !== 'zjReverseScanWxPay') return share
  if (!/^\d{18}$/.test(code)) throw new Refusal(400, '付款码无效，请重新扫码')
  // Looks through the parts of all the place's payments, whatever state they are in, so a code
  // from a failed attempt counts as used.
  if (payments(place).some(({ parts }) => parts.some(({ payerCode }) => payerCode === code)))
    throw new Refusal(1, '该付款码已使用，请刷新后重新扫码')
  return { ...share, payerCode: code, isDeclined: code.endsWith('4444') }
}

const isSameWay = (a: Share, b: Share) => a.way?.payment === b.way?.payment && a.way?.detail === b.way?.detail

function readShares(ways: Way[], payment: Payment, params: PayParams): Share[] {
  // A single way gets no `amount`, which `charge` takes as the whole unpaid rest.
  if (params.payment !== 'unionPay') return [toShare(findWay(ways, params.payment, params.payment_detail))]
  const shares = (params.union_pay_params ?? []).map((one) => ({
    ...toShare(findWay(ways, one.payment, one.payment_detail)),
    amount: one.amount,
  }))
  // Counted by channel, because two cards differ in their detail and would pass as two ways.
  if (shares.filter(({ channel }) => channel === 'storeCard').length > 1)
    throw new Refusal(400, '一笔订单只能使用一张储值卡')
  // The mini program sends the whole combination again, with the shares that are paid.
  const isWhole = sum(shares, ({ amount }) => amount) === payment.amount
  // Of 6000 sent as balance 3000 and wxpay 3000, with the balance share already paid, only the
  // wxpay share is left. A lone balance 3000 is not the whole, so it counts as a new share.
  const isPaid = (share: Share) =>
    paidParts(payment).some((part) => isSameWay(part, share) && part.amount === share.amount)
  return isWhole ? shares.filter((share) => !isPaid(share)) : shares
}

/**
 * Pays the unpaid rest as the order sheet asks, by those of the ways that it names. `freight`: a share
 * that a combination may leave out.
 */
export function charge(payer: Payer, payment: Payment, ways: Way[], params: PayParams, freight?: Share) {
  const code = params.reverse_scan_code
  const shares = readShares(ways, payment, params).map((one) => withPayerCode(payer, one, code))
  // Runs on the shares that are left, so a combination sent again needs no password for a share
  // that is paid. A password that is sent gets checked even if no share needs it.
  if (params.pay_password || shares.some(needsPassword)) checkPayPassword(payer, params.pay_password)
  // With a rest of 6800 and shares of 1000 and 5000, 800 is left; if the freight is 800, its share
  // is added. Any other difference goes to `pay` as it stands. A single way leaves 0.
  const left = unpaidRest(payment) - sum(shares, ({ amount = unpaidRest(payment) }) => amount)
  pay(payer, payment, ...shares, ...(left && left === freight?.amount ? [freight] : []))
}

/**
 * 3 is paid, 2 waits for an answer, 1 can be paid: a failed attempt falls back to 1.
 */
export const payStateOf = (payment: Payment) => (payment.state === 'paid' ? 3 : waitingPart(payment) ? 2 : 1)

function nextStep(place: Place, part: PaymentPart, origin: string): PayAnswer {
  switch (part.channel) {
    case 'wxpay':
      return { wxpay: { ...wxpayRecord(part), isJumpMini: paysInMiniProgram(place) } }
    case 'alipay':
      return { sign_param: alipayOrder(part) }
    case 'alipayH5':
      return { sign_param: origin + providerPage(part) }
    case 'zjScanWxPay':
    case 'ZjScanAliPay':
      return { scan_img_url: payeeCode(part) }
    case 'offline':
      return { errmsg_pay: '订单已提交，商家确认收款后生效' }
    // Nothing for the app to open or show here: the answer holds the pay state alone.
    case 'zhongjin':
    case 'zjReverseScanWxPay':
    case 'balance':
    case 'shopBalance':
    case 'storeCard':
    case 'offlineRebate':
      return {}
  }
}

/** A provider's page is a web address of its own, not a path of the app. */
export const originOf = ({ headers }: { headers?: Record<string, string | undefined> }) =>
  headers?.origin ?? `http://${headers?.host ?? 'localhost'}`

export function toPayAnswer(call: Parameters<typeof originOf>[0] & Place, payment: Payment): PayAnswer {
  const part = waitingPart(payment)
  return { pay_state: payStateOf(payment), ...(part && nextStep(call, part, originOf(call))) }
}
