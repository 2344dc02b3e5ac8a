/*
 * Carries the first stock purchase of an application from the choice of goods to the arrival of
 * the stock. The create endpoint checks the goods and begins or changes a purchase; offerPayment
 * splits its total into payments of at most PAYMENT_LIMIT, and the pay endpoint hands out the next
 * one. The paymentPaid listener settles the application and posts the stock once the whole total
 * is in. What has been paid is worked out from the payments and not kept on the purchase.
 */
import type { StockPurchase } from '@/common/api/warehouse'
import { type Area, type Call, endpoint, id, oneOf, optional, Refusal, text } from '../../endpoint'
import { companyAccount } from '../../model/accounts'
import { sum, yuanText } from '../../model/amounts'
import {
  type Application,
  applicationGivenUp,
  awaitsPurchase,
  findApplication,
  settleApplication,
} from '../../model/applications'
import { findSpec } from '../../model/goods'
import { nextId, serialNumber } from '../../model/ids'
import { priceAtLevel } from '../../model/levels'
import {
  askProvider,
  closePayment,
  isOnItsWay,
  openPayment,
  type Payment,
  pay,
  paymentPaid,
  payments,
  waitingPart,
  withdrawAttempt,
} from '../../model/payments'
import { pools } from '../../model/pools'
import { localStock, postStock } from '../../model/stock'
import { me } from '../../people'
import { wxpayRecord } from '../../providers'
import { memory, type Place } from '../../world'
import { firstPurchaseSpecs, goodsRule, readItems } from './holdings'
import { type Shift, shiftStock } from './shifts'

/** The most fen that one WeChat payment may carry. */
const PAYMENT_LIMIT = 150_000
const PURPOSE = 'firstPurchase'

interface Purchase {
  id: number
  transNo: string
  payerId: number
  application: Application
  items: Shift['items']
  total: number
}

const purchases = memory((): Purchase[] => [])

/**
 * Both must match, since a subjectId alone does not tell what kind of subject it belongs to.
 */
const paymentsOf = (place: Place, { id }: Purchase): Payment[] =>
  payments(place).filter(({ purpose, subjectId }) => purpose === PURPOSE && subjectId === id)

const openPaymentOf = (place: Place, purchase: Purchase) =>
  paymentsOf(place, purchase).find(({ state }) => state === 'open')

const paidOf = (place: Place, purchase: Purchase) =>
  sum(paymentsOf(place, purchase), ({ state, amount }) => (state === 'paid' ? amount : 0))

function checkAwaited(application: Application) {
  if (!awaitsPurchase(application)) throw new Refusal(409, '该申请无需进货')
}

function offerPayment(place: Place, purchase: Purchase): StockPurchase {
  const { id: subjectId, transNo, payerId, total } = purchase
  const paid = paidOf(place, purchase)
  const totalPayTime = Math.ceil(total / PAYMENT_LIMIT)
  const state = { transNo, amtTotal: total, amtPayment: paid, totalPayTime, maxEachPayAmt: PAYMENT_LIMIT }
  // Comes before checkAwaited, so that a fully paid purchase still gets an answer once its
  // application has been settled.
  if (paid === total) return { ...state, currPayTime: totalPayTime }
  checkAwaited(purchase.application)
  const amount = Math.min(total - paid, PAYMENT_LIMIT)
  // A total of 400000 takes three payments. After two of them 300000 is paid, so the next amount
  // is 100000 and this gives 300000 / 150000 + 1 = 3.
  const currPayTime = paid / PAYMENT_LIMIT + 1
  const open = openPaymentOf(place, purchase)
  const attempt = open && waitingPart(open)
  // While an attempt is on its way no new payment record is handed out, so the same part is not
  // offered for payment twice.
  if (attempt && isOnItsWay(attempt)) return { ...state, currPayTime }
  // An open payment is used again, which keeps a purchase to one open payment at a time.
  const payment =
    open ??
    openPayment(place, {
      payerId,
      purpose: PURPOSE,
      subjectId,
      title: '首次进货',
      amount,
      payee: companyAccount(),
    })
  const part = pay(place, payment, { channel: 'wxpay' })
  return { ...state, currPayTime, wxpay: part && wxpayRecord(part) }
}

function askProviders(place: Place, purchase: Purchase) {
  for (const payment of paymentsOf(place, purchase)) askProvider(place, payment)
}

/** An application has one purchase: what has been paid counts, also when other goods are chosen. */
function findBegun(call: Call<unknown>, application: Application): Purchase | undefined {
  const begun = purchases(call).filter((one) => one.application === application)
  // The providers are asked first, so that payments finished in the meantime count in paidOf.
  for (const one of begun) askProviders(call, one)
  // Another user's purchase for the same application is no obstacle until something has been paid
  // on it.
  if (begun.some((one) => one.payerId !== call.userId && paidOf(call, one)))
    throw new Refusal(1, '该申请的进货款已由他人支付')
  return begun.find(({ payerId }) => payerId === call.userId)
}

function changePurchase(place: Place, purchase: Purchase, wanted: Pick<Purchase, 'items' | 'total'>) {
  const paid = paidOf(place, purchase)
  // With 150000 paid, a total of 150000 is refused and 150001 is accepted. An equal total would
  // leave nothing to pay, and without a further payment the listener that settles the application
  // would not run.
  if (paid && wanted.total <= paid)
    throw new Refusal(1, `已支付${yuanText(paid)}，所选商品的总额须高于已付金额`)
  // The open payment carries an amount worked out from the old total, so it is closed and
  // offerPayment opens another.
  const open = openPaymentOf(place, purchase)
  if (open) {
    withdrawAttempt(open)
    closePayment(place, open)
  }
  // The stored purchase is changed in place and keeps its id and transNo, so earlier payments
  // still belong to it.
  return offerPayment(place, Object.assign(purchase, wanted))
}

paymentPaid.listen((place, { purpose, subjectId }) => {
  // Payments for other purposes are announced here too and must be left alone.
  const purchase = purchases(place).find(({ id }) => purpose === PURPOSE && id === subjectId)
  if (!purchase) return
  const { application, items } = purchase
  application.isPartPaid = true
  // A part payment only marks the application. With three payments the code below is reached on
  // the third.
  if (paidOf(place, purchase) < purchase.total) return
  settleApplication(place, application)
  const { userId, condition } = application
  if (condition.isDelivered) {
    const to = localStock(userId)
    return postStock(place, ...items.map((item) => ({ ...item, to, reason: '首次进货' })))
  }
  // Goods that are not delivered go from the company into the cloud of the first enabled pool that
  // has stock; if there is no such pool, poolId stays undefined.
  const poolId = pools(place).find(({ isEnabled, hasStock }) => isEnabled && hasStock)?.id
  shiftStock(place, { receiverId: userId, poolId, items })
})

applicationGivenUp.listen((place, application) => {
  for (const purchase of purchases(place).filter((one) => one.application === application)) {
    // Asked before the open payment is looked up, so that one paid in the meantime is not closed
    // as unpaid.
    askProviders(place, purchase)
    const open = openPaymentOf(place, purchase)
    if (open) closePayment(place, open)
  }
})

export const endpoints: Area = {
  'POST /api/agent/stock/create': endpoint({
    params: {
      goods: goodsRule,
      addr_id: optional(id()),
      remark: optional(text()),
      receiver_shop_id: optional(id()),
      apply_id: optional(id()),
    },
    answer(call) {
      const application = findApplication(call, call.params.apply_id)
      // Must run before checkAwaited: asking the providers can bring in the last payment and
      // settle the application, and the check has to see that.
      const begun = findBegun(call, application)
      checkAwaited(application)
      const items = readItems(call, call.params.goods)
      const offered = firstPurchaseSpecs(call)
      if (items.some(({ specId }) => !offered.includes(specId)))
        throw new Refusal(1, '该商品不能用于首次进货')
      // An address of the user's own is required only for delivery, and the number of pieces must
      // match exactly only where the condition sets one.
      const { pieces, isDelivered } = application.condition
      if (isDelivered && !me(call).addresses.some(({ addr_id }) => addr_id === call.params.addr_id))
        throw new Refusal(400, '请选择收货地址')
      if (pieces && sum(items, ({ count }) => count) !== pieces)
        throw new Refusal(1, `首次进货须为${pieces}件`)
      const total = sum(
        items,
        ({ specId, count }) => priceAtLevel(application.level, findSpec(call, specId).spec.price) * count,
      )
      if (begun) return changePurchase(call, begun, { items, total })
      const id = nextId(call)
      const purchase = {
        id,
        transNo: serialNumber(call, id),
        payerId: call.userId,
        application,
        items,
        total,
      }
      purchases(call).push(purchase)
      return offerPayment(call, purchase)
    },
  }),
  'POST /api/agent/stock/pay': endpoint({
    params: { payment: oneOf('wxpay'), transNo: text() },
    answer(call) {
      const purchase = purchases(call).find(({ transNo }) => transNo === call.params.transNo)
      // An unknown transNo and a purchase of another payer get the same answer.
      if (purchase?.payerId !== call.userId) throw new Refusal(404, '交易不存在')
      askProviders(call, purchase)
      return offerPayment(call, purchase)
    },
  }),
}
