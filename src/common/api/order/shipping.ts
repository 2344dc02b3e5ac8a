import type { Flag, Id } from '..'
import type { AddressRecord } from '../address'
import type { BoughtUnit } from '.'

declare module '..' {
  interface Calls {
    /** The parcels of an order or of an after-sale, or the one with this number. */
    'GET /api/order/logistics/list': {
      params: { order_id?: Id; service_id?: Id; no?: string }
      data: LogisticsParcel[]
    }
    'GET /api/multiple/delivery/record': { params: { orderId: Id }; data: DeliveryRecord[] }

    /** The order by which a seller hands one on: to the own superior, or as a "consignment" to the company. */
    'POST /api/order/new/preview': {
      params: { orderId: Id; type: string }
      data: TransferPreview
      changes: false
    }
    'POST /api/order/new/create': {
      params: {
        orderId: Id
        type: string
        payPassword: string
        /** None: the order's values stay. */
        orderProfile?: Record<string, string | number>
      }
    }
  }
}

export interface LogisticsParcel {
  /** The carrier; empty or "UNKNOWN" where it has no name. */
  name?: string
  no?: string
  /** The newest first. */
  list?: LogisticsEvent[] | null
}

interface LogisticsEvent {
  desc?: string
  time?: string
}

/** One shipment of an order that is delivered in parts. */
interface DeliveryRecord {
  /** The carrier, and the waybill's number. */
  name?: string
  no?: string
  time?: string
  goods?: TransferPreviewLine[] | null
}

/** Amounts are in fen. */
export interface TransferPreview {
  address?: AddressRecord | null
  goods?: TransferPreviewLine[] | null
  /** In words. */
  payment?: string
  bill?: { name?: string; tips?: string; sign?: string; amount?: number }[] | null
  amtTotal?: number
  relation?: { title?: string; orderNo?: string } | null
  /** The superior who receives a transfer. */
  parent?: { name?: string; phone?: string } | null
  /** Why it can't be submitted. */
  error?: { code?: number; msg?: string } | null
}

/** The keys that tell of the order's line may come in either case. */
export interface TransferPreviewLine {
  specId?: number
  specName?: string
  image?: string
  price?: number
  /** Why it can't be handed on. */
  unsupported?: string
  goodsName?: string
  num?: number
  marketType?: string
  isPresent?: number
  isCombined?: Flag
  saleUnitList?: BoughtUnit[] | null
}
