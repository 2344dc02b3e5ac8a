import type { MemberSettings } from '@/common/api/member/settings'
import type { TeamRow, TeamTabEntry } from '@/common/api/team/members'
import { withValues } from '@/common/method/record'

export const LIST = { members: 0, recommended: 1, levels: 2, levelMembers: 3, recommendedFigures: 4 } as const

/** Where a list of levels leaves its rows for the page of one level. */
export const LEVELS_KEY = 'team_level_list'

/** What the page was opened for. With neither `id` nor `level`, it is the user's own. */
export interface TeamScope {
  id: string
  level: string
  /** The levels that were stored for a page with `level`. */
  levelList: TeamRow[]
}

export interface TeamFilter {
  query_str: string
  vip_level: string
  invite_type: string
  /** The kind of operator, chosen with a level. */
  type: string
}

const MEMBERS = { url: '/api/vip/team/under_members', list_type: LIST.members, transformData: 'members' }
export const FIRST_TAB: TeamTabEntry = { ...MEMBERS, title: '团队直属' }
const BUILT_IN: TeamTabEntry[] = [
  FIRST_TAB,
  { title: '推荐会员', url: '/api/vip/team/referr_members', list_type: LIST.recommended },
]

export const withCount = (title = '', count?: number) => (Number(count) > 0 ? `${title}(${count}人)` : title)

/** The company's own tabs, if it has any. */
export function configuredTabs({ id }: TeamScope, { team }: MemberSettings) {
  return [id ? team?.otherTab : undefined, team?.tab].find((entries) => entries?.length)
}

function levelTabs({ levelList }: TeamScope) {
  if (!levelList.length) return BUILT_IN.map(({ title }) => title)
  return levelList.map(({ level, level_name, n_members }) => ({
    title: withCount(level_name ?? '', n_members),
    list_type: LIST.levelMembers,
    param: { vip_level: level },
  }))
}

export function tabsOf(scope: TeamScope, settings: MemberSettings): TeamTabEntry[] {
  const entries = scope.level ? levelTabs(scope) : configuredTabs(scope, settings)
  if (!entries) return BUILT_IN
  return entries.map((entry, index) => {
    const plain = { ...MEMBERS, title: '', param: { member: index ? 0 : 1 } }
    if (typeof entry === 'string') return { ...plain, title: entry }
    const tab = { ...plain, transformData: scope.level ? 'members' : '', ...entry }
    return { ...tab, url: tab.url || MEMBERS.url, list_type: Number(tab.list_type) }
  })
}

/** What a tab's list is asked with. */
export function listFields(
  scope: TeamScope,
  settings: MemberSettings,
  tab: TeamTabEntry,
  filter: TeamFilter,
) {
  const { query_str, vip_level, invite_type, type } = filter
  const level = withValues({ vip_level })
  const takesLevel = settings.team?.showLevel || !configuredTabs(scope, settings)
  const own = scope.level ? { ...level, ...tab.param } : { ...tab.param, ...(takesLevel ? level : {}) }
  return { ...withValues({ user_id: scope.id, query_str }), ...own, ...withValues({ invite_type, type }) }
}
