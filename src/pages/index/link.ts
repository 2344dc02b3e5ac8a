import type { Services } from '@/common/services'
import type { PageQuery } from '@/platform/pages'
import { request, toLaunch } from './launch'

/** What the link that has opened the home page asks for. */
export function createLink(services: Services) {
  let asked: PageQuery = {}
  /** With what a scanned code stands for, until the first pane takes it. */
  let followed: PageQuery | undefined

  return {
    read(query: PageQuery) {
      asked = toLaunch(query)
      const { queryVal } = services.store
      if (asked.shop_id && queryVal) queryVal.shopId = asked.shop_id
    },
    async follow(): Promise<PageQuery> {
      followed = asked.scene ? await request(services, asked) : asked
      return followed
    },
    tab: () => asked.name ?? '',
    shopId: () => followed?.shop_id,
    take(): PageQuery {
      const query = followed ?? {}
      followed = undefined
      return query
    },
  }
}
