import { tenants } from './tenants'

/** Places that the map knows: their position, province, city, district and address. */
export const places = [
  ['120.126', '30.276', '浙江省', '杭州市', '西湖区', '文三路478号'],
  ['120.587', '29.998', '浙江省', '绍兴市', '越城区', '鲁迅中路235号'],
  ['121.474', '31.230', '上海市', '上海市', '黄浦区', '人民大道100号'],
  ['116.407', '39.904', '北京市', '北京市', '东城区', '东长安街1号'],
  ['113.264', '23.129', '广东省', '广州市', '越秀区', '中山五路219号'],
  ['114.058', '22.543', '广东省', '深圳市', '福田区', '福中三路2012号'],
  ['104.066', '30.572', '四川省', '成都市', '武侯区', '天府大道北段966号'],
] as const

function nearest(location: string) {
  const [longitude = 0, latitude = 0] = location.split(',').map(Number)
  const distance = ([x, y]: (typeof places)[number]) =>
    Math.hypot(Number(x) - longitude, Number(y) - latitude)
  return places.toSorted((one, other) => distance(one) - distance(other))
}

/** The map web service, as far as the app asks it. It knows the keys of every tenant. */
export function answerMap(url: URL) {
  const { key = '', city = '', address = '', location = '' } = Object.fromEntries(url.searchParams)
  const isKnown = tenants.some(({ config }) => Object.values(config.mine?.agent ?? {}).includes(key))
  if (!isKnown) return { status: '0', info: 'INVALID_USER_KEY' }
  if (url.pathname.endsWith('/geocode/geo') && address) {
    const found = places.filter(([, , , name]) => name === city || address.includes(name))
    return { status: '1', info: 'OK', geocodes: found.map(([x, y]) => ({ location: `${x},${y}` })) }
  }
  if (url.pathname.endsWith('/place/around') && /^[\d.]+,[\d.]+$/.test(location)) {
    const pois = nearest(location).map(([, , pname, cityname, adname, road]) => {
      return { pname, cityname, adname, address: `${pname}${cityname}${adname}${road}` }
    })
    return { status: '1', info: 'OK', pois: pois.slice(0, 1) }
  }
  return { status: '0', info: 'INVALID_PARAMS' }
}

const METRES_A_DEGREE = 111_195

/** Between two points of longitude and latitude; good enough within a province. */
export function metresBetween([x1 = 0, y1 = 0]: number[], [x2 = 0, y2 = 0]: number[]) {
  const across = (x1 - x2) * Math.cos((y1 * Math.PI) / 180)
  return Math.round(Math.hypot(across, y1 - y2) * METRES_A_DEGREE)
}

/** Every tile of the map: blocks between streets, and a park. */
export const MAP_TILE = {
  type: 'image/svg+xml',
  content: `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 256 256">
    <path d="M0 0h256v256H0z" fill="#eeece6"/><path d="M150 90h66v70h-66z" fill="#cfe6c4"/>
    <path d="M0 90h256M0 160h256M150 0v256M216 0v256" stroke="#fff" stroke-width="5"/>
    <path d="M0 24h256M60 0v256" stroke="#fbe3a8" stroke-width="10"/></svg>`,
}
