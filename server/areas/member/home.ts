/*
 * Answers the home and team pages of a member with earnings by period, team counts, member lists
 * and contacts. The endpoints work the figures out for each request from the earnings and member
 * models and only shape them. contactOf passes phone and wx through unlessHidden for the viewer,
 * so contacts should be built with it. The overview and the member list share teamOf and levelOf,
 * which keeps their notion of levels the same.
 */
import type { MemberContact } from '@/common/api/member/home'
import { type Area, endpoint, oneOf, optional, paged, paging, text } from '../../endpoint'
import { dayText } from '../../model/clock'
import { earningsIn, type Period, performanceOf, startOf, totalsOf } from '../../model/earnings'
import { invitersOf, levelName, MEMBER_LEVELS, masterOf, type TeamMember, teamOf } from '../../model/members'
import { me } from '../../people'
import type { Person } from '../../tenants'
import { ownBalance } from '../funds/balances'
import type { Viewer } from '../order/roles'
import { rankOf, unlessHidden } from '../team/memberRows'

export function contactOf(viewer: Viewer, person?: Person): MemberContact {
  // Gives an empty object, so callers can take fields from it without a check when there is no
  // inviter or master.
  if (!person) return {}
  const { user_id, avatar, nickname: name, phone, wx } = person.info
  return {
    avatar,
    name,
    phone: unlessHidden(viewer, user_id, 'user', phone),
    wx: unlessHidden(viewer, user_id, 'wx', wx),
  }
}

/**
 * A member without a level counts as level 0, both in the counts and in the filter.
 */
const levelOf = ({ person }: TeamMember) => person.info.vip_level ?? 0

export const endpoints: Area = {
  'GET /api/vip/index': endpoint({
    answer(call) {
      const { info } = me(call)
      const account = ownBalance(call)
      // Kept because two figures below read it: profit and sales.
      const month = totalsOf(earningsIn(call, call.userId, 'month'))
      const team = teamOf(call, call.userId)
      return {
        info: { level_name: levelName(info.vip_level), vip_level: info.vip_level, wx: info.wx ?? '' },
        statistic: {
          amt_daily_profit: totalsOf(earningsIn(call, call.userId, 'today')).profit,
          amt_curmonth_profit: month.profit,
          amt_curmonth_sales: month.amt_total,
          amt_account: account.amt_balance,
          amt_withdraw: account.amt_available,
        },
        team: {
          member_total: team.length,
          member_avatars: team.slice(0, 4).map(({ person }) => person.info.avatar),
        },
      }
    },
  }),
  'GET /api/vip/sale/statistics': endpoint({
    answer(call) {
      const of = (period: Period) => totalsOf(earningsIn(call, call.userId, period))
      return { today: of('today'), curr_week: of('week'), curr_month: of('month'), all: of('all') }
    },
  }),
  'GET /api/vip/vip_team/team_statistics': endpoint({
    answer(call) {
      // Only the first inviter is shown.
      const { avatar, name, phone, wx } = contactOf(call, invitersOf(call, call.userId)[0])
      return {
        inviter_avatar: avatar,
        inviter_name: name,
        inviter_phone: phone,
        inviter_wx: wx,
        rank_list: rankOf(call, call.userId),
      }
    },
  }),
  'GET /api/vip/team/overview': endpoint({
    answer(call) {
      const team = teamOf(call, call.userId)
      // Taken from the whole team, so a level that only older members have still appears in
      // today's count, with 0, and the lists of all periods have the same entries. Levels that
      // nobody in the team has are missing.
      const levels = [...new Set(team.map(levelOf))].sort()
      // Someone who joined exactly at the start of the period is included.
      const joinedIn = (period: Period) =>
        team.filter(({ joinedTime }) => joinedTime >= startOf(call, period))
      // With members of levels 0, 1 and 1, of whom one of level 1 joined today, the count for
      // today is 0 and 1.
      const count = (period: Period) =>
        levels.map((level) => ({
          level,
          name: levelName(level),
          num: joinedIn(period).filter((member) => levelOf(member) === level).length,
        }))
      return {
        overview: {
          add_member_statistics: count('today'),
          week_add_member_statistics: count('week'),
          month_add_member_statistics: count('month'),
          member_statistics: count('all'),
          n_members: team.length,
          n_members_period: joinedIn('month').length,
        },
        master: contactOf(call, masterOf(call, me(call))),
        user: contactOf(call, me(call)),
      }
    },
  }),
  'GET /api/vip/team/members': endpoint({
    params: { ...paging, invite_type: optional(oneOf(1, 2)), vip_level: optional(text(/^-?\d+(,-?\d+)*$/)) },
    answer(call) {
      const { invite_type, vip_level } = call.params
      // A list such as 0,1 becomes the numbers 0 and 1; the pattern also admits negative levels.
      // Left out, it doesn't filter.
      const levels = vip_level?.split(',').map(Number)
      // Depths beyond 2 are treated as 2, so invite_type 1 gives the direct members and 2
      // everybody further down.
      const rows = teamOf(call, call.userId)
        .filter(({ depth }) => !invite_type || Math.min(depth, 2) === invite_type)
        .filter((member) => !levels || levels.includes(levelOf(member)))
        .map(({ person: { info }, joinedTime }) => ({
          avatar: info.avatar,
          name: info.nickname,
          level_name: levelName(info.vip_level),
          invite_day: dayText(joinedTime),
        }))
      // Paged after the filters, so pages are counted over the matching members only.
      return paged(rows, call.params)
    },
  }),
  'GET /api/vip/progress': endpoint({
    // Sends the performance along with all levels and leaves it to the receiver to place one among
    // the other.
    answer: (call) => ({ current: performanceOf(call, call.userId), levels: MEMBER_LEVELS }),
  }),
}
