import type { Id } from '..'

declare module '..' {
  interface Calls {
    /** Puts goods of the user's shop on sale, or takes them off. */
    'POST /api/shop/goods/update_shelves': { params: { goodsIds: readonly Id[]; type: 'on' | 'off' } }
  }
}
