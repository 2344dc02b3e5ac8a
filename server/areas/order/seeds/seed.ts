import type { Channel } from '@/common/api/pay'
import type { Delivery, LineNotes, Order, OrderDraft, OrderNotes, OrderState } from '../../../model/orders'
import type { Sample } from '../../../tenants/catalogue/samples'
import type { Place } from '../../../world'

/** An order with a past. People and shops are named by their last digit. */
export interface Seed
  extends Pick<OrderDraft, 'kind' | 'poolId' | 'discount' | 'remark' | 'isOnCredit' | 'payee'> {
  /** How far it has come. */
  state: OrderState
  /** None: the main user. */
  buyer?: number
  /** None: the shop of the user who has one. */
  shop?: number
  /** None: by express. */
  way?: Delivery['way']
  /** The goods of its one line. A company that lacks it has no such order. */
  sample?: Sample
  /** One entry a line; none: two plain lines. */
  lines?: (LineNotes & { count?: number; remark?: string })[]
  /** None: WeChat Pay. On an unpaid order: the attempt that waits. */
  channel?: Channel
  /** The fen that the buyer's balance has paid, beside the channel. */
  fromBalance?: number
  /** How long ago it was placed; none: as is usual for its state. */
  age?: number
  notes?: OrderNotes
  /** Who has served the buyer at the till. */
  guides?: number[]
  /** What else has happened to it. */
  also?(place: Place, order: Order): void
}

/** By their numbers: the id of an order is its company's, times 100, plus that. */
export type Seeds = Record<number, Seed>

export const seedId = ({ tenant }: Place, number: number) => tenant.companyId * 100 + number
