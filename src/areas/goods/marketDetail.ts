import type { Id } from '@/common/api'
import type { GoodsRecord } from '@/common/api/goods'
import type { MarketActivity } from '@/common/api/market'
import { getMarketMap } from '@/common/filters/market'
import { isShutOut, listOffers } from '@/common/market'
import { isGiven } from '@/common/method/record'
import { policyHeader } from '@/common/policyHeader'
import type { Services } from '@/common/services'
import { placeOf, type SoldAt } from '@/common/store/buyingPlace'

type Context = Pick<Services, '$ajax' | 'store' | 'warehouse'>

/** A goods' own promotion block tells neither whether this user may take part, nor the gifts. */
export function lacksMarketDetail({ common_market: market }: GoodsRecord): boolean {
  if (market?.market_type === 'present') return !market._present_goods
  if (market?.market_type === 'present_gap') return !market._swap_goods
  // The loader has asked for that of a running discount.
  return getMarketMap().has(market?.market_type ?? '') && !isGiven(market?.join_limit)
}

/** Of a promotion as such, or of one as it is for a `goods`. It tells the user of no failure. */
export function askMarketDetail(
  context: Context,
  market_id: Id = '',
  shop_id?: Id,
  goods: SoldAt = {},
  loading = true,
) {
  const { cart_type, policyId } = placeOf(goods, context)
  return context.$ajax(
    '/api/goods/market/detail',
    { market_id, shop_id, cart_type },
    { noAlert: true, loading, canNoToken: true, transfer: 'lower', header: policyHeader(policyId) },
  )
}

/** The goods' promotion with both. Who may not take part gets no gifts. */
export async function loadMarketDetail(
  services: Context,
  goods: GoodsRecord,
  loading?: boolean,
): Promise<MarketActivity> {
  const { common_market, shop_id } = goods
  const { data } = await askMarketDetail(
    services,
    common_market?.market_id,
    shop_id,
    goods,
    loading,
  ).promise()
  const { join_limit, role_limit, level_limit } = data ?? {}
  const offers = data && !isShutOut(data) ? listOffers(data) : { _present_goods: null, _swap_goods: null }
  return { ...common_market, join_limit, role_limit, level_limit, ...offers }
}
