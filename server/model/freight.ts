import type { ExpressTerms, FeeBand, StoreTerms } from '@/common/api/freight'
import { Refusal } from '../endpoint'
import { memory, type Place } from '../world'

interface Owned {
  id: number
  shopId: number
}
export type ExpressTariff = Owned & ExpressTerms
export type StoreTariff = Owned & StoreTerms

export const expressTemplates = memory((): ExpressTariff[] => [])
export const storeTemplates = memory((): StoreTariff[] => [])

/** The express template of each goods that has one. */
export const templateOfGoods = memory(() => new Map<number, number>())
/** The same for delivery from a store. */
export const storeTemplateOfGoods = memory(() => new Map<number, number>())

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
