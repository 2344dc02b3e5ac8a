/*
 * Lets a store's manager invite guides, dismiss them and switch their rights, and lets an invited
 * user join. The qrcode endpoint records an invitation whose ddl travels in the page link, and
 * findInviter looks it up again, both to show the inviter and to admit the user. Clerks and their
 * denied rights live in the maps behind clerksOf, which the checks in guides also read, so a
 * change counts from the next call.
 */
import { randomBytes } from 'node:crypto'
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
import { memory } from '../../world'
import type { Viewer } from '../order/roles'
import { clerksOf, findWorkplace, guidesOf, managerOf, RIGHTS } from './guides'

const INVITATION_LASTS = 7 * DAY
/**
 * The pattern is anchored at both ends, so nothing can follow the sid, and the group captures the
 * store's id.
 */
const INVITATION_PATH = /^\/pages_third\/shop\/shoppers_invite\?sid=(\d+)$/

/**
 * The code and ddl are optional so that an incomplete link reaches findInviter and gets its
 * refusal.
 */
const invitation = { shopId: id(), inviteCode: optional(text()), ddl: optional(text()) }

interface Invitation {
  shopId: number
  /** Nobody can guess it, and the app hands it back as it came. */
  ddl: string
  /**
   * In milliseconds, like now. The deadline is read from here and not from ddl, which serves as a
   * key.
   */
  until: number
  /** Who was dismissed since it was made. */
  closedTo: Set<number>
}

/** Each store begins with one whose link can be typed. */
const invitations = memory(({ shops }): Invitation[] =>
  shops.map(({ shop_id }) => ({
    shopId: shop_id,
    ddl: '4102444800',
    until: 4_102_444_800_000,
    closedTo: new Set(),
  })),
)

/**
 * Without a shopId this is the store the viewer is in. Callers should go on with the returned id.
 */
function findManagedStore(viewer: Viewer, shopId?: number): number {
  const workplace = findWorkplace(viewer, shopId)
  if (workplace.own.identity !== 'manager') throw new Refusal(403, '暂无权限')
  return workplace.shopId
}

function findClerk(viewer: Viewer, shopId: number, userId: number) {
  // The manager has no entry among the clerks, so without this check the answer would be that no
  // such guide exists.
  if (managerOf(viewer, shopId).userId === userId) throw new Refusal(1, '店长拥有全部权限，不能修改或删除')
  const clerk = clerksOf(viewer, shopId).get(userId)
  if (!clerk) throw new Refusal(404, '导购不存在')
  return clerk
}

/** Only what the manager has made invites, and only until a deadline. */
function findInviter(call: Call<Values<typeof invitation>>) {
  const { shopId, inviteCode, ddl } = call.params
  // Expired invitations stay in the list, which is how they can be told apart from unknown ones
  // below.
  const made = invitations(call).find((one) => one.shopId === shopId && one.ddl === ddl)
  const shop = findShop(call, shopId)
  const manager = managerOf(call, shopId)
  // A missing code must not count as a match, even if the manager had none either.
  const isManagers = inviteCode && inviteCode === findPerson(call, manager.userId)?.info.invite_code
  // The comparison of the ids refuses the case in which findShop gives a different shop from the
  // one asked for.
  if (!made || !isManagers || made.closedTo.has(call.userId) || shop.shop_id !== shopId || shop.is_delete)
    throw new Refusal(1, '邀请无效，请联系店长重新邀请')
  if (made.until < now(call)) throw new Refusal(1, '邀请已过期，请联系店长重新邀请')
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
      // Refuses anybody but the manager before an invitation is recorded.
      const shopId = findManagedStore(call, Number(INVITATION_PATH.exec(call.params.url)?.[1]))
      const ddl = randomBytes(8).toString('hex')
      invitations(call).push({ shopId, ddl, until: now(call) + INVITATION_LASTS, closedTo: new Set() })
      // The viewer is known to be the manager by now, so this is the very code that findInviter
      // compares with.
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
    params: { ...invitation, phone: optional(text()) },
    ignored: ['name'],
    answer(call) {
      const { shopId, phone } = call.params
      findInviter(call)
      if (!phone) throw new Refusal(1, '请绑定手机号码')
      // guidesOf includes the manager, who therefore cannot join as a clerk as well.
      if (guidesOf(call, shopId).some(({ userId }) => userId === call.userId))
        throw new Refusal(1, '您已是该门店的员工')
      // A new clerk starts with nothing denied, and so does one who comes back after a dismissal.
      clerksOf(call, shopId).set(call.userId, { denied: new Set() })
      const person = me(call)
      // Other identities are kept, so joining a store does not overwrite them.
      if (person.identity === 'buyer') person.identity = 'clerk'
    },
  }),
  'POST /api/shop/manage/guide/delete': endpoint({
    params: { userId: id() },
    answer(call) {
      const { userId } = call.params
      const shopId = findManagedStore(call)
      findClerk(call, shopId, userId)
      clerksOf(call, shopId).delete(userId)
      // Shuts the user out of the store's existing invitations, which would otherwise let them
      // straight back in. One made later has an empty closedTo and works again.
      for (const made of invitations(call)) if (made.shopId === shopId) made.closedTo.add(userId)
      const person = findPerson(call, userId)
      // Runs after the deletion, so this store no longer counts. The user becomes a buyer again
      // unless another store still has them as a clerk.
      const isElsewhere = shops(call).some((shop) => clerksOf(call, shop.shop_id).has(userId))
      if (person?.identity === 'clerk' && !isElsewhere) person.identity = 'buyer'
    },
  }),
  'POST /api/shop/manage/guide/permission/list': endpoint({
    params: { userId: id() },
    answer(call) {
      const { userId } = call.params
      const { shopId } = findWorkplace(call)
      const isManager = managerOf(call, shopId).userId === userId
      // An undefined set makes each right show as on for the manager, whom findClerk would refuse.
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
      // The argument is evaluated first, so someone who is not the manager is refused before the
      // clerk is looked up.
      const { denied } = findClerk(call, findManagedStore(call), call.params.userId)
      // The set holds what is switched off, so allowing means deleting. Setting the same state
      // twice changes nothing.
      if (call.params.state) denied.delete(call.params.id)
      else denied.add(call.params.id)
    },
  }),
}
