import { type PageQuery, parseAddress } from '@/platform/pages/address'
import type { MapPoint } from '@/platform/pickers'
import { isSameId } from '../method/record'
import { getParmsUrl } from '../method/url'
import type { Services } from '../services'
import { leadsToSwitch } from '../store/company'
import { shownShopId } from '../store/shop'

/** What a shared link says of its sharer and its company. */
const SHARED = ['invite_code', 'header', 'source', 'attach', 'ddl']

/** The page of this app that a poster's code or a shared web link names; any other text as it is. */
export function toOwnPage({ CONFIG }: Services, text: string): string {
  const mark = text.indexOf('#/')
  const isOwn = [CONFIG.shareWebUrl, new URL('.', window.location.href).href].some(
    (host) => host && text.startsWith(host),
  )
  // The bare address of the web app is that of its home page.
  return isOwn && mark > 0 ? text.slice(mark + 1).replace(/^\/(?=\?|$)/, '/pages/index') : text
}

export const isHome = (link: string) => link.startsWith('/pages/index')

const queryOf = (link: string) => (link.startsWith('/') ? parseAddress(link).query : {})

/** The name under which a home page's address gives its shop, if it does. An `id` goes first. */
export const shopKeyOf = (home: string) => ['id', 'shop_id'].find((key) => queryOf(home)[key])

/** The address of a home page may still name the shop of a link, and the user have gone on to another one. */
export function inShownShop({ store }: Services, home: string): string {
  const key = shopKeyOf(home)
  const shown = shownShopId(store)
  return key && shown && !isSameId(queryOf(home)[key], shown) ? getParmsUrl(home, { [key]: shown }) : home
}

const isShared = (query: PageQuery) => SHARED.some((name) => query[name])

/** Credits whoever has shared the page, as a launch by the same link does. */
export function creditSharer({ store }: Services, link: string) {
  const query = queryOf(link)
  if (isShared(query)) store.followLink(query)
}

/** A shared page sells for its sharer's shop, also to somebody who is in another one, as after a launch by it. */
export function enterSharersShop(services: Services, link: string): Promise<unknown> | undefined {
  const { store } = services
  const query = queryOf(link)
  // Some companies sell in one shop only, whichever the link names.
  const shop_id = query.shop_id && (store.mine.agent?.shopId || query.shop_id)
  if (!isShared(query) || !shop_id || isSameId(shop_id, store.shop?.shop_id)) return
  if (leadsToSwitch(services, link)) return
  return store.getShop({ flag: true, shop_id }).catch(() => {})
}

/** The home page on its way to another one. It takes the app to the company and the shop that the link names. */
export function throughHome(link: string): string {
  if (isHome(link)) return link
  const query = queryOf(link)
  const kept = ['header', 'shop_id'].flatMap((name) => (query[name] ? `${name}=${query[name]}&` : []))
  return `/pages/index?${kept.join('')}url=${encodeURIComponent(link)}`
}

/** The company that the link names, unless the user is there. */
export function otherCompanyOf({ store }: Services, link: string): string | undefined {
  const { header } = queryOf(link)
  return header === store.companyCode ? undefined : header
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
