import type { GoodsDetail } from '@/areas/goods/goodsDetail'
import { marketFilter } from '@/common/filters/market'
import { runningMarket } from '@/common/market'
import { isSameId } from '@/common/method/record'

/** Announced or running. */
export const isOn = (block?: { state: number } | null) => block?.state === 0 || block?.state === 1

/** A period discount may leave some specs out: it counts for the chosen one, or else for all. */
function isDiscounted(goods: GoodsDetail): boolean {
  const market = runningMarket(goods, 'period_discount')
  if (market?.market_config?._state !== 1) return false
  const chosen = goods.spec[goods.activeIndex ?? -1]
  if (!chosen) return goods.spec.every(({ _market_origin_price }) => _market_origin_price)
  return !!market.spec?.some(({ spec_id }) => isSameId(spec_id, chosen.spec_id))
}

/** The activities that give a goods the coloured price bar. */
export function getActivityFlags(goods: GoodsDetail) {
  const flags = {
    isSeckill: isOn(goods.seckill),
    isShareGroup: isOn(goods.share),
    isGroup: isOn(goods.group),
    isOverGroup: isOn(goods.over_group),
    isPreSell: !!runningMarket(goods, 'pre_sell'),
    isPeriodDiscount: isDiscounted(goods),
  }
  return { ...flags, hasCountDown: Object.values(flags).includes(true) }
}

/** Whether the promotion gets a row. Those that set the price are told by the price bar, once they run. */
export function showMarketTips({ common_market: market }: GoodsDetail): boolean {
  if (!market || !marketFilter(market.market_type) || market.market_type === 'pre_sell') return false
  if (market.market_type !== 'period_discount') return market.market_state === 1
  return market.market_config?._state === 0 && !!market.market_config.trepeat_notice
}
