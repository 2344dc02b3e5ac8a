import { platform } from '@/platform'
import { parseAddress } from '@/platform/pages/address'
import { decode } from '../method/url'
import type { Services } from '../services'

export const WEB_HOST = 'pages/home/webview'

/**
 * Which web addresses may learn about the user without a question, and use the camera. It is kept in the window's
 * storage and by the exact address: no link can claim it, and it outlasts any detour, such as a login, and a reload.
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
  const buildsOwn = CONFIG.header_platform
  /** Each company vouches for its own. */
  const keyOf = (company: string, address: string) => `trusted:${company}:${address}`

  /** A link to a page of the app vouches for the link that it hands that page. */
  function add(link: string) {
    if (link.includes('://')) platform.windowStorage.set(keyOf(store.companyCode, link), true)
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
      return isAtHome && [company, buildsOwn].some((code) => platform.windowStorage.get(keyOf(code, address)))
    },
  }
}
