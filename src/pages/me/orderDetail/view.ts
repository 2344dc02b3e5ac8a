import { isReadOnly } from '@/areas/order/rules'
import { isOffline } from '@/areas/pay/ways'
import type { CompanyType, MineConfig } from '@/common/api/home'
import type { OrderRecord } from '@/common/api/order'

export type Role = 'buyer' | 'seller' | 'superior'

/** An order, with all that the rules ask about who looks at it. */
export interface OrderView {
  order: OrderRecord
  /** The id as the address gave it. */
  orderId: string
  /** The list or page that the viewer came from. */
  whose: string
  mine: MineConfig
  companyType?: CompanyType | ''
  /** The viewer's level; none until it is known. */
  level?: number
  isWxwork?: boolean
  isDvBo?: boolean
}

/** The side from which each context looks at an order. The others only look. */
const SIDES = new Map<string, Role>([
  ['me', 'buyer'],
  ['group', 'buyer'],
  ['crowd', 'buyer'],
  ['overgroup', 'buyer'],
  ['resale', 'buyer'],
  ['next', 'superior'],
  ['transfer', 'superior'],
  ['seller', 'seller'],
  ['delivery', 'seller'],
])

export function roleOf({ order, whose, isWxwork }: OrderView): Role | undefined {
  const side = SIDES.get(whose)
  if (side === 'buyer') return isReadOnly(order) ? undefined : side
  if (!side || (side === 'seller' && isWxwork)) return undefined
  return order.user?.is_seller ? side : 'buyer'
}

/** An inviter learns what a member has bought, but neither where it goes nor what the shop was told. */
export const seesReceiver = ({ whose }: OrderView) => whose !== 'other'

type Context = Pick<OrderView, 'whose' | 'mine'>

/** The contexts in which dealers see their stock orders. */
export const isChannelContext = (whose: string) => ['me', 'next', 'transfer'].includes(whose)

export const showPolicy = ({ whose, mine }: Context) => isChannelContext(whose) && !!mine.warehouse?.hasPolicy

export const hasVirtualType = ({ items }: OrderRecord, type: number) =>
  !!items?.some(({ virtual_type }) => virtual_type === type)

export const COURSE = 2
export const LIVE_TICKET = 4

/** Seconds until a paid order that isn't resold is shipped. */
export const secondsToShip = ({ over_group, pay_state = 0, t_last_deliver = 0 }: OrderRecord) =>
  over_group && pay_state >= 3 ? Math.max(t_last_deliver, 0) : 0

/** A sale on credit, still to be paid: a payment may have been begun, but not by handing the money over. */
export function creditPay(order: OrderRecord) {
  const { pay_state, order_state, can_write_off } = order
  const isDue = pay_state === 1 || (pay_state === 2 && !isOffline(order))
  return isDue && (order_state === 4 || (order_state === 3 && !!can_write_off))
}

/** The code against which virtual goods or a pick-up are handed over. */
export function tradeOf({ virtual, self_take }: OrderRecord) {
  if (virtual) return { code: virtual.consumption_code, phone: virtual.addr?.phone }
  return self_take ? { code: self_take.consumption_code, phone: self_take.reserved_phone } : undefined
}
