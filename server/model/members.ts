import { findPerson, people } from '../people'
import type { Person } from '../tenants'
import { memory, type Place } from '../world'
import { dayText, now } from './clock'
import { signal } from './signal'

/** Level 0 is no member. `expected`: the team's credited sales, in yuan, that bring a member to the level. */
export const MEMBER_LEVELS = [
  { level: 1, name: '普通会员', expected: 0 },
  { level: 2, name: '银卡会员', expected: 1000 },
  { level: 3, name: '金卡会员', expected: 3000 },
  { level: 4, name: '合伙人', expected: 20_000 },
]

export const levelName = (level = 0) => MEMBER_LEVELS.find((one) => one.level === level)?.name ?? '粉丝'

/** Whether the company pays its members for what their teams buy. */
export const hasProgramme = ({ tenant }: Place) =>
  ['social_mall', 'commission'].includes(tenant.config.app?.purpose ?? '')

/** When each user joined the inviter's team. */
export const joinTimes = memory(() => new Map<number, number>())

/** The sales, in yuan, with which members had risen before this world began. */
export const salesBefore = memory(() => new Map<number, number>())

export interface TeamMember {
  person: Person
  /** 1: invited directly. */
  depth: number
  joinedTime: number
}

/** The inviter, the inviter's inviter, and so on. */
export function invitersOf(place: Place, userId: number): Person[] {
  const line = new Set([findPerson(place, userId)])
  for (const person of line) line.add(findPerson(place, person?.info.invitor_user_id))
  return [...line].slice(1).filter((person) => !!person)
}

/** The nearest inviter of a higher level; else the one at the top. */
export function masterOf(place: Place, { info }: Person): Person | undefined {
  const inviters = invitersOf(place, info.user_id)
  return inviters.find((one) => (one.info.vip_level ?? 0) > (info.vip_level ?? 0)) ?? inviters.at(-1)
}

/** Everybody below a user, the newest first. */
export function teamOf(place: Place, userId: number): TeamMember[] {
  return people(place)
    .map((person) => ({
      person,
      depth: invitersOf(place, person.info.user_id).findIndex(({ info }) => info.user_id === userId) + 1,
      joinedTime: joinTimes(place).get(person.info.user_id) ?? now(place),
    }))
    .filter(({ depth }) => depth)
    .sort((one, other) => other.joinedTime - one.joinedTime)
}

/** Somebody has become a user through the link of another. */
export const newcomerInvited = signal<[newcomer: Person, inviter: Person]>()

export function joinTeam(place: Place, { info }: Person, inviter: Person['info']) {
  info.invitor_user_id = inviter.user_id
  info.invitor_nickname = inviter.nickname
  info.invitor_avatar = inviter.avatar
  joinTimes(place).set(info.user_id, now(place))
}

/** A member may invite. */
export function setLevel(place: Place, { info }: Person, level: number) {
  info.vip_level = level
  info.level_name = level ? levelName(level) : ''
  info.can_invite = level ? 1 : 0
  info.level_changed_time = dayText(now(place))
}

/** Who is a member already keeps the level. */
export function grantMembership(place: Place, person: Person) {
  if (!person.info.vip_level) setLevel(place, person, 1)
}

/** A member invites to their own level. */
export const invitableLevels = ({ info: { vip_level: level, level_name: name = '' } }: Person) =>
  level ? [{ level, name }] : []
