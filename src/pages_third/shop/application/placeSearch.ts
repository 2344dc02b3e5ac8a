import { reactive, shallowRef } from 'vue'
import type { MapPlace } from '@/common/api/store/applications'
import { useApp } from '@/common/services'
import { rememberForUser } from '@/common/store/memory'
import { useLoad } from '@/components/page/load'
import { platform } from '@/platform'
import { useHostPage } from '@/platform/pages'

export interface Point {
  latitude: number
  longitude: number
}

const PAGE_SIZE = 20
const ANY = ' '
const START: Point = { latitude: 39.909, longitude: 116.39742 }

/** What was searched for last outlasts the page. */
const lastSearch = rememberForUser(() => reactive({ area: '北京市', keyword: '' }))

export function pointOf({ location }: MapPlace): Point {
  const [longitude = Number.NaN, latitude = Number.NaN] = String(location).split(',').map(Number)
  return { latitude, longitude }
}

const isOnMap = (place: MapPlace) => Object.values(pointOf(place)).every(Number.isFinite)

/** The places found by keyword or around a point, page by page, and the point that the map shows. */
export function usePlaceSearch() {
  const services = useApp()
  const { $ajax } = services
  const wanted = lastSearch(services)
  const host = useHostPage()
  const point = shallowRef(START)
  const places = shallowRef<MapPlace[]>([])
  let hasMore = false
  /** Without it, the search is by keyword. */
  let around: Point | undefined
  let page = 1

  function ask() {
    const paging = { page, num: PAGE_SIZE }
    const options = { canNoToken: true } as const
    return around
      ? $ajax('/api/amap/search/around', { ...paging, keyword: ANY, city: ANY, ...around }, options)
      : $ajax(
          '/api/amap/search/keyword',
          { ...paging, city: wanted.area, keyword: wanted.keyword || ANY },
          options,
        )
  }

  const load = useLoad(ask, {
    on: 'call',
    done(data) {
      hasMore = false
      if (!data || Number(data.status) === 0) return
      const found = (data.pois ?? []).filter(isOnMap)
      places.value = page === 1 ? found : [...places.value, ...found]
      if (page === 1 && found[0]) point.value = pointOf(found[0])
      hasMore = Number.parseInt(String(data.count), 10) > page * PAGE_SIZE
      page++
    },
  })

  function search(centre?: Point) {
    around = centre
    page = 1
    hasMore = false
    // While the map is dragged the list stays, or it would blink at every move.
    if (centre) point.value = centre
    else places.value = []
    platform.pages.scrollTo(0, false, host)
    load.reload()
  }

  function next() {
    if (hasMore && !load.pending) load.reload()
  }

  return { wanted, point, places, load, search, next }
}
