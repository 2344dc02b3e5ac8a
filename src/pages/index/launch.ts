import type { LaunchQuery } from '@/common/api/common'
import { decode, parse_url } from '@/common/method/url'
import type { Services } from '@/common/services'
import type { PageQuery } from '@/platform/pages'

/** The address of the container as its pages read it: `id` is another name of the shop. */
export const toLaunch = (query: PageQuery): PageQuery =>
  query.id ? { ...query, shop_id: query.id } : { ...query }

/** The address of the container without what is followed only once: the link, the code and the look around. */
export function toAddress(
  route: string,
  { url: _, scene: __, auditPreview: ___, ...query }: PageQuery,
): string {
  const pairs = Object.entries(query).map((pair) => pair.join('='))
  return `/${route}${pairs.length ? `?${pairs.join('&')}` : ''}`
}

/**
 * What a scanned code changes: its page takes the place of the one that the address names, and the shop
 * and the inviter of the address give way to those of the page.
 */
export function followCode(query: PageQuery, page: string) {
  const { shop_id: _, company_id: __, ...launch } = query
  const named = page.includes('?') ? parse_url(page) : undefined
  // The address holds links encoded, the server's answer holds them plain.
  const followed: PageQuery = { ...(named ? launch : query), url: encodeURIComponent(page) }
  if (named?.shop_id) followed.shop_id = named.shop_id
  if (named?.company_id) followed.company_id = named.company_id
  if (named?.header) followed.header = named.header

  const parameters: Partial<LaunchQuery> = {}
  if (named?.invite_code) Object.assign(parameters, { invite_code: named.invite_code, _firstData: true })
  if (named?.shop_id) parameters.shopId = named.shop_id
  for (const key of ['ddl', 'source', 'header'] as const) {
    const value = named?.[key]
    if (value) parameters[key] = value
  }
  return { query: followed, parameters }
}

/** Asks what a scanned code stands for and takes over what it names. */
export async function request({ $ajax, store }: Services, query: PageQuery): Promise<PageQuery> {
  const { code = '' } = parse_url(decode(query.scene ?? ''))
  const { data } = await $ajax('/api/qrcode/info', { code }, { noToken: true, noAlert: true }).promise()
  if (!data?.page) return query

  const followed = followCode(query, data.page)
  const { header, ...parameters } = followed.parameters
  // The shop that is known is the company's before.
  if (header && header !== store.companyCode) parameters.shopId ??= ''
  if (store.queryVal) Object.assign(store.queryVal, parameters)
  if (header) store.enterCompany(header)
  // A shop that the page names is entered before it opens.
  if (!followed.query.shop_id) store.getShop().catch(() => {})
  return followed.query
}
