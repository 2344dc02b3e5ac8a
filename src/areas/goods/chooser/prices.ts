/*
 * Works out the prices, stock and texts that the sheet shows for a choice. chosenSpecOf takes the
 * price of the first fitting activity, swaps in the poster price where asked, and lets inUnit
 * rework the result for the chosen unit. headlineOf then shows that result, or a price range while
 * the spec or the unit is still open. Prices go side by side as numbers in fen and texts in yuan,
 * so each step must keep the two in line.
 */
import type { SaleUnit } from '@/common/api/goods'
import { getFen, getYuan } from '@/common/filters/money'
import { promotedPrice, unitSize } from '@/common/market'
import { isSameId } from '@/common/method/record'
import type { SpecDetail } from '../goodsDetail'
import { pricedUnits, toBuyUnit } from '../saleUnits'
import type { Activities } from './activities'
import { type Choice, type ChosenSpec, specOf, unitOf } from './choice'

export interface Pricing extends Choice {
  activities: Activities
  isPosterPrice?: boolean
}

/** What the head of the sheet shows: of the chosen spec, or of all while none is chosen. */
export type Headline = Pick<ChosenSpec, '_price' | '_origin' | '_earn' | '_img' | 'n_available' | 'spec_name'>

const ifEarned = (yuan?: string) => (yuan && Number(yuan) > 0 ? yuan : '')

/** Before a period discount. */
const ownPrice = (spec: SpecDetail) => spec._market_origin_price ?? spec.price

/** A spec's price and earning, in yuan, under the first activity that applies. */
function activityPrice(spec: SpecDetail, { goods, crowdSupport, activities }: Pricing) {
  // The order of these checks decides where activities overlap: a user left out of a discount gets
  // the undiscounted price before anything else is looked at. A spec without a price for the
  // activity falls back to `_price`.
  const { _price, _earn, _earn_act: earn } = spec
  if (activities.missesDiscount) return { price: getYuan(ownPrice(spec)), earn: _earn }
  if (activities.hasDiscountPrices) return { price: spec._market_price ?? _price, earn: earn ?? _earn }
  if (activities.group || activities.overGroup) return { price: spec._group_price ?? _price, earn }
  if (activities.hasNewUserPrice) return { price: spec._new_price ?? _price, earn }
  if (goods.crowd) return { price: crowdSupport ? getYuan(goods.crowd.part_support_amount) : _price, earn }
  // States 0 and 1 both count, so a flash sale that has not begun already shows the activity's
  // earning.
  const isInActivity = (goods.seckill && goods.seckill.state < 2) || activities.isShareGroup
  return { price: _price, earn: isInActivity ? earn : _earn }
}

function shownPrice(spec: SpecDetail, pricing: Pricing) {
  const shown = activityPrice(spec, pricing)
  // A poster changes the price only; the earning stays that of the activity.
  return pricing.isPosterPrice ? { ...shown, price: getYuan(spec.poster_price ?? spec.price) } : shown
}

function packingText({ goods }: Choice, { unit_id }: SaleUnit) {
  const packing = goods.goods_packages?.find((one) => isSameId(one.unit_id, unit_id))
  return (
    packing && `${packing.unit_count}${packing.unit}=${packing.convert_unit_count}${packing.convert_unit}`
  )
}

function inUnit(chosen: ChosenSpec, pricing: Pricing): ChosenSpec {
  const unit = unitOf(pricing)
  if (!unit) return chosen
  const buy_unit = toBuyUnit(pricing.goods, unit)
  const named = {
    ...chosen,
    buy_unit,
    _changeNumName: packingText(pricing, unit),
    spec_name: `${chosen.spec_name ?? ''};${unit.unit_name ?? ''}`,
  }
  const entry = unit.spec_list.find(({ spec_id }) => isSameId(spec_id, chosen.spec_id))
  // The unit does not list this spec, so the spec's own price stays and the stock becomes 0.
  if (!entry) return { ...named, n_available: 0 }
  const promoted = pricing.isPosterPrice
    ? undefined
    : promotedPrice(pricing.goods.common_market, { spec: chosen, buy_unit })
  // With 12 bottles to a box and 8500 fen promoted per bottle, `price` is 102000 though the entry
  // says 110000. The entry's price then becomes the origin, '1100'. With neither promotion nor
  // `origin_price`, the origin is 0 and stays empty.
  const price = promoted ?? entry.price
  const origin = entry.origin_price || (promoted === undefined ? 0 : entry.price)
  // The earning is per base unit: '5' becomes 500 fen, times 12 gives '60'. An empty earning stays
  // empty.
  return {
    ...named,
    price,
    _market_origin_price: pricing.activities.isPreSell ? price : entry.price,
    _price: getYuan(price),
    _origin: origin > price ? getYuan(origin) : '',
    _earn: chosen._earn && getYuan(Number(getFen(chosen._earn)) * unitSize({ buy_unit })),
    n_available: entry.n_available ?? 0,
  }
}

export function chosenSpecOf(pricing: Pricing): ChosenSpec | undefined {
  const { goods } = pricing
  const spec = specOf(goods)
  if (!spec) return undefined
  const { price, earn } = shownPrice(spec, pricing)
  const chosen: ChosenSpec = {
    shop_id: spec.shop_id ?? goods.shop_id,
    goods_id: spec.goods_id ?? goods.goods_id,
    goods_name: goods.goods_name,
    virtual_type: goods.virtual_type,
    spec_id: spec.spec_id,
    spec_name: spec.spec_name || spec.name || '',
    spec_config: spec.spec_config,
    n_available: spec.n_available ?? 0,
    price: Number(getFen(price)),
    _price: price,
    _origin: spec._origin_price ?? '',
    _earn: ifEarned(earn),
    _img: spec.img[0]?.pic_thumb ?? goods.head[0]?.pic_thumb,
    _market_origin_price: spec._market_price && !pricing.activities.missesDiscount ? spec.price : undefined,
  }
  return inUnit(chosen, pricing)
}

function range(yuan: string[]): string {
  // Compares as numbers, since as texts '100' would come before '9.5'. The Set merges equal ends,
  // so one price gives '100' and not '100-100'.
  const sorted = yuan.toSorted((one, other) => Number(one) - Number(other))
  return [...new Set([sorted[0], sorted.at(-1)])].join('-')
}

export function headlineOf(pricing: Pricing, chosen?: ChosenSpec): Headline {
  const { goods } = pricing
  const headline = chosen ?? {
    _price: range(goods.spec.map((spec) => shownPrice(spec, pricing).price)),
    _origin: '',
    _earn: '',
    _img: goods.head[0]?.pic_thumb,
    n_available: goods.n_available,
  }
  const entries = pricing.isPosterPrice
    ? (goods.unit_list ?? []).flatMap(({ spec_list }) => spec_list)
    : pricedUnits(goods)
  // Once a unit is chosen, inUnit has already set its price, and the range must not overwrite it.
  if (!entries.length || chosen?.buy_unit) return headline
  // Drops missing and zero list prices. Math.min of an empty list would be Infinity, hence the
  // length check below.
  const listPrices = entries.flatMap(({ origin_price }) => origin_price || [])
  return {
    ...headline,
    _price: range(entries.map(({ price }) => getYuan(price))),
    _origin: listPrices.length ? getYuan(Math.min(...listPrices)) : '',
  }
}

/**
 * inUnit joins spec and unit with ';', so '小瓶;箱' is split here and each part gets its own quotes.
 */
export function filterSpecName(name?: string): string {
  if (!name) return '请选择规格'
  if (!name.includes(';')) return `已选："${name}"`
  const parts = name.split(';').map((part) => `"${part}" `)
  return `已选: ${parts.join('')}`
}
