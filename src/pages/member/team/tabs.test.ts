/*
 * Checks the rules of the team page without mounting it: the fields each tab sends, the visible
 * sections, the labels of invitations, level values and row pictures. The table runs each scope
 * and team setting through tabsOf and then listFields with one fixed filter, and compares the
 * fields of all resulting tabs in order.
 */
import { expect, it } from 'vitest'
import type { MemberSettings } from '@/common/api/member/settings'
import { inviteChoices, levelValue, readLevelValue } from './choices'
import { getTagImg } from './rows'
import { listSections } from './sections'
import { listFields, type TeamScope, tabsOf } from './tabs'

const OWN: TeamScope = { id: '', level: '', levelList: [] }
/**
 * The second level is 0, which shows that a zero is sent and not dropped as empty.
 */
const LEVEL = { ...OWN, level: '2', levelList: [{ level: 2 }, { level: 0 }] }
/**
 * Only vip_level is filled, so the expected objects also prove that empty filter fields are left
 * out.
 */
const chosen = { query_str: '', vip_level: '2', invite_type: '', type: '' }

// Three titles give member 1, 0 and 0, as only the first index is falsy. For a page with a level,
// the tab's own vip_level is spread over the chosen '2', so 2 and 0 go out; with showLevel on a
// configured tab the chosen '2' replaces the 4 instead.
it.each<[string, TeamScope, MemberSettings['team'], object[]]>([
  ['built-in tabs send the level', OWN, {}, [{ vip_level: '2' }, { vip_level: '2' }]],
  [
    'titles ask for members, then others',
    OWN,
    { tab: ['a', 'b', 'c'] },
    [1, 0, 0].map((member) => ({ member })),
  ],
  ["a tab's own fields stand alone", OWN, { tab: [{ param: { vip_level: 4 } }] }, [{ vip_level: 4 }]],
  ['a chosen level wins', OWN, { showLevel: 1, tab: [{ param: { vip_level: 4 } }] }, [{ vip_level: '2' }]],
  ['each level asks for itself', LEVEL, { showLevel: 1, tab: ['a'] }, [{ vip_level: 2 }, { vip_level: 0 }]],
  [
    'others have their tabs',
    { ...OWN, id: '7' },
    { tab: ['a', 'b'], otherTab: ['c'] },
    [{ user_id: '7', member: 1 }],
  ],
])('%s', (_, scope, team, fields) => {
  expect(tabsOf(scope, { team }).map((tab) => listFields(scope, { team }, tab, chosen))).toEqual(fields)
})

it("shows nothing of the members of another's team where the company hides them", () => {
  const shown = (scope: TeamScope) =>
    listSections(
      scope,
      { member: { hideOtherTeamMember: 1 } },
      { companyType: 'commission', listType: 0, hasLevels: true },
    )
  // No flag at all may be true for the other member, while the user's own page keeps tabs and list
  // under the very same setting.
  expect(Object.values(shown({ ...OWN, id: '7' }))).not.toContain(true)
  expect(shown(OWN)).toMatchObject({ showTab: true, showList: true })
})

it('tells an unknown count from none', () => {
  // Without an answer the count must stay undefined. Once an answer is there, the missing direct
  // number counts as 0 and the total becomes 3.
  expect(inviteChoices(undefined)[1]).toMatchObject({ label: '直邀', count: undefined })
  expect(inviteChoices({ indirect_invitation: 3 }).map(({ label }) => label)).toEqual([
    '全部(3)',
    '直邀(0)',
    '非直邀(3)',
  ])
})

// A minus sign must survive the way into a choice's value and back, in both forms of that value.
it.each([true, false])('reads back a level below zero (operators: %s)', (isOperators) => {
  expect(readLevelValue(levelValue({ vip_level: -1 }, isOperators), isOperators)).toEqual({
    type: '',
    vip_level: '-1',
  })
})

it('passes over a step of the path that a row lacks', () => {
  // Neither row has 'info', so the path goes on with 'level': 2 finds its picture, 3 has no entry
  // and gives undefined.
  const rules = [{ key: '', listKey: 'info.level', val: { 2: 'silver.png' } }]
  expect([2, 3].map((level) => getTagImg({ level }, rules))).toEqual(['silver.png', undefined])
})
