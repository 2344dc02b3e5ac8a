/*
 * Lists the review pages; writing is opened for two orders, each with its own remark_state.
 */
import type { Addresses } from '.'

export const addresses: Addresses = [
  { address: '/pages_sub/comment/list?goodsId=10000&shopId=1001', user: 'none' },
  '/pages_sub/comment/posted?comment_id=10000000&goodsId=10000&shopId=1001',
  '/pages_sub/comment/writing?order_id=100004&remark_state=0',
  '/pages_sub/comment/writing?order_id=100005&remark_state=1',
]
