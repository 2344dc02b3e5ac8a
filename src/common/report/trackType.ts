import type { TrackRecord } from './records'

/** What a record of the page on top says of its place, by the kind of the record and the page's route. */
const TRACK_TYPE: Record<string, Record<string, TrackRecord>> = {
  couponTrackType: {
    'pages_third/me/coupon_receive': { ct: 'areas', dt: 'couponcenter' },
    'pages/goods/detail': { ct: 'goods', dt: 'detail', et: 'couponcenter' },
  },
  guessLikeTrackType: {
    'pages/cart/success': { dt: 'pay' },
    'pages/cart/index': { dt: 'shoppingcart' },
    'pages/goods/detail': { dt: 'details' },
    'pages/goods/search': { dt: 'search' },
    'pages/index': { dt: 'shoppingcart' },
  },
  goodsClickTrackType: {
    'pages/goods/search': { dt: 'search', et: 'result' },
  },
}

export function placeRecord({ trackDataType, ...data }: TrackRecord, route = ''): TrackRecord | undefined {
  const place = TRACK_TYPE[trackDataType ?? '']?.[route]
  return place && { ...data, ...place }
}
