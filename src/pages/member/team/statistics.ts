/*
 * Gathers the head of a team page from up to three requests into one reactive object. getInfo asks
 * headSections which sections are shown and starts only the requests they need; each answer is
 * merged as it arrives. The requests that write the same keys never run in the same getInfo call,
 * so the order of the answers does not matter.
 */
import { shallowReactive } from 'vue'
import { QUIET } from '@/common/ajax/options'
import type { ProfitPeriod } from '@/common/api/member'
import type { MemberContact, VipTeamOverview } from '@/common/api/member/home'
import type { TeamFigures, TeamRank } from '@/common/api/team/members'
import { useApp } from '@/common/services'
import { headSections } from './sections'
import type { TeamScope } from './tabs'

/** What the head of the team page has gathered from its several answers. */
export interface HeadStatistics extends VipTeamOverview {
  inviter?: MemberContact
  rank_list?: TeamRank[]
  member_data?: TeamFigures | null
  member_data_in_range?: Partial<Record<ProfitPeriod, TeamFigures>>
}

export function useHeadStatistics(scope: TeamScope) {
  const { $ajax, store } = useApp()
  const statistics = shallowReactive<HeadStatistics>({})
  // Only the top-level keys are reactive, so a part must be replaced whole. A key passed as
  // undefined still overwrites the former value.
  const merge = (part: HeadStatistics) => Object.assign(statistics, part)

  async function getInviter() {
    const { data } = await $ajax('/api/vip/vip_team/team_statistics').promise()
    if (!data) return
    const {
      inviter_name: name,
      inviter_avatar: avatar,
      inviter_phone: phone,
      inviter_wx,
      wx,
      rank_list,
    } = data
    // inviter_wx comes first; wx steps in when it is empty or missing.
    merge({ inviter: { name, avatar, phone, wx: inviter_wx || wx }, rank_list })
  }

  async function getOverview() {
    const { data } = await $ajax('/api/vip/team/overview').promise()
    if (data) merge({ overview: data.overview, master: data.master, user: data.user })
  }

  async function getMember() {
    const { data } = await $ajax('/api/vip/team/member', { member_user_id: scope.id }).promise()
    if (!data) return
    const { name, avatar, wx, phone, invitor, rank_list } = data
    merge({ user: { name, avatar, wx, phone }, inviter: invitor, rank_list })
  }

  async function getBoard() {
    const { data } = await $ajax('/api/vip/team/under_members/board', { user_id: scope.id }, QUIET).promise()
    if (data) merge({ member_data_in_range: data })
  }

  // Stores the data even when it is null, unlike the other requests, so earlier figures do not
  // stay on the page.
  async function getFigures() {
    const whose = scope.id ? { user_id: scope.id } : {}
    merge({ member_data: (await $ajax('/api/vip/team/sales_award', whose, QUIET).promise()).data })
  }

  /** Resolves when all answers have come, or one has failed. */
  async function getInfo() {
    // A scope with only a level has no id, so it takes the first two requests below, though under
    // the flags for pages that are not the user's own.
    const { id } = scope
    const shown = headSections(scope, store.mine)
    // The requests run side by side; an entry that is false or '' counts as done at once. After a
    // failure the returned promise resolves early, yet the remaining answers are still merged when
    // they come.
    await Promise.all([
      !id && (shown.showInvitor || shown.showRank) && getInviter(),
      !id && (shown.showWX || shown.showPhone) && getOverview(),
      id && getMember(),
      id && shown.showMemberDataInRange && getBoard(),
      shown.showMemberData && getFigures(),
    ]).catch(() => {})
  }

  return { statistics, getInfo }
}
