import type { Flag } from '.'

export interface AddressRecord {
  addr_id?: number | string
  name: string
  phone: string
  province: string
  city: string
  county: string
  /** Missing where the server no longer knows the region of that name. */
  province_id?: number
  city_id?: number
  county_id?: number
  detail: string
  default?: Flag
  /** "mine": the dealer's own address. */
  addr_type?: 'customer' | 'mine'
  longitude?: number | string
  latitude?: number | string
}

/** The place found for a position. */
export interface LocationRecord {
  longitude: number | string
  latitude: number | string
  landmark: string
  detail: string
  province: string
  city: string
  county: string
}
