/*
 * Opens a place on a web map, finds the device's position, and puts address and neighbourhood
 * questions to a map web service. Both questions go through one helper, which builds the query and
 * turns a refusal into an error, so callers only get the body of an accepted answer. The key lives
 * in the object that `service` returns.
 */
import { fetchWithin } from './fetchWithin'
import { openWindow } from './newWindow'
import type { MapPoint } from './pickers'

interface Geocode {
  /** Longitude and latitude, joined by a comma. */
  location: string
}

export interface NearbyPlace {
  address: string
  pname: string
  cityname: string
  adname: string
}

/** The map web service. */
interface MapService {
  geocode(place: { city: string; address: string }): Promise<{ geocodes: Geocode[] }>
  nearby(location: string): Promise<{ poisData: NearbyPlace[] }>
}

export interface Maps {
  /** Shows a place in the phone's map. */
  open(point: MapPoint): void
  /** The device's position. */
  position(): Promise<{ latitude: number; longitude: number }>
  service(key: string): MapService
}

const LONGEST_WAIT_MS = 10_000
const GEOLOCATION = { timeout: LONGEST_WAIT_MS, maximumAge: 60_000 }

async function ask<T>(path: string, parameters: Record<string, string>): Promise<T> {
  const url = `${import.meta.env.VITE_MAP_SERVICE_URL}${path}?${new URLSearchParams(parameters)}`
  const body = await fetchWithin({ url, timeout: LONGEST_WAIT_MS }, (answer) => answer.json())
  // A refusal is told in the body, where the status is a string: a number 1 would be refused too.
  if (body.status !== '1') throw new Error(`The map service refused: ${body.info}`)
  return body
}

export const maps: Maps = {
  open({ name, address, latitude, longitude }) {
    // Longitude goes first: latitude 30 and longitude 120 give "120,30". An empty name falls back
    // to the address.
    const place = new URLSearchParams({ position: `${longitude},${latitude}`, name: name || address })
    openWindow(`https://uri.amap.com/marker?${place}`)
  },
  position: () =>
    new Promise((resolve, reject) => {
      if (!navigator.geolocation) return reject(new Error('The device has no position'))
      // The browser's own limit doesn't run while it asks the user.
      setTimeout(reject, LONGEST_WAIT_MS, new Error('The position has not come'))
      // Whichever comes first settles the promise, and later calls change nothing, so the timer
      // needs no clearing. A position up to a minute old will do.
      navigator.geolocation.getCurrentPosition(({ coords }) => resolve(coords), reject, GEOLOCATION)
    }),
  service: (key) => ({
    geocode: ({ city, address }) => ask('/v3/geocode/geo', { key, city, address }),
    async nearby(location) {
      const { pois } = await ask<{ pois: NearbyPlace[] }>('/v3/place/around', { key, location })
      return { poisData: pois }
    },
  }),
}
