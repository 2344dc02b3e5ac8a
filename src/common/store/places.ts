/*
 * Looks up coordinates for an address and an address for coordinates through the map service, each
 * with its own key from the agent's settings. A failed lookup in getGeo gives empty coordinates,
 * while getAddrByLoc rejects without a reason and stores a location only on success.
 */
import { platform } from '@/platform'
import type { NearbyPlace } from '@/platform/maps'
import type { LocationRecord } from '../api/address'
import type { Services } from '../services'
import type { RootActions } from './types'

type Position = Parameters<RootActions['getAddrByLoc']>[0]

function toLocation(place: NearbyPlace, { longitude, latitude }: Position): LocationRecord {
  const { pname, cityname, adname, address } = place
  // The map service writes an empty text as an empty list.
  const [province = '', city = '', county = '', whole = ''] = [pname, cityname, adname, address].map(String)
  // Each name is cut out once, at its first occurrence: 'P', 'C' and 'D' turn 'PCDRoad 1' into
  // 'Road 1'. An empty name cuts nothing.
  const detail = [province, city, county].reduce((text, name) => text.replace(name, ''), whole)
  return { longitude, latitude, landmark: '', detail, province, city, county }
}

export function createPlaceLookups(services: Services): Pick<RootActions, 'getGeo' | 'getAddrByLoc'> {
  async function findPosition(city: string, address: string): Promise<string | undefined> {
    const key = services.store.mine.agent?.amapKey2
    if (!key) return undefined
    const { geocodes } = await platform.maps.service(key).geocode({ city, address })
    return geocodes[0]?.location
  }

  return {
    async getGeo(address) {
      const found = await findPosition(address.city, address.county + address.detail).catch(() => undefined)
      const [longitude = '', latitude = ''] = found?.split(',') ?? []
      // Changes the caller's own object and returns it; '113.9,22.5' becomes longitude '113.9' and
      // latitude '22.5'.
      return Object.assign(address, { longitude, latitude })
    },
    async getAddrByLoc(position) {
      const key = services.store.mine.agent?.amapKey1
      if (!key) return Promise.reject()
      const { poisData } = await platform.maps
        .service(key)
        .nearby(`${position.longitude},${position.latitude}`)
        .catch(() => Promise.reject())
      const [place] = poisData
      if (!place) return Promise.reject()
      const location = toLocation(place, position)
      services.store.location = location
      return location
    },
  }
}
