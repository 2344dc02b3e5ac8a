/*
 * Builds the options of the team page's filter, for kinds of invitation and for levels. levelValue
 * packs a level into one string and readLevelValue unpacks it, so the two must change together.
 */
import type { TeamAnswer, TeamLevel } from '@/common/api/team/members'
import { isGiven } from '@/common/method/record'

export interface Choice {
  /** With its count, where that is known. */
  label: string
  name: string
  value: string
  /**
   * Undefined means unknown, which isn't the same as 0.
   */
  count?: number
}

const choice = (name: string, value: string, count?: number): Choice => ({
  label: isGiven(count) ? `${name}(${count})` : name,
  name,
  value,
  count,
})

/**
 * Without counts the options get none, instead of a misleading 0.
 */
export function inviteChoices(counts: TeamAnswer['invite_type_count']): Choice[] {
  const direct = Number(counts?.direct_invitation) || 0
  const indirect = Number(counts?.indirect_invitation) || 0
  return [
    choice('全部', '', counts && direct + indirect),
    choice('直邀', '1', counts && direct),
    choice('非直邀', '2', counts && indirect),
  ]
}

/** In a tab of operators, a level is chosen together with their kind. */
export const levelValue = ({ type, vip_level }: TeamLevel, isOperators: boolean) =>
  isOperators ? `${type ?? ''}-${vip_level ?? ''}` : `${vip_level ?? ''}`

/**
 * Only the first dash separates: '1-2-3' gives the type '1' and the level '2-3'.
 */
export function readLevelValue(value: string, isOperators: boolean) {
  const [type = '', ...level] = isOperators ? value.split('-') : ['', value]
  return { type, vip_level: level.join('-') }
}

export const levelChoices = (levels: TeamLevel[], isOperators: boolean): Choice[] =>
  levels.map((level) => choice(level.level_name ?? '', levelValue(level, isOperators), level.num ?? 0))
