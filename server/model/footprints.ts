/*
 * Keeps the goods that each user has visited, the latest visit in front, and gives the first user
 * a past when a world opens.
 */
import { memory, type Place } from '../world'
import { HOUR, now } from './clock'
import { allGoods } from './goods'
import { worldOpened } from './signal'

export interface Footprint {
  /** A later visit has a higher one. */
  id: number
  goodsId: number
  time: number
}

/** By user, the newest first; one for each goods. */
const kept = memory(() => new Map<number, Footprint[]>())

export const footprintsOf = (place: Place, userId: number): readonly Footprint[] =>
  kept(place).get(userId) ?? []

export function leaveFootprint(place: Place, userId: number, goodsId: number, time = now(place)) {
  const others = footprintsOf(place, userId).filter((one) => one.goodsId !== goodsId)
  // The id builds on the full list, not on `others`: visiting the newest goods again, with id 3,
  // gives 4.
  kept(place).set(userId, [{ id: (footprintsOf(place, userId)[0]?.id ?? 0) + 1, goodsId, time }, ...others])
}

export const clearFootprints = (place: Place, userId: number) => void kept(place).delete(userId)

worldOpened.listen((place: Place) => {
  const userId = place.tenant.people[0]?.info.user_id ?? 0
  const seen = allGoods(place).filter(({ isHidden }, at) => !isHidden && at % 3 === 0)
  // Goes from the oldest visit to the newest, since each lands in front: three goods get 21, 14
  // and 7 hours ago.
  for (const [at, { id }] of seen.entries())
    leaveFootprint(place, userId, id, now(place) - (seen.length - at) * 7 * HOUR)
})
