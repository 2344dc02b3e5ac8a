/*
 * Adds the calls for a user's saved addresses to the shared `Calls` interface, so that each path
 * is checked against its own parameters and answer. One record serves both ways: it is sent to
 * create or modify an address, and comes back with its id settled.
 */
import type { Flag, Id, Paging } from '.'

declare module '.' {
  // Cancelling the default takes `addrId`, while the other calls that name an address take
  // `addr_id`.
  interface Calls {
    'GET /api/user/address/list': { params: Paging & { queryString?: string }; data: SavedAddress[] }
    'GET /api/user/address/detail': { params: { addr_id: Id }; data: SavedAddress }
    'GET /api/user/address/default/info': { data: SavedAddress | null }
    'POST /api/user/address/create': { params: AddressRecord; data: { addr_id: number } }
    'POST /api/user/address/modify': { params: Omit<AddressRecord, 'addr_id'> & { addr_id: Id } }
    'POST /api/user/address/set_default': { params: { addr_id: Id } }
    'POST /api/user/address/default/cancel': { params: { addrId: Id } }
    'POST /api/user/address/remove': { params: { addr_id: Id } }
  }
}

export interface AddressRecord {
  /**
   * Optional because a new address has none until creation returns it.
   */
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

/**
 * The intersection makes the id required and narrows it to a number.
 */
export type SavedAddress = AddressRecord & { addr_id: number }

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
