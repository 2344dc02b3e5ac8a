import type { Paging } from '..'
import type { OrderRecord } from '.'

declare module '..' {
  interface Calls {
    /** The user's own orders. `query_str`: a part of the number or of a goods' name. */
    'GET /api/order/list': {
      params: Paging & { order_type?: string; query_str?: string }
      data: OrderRecord[]
    }
  }
}
