import type { CodeMove } from '.'

declare module '..' {
  interface Calls {
    'GET /api/securityCode/antiFake/goods/info': { params: { codeValue: string }; data: CodedGoods }
    /** Fails with 51706 when the key is wrong. */
    'GET /api/securityCode/antiFake/bySecret': {
      params: { codeValue: string; secretCode: string }
      data: Verification
    }
    'GET /api/securityCode/delivery/record/detail': {
      params: { codeValue: string }
      data: DeliveryRecord | null
    }
  }
}

export interface CodedGoods {
  /** The code has a secret key to verify. */
  result?: boolean
  brand_img?: string
  pic_origin?: string
  goods_name?: string
  company_name?: string
}

export interface Verification {
  company_name?: string
  /** How often it has been queried, this time included. */
  request_time?: number
  sn?: string
  goods_name?: string
  pic_middle?: string
}

export interface DeliveryRecord {
  qrCode?: string
  codeType?: string
  snCode?: string
  goods?: { pic?: string; goodsName?: string } | null
  companyName?: string
  childCode?: { type?: string; sn?: { codeImg?: string; sn: string; codeValue: string }[] | null }[] | null
  circulation?: CirculationRecord[] | null
}

/** One hop from a sender, `delivery`, to a receiver. */
export interface CirculationRecord {
  orderNo?: string
  logistics?: CodeMove
  /** The type of the company at the time. */
  appPurpose?: string
  delivery?: string
  deliveryLevel?: string
  deliveryAvatar?: string
  deliverTime?: string
  receiver?: string
  receiverLevel?: string
  receiverAvatar?: string
  receiverTime?: string
  /** 3 shipped, 4 received. */
  orderState?: number
}
