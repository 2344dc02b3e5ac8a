import type { Id, Paging } from '..'
import type { GoodsFilter, GoodsRecord } from '.'

declare module '..' {
  interface Calls {
    /** The goods that can be bound to a freight template. */
    'GET /api/express/template/goods/add-list': {
      params: Paging & GoodsFilter & { tpl_id: Id }
      data: GoodsRecord[]
    }
    'POST /api/express/template/goods/add': { params: { tpl_id: Id; goods_ids: Id[] } }
  }
}
