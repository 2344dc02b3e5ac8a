/*
 * Decides which popup greets a user, and remembers who isn't to see it again. Both endpoints work
 * on the set in closed: close_popup adds to it, and popupFor reads it and adds the welcome itself.
 * Asking for the popup can therefore change state, as it may give out coupons.
 */
import type { PopupRecord } from '@/common/api/activity/popup'
import { type Area, type Call, endpoint, id, optional, Refusal } from '../../endpoint'
import { inCamel } from '../../keyCase'
import { splash } from '../../media'
import { memory } from '../../world'
import { giveCoupons } from '../coupon'

const ADVERT: PopupRecord = {
  popup_id: 701,
  type: 'activity',
  name: '限时秒杀夜',
  image_url: splash('wrapped-gift', '限时秒杀夜', '整点开抢，低至五折', 3),
  activity_url: '/pages_third/goods/buy_now',
}
const WELCOME: PopupRecord = { popup_id: 702, type: 'coupon', name: '新人专享礼包' }
/**
 * Each inner list becomes one entry of activity_list with its own coupons.
 */
const WELCOME_COUPONS = [[601, 602], [604]]

/** Who is not to see which popup again. */
const closed = memory(() => new Set<string>())
/**
 * The space keeps the two ids apart: without it, user 1 with popup 1701 and user 11 with popup 701
 * would share a key.
 */
const keyOf = ({ userId }: Call<unknown>, popupId: number) => `${userId} ${popupId}`

/** Only the user with nothing yet is greeted: by the commission company with a picture, by the mall once with coupons. */
function popupFor(call: Call<unknown>): PopupRecord | undefined {
  const isDue = ({ popup_id }: PopupRecord) => !closed(call).has(keyOf(call, popup_id))
  const { purpose } = call.tenant.config.app ?? {}
  if (call.userId !== call.tenant.companyId + 8) return undefined
  // The advert isn't marked as seen here, so it returns on each request until the user closes it.
  if (purpose === 'commission' && isDue(ADVERT)) return ADVERT
  if (purpose !== 'social_mall' || !isDue(WELCOME)) return undefined
  // Marked at once and not on closing, since a second request would otherwise give the coupons
  // again.
  closed(call).add(keyOf(call, WELCOME.popup_id))
  return {
    ...WELCOME,
    activity_list: WELCOME_COUPONS.map((ids) => ({ coupon_list: giveCoupons(call, ids) })),
  }
}

export const endpoints: Area = {
  'GET /api/user/popup': endpoint({
    login: 'optional',
    params: { activeId: optional(id()) },
    answer(call) {
      // With an activeId, popupFor isn't even called, so no coupons are given and the welcome
      // stays due.
      const popup = !call.params.activeId && popupFor(call)
      return popup ? inCamel(popup) : null
    },
  }),
  'POST /api/user/close_popup': endpoint({
    params: { popup_id: id() },
    answer(call) {
      const { popup_id } = call.params
      // Unknown ids are refused before they can leave a key in the set.
      if (![ADVERT, WELCOME].some((popup) => popup.popup_id === popup_id))
        throw new Refusal(404, '弹窗不存在')
      closed(call).add(keyOf(call, popup_id))
    },
  }),
}
