/*
 * Lists the open shops near a position, gives the details of one, and adds branches to a place
 * whose company is configured for several shops. The listener on worldOpened sends each branch
 * through openShop, which appends it to the list that the endpoints read. Both endpoints build
 * their answer with distanceTo and toItem, so a shop looks the same in either.
 */
import type { ShopRecord } from '@/common/api/shop'
import type { ShopListItem } from '@/common/api/store/finder'
import { type Area, endpoint, flag, id, number, optional, paged, paging, Refusal } from '../../endpoint'
import { metresBetween } from '../../map'
import { photo } from '../../media'
import { ago, DAY } from '../../model/clock'
import { fillShelves } from '../../model/opening'
import { findShop, isOpenShop, shops } from '../../model/shops'
import { worldOpened } from '../../model/signal'
import type { Place } from '../../world'

const RANGE_METRES = 30_000

/** The shops have these in turn. */
const SCHEDULES = [
  { businessDays: [1, 2, 3, 4, 5], businessHours: ['09:00-12:00', '14:00-18:00'] },
  { businessDays: [1, 2, 3, 4, 5, 6, 7], businessHours: ['08:30-21:30'] },
  { businessDays: [1, 2, 4, 5, 6], businessHours: ['10:00-20:00'] },
]

/** Of a company that lets its buyers choose: name, city, county, address, position and phones. */
const BRANCHES = [
  ['武林店', '杭州市', '拱墅区', '延安路530号一层', 120.164, 30.27, '0571-85060001,13800138021'],
  ['滨江店', '杭州市', '滨江区', '江南大道228号星光大道2幢', 120.21, 30.207, '0571-85060002'],
  ['绍兴店', '绍兴市', '越城区', '解放南路777号', 120.581, 29.985, ''],
] as const

type Opening = Pick<ShopRecord, 'shop_id' | 'name' | 'user_id' | 'phone' | 'cover' | 'address'>

/** A further shop, which sells and delivers as the head shop does. */
export function openShop(place: Place, opening: Opening) {
  // The address parts are also laid out as fields of the shop itself, and they are undefined if
  // the opening has no address.
  const { province, city, county, detail } = opening.address ?? {}
  const own = { ...opening, province, city, county, detail, share_title: opening.name }
  // The clone keeps the new shop from sharing nested objects with the head shop. The new shop's
  // own fields are spread last so that they replace the copied ones.
  shops(place).push({ ...structuredClone(findShop(place)), ...own })
}

worldOpened.listen((place) => {
  const { config, companyId } = place.tenant
  if (!config.mine?.agent?.mutipleShop) return
  for (const [index, [name, city, county, detail, longitude, latitude, phone]] of BRANCHES.entries()) {
    // A company with id 1000 gets the shops 1021, 1022 and 1023. The id also decides the opening
    // hours in toItem.
    const shop_id = companyId + 21 + index
    openShop(place, {
      shop_id,
      name: `${findShop(place).company?.company_name}（${name}）`,
      user_id: companyId,
      phone,
      cover: photo('square', 'convenience-store', index),
      address: { province: '浙江省', city, county, detail, longitude, latitude },
    })
    // The shop has to be in the list already, since its shelves are filled by its id.
    ago(place, 90 * DAY, () => fillShelves(place, shop_id))
  }
})

export function distanceTo({ address }: ShopRecord, from: { longitude?: number; latitude?: number }) {
  const { longitude, latitude } = from
  // The caller's position is compared with undefined because 0 is a valid coordinate. Null stands
  // for a distance that cannot be told, from lack of a position on either side.
  if (longitude === undefined || latitude === undefined || !address?.longitude) return null
  return metresBetween([longitude, latitude], [Number(address.longitude), Number(address.latitude)])
}

/**
 * The position is split off from the address and becomes null unless both coordinates are there.
 * An empty phone needs its own case, as splitting it would give a list with one empty string. The
 * schedule goes by the remainder of the id: 1021 % 3 is 1, which picks the second one.
 */
function toItem(shop: ShopRecord, distance: number | null): ShopListItem {
  const { longitude, latitude, ...address } = shop.address ?? {}
  return {
    shopId: shop.shop_id,
    name: shop.name,
    cover: shop.cover,
    distance,
    location: longitude && latitude ? { longitude, latitude } : null,
    address,
    phone: shop.phone ? shop.phone.split(',') : [],
    inBusiness: shop.in_business,
    ...SCHEDULES[shop.shop_id % SCHEDULES.length],
  }
}

const from = { longitude: optional(number(-180, 180)), latitude: optional(number(-90, 90)) }

export const endpoints: Area = {
  /** Without a position, every store is in range. */
  'GET /api/shop/in_range': endpoint({
    params: { ...paging, ...from, company_id: optional(id()), visitedVirtualShop: flag() },
    answer(call) {
      // Number(null) is 0, so shops without a known distance pass the range check and sort to the
      // front. If the caller sends no position, that holds for all of them and they keep their
      // order.
      const near = shops(call)
        .filter(isOpenShop)
        .map((shop) => toItem(shop, distanceTo(shop, call.params)))
        .filter(({ distance }) => Number(distance) <= RANGE_METRES)
        .sort((one, other) => Number(one.distance) - Number(other.distance))
      return paged(near, call.params)
    },
  }),
  'GET /api/shop/detail': endpoint({
    params: { ...from, shopId: id() },
    answer(call) {
      const shop = findShop(call, call.params.shopId)
      // The list leaves closed shops out, so a direct request for one is refused as well.
      if (!isOpenShop(shop)) throw new Refusal(404, '该门店已停止营业')
      return toItem(shop, distanceTo(shop, call.params))
    },
  }),
}
