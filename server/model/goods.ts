import { Refusal } from '../endpoint'
import { memory, type Place } from '../world'

/** Amounts are in fen. */
export interface Spec {
  id: number
  name: string
  price: number
  /** Struck through beside the price. */
  originPrice: number
  /** What the seller or sharer earns. */
  profit: number
  picture: string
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
}

export const allGoods = memory((tenant): Goods[] => structuredClone(tenant.goods))

export function findGoods(place: Place, goodsId: number): Goods {
  const found = allGoods(place).find(({ id }) => id === goodsId)
  if (!found) throw new Refusal(404, '商品不存在')
  return found
}

export function findSpec(place: Place, specId: number): { goods: Goods; spec: Spec } {
  for (const goods of allGoods(place)) {
    const spec = goods.specs.find(({ id }) => id === specId)
    if (spec) return { goods, spec }
  }
  throw new Refusal(404, '商品规格不存在')
}

/** As `findSpec`, for who wants to buy it. */
export function findSpecOnSale(place: Place, specId: number) {
  const found = findSpec(place, specId)
  if (!found.goods.isOnSale) throw new Refusal(1, `${found.goods.name}已下架`)
  return found
}
