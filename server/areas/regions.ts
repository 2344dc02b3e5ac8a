import { areaList } from '@vant/area-data'
import type { RegionNode } from '@/common/records'
import { type Area, endpoint } from '../endpoint'

/** The regions whose ids begin with the digits of the region above them, in the list's own order. */
function below(names: Record<string, string>, parent: string): RegionNode[] {
  return Object.entries(names)
    .filter(([id]) => id.startsWith(parent))
    .map(([id, name]) => ({ d: Number(id), l: name }))
}

const { province_list, city_list, county_list } = areaList

export const regionTree = below(province_list, '').map((province) => ({
  ...province,
  c: below(city_list, String(province.d).slice(0, 2)).map((city) => ({
    ...city,
    c: below(county_list, String(city.d).slice(0, 4)),
  })),
}))

export const regions: Area = {
  'GET /api/regions': endpoint({ login: 'optional', answer: () => regionTree }),
}
