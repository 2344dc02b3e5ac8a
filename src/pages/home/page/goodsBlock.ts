import { findCover } from '@/areas/goods/cover'
import { toGoodsRequest } from '@/areas/layout/goodsRequest'
import { QUIET_PUBLIC } from '@/common/ajax/options'
import type { GoodsRecord } from '@/common/api/goods'
import type { GoodsChoice, PageBlock } from '@/common/api/home/decoration'
import { policyHeader } from '@/common/policyHeader'
import { type Block, type BlockContext, type BlockKind, firstPage, hasMore, listOf } from './block'

const PIECE = 10

/** A long list of chosen goods in a narrow grid is asked for in pieces, so that its first goods show early. */
export function split(block: PageBlock<'goods'>): PageBlock<'goods'>[] {
  const { id, query, col, show_all } = block
  const ids = query?.condition === 'ids' ? (query.ids ?? []) : []
  if (!show_all || ids.length <= PIECE || !(Number(col ?? Number.NaN) <= 2)) return [block]
  return Array.from({ length: Math.ceil(ids.length / PIECE) }, (_, piece) => ({
    ...(piece ? { type: 'goods', id } : { ...block, show_all: false }),
    num: PIECE,
    query: { ...query, ids: ids.slice(piece * PIECE, (piece + 1) * PIECE) },
  }))
}

/** The goods of a block and its later pieces, in the pieces' order whatever that of their answers. */
export function joinPieces(first: Block<'goods'>, blocks: readonly Block[]): GoodsRecord[] {
  const later = blocks.flatMap((block) =>
    block.type === 'goods' && block._parentUnid === first._random ? (block.list ?? []) : [],
  )
  if (!later.length) return first.list ?? []
  // While a reload is under way, a goods that has moved is in two pieces.
  return [...new Map([...(first.list ?? []), ...later].map((goods) => [goods.goods_id, goods])).values()]
}

/** A page may hold hundreds: each keeps only what its cell draws. */
function cut(goods: GoodsRecord): GoodsRecord {
  const { goods_id, shop_id, crowd_id, is_combined, goods_name, cat_id, goods_type, has_sync } = goods
  const { allow_buy, allow_cart, limited_buy, regular_sale, state, total_sales } = goods
  const { spec, seckill, group, new_user_act, common_market: market, tag_state, tag_name, tag_code } = goods
  const cover = findCover(goods.head)
  return {
    goods_id,
    shop_id,
    crowd_id,
    is_combined,
    goods_name,
    cat_id,
    goods_type,
    has_sync,
    allow_buy,
    allow_cart,
    limited_buy,
    regular_sale,
    state,
    total_sales,
    spec,
    seckill,
    group,
    new_user_act,
    head: cover ? [cover] : [],
    ...(tag_state ? { tag_state, tag_name, tag_code } : {}),
    common_market: market && {
      market_id: market.market_id,
      market_type: market.market_type,
      market_state: market.market_state,
      market_config: market.market_config,
    },
  }
}

const toChoice = ({ query, show_all, num }: PageBlock<'goods'>): GoodsChoice => ({
  ...query,
  ids: show_all ? query?.ids : query?.ids?.slice(0, num),
})

function ask(block: Block<'goods'>, { $ajax, store, warehouse }: BlockContext) {
  const request = toGoodsRequest(toChoice(block))
  if (!request) return undefined
  const isDealer = store.companyType === 'dealer'
  const options = { ...QUIET_PUBLIC, header: policyHeader(isDealer && warehouse.policy) }
  const params = { is_shows: '0,1', shop_id: store.shop?.shop_id ?? '', ...firstPage(block) }
  if ('goodsIds' in request) {
    const { goodsIds } = request
    return $ajax('/api/goods/config/list', { ...params, goodsIds }, { ...options, transfer: 'lower' })
  }
  const filter = { ...params, ...request.filter, stock_type: store.stock_type || undefined }
  return $ajax(isDealer ? '/api/sell/goods/list' : '/api/goods/list', filter, options)
}

export const goods: BlockKind<'goods'> = {
  prepare({ query }, before) {
    const list = before?.list ?? []
    const request = toGoodsRequest(query)
    if (!request) return { list, more_link: '' }
    // Of a category, only the answer tells whether there is more.
    const has_more = query?.condition === 'cat_id' ? before?.has_more : 'filter' in request
    return { list, has_more, more_link: request.moreLink }
  },
  async load(block, context) {
    const answer = await ask(block, context)?.promise()
    if (!answer?.data) return undefined
    const list = listOf<GoodsRecord>(answer.data).map(cut)
    return block.query?.condition === 'cat_id' ? { list, has_more: hasMore(block, answer.page) } : { list }
  },
}
