import { Refusal } from '../endpoint'
import { findPerson } from '../people'
import { memory, type Place } from '../world'
import { type ActivityOf, activities, stateOf } from './activities'
import { DAY, HOUR, now } from './clock'
import { nextId } from './ids'
import {
  cancelOrder,
  confirmOrder,
  findOrder,
  type Order,
  orderCancelled,
  orderPaid,
  orderPlaced,
} from './orders'
import { timePassed } from './signal'

// The teams of group and over-group buying. An order names its team in its notes, or none to open one; it takes
// its place when it is paid.

export type TeamActivity = ActivityOf<'group' | 'over_group'>

export interface Member {
  name: string
  avatar: string
  /** None: somebody who joined before this world began. */
  order?: { id: number; buyerId: number }
  /** Of a full over-group: gets the goods. */
  isDrawn?: boolean
}

export interface Team {
  /** The wire's `og_id`. */
  id: number
  activity: TeamActivity
  /** The shop in which it was opened; none: by somebody before this world. */
  shopId?: number
  /** In the order in which they paid: the first is the leader. */
  members: Member[]
  /** Counted from the leader's payment. */
  deadline: number
  /** "stopped": the activity ended before the team's own time was up. */
  state: 'forming' | 'formed' | 'expired' | 'stopped'
}

/** Of an over-group, which has no time of its own. */
const HOURS_TO_FILL = 24
const TIME_TO_RESELL = 3 * DAY

const teams = memory((): Team[] => [])

export function findTeam(place: Place, teamId: number): Team {
  const found = teams(place).find(({ id }) => id === teamId)
  if (!found) throw new Refusal(404, '该团不存在')
  return found
}

export const placesLeft = ({ activity, members }: Team) => activity.teamSize - members.length
export const memberOf = ({ members }: Team, userId: number) =>
  members.find(({ order }) => order?.buyerId === userId)

/** Those that others can join, the nearest to full first. */
export const openTeams = (place: Place, activityId: number) =>
  teams(place)
    .filter(
      ({ activity, state, members }) => activity.id === activityId && state === 'forming' && members.length,
    )
    .sort((one, other) => placesLeft(one) - placesLeft(other) || one.deadline - other.deadline)

const noteOf = ({ notes }: Order) => notes.group ?? notes.overGroup

export const teamOfOrder = (place: Place, order: Order) =>
  teams(place).find(({ id }) => id === noteOf(order)?.ogId)

function activityOfOrder(place: Place, { notes, kind }: Order) {
  const activityId = notes.group?.groupId ?? notes.overGroup?.marketId
  return activities(place).find((one): one is TeamActivity => one.id === activityId && one.kind === kind)
}

const deadlineFromNow = (place: Place, activity: TeamActivity) =>
  now(place) + (activity.kind === 'group' ? activity.hours : HOURS_TO_FILL) * HOUR

export function openTeam(
  place: Place,
  activity: TeamActivity,
  members: Member[] = [],
  id = nextId(place),
): Team {
  const team: Team = { id, activity, members, deadline: deadlineFromNow(place, activity), state: 'forming' }
  teams(place).push(team)
  return team
}

function openTeamFor(place: Place, order: Order, activity: TeamActivity): Team {
  const team = openTeam(place, activity)
  team.shopId = order.shopId
  Object.assign(noteOf(order) ?? {}, { ogId: team.id })
  return team
}

function obstacle(team: Team, { buyerId }: Order): string | undefined {
  if (team.state !== 'forming') return team.state === 'formed' ? '该团已满员' : '该拼团已结束'
  return memberOf(team, buyerId) && '您已参加该团'
}

/** Of an over-group every other place is drawn; the rest get their money back. */
export function formTeam(place: Place, team: Team) {
  team.state = 'formed'
  const isLottery = team.activity.kind === 'over_group'
  for (const [at, member] of team.members.entries()) {
    if (isLottery) member.isDrawn = at % 2 === 0
    if (!member.order) continue
    const order = findOrder(place, member.order.id)
    if (!isLottery) confirmOrder(place, order)
    else if (member.isDrawn) order.notes.resale = { isOffered: false, shipBy: now(place) + TIME_TO_RESELL }
    else if (!joinAgain(place, order, team.activity)) {
      order.notes.wasNotDrawn = true
      cancelOrder(place, order, 'failed')
    }
  }
}

orderPlaced.listen((place, order) => {
  const activity = activityOfOrder(place, order)
  if (!activity) return
  if (!noteOf(order)?.ogId) return void openTeamFor(place, order, activity)
  const team = teamOfOrder(place, order)
  if (team?.activity.id !== activity.id || !team.members.length) throw new Refusal(404, '该团不存在')
  const reason = obstacle(team, order)
  if (reason) throw new Refusal(1, reason)
})

function takePlace(place: Place, order: Order, team: Team) {
  if (!team.members.length) team.deadline = deadlineFromNow(place, team.activity)
  const { nickname = '', avatar = '' } = findPerson(place, order.buyerId)?.info ?? {}
  team.members.push({ name: nickname, avatar, order: { id: order.id, buyerId: order.buyerId } })
  if (!placesLeft(team)) formTeam(place, team)
}

/** An over-group order that has come away empty leads a new team, as often as its buyer has asked. */
function joinAgain(place: Place, order: Order, activity: TeamActivity): boolean {
  const note = order.notes.overGroup
  if (!note?.joinsLeft || stateOf(place, activity) !== 1) return false
  note.joinsLeft -= 1
  takePlace(place, order, openTeamFor(place, order, activity))
  return true
}

orderPaid.listen((place, order) => {
  const named = teamOfOrder(place, order)
  if (!named) return
  // The money has come: who has lost the place meanwhile leads a new team.
  takePlace(place, order, obstacle(named, order) ? openTeamFor(place, order, named.activity) : named)
})

orderCancelled.listen((place, order) => {
  const team = teamOfOrder(place, order)
  if (team?.state === 'forming') team.members = team.members.filter((member) => member.order?.id !== order.id)
})

timePassed.listen((place) => {
  for (const team of teams(place)) {
    const { activity, deadline, members } = team
    if (team.state !== 'forming' || (now(place) < deadline && stateOf(place, activity) === 1)) continue
    team.state = activity.end < deadline ? 'stopped' : 'expired'
    for (const order of members.flatMap((member) => (member.order ? findOrder(place, member.order.id) : [])))
      if (!joinAgain(place, order, activity)) cancelOrder(place, order, 'failed')
  }
})
