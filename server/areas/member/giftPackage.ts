/*
 * Ties membership to orders that hold goods of type vip. Payment grants it and notes on the order
 * whom it made a member; a cancellation or refund reads that note and, once no package stands in
 * the order, calls endMembership. That looks for another paid package before it resets the level,
 * and it also serves memberships gained by spending. The endpoint only lists the benefits and the
 * packages on offer.
 */
import { type Area, endpoint } from '../../endpoint'
import { entryIcon } from '../../media'
import { allGoods, findSpec } from '../../model/goods'
import { grantMembership, joinTeam, setLevel } from '../../model/members'
import {
  isPaid,
  type Order,
  orderCancelled,
  orderPaid,
  orderRefunded,
  orders,
  standingCount,
} from '../../model/orders'
import { findPerson } from '../../people'
import type { Place } from '../../world'
import { toGoodsRow } from '../goods/records'

const RIGHTS = [
  { name: '会员专享价', desc: '自购更省钱', pic: entryIcon('price-tag-3-fill', 'red') },
  { name: '推广收益', desc: '好友下单有奖', pic: entryIcon('hand-coin-fill', 'amber') },
  { name: '团队奖励', desc: '邀请好友开店', pic: entryIcon('team-fill', 'blue') },
  { name: '专属导师', desc: '一对一指导', pic: entryIcon('graduation-cap-fill', 'violet') },
]

/**
 * Adds the field to the notes of the order model for the type checker only.
 */
declare module '../../model/orders' {
  interface OrderNotes {
    /** Has become a member by it. */
    newMemberId?: number
  }
}

/**
 * A line with nothing left standing doesn't count, so a partly refunded order still has its
 * package while one vip line remains.
 */
const hasPackage = (place: Place, { state, lines }: Order) =>
  ['waiting', 'toShip', 'shipped', 'completed'].includes(state) &&
  lines.some((line) => standingCount(line) && findSpec(place, line.specId).goods.type === 'vip')

const memberIdOf = ({ buyerId, notes }: Order) => notes.belongUserId ?? buyerId

// A gift package makes its buyer a member, or the one for whom it was bought.
orderPaid.listen((place, order) => {
  const buyer = findPerson(place, order.buyerId)
  const member = findPerson(place, memberIdOf(order))
  if (!hasPackage(place, order) || !buyer || !member) return
  // Someone for whom a package was bought joins the buyer's team, unless they already have an
  // inviter, who is then kept.
  if (member !== buyer && !member.info.invitor_user_id) joinTeam(place, member, buyer.info)
  // Must come before the grant, while the old level can still be read. A package bought by an
  // existing member leaves no note, so refunding it doesn't end the membership.
  if (!member.info.vip_level) order.notes.newMemberId = member.info.user_id
  grantMembership(place, member)
})

/** What somebody has become a member by is gone. Another package may stand for it. */
export function endMembership(place: Place, userId: number) {
  const member = findPerson(place, userId)
  const other = orders(place).find(
    (one) => memberIdOf(one) === userId && hasPackage(place, one) && isPaid(place, one),
  )
  // The note moves to the order that now carries the membership, so that its own refund will be
  // followed in turn.
  if (other) other.notes.newMemberId = userId
  else if (member) setLevel(place, member, 0)
}

function followPackage(place: Place, order: Order) {
  const { newMemberId } = order.notes
  if (!newMemberId || hasPackage(place, order)) return
  // Cleared first, so a second event for the same order can't end a membership that rests on
  // something else.
  order.notes.newMemberId = undefined
  endMembership(place, newMemberId)
}
orderCancelled.listen(followPackage)
orderRefunded.listen(followPackage)

export const endpoints: Area = {
  'GET /api/vip/policyset/vip_exclusive': endpoint({
    login: 'optional',
    answer: (call) => ({
      policy_list: RIGHTS,
      goods_list: allGoods(call)
        .filter(({ type }) => type === 'vip')
        .map((goods) => toGoodsRow(call, goods)),
    }),
  }),
}
