import type { GoodsDetail, SpecDetail } from '@/areas/goods/goodsDetail'
import { pricedUnits } from '@/areas/goods/saleUnits'
import { getYuan } from '@/common/filters/money'
import { runningMarket } from '@/common/market'
import { isOn } from './activities'

/** Texts in yuan; empty: none. */
export interface PriceBlock {
  price: string
  /** For buying alone what is sold to teams. */
  price_single: string
  origin: string
  earn: string
  /** Some spec or unit costs something else. */
  hasmore: boolean
}

type PriceField = Extract<
  keyof SpecDetail,
  `_${'' | `${'market' | 'group' | 'new' | 'seckill' | 'share'}_`}price`
>

/** The first that applies names the price that is shown. */
const PRICE_FIELDS: [applies: (goods: GoodsDetail) => boolean, field: PriceField][] = [
  [(goods) => runningMarket(goods, 'period_discount')?.market_config?._state === 1, '_market_price'],
  [(goods) => runningMarket(goods, 'pre_sell')?.market_config?._state === 1, '_price'],
  [({ group, over_group }) => isOn(group) || isOn(over_group), '_group_price'],
  [({ new_user_act }) => isOn(new_user_act), '_new_price'],
  [({ seckill }) => isOn(seckill), '_seckill_price'],
  [({ share }) => isOn(share), '_share_price'],
]

/** Of prices that are still secret, the one with the fewest digits is the lowest. */
const toNumber = (price = '') => Number(price.replaceAll('?', '9'))

function findCheapest(specs: SpecDetail[], field: PriceField) {
  // Specs outside the activity count only where it prices none, or where it is a period discount.
  const priced = field === '_market_price' ? [] : specs.filter((spec) => spec[field])
  const offers = (priced.length ? priced : specs).map((spec) => ({ spec, price: spec[field] ?? spec._price }))
  return offers.sort((one, other) => toNumber(one.price) - toNumber(other.price))[0]
}

const lowestYuan = (amounts: number[]) => (amounts.length ? getYuan(Math.min(...amounts)) : '')

/** A list price is struck through only above the price in effect. */
const ifAbove = (price: string, origin = '') =>
  price.includes('?') || Number(origin) > Number(price) ? origin : ''

export function getPriceBlock(goods: GoodsDetail): PriceBlock {
  const field = PRICE_FIELDS.find(([applies]) => applies(goods))?.[1] ?? '_price'
  const cheapest = findCheapest(goods.spec, field)
  if (!cheapest) return { price: '', price_single: '', origin: '', earn: '', hasmore: false }
  const { spec, price } = cheapest
  const earn = spec._earn_act ?? spec._earn
  const block = {
    price,
    price_single: field === '_group_price' ? spec._price : '',
    origin: ifAbove(price, spec._origin_price),
    earn: Number(earn) > 0 ? earn : '',
    hasmore: goods.spec.some(({ _price }) => _price !== price),
  }
  const units = pricedUnits(goods)
  if (!units.length) return block
  const lowest = lowestYuan(units.map((unit) => unit.price))
  const origin = ifAbove(lowest, lowestYuan(units.flatMap(({ origin_price }) => origin_price || [])))
  return { ...block, price: lowest, origin, hasmore: true }
}
