import type { GoodsRecord, SpecRecord } from '@/common/api/goods'
import { inSizes } from '../../media'
import { type Goods, priceInShop, type Spec, type Unit } from '../../model/goods'
import { priceInUnit } from '../../model/prices'
import type { Shopper } from '../../model/purchases'
import { shelfOf, stockOf } from '../../model/stock'
import { usualPrice } from '../../model/usualPrice'

export const toHead = ({ pictures }: Goods) =>
  pictures.map((picture, index) => ({ ...inSizes(picture), is_cover: index === 0 }))

const optionsOf = ({ specs }: Goods, property: number) => [
  ...new Set(specs.flatMap(({ options }) => options?.[property] ?? [])),
]

/** No two options of a goods have the same tag. */
const tagOf = (goods: Goods, property: number, option: string) =>
  `${property + 1}-${optionsOf(goods, property).indexOf(option) + 1}`

/** What a shop asks of a user for a spec, and has of it. Both are of whole units. */
export function toSpecRecord(
  shopper: Shopper,
  goods: Goods,
  spec: Spec,
  shopId: number,
  unit?: Unit,
): SpecRecord {
  const pieces = unit?.pieces ?? 1
  const levels = shopper.tenant.config.app?.purpose === 'dealer' ? 'agentLevelList' : 'vipLevelList'
  const inUnit = (price: number) => priceInUnit(price, unit) * pieces
  return {
    spec_id: spec.id,
    goods_id: goods.id,
    shop_id: shopId,
    spec_name: spec.name,
    price: inUnit(usualPrice(shopper, shopId, spec)),
    // It is for those to whom a poster is sent: what a dealer pays is nobody else's matter.
    poster_price: inUnit(priceInShop(shopper, shopId, spec)),
    origin_price: spec.originPrice * pieces,
    profit: spec.profit * pieces,
    n_available: Math.floor(stockOf(shopper, shelfOf(shopper, shopId, goods), spec.id) / pieces),
    img: [inSizes(spec.picture)],
    properties: spec.options?.map((option, at) => tagOf(goods, at, option)),
    spec_config: spec.levelRules && { [levels]: spec.levelRules },
  }
}

/** What the buyer chooses among, beside the specs themselves. */
export function toChoices(shopper: Shopper, goods: Goods, shopId: number): Partial<GoodsRecord> {
  const [piece, ...packed] = goods.units ?? []
  return {
    spec_properties: goods.properties?.map((name, at) => ({
      name,
      options: optionsOf(goods, at).map((v) => ({ tag: tagOf(goods, at, v), v })),
    })),
    unit_list: goods.units?.map((unit) => ({
      unit_id: unit.id,
      unit_name: unit.name,
      spec_list: goods.specs.map((spec) => {
        const { spec_id, price, origin_price, n_available } = toSpecRecord(shopper, goods, spec, shopId, unit)
        return { spec_id, price, origin_price, n_available }
      }),
    })),
    goods_packages:
      piece &&
      packed.map(({ id, name, pieces }) => ({
        unit_id: id,
        unit_count: 1,
        unit: name,
        convert_unit_count: pieces,
        convert_unit: piece.name,
      })),
  }
}
