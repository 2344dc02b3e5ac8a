import type { RequestOptions } from '@/common/ajax/types'
import type { CallName, DataOf, Id, ParamsOf, PathOf } from '@/common/api'
import type { BuyUnit } from '@/common/api/cart'
import type { OrderRecord } from '@/common/api/order'
import type {
  Channel,
  PaidOrder,
  PayAnswer,
  PayParams,
  PayWayEntry,
  QuickCard,
  WaysQuery,
} from '@/common/api/pay'

// Every amount here is in fen.

/** How requests name a way, and the channel that pays it. */
export interface WayCodes {
  payment: string
  paymentDetail: string
  paymentProcessType?: Channel
}

/** A way as the order sheet holds it. */
export interface PayWay extends Omit<PayWayEntry, keyof WayCodes>, WayCodes {
  /** `rawName` with `tip`. */
  name: string
  rawName: string
  tip: string
  /** What a balance holds. Null: an outside way, which can pay any amount. */
  yu: number | null
}

export interface UnionPayShare extends WayCodes {
  name: string
  bindCardInfo?: QuickCard | null
  amount: number
}

/** The way or combination that is chosen. Without `payment`: online, but no way yet. */
export interface ChosenPayment extends Partial<PayWay> {
  name: string
  unionPayResults?: UnionPayShare[]
}

/** What the order sheet is to pay. */
export interface Payable extends Pick<PaidOrder, 'group' | 'over_group'> {
  amt_total: number
  amt_logistics?: number
  n_split_order?: number
  orderList?: readonly PayableLine[]
}

export interface PayableLine {
  goods_id?: Id
  goods_name?: string
  goods_state?: unknown
  payments?: unknown
  shop_id?: Id
  spec_id?: Id
  spec_name?: string
  price?: number
  num?: number
  buy_unit?: BuyUnit | null
  spec?: { spec_name?: string; price?: number } | null
}

export interface WaysRequest {
  url: '/api/user/pay' | '/api/policy/pay' | '/api/policy/gift/pay' | '/api/config/pay/new'
  obj?: WaysQuery
  cfg?: RequestOptions
  /** The channel to preselect. */
  pt?: OrderRecord['payment_process_type']
}

/** Whether the user has agreed to such a total. */
export type IsAgreed = (total: number) => boolean

type PayingCall<C = CallName> = C extends `POST ${string}`
  ? 'errmsg_pay' extends keyof DataOf<C>
    ? C
    : never
  : never

/** A call that answers with a `PayAnswer`. The sheet adds the `PayParams` to its `data`. */
export type PayRequest<C = PayingCall> = C extends unknown
  ? {
      url: PathOf<C>
      data: ParamsOf<C>
      cfg: RequestOptions
      /** The payment is confirmed by this transaction, not by an order. */
      transId?: Id
      /** Asked right before it is sent: whether it goes at the price of now. */
      mayGo?(isAgreed: IsAgreed): Promise<boolean>
    }
  : never

/** A row of the business sheet: each bank card is one, and so is the entry that adds a card. */
export interface BusinessWay extends WayCodes {
  name: string
  isAddCard: boolean
  bindCardInfo: QuickCard | null
  amtAvailable?: number
}

/** Hours, minutes and seconds, as they are written. */
export type TimeLeft = Partial<Record<'h' | 'm' | 's', string | number>>

/** What the app hands to the mini program's pay page. */
export interface MiniPayment extends PayParams, Pick<PayAnswer, 'order_id' | 'group'> {
  goods_name?: string
  num?: number
  /** Yuan, unlike all others. */
  total?: number
}
