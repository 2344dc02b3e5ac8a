import type { GroupSpec } from '../api/activity'
import type { GoodsRecord, SpecRecord } from '../api/goods'
import type { MarketActivity } from '../api/market'
import { serverNow } from '../clock'
import { sum } from '../method/number'
import { isSameId } from '../method/record'
import { getMarketMap } from './market'
import { getNum, getYuan } from './money'

/** The name of a spec, as its parts are read: they come apart by semicolons. */
export const specWords = (name?: string | null) => String(name ?? '').replaceAll(';', ' ')

/** What a goods card shows beside the goods' own fields. There are no prices without a spec. */
export interface GoodsCardFields {
  /** A running promotion is named on the card. */
  _show_market_tag?: true
  /** Yuan. */
  _price?: string
  _earn?: string
  _origin_price?: string
  _price_int?: string
  /** With its point. */
  _price_dec?: string
  /** How many a seckill has sold, and the percentage of its stock that this is. */
  _n_hasbuy?: number
  _seckill_pec?: number | null
  n_available?: number
}

export type GoodsCard<T extends GoodsRecord = GoodsRecord> = T & GoodsCardFields

/** Goods as cards, with their display prices. */
export function getPrice<T extends GoodsRecord>(list?: readonly T[] | null): GoodsCard<T>[] {
  // A server-defined layout may hand in anything.
  if (!Array.isArray(list)) return []
  return list.filter(Boolean).map((goods: T) => ({ ...goods, ...marketFields(goods), ...priceFields(goods) }))
}

function marketFields({ common_market }: GoodsRecord) {
  if (!common_market) return
  const market = withPeriodState(common_market)
  return isRunning(market) && getMarketMap().has(market.market_type ?? '')
    ? { common_market: market, _show_market_tag: true as const }
    : { common_market: market }
}

/** Works out whether a discount that runs at certain hours is on now. */
function withPeriodState(market: MarketActivity): MarketActivity {
  const { market_type, market_state, market_id, market_config: config } = market
  if (market_type !== 'period_discount' || market_state !== 1 || !market_id) return market
  if (!config?.trepeat_begin || !config.trepeat_end || config.trepeat_notice) return market
  const now = serverNow() / 1000
  const isOn = config.trepeat_begin <= now && now < config.trepeat_end
  return { ...market, market_config: { ...config, _state: isOn ? 1 : 0 } }
}

function isRunning({ market_type, market_state, market_config }: MarketActivity) {
  return market_type === 'period_discount' ? market_config?._state === 1 : market_state === 1
}

function priceFields(goods: GoodsRecord): GoodsCardFields | undefined {
  const base = cheapest(goods.spec)
  if (!base) return
  const shown = shownSpec(goods, base)
  const price = getYuan(shown.price)
  const isHidden = goods.over_group?.state === 0
  const whole = getNum(price, 0)
  const available = availableCount(goods)
  return {
    _price: price,
    _earn: getYuan(shown.profit),
    ...(shown.origin_price ? { _origin_price: getYuan(shown.origin_price) } : {}),
    _price_int: isHidden ? whole.replace(/\d/g, '?') : whole,
    _price_dec: isHidden ? '' : getNum(price, 1),
    ...(isOpen(goods.seckill) ? seckillFields(goods.total_sales, available) : {}),
    n_available: available,
  }
}

/** The goods' cheapest spec, or that of its first open activity. */
function shownSpec(goods: GoodsRecord, base: SpecRecord): SpecRecord {
  const special = activitySpec(goods)
  if (!special) return base
  const own = goods.spec?.find((spec) => isSameId(spec.spec_id, special.spec_id))
  return { ...own, ...special, profit: special.profit ?? '' }
}

function activitySpec({ seckill, group, over_group, new_user_act }: GoodsRecord): SpecRecord | undefined {
  if (isOpen(seckill)) return cheapest(seckill.spec)
  if (isOpen(group)) return cheapest(group.spec?.map(atGroupPrice))
  if (isOpen(over_group)) return cheapest(over_group.spec?.map(atGroupPrice))
  if (isOpen(new_user_act)) return cheapest(new_user_act.spec_list)
}

/** Not started or running. */
function isOpen<T extends { state: number }>(activity: T | null | undefined): activity is T {
  return Boolean(activity) && (activity?.state ?? 2) < 2
}

const atGroupPrice = (spec: GroupSpec): SpecRecord => ({ ...spec, price: spec.group_price })

function cheapest(specs?: readonly SpecRecord[] | null): SpecRecord | undefined {
  return (specs ?? []).reduce<SpecRecord | undefined>(
    (best, spec) => (best && best.price <= spec.price ? best : spec),
    undefined,
  )
}

function availableCount({ spec, seckill }: GoodsRecord) {
  const stocked = seckill?.state === 1 ? seckill.spec : spec
  return sum(stocked, ({ n_available }) => n_available)
}

function seckillFields(sold: number | undefined, available: number) {
  const total = (sold ?? Number.NaN) + available
  const share = total > 0 ? Math.min(100, Math.trunc(((sold ?? 0) * 100) / total)) : null
  return { _n_hasbuy: sold, _seckill_pec: share }
}
