import { isInStock, linesAmount } from '@/areas/cart/amount'
import { ownGoodsShopId } from '@/areas/shop/ownShop'
import type { CartLine } from '@/common/api/cart'
import type { GoodsRecord } from '@/common/api/goods'
import { decode } from '@/common/method/url'
import { policyHeader } from '@/common/policyHeader'
import type { Services } from '@/common/services'
import type { PagerHandle } from '@/components/list/pager'
import type { PageQuery } from '@/platform/pages'

const FIRST_BATCH = 10

/** Which goods the link asks for. */
export function readSelection(query: PageQuery) {
  const read = (key: string) => decode(query[key] ?? '') || undefined
  const limit = Number(read('limit'))
  return {
    cat_id: read('id'),
    coupon_id: read('couponId'),
    goods_type: read('type'),
    tag_id: read('tid'),
    /** The user's own coupon, which goes to the cart. */
    userCouponId: Number(read('CUId')) || undefined,
    /** The coupon's threshold, in fen. */
    limit: Number.isNaN(limit) ? -1 : limit,
    couponText: read('couponText'),
    storeCardId: read('storeCardId'),
    ids: read('ids')?.split(',').filter(Boolean),
    action: read('action') ?? 'common',
    isOverGroup: !!read('overgroup'),
    /** Only what the category page shows. */
    isShownOnly: !!read('hide'),
  }
}

export type GoodSelection = ReturnType<typeof readSelection>

/** The first few come by themselves, so that the screen fills quickly. */
export const toBatches = (ids: string[]) =>
  [ids.slice(0, FIRST_BATCH), ids.slice(FIRST_BATCH)].filter((batch) => batch.length)

function pathOf({ isOverGroup, action }: GoodSelection, isDealer: boolean) {
  if (isOverGroup) return '/api/over/goods/list'
  if (isDealer) return '/api/sell/goods/list'
  return action === 'resale' ? '/api/goods/resale/list' : '/api/goods/list'
}

/** Begins the paged list. Without a page it asks for as many goods as have been seen. */
export function beginList(
  pager: PagerHandle<GoodsRecord>,
  selection: GoodSelection,
  { store, warehouse }: Services,
  { word, n }: { word?: string; n?: number },
) {
  const { coupon_id, cat_id, goods_type, tag_id, action, storeCardId, isShownOnly } = selection
  const isDealer = store.companyType === 'dealer'
  const isSelect = action === 'select'
  const manner = { n, pagenum: 25, canNoToken: true, header: policyHeader(isDealer && warehouse.policy) }
  const filter = {
    coupon_id,
    cat_id,
    goods_type,
    tag_id,
    read: isSelect ? 'company' : undefined,
    stock_type: store.stock_type || undefined,
  }
  if (storeCardId) {
    const parm = { ...filter, cardId: storeCardId, goodsName: word }
    return pager.init({ ...manner, url: '/api/store/card/card/goods/list', parm })
  }
  const parm = {
    ...filter,
    shop_id: isSelect && store.shop ? ownGoodsShopId(store.shop) : store.shop?.shop_id,
    goods_name: word,
    is_shows: isShownOnly ? '1' : '0,1',
  }
  return pager.init({ ...manner, url: pathOf(selection, isDealer), parm })
}

/** All that a coupon applies to, also what a search hides or a further page would bring. */
export function askCovered({ $ajax, store, warehouse }: Services, coupon_id: string) {
  const isDealer = store.companyType === 'dealer'
  const params = {
    coupon_id,
    is_shows: '0,1',
    page: 1,
    num: 999,
    shop_id: store.shop?.shop_id,
    stock_type: store.stock_type || undefined,
  }
  const manner = { noAlert: true, canNoToken: true, header: policyHeader(isDealer && warehouse.policy) }
  return $ajax(isDealer ? '/api/sell/goods/list' : '/api/goods/list', params, manner)
}

type Line = Parameters<typeof linesAmount>[0][number] &
  Pick<CartLine, 'goods_id' | 'goods_state'> & { _check?: boolean }

/** What the ticked cart lines of the listed goods come to, in fen. */
export function tickedTotal(lines: readonly Line[], listed: readonly GoodsRecord[]): number {
  const ids = new Set(listed.map(({ goods_id }) => String(goods_id)))
  return linesAmount(lines.filter((line) => line._check && isInStock(line) && ids.has(String(line.goods_id))))
}

/** A total that equals the threshold doesn't meet it. */
export const meetsThreshold = (total: number, limit: number) => total > 0 && total > limit
