/*
 * Lists the open teams that a user can join, for the two kinds of team activity, and fills each
 * new world with some to join. The listener opens the teams when a world opens; the endpoints
 * later read them back through openTeams. Both endpoints share listTeams and differ only in the
 * kind of activity.
 */
import type { OpenTeam } from '@/common/api/group'
import { type Area, type Call, endpoint, id, Refusal } from '../endpoint'
import { avatar } from '../media'
import { activitiesOfKind, findActivity, stateOf } from '../model/activities'
import { ago, MINUTE, now } from '../model/clock'
import { type Member, memberOf, openTeam, openTeams, placesLeft, type TeamActivity } from '../model/groups'
import { worldOpened } from '../model/signal'

const MOST_LISTED = 10

export const STRANGERS: Member[] = Object.entries({
  一颗小橙子: 'girl',
  老周: 'man',
  爱喝茶的猫咪今天也在等快递: 'cat-face',
  Momo妈妈: 'woman-teacher',
  南山南: 'man-technologist',
}).map(([name, face]) => ({ name, avatar: avatar(face) }))

// Each running activity has three open teams, the first lacking one member. Their ids are the activity's, times
// 10, plus 1 to 3.
worldOpened.listen((place) => {
  const all = [...activitiesOfKind(place, 'group'), ...activitiesOfKind(place, 'over_group')]
  for (const activity of all.filter((one) => stateOf(place, one) === 1))
    for (const at of [0, 1, 2]) {
      // For a team size of 5 the teams get 4, 3 and 2 members, each starting one name further on.
      // A size of 2 still gives one member each, because a team can't be empty. The names are
      // doubled so that a slice can run past the fifth.
      const members = [...STRANGERS, ...STRANGERS].slice(at, at + Math.max(1, activity.teamSize - 1 - at))
      // Members are cloned so that no two teams, nor the shared STRANGERS list, hold the same
      // objects.
      const open = () => openTeam(place, activity, structuredClone(members), activity.id * 10 + at + 1)
      // The offsets are 951, 634 and 317 minutes, so the first team is the oldest.
      ago(place, (3 - at) * 317 * MINUTE, open)
    }
})

const params = { goodsId: id(), marketId: id() }

/** The teams that the user can join. */
function listTeams(
  call: Call<{ goodsId: number; marketId: number }>,
  kind: TeamActivity['kind'],
): OpenTeam[] {
  const activity = findActivity(call, kind, call.params.marketId)
  // The activity must belong to the goods asked for; otherwise it is refused as if it didn't
  // exist.
  if (activity.goodsId !== call.params.goodsId) throw new Refusal(404, '活动不存在')
  // The user's own teams go before the cut to ten, so they take up no places in the list. The
  // remaining time runs to the team's deadline or the activity's end, whichever is sooner: 90 s
  // and 60.5 s left give 61.
  return openTeams(call, activity.id)
    .filter((team) => !memberOf(team, call.userId))
    .slice(0, MOST_LISTED)
    .map((team) => ({
      og_id: team.id,
      avatar: team.members[0]?.avatar,
      nike_name: team.members[0]?.name,
      n_remain: placesLeft(team),
      last_time: Math.ceil((Math.min(team.deadline, activity.end) - now(call)) / 1000),
    }))
}

export const endpoints: Area = {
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
