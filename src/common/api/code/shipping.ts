import type { Id } from '..'
import type { CodeCheck, CodeOfSpec, ScannedCode } from '.'

declare module '..' {
  interface Calls {
    'POST /api/order/waybill/input': { params: Waybill }
    /** Binds codes to an order's shipment. The path is spelt so. */
    'POST /api/securityCode/dstribution/logistics': { params: CodeLogisticsRequest }

    /** The order of an express number. */
    'GET /api/logistics/transform/orderId': { params: { logisticsNo: string }; data: Id }
    'GET /api/logistics/order/detail': { params: { orderId: Id }; data: LogisticsOrder }
    'POST /api/admin/order/agent/confirm': { params: { orderId: Id } }
    'GET /api/logistics/express': { params: { orderId: Id }; data: { logisticsCode?: string } }
    'POST /api/logistics/scanning/spec/check': {
      params: CodeCheck & { orderId: Id; scannedSpecList: { specId: Id; scanAccumulatedGoodsNum: number }[] }
      data: ScannedCode
      changes: false
    }
    'POST /api/logistics/deliver/confirm': {
      params: { orderId: Id; logisticsNo: string; logisticsCode: string; codeIds: CodeOfSpec[] }
    }
  }
}

interface Waybill {
  order_id: Id
  logistics_type: 'express' | 'offlineDelivery'
  codeIds: Id[]
  sellerUserId?: Id
  /** 1: a binding of codes follows. */
  scan: 0 | 1
  /** The express number and the courier's code. */
  number?: string
  code?: string
}

export interface CodeLogisticsRequest {
  orderId: Id
  isTransfer: 0 | 1
  compatible: { specId: string; codeId: Id[] }[]
  /** These three only from the till. The buyer is empty where it knows no member. */
  logisticsType?: 'pos'
  buyerUserId?: Id
  buyerName?: string
}

interface LogisticsOrder {
  orderNo?: string
  orderState?: number
  /** Name, phone and address of who gets it. */
  receiver?: { name?: string; phone?: string; address?: string } | null
  /** Only the lines that need codes. */
  items?: LogisticsLine[] | null
}

interface LogisticsLine {
  specId: number
  goodsName?: string
  specName?: string
  num?: number
  /** The word for a piece, as "件". */
  specNumName?: string
  img?: { picThumb?: string } | null
}
