import type { GuideRecord } from '@/common/api/store/guides'
import { type Area, endpoint, paged, paging, Refusal } from '../../endpoint'
import { currentShop, findShop } from '../../model/shops'
import { findPerson } from '../../people'
import type { Place } from '../../world'
import type { Viewer } from '../order/roles'

/** The last digits of the users who help out in every store. */
const CLERKS = [1, 4, 6]

/** A store's owner is its manager. */
export function guidesOf(place: Place, shopId: number): GuideRecord[] {
  const ownerId = Number(findShop(place, shopId).user_id)
  const userIds = new Set([ownerId, ...CLERKS.map((digit) => place.tenant.companyId + digit)])
  return [...userIds].map((userId) => ({
    userId,
    name: findPerson(place, userId)?.info.nickname,
    identity: userId === ownerId ? 'manager' : 'clerk',
  }))
}

/** The store that is named, else the one that the user is in. Only its guides get it. */
export function findWorkplace(viewer: Viewer, shopId?: number) {
  const shop = shopId ? findShop(viewer, shopId) : currentShop(viewer)
  const guides = guidesOf(viewer, shop.shop_id)
  const own = guides.find(({ userId }) => userId === viewer.userId)
  if (!own) throw new Refusal(403, '您不是该门店的员工')
  return { shopId: shop.shop_id, guides, own }
}

export const endpoints: Area = {
  'GET /api/worker/guide/list': endpoint({
    params: paging,
    answer(call) {
      const { guides } = findWorkplace(call)
      return paged(guides, { page: call.params.page, num: call.params.num ?? guides.length })
    },
  }),
  'GET /api/worker/guide/curr': endpoint({ answer: (call) => findWorkplace(call).own }),
}
