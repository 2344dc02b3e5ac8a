/*
 * Turns a goods record into the form that screens sell from. The blocks of the goods come first:
 * some ended activities are dropped, and crowdfunding and promotion get derived fields. The specs
 * are built on that result, because they read those fields, and stock, the chosen spec and the
 * prices are then drawn from the finished specs.
 */
import type { Id } from '@/common/api'
import type { CrowdActivity } from '@/common/api/activity'
import type { GoodsPicture, GoodsRecord } from '@/common/api/goods'
import type { MarketActivity, MarketConfig } from '@/common/api/market'
import { serverNow } from '@/common/clock'
import { getMin, getYuan, timeFilter } from '@/common/filters'
import { getMarketTitle, isInWindow } from '@/common/market'
import { round, sum } from '@/common/method/number'
import { isSameId } from '@/common/method/record'
import { getTimeByNum } from '@/common/method/time'
import { NO_PICTURE } from '@/components/media/picture'
import type { CrowdDetail, GoodsDetail, SpecDetail } from './goodsDetail'
import { toSpecDetails } from './specDetails'

/**
 * Spread into a new object for each goods without pictures, so that they don't share one entry.
 */
const PLACEHOLDER: GoodsPicture = { pic_origin: NO_PICTURE, pic_middle: NO_PICTURE, pic_thumb: NO_PICTURE }

/** Further right, the label would leave the bar. */
const LAST_LABEL_PLACE = 87.89

function remainText({ state, remain = 0 }: CrowdActivity): string {
  if (state === 0) return '待开始'
  if (state !== 1 || !(remain > 0)) return '已结束'
  if (remain <= 3600) return '即将结束'
  const { d, h } = getTimeByNum(remain, true)
  return (d ? `${d}天` : '') + (h ? `${h}小时` : '')
}

function toCrowdDetail(crowd: CrowdActivity): CrowdDetail {
  // `percent` counts in ten-thousandths, and none means the whole amount: 50000 at 8000 makes a
  // target of 40000, of which 38000 is 95 percent. The label then stops at 87.89, while `_percent`
  // keeps 95.
  const target = ((crowd.min_amount ?? 0) * (crowd.percent || 10000)) / 10000
  const _percent = target ? round(((crowd.crowd_amount ?? 0) / target) * 100, 2) : 0
  return {
    ...crowd,
    _percent,
    _show_percent: Math.min(_percent, LAST_LABEL_PLACE),
    _remain: remainText(crowd),
  }
}

function preSaleFields({ deliver_time, balance_begin, balance_end }: MarketConfig): MarketConfig {
  // A time of zero, or none, yields undefined instead of a formatted date.
  const text = (time = 0, format = 'yyyy.MM.dd HH:mm:ss') => (time > 0 ? timeFilter(time, format) : undefined)
  return {
    _state: (balance_end ?? 0) * 1000 >= serverNow() ? 2 : 1,
    _deliver_time: text(deliver_time, 'YYYY.MM.dd'),
    _balance_begin: text(balance_begin),
    _balance_end: text(balance_end),
  }
}

function toMarketDetail(market: MarketActivity): MarketActivity {
  const config = market.market_config ?? {}
  const isOpen = market.market_type === 'period_discount' && isInWindow(config)
  const derived: MarketConfig =
    market.market_type === 'pre_sell' ? preSaleFields(config) : { _state: isOpen ? 1 : 0 }
  // `derived` is spread last so that its `_state` replaces one that the record may bring; the
  // specs rely on it.
  return {
    ...market,
    reduction_title: getMarketTitle(market, (market.spec?.length ?? 0) > 1),
    market_config: { ...config, ...derived },
  }
}

/**
 * Only state 2 is dropped; null and undefined pass through as they are.
 */
const unlessEnded = <T extends { state: number }>(block?: T | null) =>
  block?.state === 2 ? undefined : block

const sumOf = (specs: SpecDetail[], key: 'n_available' | '_n_available') => sum(specs, (spec) => spec[key])

const yuanNumber = (fen = 0) => Number((fen / 100).toPrecision(12))

interface PosterPrice {
  _poster_price: number | string
  /** Names the activity whose price it is. */
  _poster_label?: string
}

function posterPriceOf(goods: GoodsDetail, spec: SpecDetail): PosterPrice {
  const { common_market: market, crowd, group, over_group, seckill } = goods
  // A `poster_price` goes before the `price`. With a price of 10000 and a discount to 80 yuan, no
  // poster price gives 80, but one of 9000 stays at 90.
  const own = yuanNumber(spec.poster_price || spec.price)
  const isDiscounted = market?.market_type === 'period_discount' && spec._market_origin_price !== undefined
  if (isDiscounted && spec._market_price) {
    // Off a price that only the user pays, the discounted one is nobody else's matter either.
    return { _poster_price: own === yuanNumber(spec.price) ? spec._market_price : own }
  }
  if (crowd?.state === 1) return { _poster_price: yuanNumber(spec.price), _poster_label: '众筹价' }
  if ((group || over_group) && spec._group_price)
    return { _poster_price: spec._group_price, _poster_label: '拼团价' }
  if (spec._new_price) return { _poster_price: spec._new_price, _poster_label: '新人价' }
  // Until it runs, a flash sale has a price of its own only on posters.
  const isSeckillPrice = spec._seckill_price && (seckill?.state === 1 || spec.poster_price)
  return { _poster_price: own, _poster_label: isSeckillPrice ? '秒杀价' : undefined }
}

function priceFields(goods: GoodsDetail): Partial<GoodsDetail> {
  // An `over_group` keeps to `_price` here, as its `_group_price` may be question marks, which
  // make no number.
  const prices = goods.spec.map((spec) => Number(goods.group ? spec._group_price : spec._price))
  // The cheapest spec supplies price, label and original price together; at a tie the earlier one
  // stays. Reducing without a start value throws on an empty list, so the caller must make sure
  // that there is a spec.
  const poster = goods.spec
    .map((spec) => ({
      ...posterPriceOf(goods, spec),
      _poster_origin_price: yuanNumber(spec.origin_price),
    }))
    .reduce((best, one) => (Number(one._poster_price) < Number(best._poster_price) ? one : best))
  return {
    ...poster,
    _low_price: getMin(prices) || 0,
    _logistics_fee: `运费：${getYuan(goods.logistics_fee)} 元起`,
    _n_available: sumOf(goods.spec, '_n_available'),
  }
}

/** A goods as screens sell it. `chosenId` is the spec that was chosen so far. */
export function toGoodsDetail(record: GoodsRecord, chosenId?: Id): GoodsDetail {
  const current = {
    ...record,
    head: record.head?.length ? record.head : [{ ...PLACEHOLDER }],
    crowd: record.crowd && toCrowdDetail(record.crowd),
    group: unlessEnded(record.group),
    over_group: unlessEnded(record.over_group),
    share: unlessEnded(record.share),
    new_user_act: unlessEnded(record.new_user_act),
    common_market: record.common_market && toMarketDetail(record.common_market),
  }
  const spec = toSpecDetails(current)
  const n_available = sumOf(spec, 'n_available')
  // A single spec in stock is chosen in advance. A `chosenId` that isn't found leaves nothing
  // chosen, even then.
  const onlyOne = spec.length === 1 && n_available ? 0 : -1
  const chosen = chosenId ? spec.findIndex(({ spec_id }) => isSameId(spec_id, chosenId)) : onlyOne
  // Null stands for no choice, since index 0 is a valid one.
  const goods = { ...current, spec, n_available, activeIndex: chosen < 0 ? null : chosen }
  return spec.length ? { ...goods, ...priceFields(goods) } : goods
}
