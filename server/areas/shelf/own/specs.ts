/*
 * Turns the spec rows of the goods form into specs and back. Saving takes two steps: `readSpecs`
 * checks every row and works out the new specs with their stock changes, then `setSpecs` puts them
 * in place and posts the stock. The stock must not move between the two, since the second step
 * relies on what the first one checked. `withCommission` serves both the form and the endpoint
 * that sets commission alone.
 */
import type { SpecRow } from '@/common/api/shelf/own'
import { id, listOf, number, oneOf, optional, Refusal, record, text } from '../../../endpoint'
import { checkWhole } from '../../../model/amounts'
import type { Goods, Spec } from '../../../model/goods'
import { nextId } from '../../../model/ids'
import { postStock, shopStock, stockOf } from '../../../model/stock'
import type { Place } from '../../../world'

/**
 * Ratios are counted in ten-thousandths, so 1250 stands for 12.5%.
 */
const WHOLE_RATIO = 10_000

export const picture = record({ img: text(), type: oneOf('HEAD', 'DETAIL', 'SPEC') })

/**
 * `num` alone among the numbers is read without a lower bound, because a change may take stock
 * away.
 */
export const specRow = record({
  specId: optional(id()),
  specName: text(/^.{1,30}$/),
  price: number(0),
  weight: optional(number(0)),
  profitType: optional(oneOf(0, 1)),
  profitValue: optional(number(0)),
  imageList: listOf(picture),
  stockList: listOf(record({ stockType: oneOf('local'), num: number() })),
  propertyTagList: listOf(text()),
})
type SentRow = ReturnType<typeof specRow.read>

export function findSpecOf(goods: Goods, specId: number): Spec {
  const spec = goods.specs.find((one) => one.id === specId)
  if (!spec) throw new Refusal(404, '商品规格不存在')
  return spec
}

export function withCommission(spec: Spec, type?: 0 | 1, value?: number): Spec {
  // Unless both are sent the spec comes back as it is, the same object and not a copy.
  if (type === undefined || value === undefined) return spec
  checkWhole(value, '金额')
  // An amount may reach the price and a ratio the whole, so the profit cannot exceed the price
  // either way.
  if (value > (type ? spec.price : WHOLE_RATIO)) throw new Refusal(400, '佣金不能大于商品出售金额')
  // Rounds down to a whole amount: 1250 of 1990 gives 248.
  const profit = type ? value : Math.floor((spec.price * value) / WHOLE_RATIO)
  return { ...spec, profit, commission: { type, value } }
}

/**
 * A spec that shows the cover gets an empty `imageList`, so that saving it again takes up whatever
 * cover the form has then. `num` is the stock held, not a change.
 */
export const toSpecRows = (place: Place, goods: Goods): SpecRow[] =>
  goods.specs.map((spec, index) => ({
    specId: spec.id,
    specName: spec.name,
    price: spec.price,
    weight: spec.weight ?? 0,
    profitType: spec.commission?.type,
    profitValue: spec.commission?.value,
    imageList: spec.picture === goods.pictures[0] ? [] : [{ img: spec.picture, type: 'SPEC' }],
    propertyTagList: [`1.${index + 1}`],
    stockList: [{ stockType: 'local', num: stockOf(place, shopStock(goods.shopId), spec.id) }],
  }))

/** Checks the rows against the goods as it stands, and changes nothing. A saved row's `num` is a change. */
export function readSpecs(place: Place, goods: Goods, rows: SentRow[], cover: string) {
  if (!rows.length) throw new Refusal(400, '请添加规格')
  if (new Set(rows.map(({ specName }) => specName)).size < rows.length)
    throw new Refusal(1, '规格名称不能重复')
  return rows.map(
    ({ specId, specName: name, price, weight, imageList, stockList, profitType, profitValue }) => {
      // A new row gets its id here, before any stock is posted under it, so a negative `num` is
      // refused for it below.
      const saved = specId ? findSpecOf(goods, specId) : { id: nextId(place), originPrice: 0, profit: 0 }
      const change = stockList[0]?.num ?? 0
      checkWhole(price, '金额')
      checkWhole(Math.abs(change), '数量')
      // With 10 in stock, -10 passes and leaves none, while -11 is refused.
      if (stockOf(place, shopStock(goods.shopId), saved.id) + change < 0)
        throw new Refusal(1, `${name}库存不足`)
      // The spread keeps what the form does not carry, such as the id and the earlier commission.
      // The profit is held to the new price: 500 at a price cut to 300 becomes 300.
      const spec = {
        ...saved,
        name,
        price,
        weight,
        options: [name],
        profit: Math.min(saved.profit, price),
        picture: imageList[0]?.img ?? cover,
      }
      // Comes after the new price is set, as a ratio is taken from that price.
      return { spec: withCommission(spec, profitType, profitValue), change }
    },
  )
}

/** A spec that is left out is sold no more, and its stock is written off. */
export function setSpecs(place: Place, goods: Goods, read: ReturnType<typeof readSpecs>) {
  const holder = shopStock(goods.shopId)
  // Must come before `goods.specs` is replaced, or nothing would be found to drop.
  const dropped = goods.specs.filter((old) => !read.some(({ spec }) => spec.id === old.id))
  goods.specs = read.map(({ spec }) => spec)
  goods.formerSpecs = [...(goods.formerSpecs ?? []), ...dropped]
  const writtenOff = dropped.map((spec) => ({ spec, change: -stockOf(place, holder, spec.id) }))
  for (const { spec, change } of [...read, ...writtenOff]) {
    // A posting has a direction and a count that is not negative: a change of -3 takes 3 from the
    // holder.
    const way = change < 0 ? { from: holder } : { to: holder }
    postStock(place, { ...way, specId: spec.id, count: Math.abs(change), reason: '商品编辑' })
  }
}
