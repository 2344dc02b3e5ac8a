import type { Id } from '@/common/api'
import type { InvoiceOrder, InvoiceRecord, InvoiceRequestForm } from '@/common/api/invoice'
import {
  type Area,
  endpoint,
  id,
  json,
  listOf,
  number,
  oneOf,
  optional,
  paged,
  paging,
  Refusal,
  type Rule,
} from '../../endpoint'
import { sum, yuanText } from '../../model/amounts'
import { DAY, now, timeText } from '../../model/clock'
import { findGoods } from '../../model/goods'
import { nextId } from '../../model/ids'
import { isPaid, type Order, orders } from '../../model/orders'
import type { Shopper } from '../../model/purchases'
import { findShop } from '../../model/shops'
import { worldOpened } from '../../model/signal'
import { errandsWanted } from '../../providers'
import { memory } from '../../world'
import { SAMPLE_TITLE, titleRules } from './titles'

const [APPLYING, ISSUED, FAILED] = [0, 1, 2]
const FAIL_REASON = '纳税人识别号与抬头名称不符，请核对后重新申请'

const invoices = memory((): { userId: number; orderIds: Id[]; record: InvoiceRecord }[] => [])

const recordsOf = (user: Shopper) =>
  invoices(user).flatMap(({ userId, record }) => (userId === user.userId ? record : []))

/** A shop other than the head shop invoices its orders itself. */
function toInvoiceOrder(user: Shopper, order: Order): InvoiceOrder {
  const shop = findShop(user, order.shopId)
  return {
    order_id: order.id,
    order_no: order.no,
    t_created: timeText(order.placedTime),
    amt_invoice: order.total - order.freight - order.refunded,
    items: order.lines.map(({ picture }) => ({ img: { pic_thumb: picture } })),
    ...(shop === findShop(user)
      ? { is_independ_invoice: 0 }
      : { is_independ_invoice: 1, supplier_id: shop.shop_id, supplier_name: shop.name }),
  }
}

/** A request that has failed frees its orders. */
function invoiceable(user: Shopper): InvoiceOrder[] {
  const taken = new Set(
    invoices(user).flatMap(({ record, orderIds }) => (record.state === FAILED ? [] : orderIds)),
  )
  return orders(user)
    .filter((order) => order.buyerId === user.userId && order.state === 'completed' && isPaid(user, order))
    .filter((order) => !taken.has(order.id) && order.placedTime > now(user) - 365 * DAY)
    .filter(({ lines }) => !lines.some(({ goodsId }) => findGoods(user, goodsId).imported))
    .sort((a, b) => b.placedTime - a.placedTime)
    .map((order) => toInvoiceOrder(user, order))
    .filter(({ amt_invoice }) => amt_invoice > 0)
}

function checkOrders(user: Shopper, ids: Id[], claimed?: { amount: number; issuer: number }) {
  const chosen = invoiceable(user).filter(({ order_id }) => ids.map(Number).includes(Number(order_id)))
  if (!ids.length) throw new Refusal(400, '请先选择订单')
  if (chosen.length !== ids.length) throw new Refusal(1, '部分订单已开票或不可开票，请刷新后重试')
  const isOneIssuer = new Set(chosen.map(({ supplier_id }) => supplier_id)).size === 1
  if (!isOneIssuer || (claimed && claimed.issuer !== chosen[0]?.is_independ_invoice))
    throw new Refusal(1, '不同开票方的订单不能合并开票')
  const amount = sum(chosen, ({ amt_invoice }) => amt_invoice)
  if (claimed && claimed.amount !== amount) throw new Refusal(1, '开票金额有变化，请刷新后重试')
  return { orderIds: chosen.map(({ order_id }) => order_id), amount }
}

function request(
  user: Shopper,
  form: InvoiceRequestForm,
  { orderIds, amount }: ReturnType<typeof checkOrders>,
) {
  const { title_type, company, email } = form
  const identifier = title_type === 'company' ? form.identifier : ''
  if (identifier === undefined) throw new Refusal(400, '请输入纳税人识别号')
  const made = { invoice_id: nextId(user), created_at: timeText(now(user)), state: APPLYING }
  const record = { ...made, title_type, company, identifier, email, amt_invoice: amount }
  invoices(user).unshift({ userId: user.userId, orderIds, record })
}

errandsWanted.listen((place, errands) => {
  for (const { record } of invoices(place)) {
    if (record.state !== APPLYING) continue
    errands.push({
      id: Number(record.invoice_id),
      title: `开票申请 · ${record.company} ${yuanText(record.amt_invoice)}`,
      orderIds: [],
      choices: { issued: '开具发票', failed: '开票失败' },
      end: (outcome) =>
        Object.assign(
          record,
          outcome === 'issued' ? { state: ISSUED } : { state: FAILED, fail_reason: FAIL_REASON },
        ),
    })
  }
})

// Of orders from before those that the model holds.
worldOpened.listen((place) => {
  const past = [
    { invoice_id: 2, amt_invoice: 35_990, state: FAILED, fail_reason: FAIL_REASON },
    { invoice_id: 1, amt_invoice: 128_600, state: ISSUED },
  ]
  for (const [at, one] of past.entries()) {
    const record = { ...SAMPLE_TITLE, ...one, created_at: timeText(now(place) - (380 + at * 20) * DAY) }
    invoices(place).push({ userId: place.tenant.companyId + 1, orderIds: [], record })
  }
})

const formRules = {
  ...titleRules,
  identifier: optional(titleRules.identifier),
  title_type: oneOf('company', 'personal'),
  invoice_type: oneOf('电子发票'),
}

/** However a form body has written the list. */
const idList: Rule<string[]> = { read: (value) => String(value ?? '').match(/\d+/g) ?? [] }

export const endpoints: Area = {
  'GET /api/invoice/list': endpoint({ answer: (call) => invoiceable(call) }),
  'POST /api/invoice/create/check': endpoint({
    params: {
      isIndependInvoice: id(),
      amtInvoice: number(1),
      list: listOf(json<{ orderId: Id; tCreated: string }>()),
    },
    answer(call) {
      const { list, amtInvoice: amount, isIndependInvoice: issuer } = call.params
      const ids = list.map(({ orderId }) => orderId)
      checkOrders(call, ids, { amount, issuer })
    },
  }),
  'POST /api/invoice/new/create': endpoint({
    params: {
      ...formRules,
      amt_invoice: number(1),
      is_independ_invoice: id(),
      list: listOf(json<Pick<InvoiceOrder, 'order_id' | 'order_no' | 't_created'> & { supplier_id: Id }>()),
    },
    answer(call) {
      const { list, amt_invoice: amount, is_independ_invoice: issuer } = call.params
      const ids = list.map(({ order_id }) => order_id)
      request(call, call.params, checkOrders(call, ids, { amount, issuer }))
    },
  }),
  'POST /api/invoice/create': endpoint({
    params: { ...formRules, order_ids: idList },
    answer: (call) => request(call, call.params, checkOrders(call, call.params.order_ids)),
  }),
  'GET /api/invoice/record': endpoint({
    params: paging,
    answer: (call) => paged(recordsOf(call), call.params),
  }),
  'GET /api/invoice/detail': endpoint({
    params: { invoice_id: id() },
    answer(call) {
      const found = recordsOf(call).find(({ invoice_id }) => invoice_id === call.params.invoice_id)
      if (!found) throw new Refusal(404, '发票不存在')
      return found
    },
  }),
}
