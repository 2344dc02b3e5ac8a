/*
 * Types the calls that page through card orders, page through the items of one order by its
 * `orderId`, and send a batch of write-off lines that refer back to those items.
 */
import type { Id, Paging } from '..'

declare module '..' {
  interface Calls {
    'GET /api/card/order/list': { params: Paging; data: CardItemOrder[] }
    'GET /api/cardItem/list': { params: Paging & { orderId: Id }; data: CardItem[] }
    'POST /api/cardItem/verification': { params: { items: WriteOffLine[] } }
  }
}

/** So many uses of a service. */
export interface CardItem {
  cardItemId: Id
  /** Its holder. */
  userId: Id
  goodsPic?: string
  goodsCombinedName?: string
  specName?: string
  totalNum?: number
  useNum?: number
  availableNum?: number
}

export interface CardItemOrder {
  orderId: Id
  orderNo?: string
  shopName?: string
  /**
   * Can be null or missing as well as empty, so check before looping.
   */
  cardServiceItems?: CardItem[] | null
}

/**
 * Repeats the `cardItemId` and `userId` of a `CardItem`, since one batch may hold several items.
 */
export interface WriteOffLine {
  cardItemId: Id
  num: number
  userId: Id
}
