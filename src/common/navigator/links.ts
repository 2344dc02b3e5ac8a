import type { MapPoint } from '@/platform/pickers'

/** The link with the path that has replaced its own, if one has. */
export function toCurrentPath(link: string, moved: Record<string, string>): string {
  const mark = link.indexOf('?')
  const path = mark < 0 ? link : link.slice(0, mark)
  return Object.hasOwn(moved, path) ? moved[path] + link.slice(path.length) : link
}

/** Reads "location://latitude,longitude,name,address". */
export function toMapPoint(link: string): MapPoint | undefined {
  const [latitude, longitude, name = '', ...address] = link.slice('location://'.length).split(',')
  if (!latitude || !longitude) return undefined
  return { latitude: Number(latitude), longitude: Number(longitude), name, address: address.join(',') }
}
