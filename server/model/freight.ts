import type { ExpressTerms, FeeBand, StoreTerms } from '@/common/api/freight'
import { Refusal } from '../endpoint'
import { memory, type Place } from '../world'
import type { Goods } from './goods'

interface Owned {
  id: number
  shopId: number
}
export type ExpressTariff = Owned & ExpressTerms
export type StoreTariff = Owned & StoreTerms

export const expressTemplates = memory((): ExpressTariff[] => [])
export const storeTemplates = memory((): StoreTariff[] => [])

export const GOODS_WAYS = ['express', 'store', 'selfTake'] as const

/** How a shop delivers a goods. */
export interface Carriage {
  /** None: in every way that the shop offers. */
  ways?: (typeof GOODS_WAYS)[number][]
  expressTplId?: number
  storeTplId?: number
}

/** What each shop has set itself, by goods and shop. */
export const carriages = memory(() => new Map<number, Map<number, Carriage>>())

export const ownCarriage = (place: Place, shopId: number, goods: Goods): Carriage =>
  carriages(place).get(goods.id)?.get(shopId) ?? {}

/** What a shop hasn't set is as the goods' own shop has it. */
export const carriageIn = (place: Place, shopId: number, goods: Goods): Carriage => ({
  ...ownCarriage(place, goods.shopId, goods),
  ...ownCarriage(place, shopId, goods),
})

export function setCarriage(place: Place, shopId: number, goods: Goods, carriage: Carriage) {
  const byShop = carriages(place).get(goods.id) ?? new Map<number, Carriage>()
  carriages(place).set(goods.id, byShop.set(shopId, carriage))
}

/** The goods that any shop has bound to a template. */
export const boundGoodsIds = (place: Place, tplId: number) =>
  [...carriages(place)].flatMap(([goodsId, byShop]) =>
    [...byShop.values()].some((one) => one.expressTplId === tplId || one.storeTplId === tplId) ? goodsId : [],
  )

/** A way that can't be switched off for a goods always holds. */
export function goesBy(place: Place, shopId: number, goods: Goods, way: string) {
  const { ways } = carriageIn(place, shopId, goods)
  return !ways || goods.isVirtual || !GOODS_WAYS.some((known) => known === way && !ways.includes(known))
}

function findIn<Template extends Owned>(templates: Template[], tplId: number): Template {
  const found = templates.find(({ id }) => id === tplId)
  if (!found) throw new Refusal(404, '运费模板不存在')
  return found
}

export const findExpressTemplate = (place: Place, tplId: number) => findIn(expressTemplates(place), tplId)
export const findStoreTemplate = (place: Place, tplId: number) => findIn(storeTemplates(place), tplId)

/** What travels under one template. */
export interface Load {
  pieces: number
  grams: number
}

const liesIn = (regions: readonly unknown[], ids: readonly unknown[]) =>
  ids.some((id) => regions.map(String).includes(String(id)))

/** `regions`: the ids of the address's province and city. */
export const deliversTo = ({ non_deliver }: ExpressTariff, regions: readonly unknown[]) =>
  !liesIn(regions, non_deliver)

/** Where no rule applies, delivery is free. */
export function expressFee({ special, type }: ExpressTariff, load: Load, regions: readonly unknown[]) {
  const rule = special.find(({ region_id }) => liesIn(regions, region_id))
  if (!rule) return 0
  const further = Math.max(0, (type === 'weight' ? load.grams : load.pieces) - rule.num)
  return rule.carriage + (rule.num_added && Math.ceil(further / rule.num_added) * rule.carriage_added)
}

/** What lies beyond the last band costs as much as that. */
const bandFee = (bands: FeeBand[], value: number) =>
  bands.findLast(({ rangeMin }) => value > rangeMin || !rangeMin)?.fee ?? 0

export const storeFee = ({ basePrice, distance, weight }: StoreTariff, { grams }: Load, metres: number) =>
  basePrice + bandFee(distance, metres) + bandFee(weight, grams)
