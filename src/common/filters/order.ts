/**
 * Words the state, type and invoice of an order for display. getOrderStateDesc chooses by
 * order_state and passes failed, placed and delivered orders to helpers that read further fields.
 * A placed order goes on to paid once its pay_state is 3.
 */
type Code = number | string | null

/** What an order's state text depends on. */
export interface OrderStanding {
  order_state?: number
  order_type?: string
  pay_state?: Code
  fail_type?: Code
  /** The state of the resale in a group with resale. */
  resale_state?: Code
  logistics_type?: string
  post_sale?: { switch?: Code; state?: string } | null
}

/**
 * The keys are numbers and a Map compares without conversion, so a state that arrives as the text
 * '1' finds no name.
 */
const INVOICE_STATES = new Map([
  [0, '申请中'],
  [1, '已出票'],
  [2, '开票失败'],
])

const ORDER_TYPES = new Map([
  ['purchase', '进货单'],
  ['reserve', '云仓备货单'],
  ['agent', '云仓提货单'],
  ['transfer', '转单'],
  ['common', '普通单'],
])

/** Order types whose payment the superior or the company confirms. */
const CONFIRMED_TYPES = ['reserve', 'purchase', 'agent']

/**
 * The keys are texts because paid looks them up through String(), which lets 0 and '0' both find
 * 待成团.
 */
const RESALE_STATES = new Map([
  ['0', '待成团'],
  ['1', '待转售'],
  ['2', '转售中'],
])

const POST_SALE_STATES = new Map([
  ['handler_refused', '已拒绝'],
  ['handle_refused', '已拒绝'],
  ['canceled', '已取消'],
  ['reviewing', '售后审核中'],
  ['review_refused', '审核未通过'],
  ['returning', '退货中'],
  ['exchanging', '换货中'],
  ['refunding', '退款中'],
  ['completed', '已完成'],
])

export function getInvoice(state: number): string {
  return INVOICE_STATES.get(state) ?? ''
}

export function getOrderTypeName(type?: string | null): string {
  return ORDER_TYPES.get(type ?? '') ?? '--'
}

export function getOrderStateDesc(order?: OrderStanding | null): string {
  if (!order) return ''
  // The cases compare strictly: an order_state of '1' ends at 未定义, while pay_state, fail_type and
  // switch are converted first.
  switch (order.order_state) {
    case -2:
      return '超时未支付'
    case -1:
      return failed(order)
    case 0:
      return '已取消'
    case 1:
      return placed(order)
    case 2:
      return waitingForDelivery(order)
    case 3:
      return '待收货'
    case 4:
      return delivered(order)
    default:
      return '未定义'
  }
}

function failed({ order_type, fail_type }: OrderStanding) {
  if (order_type === 'crowd') return '参与失败'
  if (order_type === 'over_group' && Number(fail_type) === 2) return '没拼中'
  return order_type === 'group' || order_type === 'over_group' ? '拼团失败' : '下单失败'
}

function placed(order: OrderStanding) {
  if (order.order_type === 'transfer') return '待确认'
  // A missing pay_state becomes 0 or NaN and takes the default, so the order reads as waiting for
  // delivery or pickup.
  switch (Number(order.pay_state)) {
    case 1:
      return '待支付'
    case 2:
      return '支付中'
    case 3:
      return paid(order)
    default:
      return waitingForDelivery(order)
  }
}

function paid({ order_type = '', resale_state }: OrderStanding) {
  if (CONFIRMED_TYPES.includes(order_type)) return '待确认'
  if (order_type === 'crowd') return '参与成功'
  if (order_type === 'group') return '待成团'
  if (order_type === 'over_group') return RESALE_STATES.get(String(resale_state)) ?? ''
  return '已支付'
}

function waitingForDelivery({ logistics_type }: OrderStanding) {
  return logistics_type === 'selfTake' ? '待提货' : '待发货'
}

function delivered({ post_sale }: OrderStanding) {
  // Without a post_sale the switch becomes NaN, which isn't 2 either, so the order counts as
  // completed.
  if (Number(post_sale?.switch) !== 2) return '已完成'
  return POST_SALE_STATES.get(post_sale?.state ?? '') ?? ''
}
