/*
 * Serves the team pages of members who earn from the purchases of those they invited. Most
 * handlers first settle whose team is meant, through leaderOf or ownOrBelow, which refuse anyone
 * the caller may not look at, and only then read team, earnings or orders. Lists are filtered,
 * then paged, and turned into rows last. Money is summed by figuresOf and totalsOf, so that
 * different pages agree.
 */
import {
  type Area,
  type Call,
  endpoint,
  flag,
  id,
  number,
  oneOf,
  optional,
  Paged,
  paged,
  paging,
  Refusal,
  text,
  type Values,
} from '../../endpoint'
import { dayParts } from '../../model/clock'
import { customerByUser } from '../../model/customers'
import { earningsIn, earningsOf, type Period, startOf, totalsOf } from '../../model/earnings'
import { invitersOf, levelName, type TeamMember, teamOf } from '../../model/members'
import { findOrder } from '../../model/orders'
import { findPerson } from '../../people'
import type { Person } from '../../tenants'
import { contactOf } from '../member/home'
import { toOrderRecord } from '../order/record'
import { isInTeam, type Viewer } from '../order/roles'
import { figuresOf, masked, paidOrdersOf, rankOf, toTeamRow } from './memberRows'

/** The id of the user, or of somebody in the user's team. */
function ownOrBelow(viewer: Viewer, userId = viewer.userId) {
  // Left out, the id defaults to the viewer's own and passes.
  if (userId !== viewer.userId && !isInTeam(viewer, userId)) throw new Refusal(403, '该成员不在您的团队中')
  return userId
}

/** Whose team is asked for. A seller may also look at a customer's. */
const leaderOf = (viewer: Viewer, userId?: number) =>
  customerByUser(viewer, userId)?.userId ?? ownOrBelow(viewer, userId)

/**
 * Contacts stay as contactOf gives them for the viewer and for those the viewer invited; for
 * others phone and WeChat id are masked. Without a person neither id matches, so the masked branch
 * is taken. Masking twice does no harm to a phone of 11 digits: "139****9210" comes out the same.
 */
export function contactFor(viewer: Viewer, person?: Person) {
  const contact = contactOf(viewer, person)
  const isNear = [person?.info.user_id, person?.info.invitor_user_id].includes(viewer.userId)
  return isNear ? contact : { ...contact, phone: masked(contact.phone), wx: masked(contact.wx) }
}

/**
 * A missing level counts as 0, the level that the member filter treats as not being a member.
 */
const levelOf = ({ person }: TeamMember) => person.info.vip_level ?? 0
const isDirect = ({ depth }: TeamMember) => depth === 1

/**
 * Groups from the highest level down. Only levels that occur get a group, and each member falls
 * into exactly one, so the groups' sums add up to the team's.
 */
const byLevel = (members: TeamMember[]) =>
  [...new Set(members.map(levelOf))]
    .sort((one, other) => other - one)
    .map((level) => ({ level, members: members.filter((member) => levelOf(member) === level) }))

const whose = { user_id: optional(id()) }
const search = {
  ...paging,
  ...whose,
  query_str: optional(text()),
  member: optional(flag()),
  vip_level: optional(number(0)),
  invite_type: optional(oneOf(1, 2)),
}
type Search = Call<Values<typeof search>>

function find(call: Search) {
  // vip_level and member are compared with undefined because 0 and false are real filters: member
  // false keeps just those at level 0. A nickname may match in part, a phone only as a whole.
  const { user_id, query_str = '', vip_level, member } = call.params
  return teamOf(call, leaderOf(call, user_id))
    .filter((one) => vip_level === undefined || levelOf(one) === vip_level)
    .filter((one) => member === undefined || levelOf(one) > 0 === member)
    .filter(({ person: { info } }) => info.nickname?.includes(query_str) || info.phone === query_str)
}

function rowsOf(call: Search, members: TeamMember[]) {
  const { invite_type, user_id = call.userId } = call.params
  // With invite_type 2 everyone deeper than depth 1 is kept, so depth 3 counts as indirect as
  // well.
  const wanted = members.filter((member) => !invite_type || isDirect(member) === (invite_type === 1))
  // Paging comes before toTeamRow, because each row reads earnings, orders and a team of its own.
  // The total still counts all wanted members, not just this page.
  const { data, total } = paged(wanted, call.params)
  return new Paged(
    data.map((member) => toTeamRow(call, user_id, member)),
    total,
  )
}

/** Those who have joined in a period, and what the whole team has brought in during it. */
function teamFigures(viewer: Viewer, userId: number | undefined, period: Period) {
  const leaderId = leaderOf(viewer, userId)
  const team = teamOf(viewer, leaderId)
  const n_members = team.filter(({ joinedTime }) => joinedTime >= startOf(viewer, period)).length
  // n_members must follow the spread: figuresOf sets it to the size of the whole team, and here
  // the number of newcomers replaces it.
  return { ...figuresOf(team, earningsIn(viewer, leaderId, period)), n_members }
}

export const endpoints: Area = {
  'GET /api/vip/team/under_members': endpoint({
    params: search,
    answer(call) {
      const found = find(call)
      const { data: members, total } = rowsOf(call, found)
      // Both counts are taken before invite_type narrows the list, so they stay the same whichever
      // kind is shown. With 10 found and 4 of them direct, they are 4 and 6 even while only the 4
      // are listed.
      const direct_invitation = found.filter(isDirect).length
      const invite_type_count = { direct_invitation, indirect_invitation: found.length - direct_invitation }
      return new Paged({ members, invite_type_count }, total)
    },
  }),
  'GET /api/vip/team/referr_members': endpoint({
    params: search,
    answer: (call) => rowsOf(call, find(call).filter(isDirect)),
  }),
  'GET /api/vip/team/level_summary': endpoint({
    params: whose,
    answer(call) {
      const leaderId = leaderOf(call, call.params.user_id)
      return byLevel(teamOf(call, leaderId)).map(({ level, members }) => ({
        level,
        level_name: levelName(level),
        ...figuresOf(members, earningsOf(call, leaderId)),
      }))
    },
  }),
  'GET /api/vip/team/directlyNumberList': endpoint({
    params: { ...whose, list_type: number(0) },
    answer(call) {
      const { user_id, list_type } = call.params
      // A list_type of 1 leaves those invited directly; any other number keeps the whole team.
      const team = teamOf(call, leaderOf(call, user_id)).filter((one) => list_type !== 1 || isDirect(one))
      const levels = byLevel(team).map(({ level, members }) => ({
        level_name: levelName(level),
        num: members.length,
        vip_level: level,
      }))
      return [{ level_name: '全部', num: team.length }, ...levels]
    },
  }),
  'GET /api/vip/team/sales_award': endpoint({
    params: whose,
    answer: (call) => teamFigures(call, call.params.user_id, 'all'),
  }),
  'GET /api/vip/team/under_members/board': endpoint({
    params: whose,
    answer(call) {
      // Each period is worked out separately from the same team, so only newcomers and earnings
      // differ.
      const of = (period: Period) => teamFigures(call, call.params.user_id, period)
      return { today: of('today'), curr_week: of('week'), curr_month: of('month'), all: of('all') }
    },
  }),

  'GET /api/vip/team/member': endpoint({
    params: { member_user_id: id() },
    answer(call) {
      const userId = leaderOf(call, call.params.member_user_id)
      const person = findPerson(call, userId)
      // What this member's purchases brought the caller, while rank_list shows who brought the
      // member the most.
      const { profit } = totalsOf(earningsOf(call, call.userId).filter(({ buyerId }) => buyerId === userId))
      return {
        ...contactFor(call, person),
        level_name: levelName(person?.info.vip_level),
        rank_list: rankOf(call, userId),
        invitor: contactFor(call, invitersOf(call, userId)[0]),
        data: { n_orders: paidOrdersOf(call, userId).length, amt_profit: profit },
      }
    },
  }),
  'GET /api/vip/team/member/orders': endpoint({
    params: { ...paging, member_user_id: id() },
    answer(call) {
      // ownOrBelow, not leaderOf: being the caller's customer is not enough to have one's orders
      // read.
      const bought = paidOrdersOf(call, ownOrBelow(call, call.params.member_user_id))
      return paged(
        bought.map((order) => toOrderRecord(call, order)),
        call.params,
      )
    },
  }),

  'GET /api/vip/vip_team/unarrived_orderlist_query': endpoint({
    params: paging,
    answer(call) {
      // One row per expected earning, not per order; the buyer's id is added to each order record.
      const rows = earningsOf(call, call.userId)
        .filter(({ state }) => state === 'expected')
        .map(({ orderId, buyerId }) => ({
          ...toOrderRecord(call, findOrder(call, orderId)),
          member_user_id: buyerId,
        }))
      return paged(rows, call.params)
    },
  }),
  'GET /api/vip/award/statistics': endpoint({
    params: {
      year: optional(number(1900, 9999)),
      month: optional(number(1, 12)),
      day: optional(number(1, 31)),
    },
    answer(call) {
      const { year, month, day } = call.params
      // Each part of the date filters by itself, so month 3 without a year takes in March of every
      // year, and no part at all takes in everything.
      const earned = earningsOf(call, call.userId).filter(({ time }) => {
        const date = dayParts(time)
        return (!year || year === date.year) && (!month || month === date.month) && (!day || day === date.day)
      })
      return { sale_achie: totalsOf(earned) }
    },
  }),
}
