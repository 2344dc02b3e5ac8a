/*
 * Lets buyers become members by what they have spent and takes that back when a cancellation or
 * refund brings them below the threshold. upgradeOf works out the progress, the confirm endpoint
 * checks it before granting membership, and followSpending reacts to later changes of orders. The
 * bySpending set links the two sides, so memberships gained in another way are left alone here. A
 * few small endpoints for points, member code and contact data stand beside this.
 */
import { type Area, endpoint, id, Refusal, text } from '../../endpoint'
import { readAccount, userAccount } from '../../model/accounts'
import { grantMembership, hasProgramme } from '../../model/members'
import { type Order, orderCancelled, orderRefunded, takings } from '../../model/orders'
import { ownOrders, type Shopper } from '../../model/purchases'
import { me } from '../../people'
import { memory, type Place } from '../../world'
import { endMembership } from './giftPackage'

/** So many yuan of purchases make a member, as the head of the personal centre says. */
const SPENT_BY_MEMBERS = 399

/** Have become members by that. */
const bySpending = memory(() => new Set<number>())

/**
 * Fen to whole yuan, rounded down, so 39,899 fen count as 398 and fall short of 399.
 */
const spentBy = (user: Shopper) =>
  Math.floor(takings(ownOrders(user).filter(({ state }) => state !== 'unpaid')) / 100)

/** What is left to do for a buyer who is no member yet. */
export function upgradeOf(user: Shopper) {
  const { info } = me(user)
  // Members have nothing left to do, and without a programme there is nothing to reach.
  if (!hasProgramme(user) || info.vip_level) return undefined
  const current = spentBy(user)
  return { id: info.user_id, current, expected: SPENT_BY_MEMBERS, state: current < SPENT_BY_MEMBERS ? 1 : 2 }
}

function followSpending(place: Place, { buyerId: userId }: Order) {
  // A Place names no user, so the buyer's id is added to make the shopper that spentBy needs.
  if (!bySpending(place).has(userId) || spentBy({ ...place, userId }) >= SPENT_BY_MEMBERS) return
  // Forgotten first, so that a further refund doesn't end a membership which by then rests on a
  // gift package.
  bySpending(place).delete(userId)
  endMembership(place, userId)
}
orderCancelled.listen(followSpending)
orderRefunded.listen(followSpending)

export const endpoints: Area = {
  /** Completes the membership upgrade in progress. */
  'POST /api/vip/progress/confirm': endpoint({
    params: { id: id() },
    answer(call) {
      const upgrade = upgradeOf(call)
      // The optional access also covers a user without an upgrade: undefined differs from the id,
      // so state is never read from nothing.
      if (upgrade?.id !== call.params.id || upgrade.state !== 2) throw new Refusal(1, '未满足升级条件')
      grantMembership(call, me(call))
      // Without this entry a later refund would not end the membership.
      bySpending(call).add(call.userId)
    },
  }),
  'GET /api/integral/get': endpoint({
    answer: (call) => ({ points: readAccount(call, userAccount(call.userId, 'points')).available }),
  }),
  'GET /api/vip/code/get_code': endpoint({
    answer: (call) => ({ content: `6201${String(me(call).info.user_id).padStart(12, '0')}` }),
  }),
  'POST /api/vip/auth_sync': endpoint({
    answer: (call) => void me(call),
  }),
  'POST /api/user/wxinfo/update': endpoint({
    params: { wx_id: text(/^[\w-]{5,}$/) },
    answer(call) {
      me(call).info.wx = call.params.wx_id
    },
  }),
}
