import type { Flag, Id, Paging } from '.'

declare module '.' {
  interface Calls {
    /** The spec that bears a bar code. */
    'GET /api/goods/override/spec/detail': { params: { sku: string; shopId?: Id }; data: BarCodeSpec }
    'GET /api/order/config': { data: { supportCreditSale?: Flag }; atWork: true }
    'GET /api/vip/list': { params: Paging & { phone?: string }; data: PosMember[]; atWork: true }
    'POST /api/shop/pos/collection/records': {
      params: Paging & CollectionQuery
      data: { count?: number; amtTotal?: number; collectRecords?: CollectRecord[] | null }
      changes: false
      atWork: true
    }
  }
}

declare module './checkout' {
  /** These belong to the type "shop_pos". */
  interface OrderBody {
    guider_ids?: Id[]
    /** The fen that are waived; null: what was typed is no number. */
    small_change_discount?: number | null
    vip_user_id?: Id
    vip_user_name?: string
  }
}

export interface BarCodeSpec {
  specId: number
  goodsId: number
  shopId?: number
  /** In fen. */
  commonPrice?: number
  specName?: string
  goodsName?: string
  stockDto?: { nAvailable?: number } | null
  goodsImageDto?: { picThumbUrl?: string }[] | null
}

export interface PosMember {
  userId: number
  vipName?: string
  avatar?: string
  phone?: string
}

/** How money was taken outside the app. */
export type OfflineMark = 'cash' | 'selfWxPay' | 'selfAliPay' | 'selfPosPay'

/** Times read "2025-03-08 09:05:00"; the end is left out. */
export interface CollectionQuery {
  beginTime: string
  endTime: string
  collectUserId?: Id
  offlinePaymentType?: OfflineMark
}

export interface CollectRecord {
  orderId: number
  orderNo?: string
  payerAvatar?: string
  /** In fen. */
  payAmt?: number
  collectNickName?: string
  offlinePaymentType?: string
  /** "2025-03-08 09:05:00" */
  payTime?: string
}
