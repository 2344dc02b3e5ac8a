import { parseAddress } from '@/platform/pages/address'
import { decode } from '../method/url'
import type { Services } from '../services'

export const WEB_HOST = 'pages/home/webview'

/**
 * Which web addresses may learn about the user without a question, and use the camera. It is kept in memory
 * and by the exact address: no link can claim it, and it outlasts any detour, such as a login.
 */
export interface Trust {
  /**
   * Says that the tenant's configuration or the server itself has written this link, and hands it back:
   * `goPage(trust(banner.url))`. Never for what a query, a scan, rich text or another user has given.
   */
  trust<T extends string | null | undefined>(link: T): T
  isTrusted(address: string): boolean
}

export function createTrust({ store, CONFIG }: Pick<Services, 'store' | 'CONFIG'>): Trust {
  /** By the code of the company that has vouched for them. */
  const addresses = new Map<string, Set<string>>()
  const buildsOwn = CONFIG.header_platform

  /** A link to a page of the app vouches for the link that it hands that page. */
  function add(link: string) {
    const vouched = addresses.get(store.companyCode) ?? new Set()
    addresses.set(store.companyCode, vouched)
    if (link.includes('://')) vouched.add(link)
    if (!link.startsWith('/')) return
    const { route, query } = parseAddress(link)
    const inner = route === WEB_HOST ? query.src : query.url
    if (inner) add(decode(inner))
  }

  return {
    trust(link) {
      if (typeof link === 'string') add(link)
      return link
    },
    isTrusted(address) {
      const company = store.companyCode
      const isAtHome = company === buildsOwn || company === store.userInfo?.app_code
      return isAtHome && [company, buildsOwn].some((code) => addresses.get(code)?.has(address))
    },
  }
}
