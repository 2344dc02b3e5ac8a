/*
 * Decides what the head of the user's centre shows, from the configuration and the user's records.
 * `chooseHead` picks a layout, `getLevelTag` gives a picture or a text for the level, and
 * `canShowMineCode` says whether the member code is offered. They keep no state and request
 * nothing, so the caller passes fresh data whenever something changes.
 */
import { isExpected } from '@/areas/layout/pelto/rules'
import { isSet } from '@/areas/layout/pelto/values'
import type { UserProfile } from '@/common/api/account'
import type { AgentRecord } from '@/common/api/dealer'
import type { CompanyType, MineConfig } from '@/common/api/home'
import type { MeHeadEntry } from '@/common/api/home/me'
import type { PeltoLayout } from '@/common/api/layout'
import type { SellerProfile } from '@/common/api/shop'
import { hasOwn, readPath } from '@/common/method'
import { PERSONAL, SELLER } from './tabs'
import type { CentreData } from './values'

/** The layout of the first entry that fits. */
export function chooseHead(entries: MeHeadEntry[], level: number, data: CentreData): PeltoLayout | undefined {
  const found = entries.find((entry) => {
    // A list of levels decides alone: `show` isn't looked at even when the level is missing from
    // it. An empty list counts as none.
    if (entry.level?.length) return entry.level.includes(level)
    if (!entry.show) return true
    const value = readPath(data, entry.show)
    // A `showValue` of false is a value to compare with, so an entry can ask for something to be
    // off.
    return isSet(entry.showValue) ? isExpected(value, entry.showValue) : Boolean(value)
  })
  return found?.content
}

/** The value at a dotted path. The walk stays where it stands when a step isn't there. */
const walk = (start: unknown, path: string) =>
  path.split('.').reduce((at, step) => (hasOwn(at, step) ? (at as Record<string, unknown>)[step] : at), start)

type TagRules = NonNullable<MineConfig['member']>['tag']

/** The picture of the user's level. */
function getTagImg(profile: UserProfile, rules: TagRules = []): string | undefined {
  for (const { key, val } of rules) {
    const value = walk(profile, key)
    // A walk that ended early usually stands at an object, which is skipped. Other values are
    // matched as text, so a number 2 finds the key "2". The first rule with a match wins.
    if (typeof value !== 'object' && hasOwn(val, String(value))) return val[String(value)]
  }
  return undefined
}

export interface HeadUser {
  companyType: CompanyType | ''
  mine: Pick<MineConfig, 'meHead' | 'member' | 'agent'>
  userInfo: UserProfile | null
  level: number
  agent: AgentRecord | null
  selleData: SellerProfile | null
  current: number | undefined
  isSeller: boolean
}

export function getLevelTag(user: HeadUser): { img?: string; text?: string } | undefined {
  const { companyType, mine, userInfo, level, agent, selleData, current } = user
  if (!userInfo) return undefined
  // For 'commission' the tag is shown on whichever tab is open; other types need `showLevel` and
  // the personal tab. This branch comes first and always gives a tag, so the dealer and seller
  // names below are not reached from it.
  if (companyType === 'commission' || (current === PERSONAL && mine.meHead?.showLevel)) {
    const img = getTagImg(userInfo, mine.member?.tag)
    return img ? { img } : { text: userInfo.info.level_name || String(level) }
  }
  if (companyType === 'dealer' && agent?.level_name) return { text: agent.level_name }
  const name = companyType === 'agent' && current === SELLER && selleData?.info?.level?.name
  return name ? { text: name } : undefined
}

export function canShowMineCode({ mine, userInfo, level, isSeller, current }: HeadUser): boolean {
  if (!userInfo || (isSeller && current !== PERSONAL)) return false
  const allowed = mine.agent?.showMineCode
  // A list names the levels that may see the code: [2, 3] admits level 3 and [2] doesn't. An empty
  // list admits nobody, although as a plain value it would be truthy.
  return Array.isArray(allowed) ? allowed.includes(level) : Boolean(allowed)
}
