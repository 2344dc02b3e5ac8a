import type { Id } from '@/common/api'
import type { GoodsFilter } from '@/common/api/goods'
import type { GoodsChoice } from '@/common/api/home/decoration'

/** Either a filter of the goods list, or the goods' ids. `moreLink`: the page with all of these goods. */
type GoodsRequest = { moreLink: string } & ({ filter: GoodsFilter } | { goodsIds: string })

/** How the goods of a block are asked for. */
export function toGoodsRequest(query: GoodsChoice = {}): GoodsRequest | undefined {
  const { condition, cat_id, goods_type, goods_tag, ids = [] } = query
  const list = (name: keyof GoodsFilter, value: Id | undefined, linkName: string): GoodsRequest => ({
    filter: { [name]: value },
    moreLink: `/pages/home/good?${linkName}=${encodeURIComponent(String(value ?? ''))}`,
  })
  if (condition === 'cat_id') return list('cat_id', cat_id, 'id')
  if (condition === 'goods_type') return list('goods_type', goods_type, 'type')
  if (condition === 'goods_tag') return list('tag_id', goods_tag, 'tid')
  if (condition !== 'ids') return undefined
  return { goodsIds: ids.join(','), moreLink: '' }
}
