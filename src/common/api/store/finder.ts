import type { Flag, Id, Paging } from '..'
import type { AddressRecord, LocationRecord } from '../address'

declare module '..' {
  interface Calls {
    /** The stores within range of a point, the nearest first. */
    'GET /api/shop/in_range': {
      params: Paging & Partial<LocationRecord> & { company_id?: Id; visitedVirtualShop: Flag }
      data: ShopListItem[]
    }
    'GET /api/shop/detail': { params: Partial<Position> & { shopId: Id }; data: ShopListItem }
  }
}

export type Position = Pick<LocationRecord, 'longitude' | 'latitude'>

export interface ShopListItem {
  shopId: number
  name?: string
  cover?: string
  /** Metres from the point that was sent. */
  distance?: number | null
  location?: Position | null
  address?: Partial<Pick<AddressRecord, 'province' | 'city' | 'county' | 'detail'>> | null
  phone?: string[] | null
  /** 1 is Monday, 7 Sunday. */
  businessDays?: number[] | null
  /** Such as "09:00-12:00". */
  businessHours?: string[] | null
  inBusiness?: Flag
}
