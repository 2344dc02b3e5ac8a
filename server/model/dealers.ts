import type { AgentRecord } from '@/common/api/dealer'
import { Refusal } from '../endpoint'
import { findPerson, people } from '../people'
import type { Person } from '../tenants'
import type { Place } from '../world'

export type Dealer = Person & { agent: AgentRecord }

const isDealer = (person?: Person): person is Dealer => !!person?.agent

/** Those who wait for their first purchase are among them. */
export const dealers = (place: Place) => people(place).filter(isDealer)

/** The signed-in user, who must be an activated dealer. */
export function activeDealer(user: Place & { userId: number }): Dealer {
  const person = findPerson(user, user.userId)
  if (!isDealer(person) || !person.agent.activated) throw new Refusal(403, '您还不是代理')
  return person
}

/** None for those who deal with the company itself. */
export const superiorOf = (place: Place, userId: number) => findPerson(place, userId)?.tie?.superiorId

export const directsOf = (place: Place, userId: number) =>
  dealers(place).filter(({ tie }) => tie?.superiorId === userId)

/** The ids of a dealer and of all below them. */
export function teamOf(place: Place, userId: number): Set<number> {
  const team = new Set([userId])
  for (const member of team) for (const { info } of directsOf(place, member)) team.add(info.user_id)
  return team
}

/** The nearest dealer, from this user upwards, who stands above a level; none: the company. */
export function leaderFor(place: Place, level: number, userId: number | undefined): number | undefined {
  const person = findPerson(place, userId)
  if (!isDealer(person)) return undefined
  return (person.agent.level ?? level) < level ? userId : leaderFor(place, level, person.tie?.superiorId)
}
