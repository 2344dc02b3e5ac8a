import type { MapPoint } from '@/platform/pickers'
import type { UserProfile } from '../api/account'
import { md5 } from '../md5'

/** Fills in what a web link asks to be told about the user. */
export function fillPlaceholders(link: string, info?: UserProfile['info']): string {
  return link
    .replaceAll('{_invite_code_}', () => info?.invite_code ?? '')
    .replaceAll('{_phone_}', () => info?.phone ?? '')
    .replace(/_md5\((.*)\)_/s, (_, text: string) => md5(text))
}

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
