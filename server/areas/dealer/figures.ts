/*
 * Works out sales and purchase figures for dealers over a period. A request's type and day become
 * a starting time in beginOf, confirmedSince picks the dealers' orders from then on, and takings
 * adds them up. Team figures first pass through teamMember, which decides whose figures the viewer
 * may see.
 */
import {
  type Area,
  type Call,
  endpoint,
  id,
  number,
  oneOf,
  optional,
  Refusal,
  type Values,
} from '../../endpoint'
import { beginningOf, DAY, now } from '../../model/clock'
import { activeDealer, dealers, teamOf } from '../../model/dealers'
import { type Order, orders, takings } from '../../model/orders'
import { findPerson } from '../../people'
import type { Place } from '../../world'
import { isDealersOrder, sellerOf, type Viewer } from '../order/roles'

/** When a period begins: "recent" counts days back; "fix" 1 to 4 are today, this week, this month and all time. */
export function beginOf(place: Place, type: 'fix' | 'recent', day: number): number {
  const time = now(place)
  // Today is the first day counted: 1 begins at the start of today, 7 at the start of the day six
  // days ago.
  if (type === 'recent') return beginningOf('day', time - (day - 1) * DAY)
  // A day of 3 reads index 2, the month. From 4 upwards there is no entry, and 0 lets all orders
  // through.
  const period = (['day', 'week', 'month'] as const)[day - 1]
  return period ? beginningOf(period, time) : 0
}

/**
 * Orders without a toShip time are dated by when they were placed.
 */
const confirmedAt = ({ times, placedTime }: Order) => times.toShip ?? placedTime

/** Dealers' orders that were confirmed since then and still stand. */
const confirmedSince = (place: Place, begin: number) =>
  orders(place).filter(
    (order) =>
      isDealersOrder(order) &&
      ['toShip', 'shipped', 'completed'].includes(order.state) &&
      confirmedAt(order) >= begin,
  )

/** The fen for which some dealers have ordered in a span of time. */
export const boughtBy = (place: Place, buyers: Set<number>, begin = 0, until = Number.POSITIVE_INFINITY) =>
  takings(
    confirmedSince(place, begin).filter((order) => buyers.has(order.buyerId) && confirmedAt(order) < until),
  )

/** The signed-in dealer, or one below them. */
export function teamMember(viewer: Viewer, userId = viewer.userId) {
  // The team is taken from the signed-in dealer and not from the userId asked for, so that asking
  // for somebody outside it is refused.
  const team = teamOf(viewer, activeDealer(viewer).info.user_id)
  const member = dealers(viewer).find(({ info }) => info.user_id === userId)
  if (!member || !team.has(userId)) throw new Refusal(403, '没有权限')
  return member
}

const period = { type: oneOf('fix', 'recent'), day: number(1, 366), userId: optional(id()) }

function teamFigures(call: Call<Values<typeof period>>) {
  const { type, day } = call.params
  // Comes first, so that a viewer without the right to this member is refused before figures are
  // gathered.
  const userId = teamMember(call, call.params.userId).info.user_id
  const team = teamOf(call, userId)
  const begin = beginOf(call, type, day)
  // Orders count by their buyer: what the team has bought, whoever sold it.
  const made = confirmedSince(call, begin).filter(({ buyerId }) => team.has(buyerId))
  const buyers = new Set(made.map(({ buyerId }) => buyerId))
  // The dealer asked about is left out of the member counts below, though their orders stay in the
  // sums if the team holds them. A member without a joinedTime counts as having joined at 0, so is
  // new only when the period is all time.
  const members = [...team].filter((id) => id !== userId)
  return {
    sale_amt: takings(made),
    order_num: made.length,
    buyer_num: buyers.size,
    active_member_num: members.filter((id) => buyers.has(id)).length,
    new_member_num: members.filter((id) => (findPerson(call, id)?.tie?.joinedTime ?? 0) >= begin).length,
    member_num: members.length,
  }
}

export const endpoints: Area = {
  'GET /api/agent/team/stat': endpoint({ params: period, answer: teamFigures }),
  'GET /api/agent/user/stat': endpoint({
    params: period,
    answer(call) {
      // The teamFigures call below checks this userId before boughtBy reads that person's
      // purchases.
      const { type, day, userId = call.userId } = call.params
      return {
        ...teamFigures(call),
        purchase_amt: boughtBy(call, new Set([userId]), beginOf(call, type, day)),
      }
    },
  }),
  'GET /api/user/agent/summary': endpoint({
    answer(call) {
      activeDealer(call)
      // Both sums draw on the same list, from the start of this month: once with the viewer as
      // seller, once as buyer.
      const month = confirmedSince(call, beginOf(call, 'fix', 3))
      return {
        shipping_order_amount: takings(month.filter((order) => sellerOf(call, order) === call.userId)),
        purchase_order_amount: takings(month.filter(({ buyerId }) => buyerId === call.userId)),
      }
    },
  }),
}
