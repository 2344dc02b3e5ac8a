/*
 * Shows dealers their team: who is in it, how it spreads over the levels and how far its purchases
 * are towards the monthly target. Two relations run side by side, the line of superiors
 * (directsOf, teamOf) and the line of referrals (referralsOf), and the endpoints choose between
 * them. Handlers that take a user id pass it through teamMember before reading figures; the
 * resulting Dealer lists are then sorted, grouped by level or cut down to rows.
 */
import { type Area, type Call, endpoint, id, oneOf, optional, paged, paging, text } from '../../endpoint'
import { reviewsOf } from '../../model/applications'
import { dayParts, dayText, now, timeOf } from '../../model/clock'
import { activeDealer, type Dealer, dealers, directsOf, superiorOf, teamOf } from '../../model/dealers'
import { LEVELS } from '../../model/levels'
import { findPerson } from '../../people'
import type { Place } from '../../world'
import { beginOf, boughtBy, teamMember } from '../dealer/figures'
import { recommenders } from '../member/recommender'

/** What a team is to buy in a month, in fen, by the level of its leader. */
const TARGETS = [0, 5_000_000, 2_000_000, 500_000, 200_000, 50_000]
/**
 * How many recent referrals the homepage shows; the count beside them still covers them all.
 */
const SAMPLE = 3

/**
 * toSorted leaves the given list untouched. Dealers without a tie count as having joined at 0 and
 * come last.
 */
const newestFirst = (list: Dealer[]) =>
  list.toSorted((one, other) => (other.tie?.joinedTime ?? 0) - (one.tie?.joinedTime ?? 0))

/**
 * An entry in recommenders takes precedence over the referrer kept in the tie, which serves only
 * where the map has none.
 */
const referralsOf = (place: Place, userId: number) =>
  dealers(place).filter(
    ({ info, tie }) => (recommenders(place).get(info.user_id) ?? tie?.referrerId) === userId,
  )

function allBelow(place: Place, userId: number) {
  // The leader is left out explicitly, since the same teamOf set serves for purchases too.
  const team = teamOf(place, userId)
  return dealers(place).filter(({ info }) => info.user_id !== userId && team.has(info.user_id))
}

function allReferred(place: Place, userId: number) {
  // Walks the whole chain of referrals: a Set's loop also visits what is added during it, and
  // adding a dealer twice does nothing. If A referred B, B referred C and C referred A, the loop
  // takes in B, C and A, then stops, and the filter removes A. This relies on dealers() handing
  // out the same objects each time, as the Set compares by identity.
  const found = new Set(referralsOf(place, userId))
  for (const { info } of found) for (const next of referralsOf(place, info.user_id)) found.add(next)
  return [...found].filter(({ info }) => info.user_id !== userId)
}

/**
 * Ways to count a team, keyed by the type a client sends. The keys must match the values that the
 * summary endpoint admits.
 */
const COUNTED = { 1: directsOf, 2: allBelow, 3: referralsOf, 4: allReferred }

/**
 * Rows follow the order of LEVELS, and levels without members are dropped.
 */
const byLevel = (members: Dealer[]) =>
  LEVELS.map(({ level, name }) => ({
    level,
    name,
    count: members.filter(({ agent }) => agent.level === level).length,
  })).filter(({ count }) => count)

const toRow = ({ info, agent, tie }: Dealer) => ({
  user_id: info.user_id,
  name: agent.name,
  name_level: agent.level_name,
  pic: info.avatar,
  join_time: tie && dayText(tie.joinedTime),
})

const sampleOf = (members: Dealer[]) => newestFirst(members).slice(0, SAMPLE).map(toRow)

function progressOf(place: Place, { info, agent }: Dealer, time: string) {
  // For "2024-12" the month ends at timeOf(2024, 13), so timeOf has to carry month 13 over into
  // January.
  const [year = 0, month = 1] = time.split('-').map(Number)
  const [begin, until] = [month, month + 1].map((at) => timeOf(year, at))
  const current = boughtBy(place, teamOf(place, info.user_id), begin, until)
  // A missing level, or one beyond the table, gives a target of 0, and a target of 0 is never
  // reported as reached. At level 5, purchases of exactly 50000 already reach it.
  const end = TARGETS[agent.level ?? 0] ?? 0
  return { current, end, flag: end > 0 && current >= end }
}

const search = { ...paging, queryStr: optional(text()), level: optional(id()), user_id: optional(id()) }
type Search = { page?: number; num?: number; queryStr?: string; level?: number; user_id?: number }

function list(call: Call<Search>, membersOf: typeof directsOf) {
  const { queryStr = '', level, user_id } = call.params
  // teamMember comes first, so a user outside the caller's reach is refused before any list is
  // built.
  const found = membersOf(call, teamMember(call, user_id).info.user_id)
    .filter(({ agent }) => !level || agent.level === level)
    .filter(({ agent, info }) => [agent.name, info.phone].some((field) => field?.includes(queryStr)))
  return paged(newestFirst(found).map(toRow), call.params)
}

export const endpoints: Area = {
  'GET /api/team/homepage': endpoint({
    answer(call) {
      activeDealer(call)
      const mentor = findPerson(call, superiorOf(call, call.userId))
      const referrals = referralsOf(call, call.userId)
      return {
        name: mentor?.agent?.name,
        pic: mentor?.info.avatar,
        p_apply: reviewsOf(call, call.userId).filter(({ state }) => state === 'waiting').length,
        recommend: sampleOf(referrals),
        p_recommend: referrals.length,
      }
    },
  }),
  'GET /api/company/stat_type': endpoint({ answer: () => ({ invitor_stat: 0, parent_stat: 1 }) }),
  'GET /api/agent/team/summary': endpoint({
    params: { type: oneOf(1, 2, 3, 4) },
    answer(call) {
      const members = COUNTED[call.params.type](call, activeDealer(call).info.user_id)
      const total = members.length
      // Gives a percentage with one decimal: 1 of 3 becomes 333 / 10 = 33.3, so the shares may add
      // up to 99.9. An empty team has no level rows, so the division by 0 is never made.
      const share = (count: number) => Math.round((count / total) * 1000) / 10
      return {
        total,
        list: byLevel(members).map(({ name, count }) => ({
          levelName: name,
          count,
          percentage: share(count),
        })),
      }
    },
  }),
  'GET /api/process/rate': endpoint({
    params: { time: text(/^\d{4}-(0[1-9]|1[0-2])$/) },
    answer: (call) => progressOf(call, activeDealer(call), call.params.time),
  }),
  'GET /api/process/list': endpoint({
    params: { userId: optional(id()) },
    answer(call) {
      const leader = teamMember(call, call.params.userId)
      const { year, month } = dayParts(now(call))
      return Array.from({ length: 6 }, (_, back) => {
        // Starts with the current month and goes back. In March the last step asks for month -2,
        // which timeOf must carry back to October of the year before; the cut to 7 characters
        // leaves "YYYY-MM".
        const time = dayText(timeOf(year, month - back)).slice(0, 7)
        return { time, ...progressOf(call, leader, time) }
      })
    },
  }),

  'GET /api/team/checklevel': endpoint({
    params: { user_id: optional(id()), type: oneOf(0, 1) },
    answer(call) {
      const { user_id, type } = call.params
      const members = (type ? referralsOf : directsOf)(call, teamMember(call, user_id).info.user_id)
      return byLevel(members).map(({ level, name }) => ({ level, name_level: name }))
    },
  }),
  'GET /api/agent/team/users': endpoint({ params: search, answer: (call) => list(call, directsOf) }),
  'GET /api/team/referrer/list': endpoint({ params: search, answer: (call) => list(call, referralsOf) }),
  'GET /api/team/member/detail': endpoint({
    params: { user_id: id() },
    answer(call) {
      const member = teamMember(call, call.params.user_id)
      const { info, agent } = member
      // A set of one id counts the member's own purchases without those of the team below.
      const recent = (days: number) => boughtBy(call, new Set([info.user_id]), beginOf(call, 'recent', days))
      return {
        ...toRow(member),
        level: agent.level,
        phone: info.phone,
        shop_id: agent.shop_id,
        seven: recent(7),
        thirty: recent(30),
      }
    },
  }),
}
