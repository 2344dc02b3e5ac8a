import type { Flag, Id, Paging } from '.'
import type { AddressRecord } from './address'

declare module './order' {
  interface OrderSettings {
    /** These types of after-sale aren't offered. */
    hideRefund?: Flag
    hideReturned?: Flag
    hideExchange?: Flag
  }
}

declare module '.' {
  interface Calls {
    'POST /api/after-sale/preview': {
      params: AfterSalePreviewBody
      data: AfterSalePreviewLine[]
      changes: false
    }
    'POST /api/after-sale/create': { params: AfterSaleBody; data: { id: number } }
    'GET /api/after-sale/detail': { params: { id: Id }; data: AfterSaleRecord }
    /** `tag`: 0 all, 1 under way, 2 completed, 3 cancelled. */
    'GET /api/after-sale/list': {
      params: Paging & { tag?: number; query?: string; orderId?: Id; orderItemId?: Id }
      data: AfterSaleRecord[]
    }
    'GET /api/after-sale/transfer': { params: { id: Id }; data: AfterSaleTransfer[] }
    'POST /api/after-sale/cancel': { params: { id: Id } }
    /** The buyer has sent the goods back. */
    'POST /api/after-sale/deliver': {
      params: { afterSaleId: Id; logisticsNo: string; logisticsCode: string; logisticsName: string }
    }
    /** The buyer has the exchanged goods. */
    'POST /api/after-sale/confirm': { params: { id: Id } }
    'GET /api/logistics/company/list': { data: LogisticsCompany[] }
    'GET /api/order/getRefundProgress': { params: { orderId: Id }; data: RefundProgress }
  }
}

/** "refund": money only. "returned": the goods go back for it. */
export type AfterSaleType = 'refund' | 'returned' | 'exchange'

export type AfterSaleState =
  | 'reviewing'
  | 'review_refused'
  | 'handling'
  | 'handle_refused'
  | 'returning'
  | 'exchanging'
  | 'refunding'
  | 'completed'
  | 'canceled'

interface AfterSalePreviewBody {
  orderId: Id
  type?: string
  /** "common": the first on its order. "again": `afterSaleId` after a refusal. "multi": a further one. */
  launchType?: string
  afterSaleId?: Id
  itemList?: AfterSaleChoice[]
}

export interface AfterSaleBody extends AfterSalePreviewBody {
  itemList: AfterSaleChoice[]
  /** 1 not received, 2 received. */
  goodsState?: number
  reason: string
  describe?: string
  phone: string
  images?: string[]
  /** Where exchanged goods go. */
  addressId?: Id
  /** Fen. */
  amtRefund: number
}

export interface AfterSaleChoice {
  orderItemId: number
  submitNum: number
  maxNum: number
  exchangeSpecId?: number
  exchangeNum?: number
}

interface ClaimedGoods {
  goodsId?: number
  shopId?: number
  goodsPic?: string
  goodsName?: string
  specName?: string
}

export interface AfterSalePreviewLine extends ClaimedGoods {
  orderItemId: number
  /** The fen that `previewNum` pieces may claim. */
  totalPrice?: number
  previewNum?: number
  maxNum?: number
  /** False: it can't be claimed, and `msg` says why. */
  isSupported?: Flag
  msg?: string
  /** Set for virtual goods. */
  orderCategory?: number | string
}

export interface AfterSaleLine extends ClaimedGoods {
  submitNum?: number
  exchangeSpecName?: string
  exchangeNum?: number
}

export type AfterSaleAddress = Partial<
  Pick<AddressRecord, 'name' | 'phone' | 'province' | 'city' | 'county' | 'detail'>
> & { addressId?: Id }

/** Amounts are in fen. */
export interface AfterSaleRecord {
  id: number
  afterSaleNo?: string
  orderId?: number
  type?: AfterSaleType
  state?: AfterSaleState
  /** "admin": the merchant has filed it. */
  applyFrom?: string
  /** Left of the present deadline. */
  expiredSecond?: number
  /** Of a further application on its order. */
  supportTypes?: AfterSaleType[] | null
  /** The newest first. */
  communications?: AfterSaleCommunication[] | null
  buyerLogisticsName?: string
  buyerLogisticsNo?: string
  sellerLogisticsName?: string
  sellerLogisticsNo?: string
  /** The channel of the refund. */
  payment?: string
  amtApplyRefund?: number
  amtRefund?: number
  reason?: string
  describe?: string
  extPic?: string[] | null
  goodsState?: number
  createTime?: string
  updateTime?: string
  /** A short label. */
  secondGrade?: string
  /** Its order was passed on, and there are records of that. */
  transfer?: Flag
  addressId?: Id
  address?: AfterSaleAddress | null
  items?: AfterSaleLine[] | null
  /** A dealer may not act on it. */
  banOperate?: Flag
  /** Without it nobody may. */
  goodsDeliverState?: Flag
}

export interface AfterSaleCommunication {
  who?: 'seller' | 'buyer' | 'system'
  createTime?: string
  stateStr?: string
  /** Of a refusal, the first is its reason; of an approved return, they are the address to send it to. */
  details?: { title?: string; str?: string }[] | null
  extPic?: string[] | null
}

/** The request as it stands with somebody to whom its order was passed on. */
interface AfterSaleTransfer extends Pick<AfterSaleRecord, 'afterSaleNo' | 'state' | 'createTime'> {
  orderNo?: string
  handlerName?: string
}

export interface LogisticsCompany {
  code: string
  name: string
}

/** Of an order that was cancelled after it was paid. */
export interface RefundProgress {
  orderId?: number
  orderType?: string
  amtRefunded?: number
  /** Of who cancelled it. */
  avatar?: string
  nickname?: string
  reason?: string
  cancelTime?: string
  /** 5 refunding, 6 refunded, 0 failed. */
  state?: number
  actualTime?: string
}
