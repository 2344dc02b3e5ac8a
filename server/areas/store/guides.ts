import type { GuideRecord } from '@/common/api/store/guides'
import { type Area, endpoint, paged, paging, Refusal } from '../../endpoint'
import { findShop, isOpenShop, shops, workShop } from '../../model/shops'
import { findPerson } from '../../people'
import { memory, type Place } from '../../world'
import type { Viewer } from '../order/roles'

/** The last digits of the users who help out in every store at first. */
const CLERKS = [1, 4, 6]
/** Among the brand's own staff that is everybody but the frozen user and the newcomer. */
const STAFF = [...CLERKS, 2, 5, 7]

/** What a manager can allow a clerk. */
export const RIGHTS = {
  sell: { id: 1, group: '收银', name: '开单收款' },
  collections: { id: 2, group: '收银', name: '查看收款记录' },
  business: { id: 3, group: '门店数据', name: '查看经营数据' },
  members: { id: 4, group: '门店数据', name: '查看会员数据' },
  goods: { id: 5, group: '门店数据', name: '查看商品数据' },
}

export type Right = keyof typeof RIGHTS

interface Clerk {
  /** The ids of the rights that are switched off. */
  denied: Set<number>
}

const staffs = memory(
  ({ shops, companyId, config }) =>
    new Map(
      shops.map(({ shop_id, user_id }) => {
        const digits = config.app?.purpose === 'admin' ? STAFF : CLERKS
        const userIds = digits.map((digit) => companyId + digit).filter((id) => id !== Number(user_id))
        return [shop_id, new Map(userIds.map((id): [number, Clerk] => [id, { denied: new Set() }]))]
      }),
    ),
)

/** By their user ids. */
export function clerksOf(place: Place, shopId: number): Map<number, Clerk> {
  const clerks = staffs(place).get(shopId) ?? new Map()
  staffs(place).set(shopId, clerks)
  return clerks
}

export function managerOf(place: Place, shopId: number): GuideRecord {
  return toGuide(place, Number(findShop(place, shopId).user_id), 'manager')
}

function toGuide(place: Place, userId: number, identity: string): GuideRecord {
  const info = findPerson(place, userId)?.info
  return { userId, name: info?.nickname, avatar: info?.avatar, identity }
}

/** A store's owner is its manager. */
export const guidesOf = (place: Place, shopId: number): GuideRecord[] => [
  managerOf(place, shopId),
  ...[...clerksOf(place, shopId).keys()].map((userId) => toGuide(place, userId, 'clerk')),
]

/** The store that is named, else the one that the user is in. Only its guides get it. */
export function findWorkplace(viewer: Viewer, shopId?: number) {
  const shop = shopId ? findShop(viewer, shopId) : workShop(viewer)
  const guides = guidesOf(viewer, shop.shop_id)
  const own = guides.find(({ userId }) => userId === viewer.userId)
  if (!own) throw new Refusal(403, '您不是该门店的员工')
  return { shopId: shop.shop_id, guides, own }
}

/** The same, for what a clerk needs a right for. */
export function findWorkplaceFor(viewer: Viewer, right: Right, shopId?: number) {
  const workplace = findWorkplace(viewer, shopId)
  const { id, name } = RIGHTS[right]
  if (clerksOf(viewer, workplace.shopId).get(viewer.userId)?.denied.has(id))
    throw new Refusal(403, `暂无「${name}」权限，请联系店长`)
  return workplace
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
  'GET /api/seller/shops': endpoint({
    answer: (call) =>
      shops(call)
        .filter(isOpenShop)
        .flatMap(({ shop_id, name, shop_logo, company }) => {
          const own = guidesOf(call, shop_id).find(({ userId }) => userId === call.userId)
          if (!own) return []
          const { company_id, company_name } = company ?? {}
          return { shop_id, name, shop_logo, company_id, company_name, identity: own.identity }
        }),
  }),
}
