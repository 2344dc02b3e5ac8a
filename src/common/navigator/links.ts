import { parseAddress } from '@/platform/pages/address'
import type { MapPoint } from '@/platform/pickers'
import type { Services } from '../services'

/** What a shared link says of its sharer and its company. */
const SHARED = ['invite_code', 'header', 'source', 'attach', 'ddl']

/** The page of this app that a poster's code or a shared web link names; any other text as it is. */
export function toOwnPage({ CONFIG }: Services, text: string): string {
  const mark = text.indexOf('#/')
  const isOwn = [CONFIG.shareWebUrl, `${window.location.origin}/`].some(
    (host) => host && text.startsWith(host),
  )
  return isOwn && mark > 0 ? text.slice(mark + 1) : text
}

const queryOf = (link: string) => (link.startsWith('/') ? parseAddress(link).query : {})

/** Credits whoever has shared the page, as a launch by the same link does. */
export function creditSharer({ store }: Services, link: string) {
  const query = queryOf(link)
  if (SHARED.some((name) => query[name])) store.followLink(query)
}

/** The home page on its way to another one. It takes the app to the company that the link names. */
export function throughHome(link: string): string {
  const { header } = queryOf(link)
  return `/pages/index?${header ? `header=${header}&` : ''}url=${encodeURIComponent(link)}`
}

export function isOfOtherCompany({ CONFIG, store }: Services, link: string): boolean {
  const { header } = queryOf(link)
  return !!header && header !== (store.companyCode || CONFIG.header_platform)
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
