/*
 * Turns team members into the rows and sums that the team pages show. Sums come from the leader's
 * earnings, matched to members by buyer, so one member can be worth different amounts to different
 * leaders. Contacts depend on the viewer instead, and are masked here before they leave.
 */
import type { TeamRank, TeamRow } from '@/common/api/team/members'
import { dayText } from '../../model/clock'
import { type Earning, earningsOf, totalsOf } from '../../model/earnings'
import { levelName, type TeamMember, teamOf } from '../../model/members'
import { isPaid, orders } from '../../model/orders'
import type { Place } from '../../world'
import { hides } from '../account/settings'
import type { Viewer } from '../order/roles'

export const paidOrdersOf = (place: Place, userId: number) =>
  orders(place)
    .filter((order) => order.buyerId === userId && isPaid(place, order))
    .sort((one, other) => other.placedTime - one.placedTime)

/** Some members, with what they have brought in of these earnings. */
export function figuresOf(members: TeamMember[], earnings: readonly Earning[]) {
  // Earnings of buyers outside the given members are ignored. The caller picks the leader and the
  // period through the earnings it passes, and n_members counts the members even if they brought
  // in nothing.
  const ids = new Set(members.map(({ person }) => person.info.user_id))
  const { profit, amt_total } = totalsOf(earnings.filter(({ buyerId }) => ids.has(buyerId)))
  return { n_members: members.length, amt_award: profit, amt_sales: amt_total }
}

/** Only the inviter may get in touch: for anybody else the middle is hidden. */
export const masked = (text?: string) => text && `${text.slice(0, 3)}****${text.slice(7).slice(-4)}`

/** A phone or WeChat id, masked if its owner hides it. Users read their own in full. */
export const unlessHidden = (viewer: Viewer, ownerId: number, type: 'user' | 'wx', text?: string) =>
  ownerId !== viewer.userId && hides(viewer, ownerId, type) ? masked(text) : text

export function toTeamRow(viewer: Viewer, leaderId: number, member: TeamMember): TeamRow {
  // A missing vip_level counts as 0. The whole WeChat id needs the viewer to be the inviter, not
  // merely the leader, and even then the owner's setting can mask it. Depths of 2 and more share
  // invite_type 2.
  const { user_id, nickname, avatar, vip_level = 0, wx, invitor_user_id } = member.person.info
  const { amt_award, amt_sales } = figuresOf([member], earningsOf(viewer, leaderId))
  const bought = paidOrdersOf(viewer, user_id)
  return {
    user_id,
    name: nickname,
    avatar,
    level: vip_level,
    level_name: levelName(vip_level),
    wx: invitor_user_id === viewer.userId ? unlessHidden(viewer, user_id, 'wx', wx) : masked(wx),
    invite_type: Math.min(member.depth, 2),
    invite_day: dayText(member.joinedTime),
    n_members: teamOf(viewer, user_id).length,
    order_num: bought.length,
    order_count: bought.length,
    over_group_num: bought.filter(({ kind }) => kind === 'over_group').length,
    amt_award,
    amt_total: amt_award,
    amt_sales,
    amt_total_sales: amt_sales,
  }
}

/** The three who have brought a leader the most. */
export function rankOf(place: Place, leaderId: number): TeamRank[] {
  // Read once for all members. Those who brought in nothing are dropped before the cut, so the
  // ranking may hold fewer than three.
  const earnings = earningsOf(place, leaderId)
  return teamOf(place, leaderId)
    .map((member) => {
      const { nickname: name, avatar } = member.person.info
      return { name, avatar, amt_award: figuresOf([member], earnings).amt_award }
    })
    .filter(({ amt_award }) => amt_award)
    .sort((one, other) => other.amt_award - one.amt_award)
    .slice(0, 3)
}
