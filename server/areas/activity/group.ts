/*
 * Serves the open teams of an activity and the standing of a single team. The two kinds, group and
 * over_group, share listTeams and toTeamDetail, so a change to either helper shows in both pairs
 * of endpoints. Each helper first finds the activity or team and refuses with 404 when the ids
 * sent along don't belong together. When a world opens, the listener near the top fills it with
 * teams made of strangers, through the same openTeam model that the endpoints later read from.
 */
import type { OpenTeam, TeamDetail } from '@/common/api/activity/group'
import { type Area, type Call, endpoint, id, oneOf, optional, Refusal } from '../../endpoint'
import { avatar } from '../../media'
import { activitiesOfKind, findActivity, stateOf } from '../../model/activities'
import { ago, MINUTE, now } from '../../model/clock'
import { findGoods } from '../../model/goods'
import {
  findTeam,
  type Member,
  memberOf,
  openTeam,
  openTeams,
  placesLeft,
  type Team,
  type TeamActivity,
} from '../../model/groups'
import { orders } from '../../model/orders'
import { worldOpened } from '../../model/signal'
import { toGoodsDetail } from '../goods/records'
import type { Viewer } from '../order/roles'

const MOST_LISTED = 10

/**
 * The order matters: the seeds below cut their teams out of this list, and whoever comes first in
 * a cut is shown as the leader.
 */
export const STRANGERS: Member[] = Object.entries({
  一颗小橙子: 'girl',
  老周: 'man',
  爱喝茶的猫咪今天也在晒太阳: 'cat-face',
  Momo妈妈: 'woman-teacher',
  南山南: 'man-technologist',
}).map(([name, face]) => ({ name, avatar: avatar(face) }))

// Each running activity has three open teams, the first lacking one member. Their ids are the activity's, times
// 10, plus 1 to 3.
worldOpened.listen((place) => {
  const all = [...activitiesOfKind(place, 'group'), ...activitiesOfKind(place, 'over_group')]
  // State 1 is a running activity; those yet to begin or already over get no teams.
  for (const activity of all.filter((one) => stateOf(place, one) === 1))
    for (const at of [0, 1, 2]) {
      // The list is doubled so that a cut starting at 1 or 2 doesn't run out early. With a
      // teamSize of 5, the three teams get 4, 3 and 2 members. With a teamSize of 2, the count
      // would fall to 0 and -1, so Math.max keeps one member, the leader, in each.
      const members = [...STRANGERS, ...STRANGERS].slice(at, at + Math.max(1, activity.teamSize - 1 - at))
      // The members are cloned because the cuts share their objects with STRANGERS and with each
      // other; a change to one team's member would otherwise show in the rest. For activity 12 the
      // ids are 121, 122 and 123.
      const open = () => openTeam(place, activity, structuredClone(members), activity.id * 10 + at + 1)
      // The offsets are 951, 634 and 317 minutes, so the fullest team is the oldest.
      ago(place, (3 - at) * 317 * MINUTE, open)
    }
})

/**
 * A team can't outlast its activity, so the earlier of the two ends counts. Rounding up keeps a
 * started second: 1500 ms give 2.
 */
const secondsLeft = (call: Call<unknown>, { deadline, activity }: Team) =>
  Math.ceil((Math.min(deadline, activity.end) - now(call)) / 1000)

const params = { goodsId: id(), marketId: id() }

/** The teams that the user can join. */
function listTeams(
  call: Call<{ goodsId: number; marketId: number }>,
  kind: TeamActivity['kind'],
): OpenTeam[] {
  const activity = findActivity(call, kind, call.params.marketId)
  // The marketId alone would find the activity; this keeps a page from listing teams that belong
  // to other goods.
  if (activity.goodsId !== call.params.goodsId) throw new Refusal(404, '活动不存在')
  // The user's own teams go before the cut to MOST_LISTED, so they don't take up places in the
  // list.
  return openTeams(call, activity.id)
    .filter((team) => !memberOf(team, call.userId))
    .slice(0, MOST_LISTED)
    .map((team) => ({
      og_id: team.id,
      avatar: team.members[0]?.avatar,
      nike_name: team.members[0]?.name,
      n_remain: placesLeft(team),
      last_time: secondsLeft(call, team),
    }))
}

/** Where the money of whoever has just paid is now: an order that isn't drawn may go on to another team. */
const teamNow = (buyer: Viewer, { id }: TeamActivity) =>
  orders(buyer).findLast(
    ({ state, buyerId, notes }) =>
      state === 'waiting' && buyerId === buyer.userId && notes.overGroup?.marketId === id,
  )?.notes.overGroup?.ogId

/**
 * Expired and stopped look the same here; fail_type in toTeamDetail tells them apart for the group
 * kind.
 */
const STATES = { forming: 0, formed: 1, expired: -1, stopped: -1 } as const

function toTeamDetail(call: Call<unknown>, activity: TeamActivity, teamId: number): TeamDetail {
  const team = findTeam(call, teamId)
  // Team ids are looked up apart from the activity, so a team of another activity has to be turned
  // away here.
  if (team.activity.id !== activity.id) throw new Refusal(404, '该团不存在')
  const member = memberOf(team, call.userId)
  const isGroup = activity.kind === 'group'
  // The fail_type is 1 for teams that haven't failed too, so it means something only beside a
  // state of -1. The leader is whoever stands first in members, and order_id stays undefined for a
  // viewer outside the team.
  return {
    goods: toGoodsDetail(call, findGoods(call, activity.goodsId), { shopId: team.shopId }),
    group: {
      group_id: isGroup ? activity.id : undefined,
      state: STATES[team.state],
      n_total: activity.teamSize,
      n_remain: placesLeft(team),
      t_deadline: team.state === 'forming' ? secondsLeft(call, team) : 0,
      fail_type: isGroup && team.state === 'stopped' ? 2 : 1,
      lottery_state: member?.isDrawn ? 1 : 0,
    },
    participant: team.members.map(({ avatar }, at) => ({ avatar, type: at ? 'member' : 'leader' })),
    user: { order_id: member?.order?.id },
  }
}

export const endpoints: Area = {
  'GET /api/group/info': endpoint({
    login: 'optional',
    params: { og_id: id(), group_id: id() },
    answer: (call) =>
      toTeamDetail(call, findActivity(call, 'group', call.params.group_id), call.params.og_id),
  }),
  'GET /api/over_group/info': endpoint({
    login: 'optional',
    params: { marketId: id(), groupId: id(), auto: optional(oneOf(1)) },
    answer(call) {
      const { marketId, groupId, auto } = call.params
      const activity = findActivity(call, 'over_group', marketId)
      // With auto, the team that the buyer's latest waiting order now belongs to wins over the
      // groupId in the link; without such an order, groupId stands.
      return toTeamDetail(call, activity, (auto && teamNow(call, activity)) || groupId)
    },
  }),
  'GET /api/group_buying/opening_list': endpoint({
    login: 'optional',
    params,
    answer: (call) => listTeams(call, 'group'),
  }),
  'GET /api/order/available/group/list': endpoint({
    login: 'optional',
    params,
    answer: (call) => listTeams(call, 'over_group'),
  }),
}
