/*
 * Lays the prices, stock and profit of one activity over the specs of a goods and adds the yuan
 * texts. One activity is chosen for the whole goods, its entries are looked up by spec id, and
 * each spec is then merged with its entry, if it has one.
 */
import type { ActivitySpec, GroupSpec } from '@/common/api/activity'
import type { GoodsRecord, SpecRecord } from '@/common/api/goods'
import type { MarketActivity } from '@/common/api/market'
import { getYuan } from '@/common/filters'
import { fillPictures } from '@/common/goodsPictures'
import { isShutOut, runningMarket } from '@/common/market'
import { isGiven } from '@/common/method/record'
import type { SpecDetail } from './goodsDetail'

/** What an activity lays over a spec. */
type Entry = Partial<SpecDetail> & Pick<SpecDetail, 'spec_id'>

function marketEntries(market: MarketActivity): Entry[] {
  // Only in this stage of a presale does the promotion's price replace the spec's own `price`;
  // otherwise it just stands beside it as `_market_price`.
  const isPreSold = runningMarket({ common_market: market }, 'pre_sell')?.market_config?._state === 1
  return (market.spec ?? []).map(({ spec_id, price, profit, balance_price, pre_deposit, ratio_price }) => ({
    spec_id,
    ...(isGiven(price) && { _market_price: getYuan(price) }),
    ...(Number(profit) ? { act_profit: profit } : {}),
    ...(isPreSold ? { ...(isGiven(price) && { price }), balance_price, pre_deposit, ratio_price } : {}),
  }))
}

function entries<T extends Pick<ActivitySpec, 'spec_id' | 'profit'>>(
  list: T[] | undefined,
  fields: (entry: T) => Partial<SpecDetail>,
): Entry[] {
  return (list ?? []).map((entry) => ({ spec_id: entry.spec_id, act_profit: entry.profit, ...fields(entry) }))
}

const atGroupPrice = ({ group_price }: GroupSpec) => ({ _group_price: getYuan(group_price) })

/** The entries of the one activity that governs the price. */
function activityEntries(goods: GoodsRecord): Entry[] {
  const { common_market: market, seckill, crowd, group, over_group, share, new_user_act } = goods
  // The first match wins and the rest are not consulted. A promotion without a `market_state`
  // counts as 2, so it falls through to the flash sale, as does one without specs.
  if (market?.spec?.length && (market.market_state ?? 2) < 2) return marketEntries(market)
  // At state 0 the flash price only stands alongside; at 1 it also becomes the `price`, and its
  // stock the `n_available`.
  if (seckill && seckill.state < 2)
    return entries(seckill.spec, ({ price, poster_price, n_available }) => ({
      _seckill_price: getYuan(price),
      poster_price,
      ...(seckill.state === 1 && { price, n_available }),
    }))
  if (crowd?.state === 1)
    return entries(crowd.spec, ({ crowd_price, is_support }) => ({ price: crowd_price, is_support }))
  if (group || over_group) return entries((group ?? over_group)?.spec, atGroupPrice)
  if (share)
    return entries(share.spec, ({ price, n_available }) => ({
      _share_price: getYuan(price),
      _n_available: n_available ?? 0,
      ...(share.state === 1 && share.group && { price, n_available }),
    }))
  if (new_user_act?.state === 1)
    return entries(new_user_act.spec_list, ({ price }) => ({ _new_price: getYuan(price) }))
  return []
}

function toSpecDetail(goods: GoodsRecord, own: SpecRecord, entry?: Entry): SpecDetail {
  const { common_market: market, head } = goods
  // The entry comes last, so it wins over the spec's own fields; `_own` below keeps the stock and
  // poster price from before.
  const merged = { ...own, ...entry }
  const isPeriodDiscount = market?.market_type === 'period_discount'
  const { pic_origin, pic_middle, pic_thumb } = head?.[0] ?? {}
  const spec: SpecDetail = {
    ...merged,
    _own: { n_available: own.n_available, poster_price: own.poster_price ?? own.price },
    img: fillPictures(own.img, [{ pic_origin, pic_middle, pic_thumb }]),
    _price: getYuan(merged.price),
    _earn: getYuan(merged.profit),
  }
  if ('act_profit' in merged) spec._earn_act = getYuan(merged.act_profit)

  const strikesOwnPrice = entry && (goods.seckill || goods.group || goods.new_user_act || isPeriodDiscount)
  if (own.origin_price || strikesOwnPrice) spec._origin_price = getYuan(own.origin_price || own.price)

  // With a `price` of 10000 discounted to 8000, `_price` turns from the yuan text of 10000 into
  // that of 8000, and 10000 is kept, unconverted, as `_market_origin_price`.
  if (isPeriodDiscount && market.market_config?._state === 1 && spec._market_price && !isShutOut(market)) {
    spec._price = spec._market_price
    spec._market_origin_price = merged.price
  }
  // Before the start the digits are hidden, but their number shows: '128.50' becomes '???'.
  if (goods.over_group?.state === 0 && spec._group_price)
    spec._group_price = spec._group_price.replace(/\..*/, '').replace(/\d/g, '?')
  return spec
}

/** The specs of a goods whose ended activities are gone and whose promotion has its `_state`. */
export function toSpecDetails(goods: GoodsRecord): SpecDetail[] {
  // String keys let a numeric id 7 match a '7'.
  const bySpec = new Map(activityEntries(goods).map((entry) => [String(entry.spec_id), entry]))
  return (goods.spec ?? []).map((spec) => toSpecDetail(goods, spec, bySpec.get(String(spec.spec_id))))
}
