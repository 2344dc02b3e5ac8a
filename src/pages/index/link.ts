import type { Services } from '@/common/services'
import type { PageQuery } from '@/platform/pages'
import { request, toLaunch } from './launch'

/** What the link that has opened the home page asks for. */
export function createLink(services: Services) {
  let asked: PageQuery = {}
  /** With what a scanned code stands for, until the first pane takes it. */
  let followed: PageQuery | undefined
  /** Until the app has been there. */
  let shopId: string | undefined

  return {
    read(query: PageQuery) {
      asked = toLaunch(query)
      const { queryVal } = services.store
      if (asked.shop_id && queryVal) queryVal.shopId = asked.shop_id
    },
    async follow(): Promise<PageQuery> {
      followed = asked.scene ? await request(services, asked) : asked
      shopId = followed.shop_id
      return followed
    },
    tab: () => asked.name ?? '',
    /** Enters the shop that it names, if it names one. */
    async enterShop() {
      const { store } = services
      const shop_id = shopId
      shopId = undefined
      if (shop_id) await store.getShop({ flag: true, shop_id }).catch(() => {})
      if (!store.shop) await store.getShop()
    },
    take(): PageQuery {
      const query = followed ?? {}
      followed = undefined
      return query
    },
  }
}
