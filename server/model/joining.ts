import { memory, type Place } from '../world'

/** A shop takes part in the company's activities, promotions and coupons, except in these. */
const stayingOut = memory(() => new Set<string>())

/** Where no shop is named, the company's offer stands. */
export const takesPart = (place: Place, shopId: number | undefined, offerId: number) =>
  !stayingOut(place).has(`${shopId} ${offerId}`)

export function setTakingPart(place: Place, shopId: number, offerId: number, joins: boolean) {
  stayingOut(place)[joins ? 'delete' : 'add'](`${shopId} ${offerId}`)
}
