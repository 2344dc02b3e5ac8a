import type { RegionNode } from '@/common/api/common'

export interface RegionNames {
  province: string
  city: string
  county: string
}

/**
 * The regions with these names, and the regions to choose from at each level. A level without a match
 * takes its first region, and so do the levels below it.
 */
export function findRegions(provinces: readonly RegionNode[], names: Partial<RegionNames>) {
  let isKnown = true
  function find(list: readonly RegionNode[], name?: string) {
    const found = isKnown && list.find(({ l }) => l === name)
    isKnown = Boolean(found)
    return found || list[0]
  }
  const province = find(provinces, names.province)
  const cities = province?.c ?? []
  const city = find(cities, names.city)
  const counties = city?.c ?? []
  const county = find(counties, names.county)
  return {
    names: { province: province?.l ?? '', city: city?.l ?? '', county: county?.l ?? '' },
    lists: { province: provinces, city: cities, county: counties },
  }
}
