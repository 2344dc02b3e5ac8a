/*
 * Mounts the team page with a given query and checks the addresses it opens, the parameters it
 * sends and the texts it shows. open brings answers for a commission company with one configured
 * tab; a test replaces single ones by their path. Timers are faked, so the tests await pass to let
 * the page go on.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { emit } from '@/platform/pages'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { type Answers, freshServices } from '../../../tests/support/services'
import Team from './team.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const LIST = '/api/vip/team/under_members'
const LEVELS = '/api/vip/team/level_summary'
const levels = [{ level: 2, level_name: '银卡', n_members: 3 }]
/**
 * Makes the page begin with a list of levels. A test that leaves this out of its config works with
 * other tabs.
 */
const member = { team: { tab: [{ title: '按等级', url: LEVELS, list_type: 2 }] } }

/**
 * The answers given are spread last, so they win over the defaults for the same path.
 */
async function open(query: string, answers: Answers = {}) {
  const fresh = freshServices({
    token: 'token',
    stored: { team_level_list: levels },
    answers: {
      '/api/app/config/template': { data: { app: { purpose: 'commission' }, mine: { member } } },
      '/api/vip/team/member': { data: { name: '苏婉清' } },
      '/api/vip/team/overview': { data: { overview: { n_members: 9 }, master: { name: '周导师' } } },
      '/api/vip/vip_team/team_statistics': {},
      '/api/vip/team/sales_award': {},
      [LEVELS]: { data: levels },
      [LIST]: { data: { members: [{ user_id: 8, name: '蒋文' }] } },
      ...answers,
    },
  })
  const { element, page } = mountComponent(Team, fresh.services, { url: `/pages/member/team?${query}` })
  await pass()
  return { ...fresh, element, page }
}

// Without an id it is the user's own team, and the address names none. With id=7 the address has
// to keep it, or the level would be listed for the wrong team.
test.each([
  ['', '/pages/member/team?level=2'],
  ['id=7', '/pages/member/team?id=7&level=2'],
])('a level of the team of "%s" lists the people of that team', async (query, address) => {
  const { pages, element } = await open(query)
  element.querySelector('article')?.click()
  await pass()
  // Flattening all calls into one list also catches a second navigation or an extra argument.
  expect(vi.mocked(pages.navigateTo).mock.calls.flat()).toEqual([address])
})

test('all of a level can be listed again where their number has not come', async () => {
  const { sentTo, element } = await open('id=7&level=2')
  // The id and the level come from the query, so they are sent as strings.
  expect(sentTo(LIST)).toMatchObject([{ user_id: '7', vip_level: '2' }])
  // The first tap opens the chooser, whose button bears the last choice.
  for (const text of ['全部', '非直邀', '非直邀', '全部']) await tapText(text)
  // Four taps make two choices, so with the opening list there are three requests. The answers
  // bring no counts, and an unknown count must not be taken for zero, which would skip the
  // request.
  expect(sentTo(LIST).map(({ invite_type }) => invite_type)).toEqual([undefined, '2', undefined])
  expect(element.textContent).toContain('蒋文')
})

test('figures that come with the list are renewed with the page, and not by another tab', async () => {
  // Grows by one with each list answer, so the number on the page tells which answer it came from.
  // After the tabs the requests have reached 102 while 101 is still shown; the pull-down brings
  // 103.
  let n_members = 100
  const { element, page } = await open('', {
    '/api/app/config/template': { data: { app: { purpose: 'commission' } } },
    '/api/vip/team/sales_award': { data: null },
    [LIST]: () => ({ data: { mine: { n_members: ++n_members }, members: [] } }),
  })
  const shown = () => element.querySelector('.figures')?.textContent
  expect(shown()).toContain('101')
  for (const tab of ['推荐会员', '团队直属']) await tapText(tab)
  expect([n_members, shown()]).toEqual([102, expect.stringContaining('101')])
  emit(page, 'onPullDownRefresh')
  await pass()
  expect(shown()).toContain('103')
})

test('the own team tells its mentor and how many belong to it', async () => {
  const { element } = await open('')
  // The 9 is n_members of the overview, and the mentor is its master. The s flag lets the dot
  // cross line breaks in the text.
  expect(element.textContent).toMatch(/0人（共9人）.*我的导师周导师/s)
})
