import type { Failure } from '@/common/api'
import type { ChooserQuery, GoodsParams, GoodsQuery, GoodsRecord } from '@/common/api/goods'
import { Deferred } from '@/common/deferred'
import { isInWindow, runningMarket } from '@/common/market'
import { isSameId, withValues } from '@/common/method/record'
import { policyHeader } from '@/common/policyHeader'
import type { Services } from '@/common/services'
import { type BuyingPlace, placeOf, type SoldAt } from '@/common/store/buyingPlace'
import { shownShopId } from '@/common/store/shop'
import { visitorShopId } from '@/common/workplace'
import type { GoodsDetail } from './goodsDetail'
import { loadMarketDetail } from './marketDetail'
import { sellingShopId } from './sellingShop'
import { toGoodsDetail } from './toGoodsDetail'

/** What both the app and the server say of a goods that there isn't. */
export const GOODS_MISSING = '商品不存在'

type Context = Pick<Services, '$ajax' | 'store' | 'warehouse' | 'token'>

function askGoods(
  query: GoodsQuery & Pick<ChooserQuery, 'activityData'>,
  context: Context,
  { policyId, stock_type }: BuyingPlace,
) {
  const { $ajax, store } = context
  const { action, loading, activityData: _, ...rest } = query
  const params: GoodsParams = withValues({
    ...rest,
    shop_id: rest.shop_id || visitorShopId(context),
    stock_type: stock_type || undefined,
  })
  const header = policyHeader(store.companyType === 'dealer' && policyId)
  const options = { canNoToken: true, noAlert: true, loading, header }
  if (action !== 'resale') return $ajax('/api/goods/detail', params, options)
  const { goods_id: goodsId, shop_id: shopId, market_id: marketId, ...others } = params
  return $ajax('/api/goods/resale/detail', { ...others, goodsId, shopId, marketId }, options)
}

/** Price and stock are those of a place, and only the answer tells which: if another, the goods is asked for there. */
async function askWhereSold(query: GoodsQuery, context: Context, known: SoldAt) {
  const asked = placeOf(known, context)
  const answer = await askGoods(query, context, asked).promise()
  const own = placeOf(answer.data ?? {}, context)
  const isThere = own.cart_type === asked.cart_type && isSameId(own.policyId, asked.policyId)
  return isThere ? answer : askGoods(query, context, own).promise()
}

/**
 * The user sees the cart of the shop that they are in. What another one sells, such as a live, is bought at once. But
 * dealers buy from pools, and that through the cart only.
 */
function isSoldElsewhere({ shop_id }: GoodsQuery, goods: GoodsRecord, { store }: Context) {
  const seller = shop_id || sellingShopId(goods, store)
  const shown = shownShopId(store)
  return store.companyType !== 'dealer' && !!seller && !!shown && !isSameId(seller, shown)
}

/** Whether a running discount or pre-sale is for this user, only its own record tells. Without that it is taken to be. */
async function meetUser(goods: GoodsRecord, context: Context): Promise<GoodsRecord> {
  const { common_market: market } = goods
  const isOpen =
    runningMarket(goods, 'pre_sell') || isInWindow(runningMarket(goods, 'period_discount')?.market_config)
  if (!isOpen) return goods
  return { ...goods, common_market: await loadMarketDetail(context, goods, false).catch(() => market) }
}

/** The activities whose terms hold only for whoever takes part. */
const NOT_ASKED_FOR = { group: null, over_group: null, crowd: null, share: null }

/** The first spec isn't carried over. */
const chosenIn = (known: SoldAt | GoodsDetail) =>
  'activeIndex' in known && known.activeIndex ? known.spec[known.activeIndex]?.spec_id : undefined

/**
 * Loads a goods with the prices in effect. What is `known` of it so far tells where it is bought, and the spec
 * that stays chosen. It tells the user of no failure.
 */
export function getGoodsDetail(
  { alone, ...query }: GoodsQuery | ChooserQuery,
  context: Context,
  known?: SoldAt | GoodsDetail | null,
): Deferred<GoodsDetail, Failure> {
  const loaded = askWhereSold(query, context, known ?? {}).then(async ({ data }) => {
    if (!data?.goods_id) return Promise.reject({ msg: GOODS_MISSING })
    const allow_cart = isSoldElsewhere(query, data, context) ? 0 : data.allow_cart
    const goods = { ...data, allow_cart, ...(alone && NOT_ASKED_FOR) }
    return toGoodsDetail(await meetUser(goods, context), chosenIn(known ?? {}))
  })
  return Deferred.from(loaded)
}
