import { parseAddress } from '@/platform/pages/address'
import { decode } from '../method/url'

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

export function createTrust(): Trust {
  const addresses = new Set<string>()

  /** A link to a page of the app vouches for the link that it hands that page. */
  function add(link: string) {
    if (link.includes('://')) addresses.add(link)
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
    isTrusted: (address) => addresses.has(address),
  }
}
