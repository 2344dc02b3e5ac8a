/*
 * Decides from the scope of a team page and the company's settings which of its sections are
 * visible. headSections covers the part above the lists, listSections the lists and their
 * controls; both only return flags. They share isClosed, so the figures by period appear under the
 * same condition that takes the members list away.
 */
import type { MineConfig } from '@/common/api/home'
import { configuredTabs, LIST, type TeamScope, tabsOf } from './tabs'

export type HeadSections = ReturnType<typeof headSections>

const isOwn = ({ id, level }: TeamScope) => !id && !level

/** Whether a page shows figures by period in place of its lists. */
const isClosed = (scope: TeamScope, { member }: MineConfig) => !isOwn(scope) && !!member?.hideOtherTeamMember

/** What the page shows above its lists. */
export function headSections(scope: TeamScope, mine: MineConfig) {
  const { member, order } = mine
  // The user's own page goes by its own settings; those for other people's pages have no effect on
  // it.
  if (isOwn(scope))
    return {
      showInvitor: !order?.hideInvitor,
      showWX: !member?.hideTeamInvitor,
      showPhone: !!member?.showTeamPhone,
      showMemberData: true,
      showMemberDataInRange: false,
      showRank: true,
    }
  // hideTeamInvitor alone removes the invitor here, but it removes showWX only on a page with a
  // level. hideOtherInvitor removes both.
  return {
    showInvitor: !member?.hideTeamInvitor && !member?.hideOtherInvitor,
    showWX: !member?.hideOtherInvitor && !(scope.level && member?.hideTeamInvitor),
    showPhone: !!member?.showOtherPhone,
    showMemberData: !isClosed(scope, mine) && !member?.hideOtherTeamData,
    showMemberDataInRange: isClosed(scope, mine),
    showRank: false,
  }
}

interface ListState {
  companyType?: string
  listType: number
  /** The levels to filter by have come. */
  hasLevels: boolean
}

/** What the page shows of its lists and their controls. */
export function listSections(
  scope: TeamScope,
  mine: MineConfig,
  { companyType, listType, hasLevels }: ListState,
) {
  const settings = mine.member ?? {}
  const isOpen = !isClosed(scope, mine)
  // A 'commission' company has tabs even when it configured none, since tabsOf then falls back on
  // the built-in ones.
  const hasTabs = companyType === 'commission' || !!configuredTabs(scope, settings)
  // On the user's own page the level choice waits until the levels have come; elsewhere an open
  // page is enough.
  const canChoose = isOwn(scope) ? hasLevels : isOpen
  // A single tab is no choice, so the tab bar needs at least two. A list type outside LIST shows
  // no list.
  return {
    showTab: isOpen && hasTabs && !settings.team?.hideTab && tabsOf(scope, settings).length > 1,
    showSearch: isOpen && listType !== LIST.levels,
    showLevelSearch: canChoose && (listType === LIST.members || listType === LIST.recommended),
    showDirectSearch: canChoose && listType === LIST.levelMembers,
    showList: listType === LIST.members ? isOpen : Object.values<number>(LIST).includes(listType),
  }
}
