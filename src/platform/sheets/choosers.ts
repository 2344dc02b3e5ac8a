/*
 * Lets the user scan a code or choose an address or a place, and turns leaving without an answer
 * into a thrown `Cancelled`.
 */
import { Cancelled } from '../cancelled'
import type { MapPoint, PostalAddress } from '../pickers'
import { choose } from './dialogs'
import { mapPoints, postalAddresses } from './places'
import { present } from './present'
import ScanScreen from './scanScreen.vue'

/**
 * Only undefined means leaving, so an empty text or 0 would pass as an answer.
 */
function answered<T>(answer: T | undefined): T {
  if (answer === undefined) throw new Cancelled('cancel')
  return answer
}

/** Once it has closed, the next code of a hardware scanner belongs to the page. */
export const scanCode = async () => answered(await present<string>(ScanScreen, {}, 0))

export async function choosePostalAddress(): Promise<PostalAddress> {
  const rows = postalAddresses.map(({ name, phone, province, city, county, detail }) => ({
    text: `${name} ${phone}`,
    note: province + city + county + detail,
  }))
  // `choose` gives -1 when the user leaves, and no address stands at that index, so `answered`
  // throws.
  return answered(postalAddresses[await choose(rows, '选择收货地址')])
}

export async function chooseMapPoint(): Promise<MapPoint> {
  const rows = mapPoints.map(({ name, address }) => ({ text: name, note: address }))
  return answered(mapPoints[await choose(rows, '选择位置')])
}
