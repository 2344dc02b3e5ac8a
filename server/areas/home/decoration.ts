/*
 * Serves the decorated pages of the app and settles which shop the user is in. Pages are stored as
 * functions and made anew for each request, because they can depend on the time left in the day.
 */
import { type Area, endpoint, id, number, optional, Refusal } from '../../endpoint'
import { beginningOf, DAY, now } from '../../model/clock'
import { currentShop, enterShop, findOpenShop } from '../../model/shops'

export const endpoints: Area = {
  'GET /api/app/config/page': endpoint({
    login: 'optional',
    params: { pageId: id(), templateId: optional(id()) },
    answer(call) {
      const { tenant } = call
      const make = tenant.pages[call.params.pageId]
      if (!make) throw new Refusal(404, '页面不存在')
      const time = now(call)
      // A day ahead, cut back to its beginning, is the coming midnight. At 23:59:30 this gives 30
      // seconds.
      return make({ tenant, untilMidnight: Math.ceil((beginningOf('day', time + DAY) - time) / 1000) })
    },
  }),
  /** A store that is named is where the user is from then on. A position finds the head shop. */
  'POST /api/user/in_shop': endpoint({
    login: 'optional',
    params: {
      shopId: optional(id()),
      latitude: optional(number(-90, 90)),
      longitude: optional(number(-180, 180)),
    },
    answer(call) {
      const { shopId } = call.params
      // Only a shop that was named and found is entered; falling back to the current shop changes
      // nothing.
      const shop = shopId ? findOpenShop(call, shopId) : currentShop(call)
      if (shopId && shop) enterShop(call, shopId)
      return { shopId: shop?.shop_id ?? null }
    },
  }),
}
