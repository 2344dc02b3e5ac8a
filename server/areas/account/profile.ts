/*
 * Gathers what the app shows of the signed-in user, and takes that user from one brand into
 * another. Most of the profile is computed on each request from the wallet, orders, messages and
 * shop. Entering another brand looks the user up there first and registers them only if that finds
 * nobody.
 */
import { type Area, endpoint, id, optional, Refusal, text } from '../../endpoint'
import { orders } from '../../model/orders'
import { findOwnShop } from '../../model/shops'
import { me, people } from '../../people'
import { enterCompany, logOut, subAccountOfToken } from '../../sessions'
import { tenants } from '../../tenants'
import { upgradeOf } from '../member/centre'
import { openingPageOf } from '../merchant/accounts'
import { countUnread } from '../message'
import { countOrders } from '../order/stages'
import { walletOf } from '../wallet/accounts'
import { register } from './login'

export const endpoints: Area = {
  'GET /api/user/profile': endpoint({
    answer(call) {
      // Everything not named before the rest goes to the client, so a new field of a person that
      // should stay on the server has to be added here.
      const { addresses, agent, tie, joinsByPurchase, forward, ...profile } = me(call)
      const own = findOwnShop(call)
      return {
        ...profile,
        shop: own && { shop_id: own.shop_id, company_id: call.tenant.companyId, name: own.name },
        app_code: call.tenant.code,
        stations: { un_read_total: countUnread(call) },
        account: walletOf(call),
        progress: upgradeOf(call),
        order: countOrders(
          call,
          orders(call).filter(({ buyerId }) => buyerId === call.userId),
        ),
      }
    },
  }),
  'POST /api/user/login_by_company': endpoint({
    params: { company_id: id(), invite_code: optional(text()) },
    answer(call) {
      const { company_id, invite_code } = call.params
      const tenant = tenants.find(({ companyId }) => companyId === company_id)
      if (!tenant) throw new Refusal(404, '品牌不存在')
      const there = { world: call.world, tenant }
      // Across companies a user is known by their phone.
      const { user_id, phone } = me(call).info
      // Without the check for a phone, two users who both lack one would be taken for the same
      // person.
      const same = people(there).find(
        ({ info }) => info.user_id === user_id || (phone && info.phone === phone),
      )
      // Only someone with a phone can be registered there; without one the result is falsy and
      // ends in the 403.
      const user = same ?? (phone && register(there, phone, invite_code))
      if (!user) throw new Refusal(403, '您还不是该品牌的用户')
      // Passing the sub-account on ties the new login to it, so it can end together with the
      // sub-account's others.
      return { token: enterCompany(there, user.info.user_id, subAccountOfToken(call, call.token)) }
    },
  }),
  'POST /api/user/logout': endpoint({
    answer: (call) => void logOut(call, call.token),
  }),
  'GET /api/user/config/check': endpoint({
    params: { shopId: optional(id()) },
    answer(call) {
      const url = openingPageOf(call)
      return { isForward: url ? 1 : 0, url }
    },
  }),
}
