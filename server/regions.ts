/*
 * Turns the flat lists of provinces, cities and counties into one tree, once, when the module is
 * loaded. An id begins with the digits of the region above it, so `group` collects the regions
 * under those digits, and the tree looks them up level by level: province 330000 finds its cities
 * under "33", and city 330100 its counties under "3301".
 */
import { areaList } from '@vant/area-data'
import type { RegionNode } from '@/common/api/common'

const { province_list, city_list, county_list } = areaList

/** Regions by the first digits of their ids, which name the region above them. */
function group(names: Record<string, string>, digits: number): Map<string, RegionNode[]> {
  const groups = new Map<string, RegionNode[]>()
  for (const [id, name] of Object.entries(names)) {
    const parent = id.slice(0, digits)
    const regions = groups.get(parent) ?? []
    regions.push({ d: Number(id), l: name })
    groups.set(parent, regions)
  }
  return groups
}

const cities = group(city_list, 2)
const counties = group(county_list, 4)

/**
 * Cut to 0 digits, every province has the parent "", so one group holds them all.
 */
export const regionTree = (group(province_list, 0).get('') ?? []).map((province) => ({
  ...province,
  c: (cities.get(String(province.d).slice(0, 2)) ?? []).map((city) => ({
    ...city,
    c: counties.get(String(city.d).slice(0, 4)) ?? [],
  })),
}))
