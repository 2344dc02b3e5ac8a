import type { LimitPeriod } from '@/common/api/activity'
import type { CombinedItem, CourseContent, GoodsRecord, LevelRule } from '@/common/api/goods'
import { Refusal } from '../endpoint'
import { memory, type Place } from '../world'
import { now, timeText } from './clock'
import { currentShop, findShop } from './shops'

/** Amounts are in fen. */
export interface Spec {
  id: number
  name: string
  price: number
  /** Struck through beside the price; 0: none. */
  originPrice: number
  /** What the seller or sharer earns. */
  profit: number
  picture: string
  /** In grams. */
  weight?: number
  /** How its shop has set the `profit`: type 0 in hundredths of a percent, 1 in fen. */
  commission?: { type: 0 | 1; value: number }
  /** Its option in each of the goods' properties. */
  options?: string[]
  /** The levels that may buy it, those of agents in a dealer company; none: anybody. */
  levelRules?: LevelRule[]
}

/** A unit of sale. Orders and stock count in single pieces all the same. */
export interface Unit {
  id: number
  name: string
  pieces: number
  /** The share of its price that a piece costs in this unit. */
  percent: number
}

/** The pieces that one user may buy. */
export interface Limit {
  period: Exclude<LimitPeriod, 'unlimited'>
  count: number
  /** Other goods that count towards it. */
  sharedWith?: number[]
}

export interface Goods {
  id: number
  /** The shop that holds its stock; other shops sell from there. */
  shopId: number
  categoryId: number
  name: string
  summary: string
  /** The first is the cover. */
  pictures: string[]
  detailPictures: string[]
  /** The lowest freight, in fen. */
  freight: number
  isOnSale: boolean
  /** Pieces sold before the orders of this world. */
  soldBefore: number
  specs: Spec[]
  /** Deleted by its shop. Their orders and stock logs still find them. */
  formerSpecs?: Spec[]
  /** The names of the specs' dimensions. */
  properties?: string[]
  /** The first is the single piece. */
  units?: Unit[]

  /** "free", "vip", or one of the company's own. */
  type?: string
  tag?: { id: number; code: string; name: string }
  /** The category page doesn't show it. */
  isHidden?: boolean
  /** Stands in place of the detail pictures. */
  richText?: string
  video?: { cover: string; url: string }

  limit?: Limit
  /** It can't be bought before. */
  opensAt?: number
  /** Why it isn't sold in this app, though it may be shared. */
  soldElsewhere?: string
  /** Why it is only on show. */
  onlyShown?: string
  /** The one pool of a dealer company that sells it; none: all do. */
  poolId?: number
  /** The one stock of a dealer that it goes into; none: either. */
  stockType?: 'local' | 'cloud'

  /** Its pieces bear no security codes: it is made when it is ordered, or the shop's own. */
  isFresh?: boolean
  /** It leaves a warehouse of its own: bought with others, it is an order of its own. */
  warehouse?: string
  /** Nothing is shipped. */
  isVirtual?: boolean
  isCombined?: boolean
  /** It is a card for these services. */
  services?: CombinedItem[]
  /** `opensAt`: none is always open. */
  lessons?: (Omit<CourseContent, 'un_lock_time'> & { opensAt?: number })[]
  /** It comes from abroad: the buyer gives a real name, and it is settled apart. */
  imported?: Pick<GoodsRecord, 'trade_type' | 'country' | 'price_type' | 'rate' | 'supplier_name'>
}

/** What a piece earns that an activity sells at another price. */
export const profitAt = ({ profit, price: usual }: Spec, price: number) =>
  usual && Math.round((profit * price) / usual)

export const allGoods = memory((tenant): Goods[] => structuredClone(tenant.goods))

export function findGoods(place: Place, goodsId: number): Goods {
  const found = allGoods(place).find(({ id }) => id === goodsId)
  if (!found) throw new Refusal(404, '商品不存在')
  return found
}

export function findSpec(place: Place, specId: number): { goods: Goods; spec: Spec } {
  const isIt = ({ id }: Spec) => id === specId
  for (const goods of allGoods(place)) {
    const spec = goods.specs.find(isIt) ?? goods.formerSpecs?.find(isIt)
    if (spec) return { goods, spec }
  }
  throw new Refusal(404, '商品规格不存在')
}

/** The spec that bears a bar code: "69" and its id. A goods' own number stands for its first spec. */
export const specOfCode = ({ id, specs }: Goods, code: string) =>
  code === `YX${id}` ? specs[0] : specs.find((spec) => code === `69${spec.id}`)

/** As `findSpec`, for who wants to buy it. */
export function findSpecOnSale(place: Place, specId: number) {
  const found = findSpec(place, specId)
  if (!found.goods.isOnSale || found.goods.formerSpecs?.includes(found.spec))
    throw new Refusal(1, `${found.goods.name}已下架`)
  return found
}

/** Without an id, none. */
export function findUnit(goods: Goods, unitId?: number): Unit | undefined {
  const found = goods.units?.find(({ id }) => id === unitId)
  if (unitId && !found) throw new Refusal(404, '商品单位不存在')
  return found
}

/** When a timed sale opens, while that lies ahead. */
export const openingOf = (place: Place, { opensAt = 0 }: Goods) =>
  opensAt > now(place) ? opensAt : undefined

/** Why nobody can order the goods now, if so. */
export function saleObstacle(place: Place, goods: Goods): string | undefined {
  if (!goods.isOnSale) return '商品已下架'
  const opening = openingOf(place, goods)
  return (
    goods.soldElsewhere ?? goods.onlyShown ?? (opening ? `${timeText(opening).slice(5, 16)} 开售` : undefined)
  )
}

/** The company's goods that a shop has not taken in, by shop. */
export const unpickedGoods = memory(({ shops, goods }) => {
  const ids = goods.flatMap(({ id, isHidden }) => (id % 10 === 9 && !isHidden ? id : []))
  return new Map(shops.slice(1).map(({ shop_id }) => [shop_id, new Set(ids)]))
})

/** Deleted by their shops. Their orders still find them. */
export const removedGoods = memory(() => new Set<number>())

/** The prices that shops have set for the company's goods, by "shop spec". */
export const shopPrices = memory(() => new Map<string, number>())

export const priceInShop = (place: Place, shopId: number | undefined, spec: Spec) =>
  shopPrices(place).get(`${shopId} ${spec.id}`) ?? spec.price

/** A shop has its own goods, and those of the company that it has taken in. */
export function isInShop(place: Place, shopId: number, goods: Goods): boolean {
  if (removedGoods(place).has(goods.id)) return false
  const isCompanys = goods.shopId === place.tenant.shops[0]?.shop_id
  return goods.shopId === shopId || (isCompanys && !unpickedGoods(place).get(shopId)?.has(goods.id))
}

/** The goods that a shop has taken off its shelves. */
export const shelvedOff = memory(
  ({ shops }) => new Map(shops.map(({ shop_id }) => [shop_id, new Set<number>()])),
)

export const isSoldBy = (place: Place, shopId: number, goods: Goods) =>
  isInShop(place, shopId, goods) && !shelvedOff(place).get(shopId)?.has(goods.id)

/** The shop from which a user buys a goods: the one that is named, else the one that they are in, if it has it. */
export function sellingShopId(shopper: Place & { userId: number }, goods: Goods, named?: number): number {
  if (named) return findShop(shopper, named).shop_id
  const { shop_id } = currentShop(shopper)
  return isInShop(shopper, shop_id, goods) ? shop_id : goods.shopId
}
