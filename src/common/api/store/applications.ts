import type { Flag, Id, Paging } from '..'
import type { Position } from './finder'

declare module '..' {
  interface Calls {
    /** How many more applications the user may make. */
    'GET /api/shopApply/openQuato/get': { data: { nAvailable?: number } }
    'GET /api/shopApply/validOpenQuota': { data: { isValid: Flag } }
    'GET /api/shopApply/list': { params: Paging; data: ShopApplyRecord[] }
    /** These two answer with a picture's address. */
    'GET /api/shopApply/shopQRCode': { params: { applyShopId: Id }; data: string }
    'GET /api/shopApply/authorizeImage': Calls['GET /api/shopApply/shopQRCode']
    'GET /api/shopApply/shopType/list': { data: ShopTypeItem[] }
    'GET /api/shopApply/aroundBusiness/list': { data: ShopTypeItem[] }
    'GET /api/shopApply/status': { params: { id?: Id }; data: ShopApplyRecord | null }
    /** Whether a place may take a new store. */
    'GET /api/shopApply/addressValid': { params: Position; data: { isValid: Flag; validMsg?: string } }
    'POST /api/shopApply/add': { params: ShopApplyForm }
    /** Hands in the proof of payment. */
    'POST /api/shopApply/putAudit': { params: { id: Id; tradeNo: string; payPicture: string } }
    'POST /api/shopApply/reset': { params: { id: Id } }
    'POST /api/shopApply/supplement/input': { params: { id: Id; data: string[] } }
    'GET /api/amap/search/keyword': { params: PlaceQuery; data: FoundPlaces }
    'GET /api/amap/search/around': { params: PlaceQuery & Position; data: FoundPlaces }
  }
}

/** 0 to be filled in, 1 under review, 2 real name, 3 contract, 4 payment, 5 rejected, 6 opened. */
export type ShopApplyStatus = 0 | 1 | 2 | 3 | 4 | 5 | 6

export interface ShopApplyRecord {
  id: number
  status: ShopApplyStatus
  shopName?: string
  shopTypeStr?: string
  address?: string
  createTime?: string
  rejectReason?: string
}

export interface ShopTypeItem {
  type: string
  typeStr: string
}

export interface ShopApplyForm {
  shopName: string
  shopType: string
  addressProvince: string
  addressCity: string
  addressCounty: string
  /** Of the place on the map. */
  addressName: string
  addressLatitude: string
  addressLongitude: string
  addressDetail: string
  /** Square metres. */
  area: number
  /** Yuan, not fen. */
  rent: number
  aroundBusiness: string[]
  /** The surrounding business in the user's own words. */
  aroundBusinessScope: string
  aroundBrand: string
  innerPicture: string[]
  outerPicture: string[]
  aroundPicture: string[]
  /** At most one. */
  video: string[]
  tradeNo: string
  payPicture: string
  /** Supplementary pictures. */
  sbPicture: string[]
}

/** A blank stands for any city or keyword. */
type PlaceQuery = Paging & { city?: string; keyword: string }

export interface FoundPlaces {
  /** 0: the search has failed. */
  status: number | string
  count?: number | string
  pois?: MapPlace[] | null
}

/** The map service writes an empty text as an empty list. */
type MapText = string | []

export interface MapPlace {
  /** Longitude and latitude, joined by a comma. */
  location: string
  name: string
  /** Province, city and county. */
  pname: MapText
  cityname: MapText
  adname: MapText
  address: MapText
}
