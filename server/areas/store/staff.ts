import {
  type Area,
  type Call,
  endpoint,
  id,
  oneOf,
  optional,
  paged,
  paging,
  Refusal,
  text,
  type Values,
} from '../../endpoint'
import { groupBy } from '../../groupBy'
import { DAY, now } from '../../model/clock'
import { findShop, shops } from '../../model/shops'
import { findPerson, me } from '../../people'
import { qrCode } from '../../qrCode'
import type { Viewer } from '../order/roles'
import { clerksOf, findWorkplace, guidesOf, managerOf, RIGHTS } from './guides'

const INVITATION_LASTS = 7 * DAY
const INVITATION_PATH = /^\/pages_third\/shop\/shoppers_invite\?sid=(\d+)$/

const invitation = { shopId: id(), inviteCode: optional(text()), ddl: optional(text(/^\d+$/)) }

function findManagedStore(viewer: Viewer, shopId?: number): number {
  const workplace = findWorkplace(viewer, shopId)
  if (workplace.own.identity !== 'manager') throw new Refusal(403, '暂无权限')
  return workplace.shopId
}

function findClerk(viewer: Viewer, shopId: number, userId: number) {
  if (managerOf(viewer, shopId).userId === userId) throw new Refusal(1, '店长拥有全部权限，不能修改或删除')
  const clerk = clerksOf(viewer, shopId).get(userId)
  if (!clerk) throw new Refusal(404, '导购不存在')
  return clerk
}

/** Only the manager's own code invites, and only until a deadline. */
function findInviter(call: Call<Values<typeof invitation>>) {
  const { shopId, inviteCode, ddl } = call.params
  const shop = findShop(call, shopId)
  const manager = managerOf(call, shopId)
  const isGenuine = ddl && inviteCode && inviteCode === findPerson(call, manager.userId)?.info.invite_code
  if (!isGenuine || shop.shop_id !== shopId || shop.is_delete)
    throw new Refusal(1, '邀请无效，请联系店长重新邀请')
  if (Number(ddl) * 1000 < now(call)) throw new Refusal(1, '邀请已过期，请联系店长重新邀请')
  return { ...manager, shopName: shop.name }
}

export const endpoints: Area = {
  'GET /api/shop/manage/guide/list': endpoint({
    params: paging,
    answer: (call) => paged(findWorkplace(call).guides, call.params),
  }),
  'POST /api/shop/manage/qrcode': endpoint({
    params: { url: text(INVITATION_PATH) },
    answer(call) {
      const shopId = findManagedStore(call, Number(INVITATION_PATH.exec(call.params.url)?.[1]))
      const ddl = Math.floor((now(call) + INVITATION_LASTS) / 1000)
      const page = `${call.params.url}&shop_id=${shopId}&invite_code=${me(call).info.invite_code}&ddl=${ddl}`
      return { url: qrCode(call, page), page }
    },
  }),
  'POST /api/shop/manage/manager/info': endpoint({
    login: 'optional',
    params: invitation,
    answer: findInviter,
  }),
  'POST /api/shop/manage/guide/create': endpoint({
    params: { ...invitation, name: optional(text()), phone: optional(text()) },
    answer(call) {
      const { shopId, name, phone } = call.params
      findInviter(call)
      if (!phone) throw new Refusal(1, '请绑定手机号码')
      if (guidesOf(call, shopId).some(({ userId }) => userId === call.userId))
        throw new Refusal(1, '您已是该门店的员工')
      clerksOf(call, shopId).set(call.userId, { name, denied: new Set() })
      const person = me(call)
      if (person.identity === 'buyer') person.identity = 'clerk'
    },
  }),
  'POST /api/shop/manage/guide/delete': endpoint({
    params: { userId: id() },
    answer(call) {
      const shopId = findManagedStore(call)
      findClerk(call, shopId, call.params.userId)
      clerksOf(call, shopId).delete(call.params.userId)
      const person = findPerson(call, call.params.userId)
      const isElsewhere = shops(call).some((shop) => clerksOf(call, shop.shop_id).has(call.params.userId))
      if (person?.identity === 'clerk' && !isElsewhere) person.identity = 'buyer'
    },
  }),
  'POST /api/shop/manage/guide/permission/list': endpoint({
    params: { userId: id() },
    answer(call) {
      const { userId } = call.params
      const { shopId } = findWorkplace(call)
      const isManager = managerOf(call, shopId).userId === userId
      const denied = isManager ? undefined : findClerk(call, shopId, userId).denied
      return [...groupBy(Object.values(RIGHTS), ({ group }) => group)].map(([catName, rights], at) => ({
        catId: at + 1,
        catName,
        list: rights.map(({ id, name }) => ({ id, name, state: denied?.has(id) ? 0 : 1 })),
      }))
    },
  }),
  'POST /api/shop/manage/guide/permission/update': endpoint({
    params: { id: oneOf(...Object.values(RIGHTS).map(({ id }) => id)), state: oneOf(0, 1), userId: id() },
    answer(call) {
      const { denied } = findClerk(call, findManagedStore(call), call.params.userId)
      if (call.params.state) denied.delete(call.params.id)
      else denied.add(call.params.id)
    },
  }),
}
