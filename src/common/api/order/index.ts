import type { Flag, Id } from '..'
import type { AddressRecord } from '../address'
import type { GoodsPicture } from '../goods'
import type { Channel } from '../pay'

declare module '../home' {
  interface MineConfig {
    order?: OrderSettings
  }
}

/** @public Other areas add their own switches. */
export interface OrderSettings {
  /** Orders are shipped in several parts. */
  multiDelivery?: Flag
  /** The list of the members' orders leads to the distribution scan. */
  showFenScan?: Flag
  /** The cards of a team's orders don't tell who has invited the orderer. */
  hideInvitor?: Flag
  /** Asked before a receipt is confirmed. */
  comfirmOrderTip?: string
  /** The levels that can't pass an order on to their superior. */
  hideTransferBtnLevel?: number[]
  /** What the remark of a line is called, its placeholder, and the remarks to choose from. */
  assemblyMethods?: { title?: string; ph?: string; arr?: string[] }
}

/**
 * "over_group": a group with resale. For dealers, "purchase" goes into local stock and "reserve" into cloud stock,
 * "agent" picks cloud stock up, and "transfer" is an order passed on to the superior.
 */
export type OrderType =
  'common' | 'group' | 'over_group' | 'crowd' | 'reserve' | 'purchase' | 'agent' | 'transfer'

/** An order as its detail and the lists give it. Amounts are in fen; times are texts, unless they say otherwise. */
export interface OrderRecord
  extends OrderAmounts,
    OrderDelivery,
    OrderActivity,
    OrderRights,
    OrderListFields {
  order_id: number
  order_no?: string
  order_type?: OrderType
  /** -2 not paid in time, -1 failed, 0 cancelled, 1 placed, 2 to ship or to pick up, 3 shipped, 4 completed. */
  order_state?: number
  /** 1 unpaid, 2 paying, 3 paid; above 3 a refund has begun. */
  pay_state?: number
  pay_state_text?: string
  /** Seconds left to pay. */
  pay_expire?: number
  /** 4 and 5: a sale at a shop's till. 2 and 6: the buyer can't act on it. */
  order_source?: number
  order_source_str?: string
  t_created?: string
  items?: OrderLine[] | null
  remark?: string
  /** The values of the extension fields, by their names. */
  order_profile?: Record<string, string | number | null> | null
  policy_id?: number
  policy_name?: string
  shop?: OrderShop | null
  /** The viewer; `is_seller`: acts as its seller or superior. */
  user?: { is_seller?: Flag } | null
  orderer?: { name?: string; phone?: string; shop_name?: string } | null
  /** Of a sale at the till: the shopping guides, and who took the money when. */
  guiders?: { name?: string }[] | null
  collect_nick_name?: string
  collect_time?: string
  /** Another order that belongs with it. */
  relation?: { title?: string; orderNo?: string } | null
  /** `switch` 2: the state of its after-sale stands for that of the completed order. */
  post_sale?: { switch?: number; state?: string } | null
  /** 0 not reviewed, 1 a follow-up is possible, 2 no further review. */
  remark_state?: number
  /** Its combined lines are the items of a store card. */
  is_card_order?: Flag
  /** A web page to show once it is paid. */
  free_map?: { redirect_url?: string } | null
  /** It is being modified. */
  cancel_agent_split?: Flag
}

export interface OrderAmounts {
  amt_total?: number
  amt_goods?: number
  amt_logistics?: number
  amt_discount?: number
  /** The total on which a seller's discount is based. */
  amt_after_discount?: number
  /** What is available in the order's pool. */
  account_amt_available?: number
  /** Signed. With entries it stands in place of goods, freight and discount. */
  bill?: { name?: string; amount?: number }[] | null
  /** The codes of the way to pay, and its channel; "unionPay" for several. */
  payment?: string
  payment_detail?: string
  payment_process_type?: Channel | 'unionPay'
  /** The parts of a combined payment. */
  union_pay_results?: { payTypeRemark?: string; amount?: number }[] | null
  /** The pictures of the voucher. */
  pay_order?: { value: string }[] | null
}

export interface OrderDelivery {
  address?: AddressRecord | null
  /** "store": in the same city, by the shop. "offlineDelivery": by the seller, without a carrier. */
  logistics_type?: 'express' | 'selfTake' | 'store' | 'offlineDelivery' | 'none'
  logistics?: OrderLogistics | null
  intra_city?: { courier?: OrderCourier | null; deliver_time?: string } | null
  self_take?: { consumption_code?: string; reserved_phone?: string; pick_up_time?: string } | null
  virtual?: { consumption_code?: string; addr?: { phone?: string } | null } | null
  /** Where it is picked up. */
  shop_address?: Partial<Pick<AddressRecord, PlacePart | 'latitude' | 'longitude'>> | null
  /** 0: no delivery is left open. */
  multiple_deliver_state?: number
  /** The shop whose stock the goods enter on receipt. */
  in_stock_shop_name?: string
  /** 1: security codes are bound to its shipment. */
  is_binded?: Flag
}

type PlacePart = 'province' | 'city' | 'county' | 'detail'

export interface OrderShop extends Partial<Pick<AddressRecord, PlacePart>> {
  shop_id?: number
  name?: string
  phone?: string
  /** The buyer may switch to it. */
  allow_cross?: Flag
}

interface OrderLogistics {
  type?: 'express' | 'none'
  /** The waybill's number, and the carrier. */
  no?: string
  name?: string
  /** The latest trace. */
  msg?: string
  time?: string
  /** The carrier's code of the state. */
  state?: number
  /** The parcels. */
  list?: { no?: string; name?: string }[] | null
}

interface OrderCourier {
  name?: string
  phone?: string
  /** "dada": the delivery service; anything else is staff. */
  type?: string
  confirm_time?: string
  pick_up_time?: string
  delivered_time?: string
  cancel_time?: string
}

export interface OrderActivity {
  group?: { group_id?: number; og_id?: number } | null
  /** The team in which it is now: it may have tried others before. */
  over_group?: { market_id?: number; og_id?: number } | null
  /** `support_type` "all": supported with the full price. */
  crowd?: { crowd_id?: number; support_type?: string } | null
  /** 0 waits for its group, 1 may be resold, 2 is being resold. */
  resale_state?: number
  /** 2: it was not drawn. */
  fail_type?: number
  /** Seconds until an order that isn't resold is shipped. */
  t_last_deliver?: number
}

/** What the server lets the viewer do. */
export interface OrderRights {
  /** "hide": no cancelling. "show": `popup_tips` is shown instead. */
  cancel?: { status?: string; popup_tips?: string } | null
  /** Counts without `cancel`. */
  cancelable?: Flag
  /** Cancelling it cancels the orders that were split off with it. */
  un_support_and_logistics?: Flag
  /** One may be asked for now. It doesn't tell that there is one. */
  has_after_sale?: Flag
  ban_transfer?: Flag
  has_transferred?: Flag
  can_write_off?: Flag
  can_confirm_delivery?: Flag
  can_assign_courier?: Flag
  can_confirm_delivered?: Flag
  can_cancel_delivery?: Flag
  /** The company can ship it for the seller; it has been asked to. */
  consignable?: Flag
  consigned?: Flag
  /** It can be shipped from the cloud warehouse; from local stock. */
  cw_deliverable?: Flag
  deliverable?: Flag
  show_order_discount?: Flag
}

/** Only the lists need these. */
export interface OrderListFields {
  /** The orderer, in the lists of a team. */
  member_user_id?: number
  avatar?: string
  username?: string
  invitor_avatar?: string
  invitor_name?: string
  invitor_username?: string
  /** What the viewer earns by it. */
  amt_total_profit?: number
  /** Pieces shipped so far. */
  partial_send_goods_total?: number
  /** Write-offs used and granted. */
  verication_use_num?: number
  verication_total_num?: number
  order_partial_cancel_str?: string
}

/** What a line and a part of a combination have in common. */
export interface OrderLineBase {
  id: number
  order_id?: number
  goods_name?: string
  spec_name?: string
  img?: GoodsPicture | null
  /** Of one piece, in fen. */
  price?: number
  num?: number
  /** Pieces cancelled, and shipped so far. */
  order_partial_cancel_num?: number
  partial_send_goods_num?: number
  /** Its open after-sale. */
  service_id?: Id | null
}

interface OrderLinePart extends OrderLineBase {
  /** Uses granted, and written off. */
  total_num?: number
  use_num?: number
}

export interface OrderLine extends OrderLineBase {
  goods_id: number
  spec_id: number
  shop_id?: number
  market_type?: string
  /** When a pre-sale ships: 1 on `deliver_time`, 2 within `deliver_days`, else after them. */
  deliver_type?: number
  /** Unix seconds, milliseconds or a text. */
  deliver_time?: number | string
  deliver_days?: number
  /** 2: the days count from the payment of the balance. */
  pay_tern?: number
  /** 1 a present, 2 an add-on at a special price. */
  is_present?: number
  is_combined?: Flag
  child_order_item_list?: OrderLinePart[] | null
  sale_unit_list?: BoughtUnit[] | null
  remark?: string
  /** After-sales are possible for it. */
  is_supported?: Flag
  goods_type?: string
  /** 2 a course, 3 an item of a card, 4 a ticket of a live. */
  virtual_type?: number
  /** "bonded_area", "hongkong" or "oversea" for goods that cross the border. */
  goods_trade_type?: string
  goods_state?: number
  payments?: string[] | null
  /** 1: it is shipped by scanning its security codes. */
  delivery_need_scan?: Flag
  /** The unit after its counts. */
  spec_num_name?: string
}

export interface BoughtUnit {
  num?: number
  unit?: string
  /** The unit in which the line's `num` counts. */
  convert_unit?: string
}
