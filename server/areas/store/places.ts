/*
 * Answers place searches by keyword or by position from a grid that is built once, when the module
 * loads. Both endpoints filter this shared grid and pass the matches to found, which pages them
 * but counts them all.
 */
import type { FoundPlaces, MapPlace } from '@/common/api/store/applications'
import { type Area, endpoint, number, optional, paged, paging, text } from '../../endpoint'
import { metresBetween, places } from '../../map'

/**
 * The names form the rows from north to south and the kinds the columns from west to east, which
 * makes 7 × 7 = 49 places around each known one. The fourth of each lies on the known position,
 * and the outermost are 3 × 0.004 = 0.012 degrees away.
 */
const NAMES = ['和平', '朝晖', '新华', '锦绣', '望江', '青年', '长虹']
const KINDS = ['广场', '大厦', '商业街', '花园', '购物中心', '科技园', '公寓']
/** Degrees between neighbours. */
const STEP = 0.004
const AROUND_METRES = 3000

/** Around each place that the map knows lies a grid of made-up ones. */
const grid = places.flatMap(([x, y, pname, cityname, adname]) =>
  NAMES.flatMap((name, row) =>
    KINDS.map((kind, column) => ({
      location: [Number(x) + (column - 3) * STEP, Number(y) + (3 - row) * STEP]
        .map((at) => at.toFixed(6))
        .join(),
      name: name + kind,
      pname,
      cityname,
      adname,
      address: `${name}路${18 + 40 * column}号`,
    })),
  ),
)

const found = (list: MapPlace[], params: Parameters<typeof paged>[1]): FoundPlaces => ({
  status: '1',
  count: String(list.length),
  pois: paged(list, params).data,
})

const query = { ...paging, city: optional(text()), keyword: text() }

export const endpoints: Area = {
  'GET /api/amap/search/keyword': endpoint({
    login: 'optional',
    params: query,
    answer({ params }) {
      // A blank city does not filter. Otherwise it must equal the name of the city or the province
      // exactly.
      const city = params.city?.trim()
      const list = grid
        .filter(({ pname, cityname }) => !city || city === cityname || city === pname)
        .filter(({ name, address }) => (name + address).includes(params.keyword.trim()))
      return found(list, params)
    },
  }),
  'GET /api/amap/search/around': endpoint({
    login: 'optional',
    params: { ...query, longitude: number(-180, 180), latitude: number(-90, 90) },
    answer({ params }) {
      const away = ({ location }: MapPlace) =>
        metresBetween([params.longitude, params.latitude], location.split(',').map(Number))
      // filter returns a new array, so the sort does not reorder the shared grid.
      const list = grid
        .filter((place) => away(place) <= AROUND_METRES)
        .sort((one, other) => away(one) - away(other))
      return found(list, params)
    },
  }),
}
