import { memory, type Place } from '../world'

/** Goods ids by user, the newest first. The main user has a few, one of them off sale by now. */
const kept = memory(({ people, goods }) => {
  const liked = goods.filter(({ isOnSale, isHidden }, at) => !isOnSale || (!isHidden && at % 7 === 2))
  return new Map([[people[0]?.info.user_id, liked.map(({ id }) => id)]])
})

export const favouritesOf = (place: Place, userId: number): readonly number[] => kept(place).get(userId) ?? []

export function setFavourite(place: Place, userId: number, goodsId: number, isFavourite: boolean) {
  const others = favouritesOf(place, userId).filter((id) => id !== goodsId)
  kept(place).set(userId, isFavourite ? [goodsId, ...others] : others)
}
