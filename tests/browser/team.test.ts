/*
 * Tests the pages on which dealers and members look at their team, balance and income. They tap
 * through from page to page as a user would, and compare the last request sent with the chosen
 * filter, since the lists ask again whenever a filter changes.
 */
import { expect, test } from './app'
import { reads, sentTo, tap } from './hands'

const MEMBER = { company: 'commission', user: 'main' } as const

test('a dealer goes from the team home down the team and to a member’s accounts', async ({ app }) => {
  await app.open('/pages/warehouse/team', { company: 'dealer', user: 'main' })
  await tap(app, '我的导师')
  await tap(app, '知道了')
  await tap(app, '查看所有成员')
  await app.page.getByRole('tab', { name: '市级代理' }).click()
  // Opening the page has already sent requests for other levels, so only the latest is looked at,
  // and polled until the tab's own has gone out.
  await expect
    .poll(async () => (await sentTo(app, '/api/agent/team/users')).at(-1))
    .toMatchObject({ level: '3' })
  await tap(app, '王海燕')
  await reads(app, '直属成员(2)')
  await tap(app, '政策账户')
  await reads(app, '在用账户')
})

test('a member filters the team by level, and opens a team and a member in it', async ({ app }) => {
  await app.open('/pages/member/team', MEMBER)
  await app.page.getByRole('button', { name: '全部' }).click()
  await app.page.getByRole('radio', { name: '金卡会员' }).click()
  await expect
    .poll(async () => (await sentTo(app, '/api/vip/team/under_members')).at(-1))
    .toMatchObject({ vip_level: '3' })
  await app.page.locator('article', { hasText: '苏婉清' }).getByText('查看Ta的团队').click()
  await reads(app, '苏婉清团队')
  await tap(app, '蒋文')
  await reads(app, '累计贡献收益(元)')
})

test('the levels of a team open as tabs, filtered by how one was invited', async ({ app }) => {
  await app.open('/pages/member/team?t=2', { company: 'mall', user: 'main' })
  await tap(app, '银卡会员数量(人)')
  await reads(app, '成员列表')
  // Only this page's rows say so, and they come with the counts of the filter.
  await reads(app, '个人贡献收益(元)')
  await app.page.getByRole('button', { name: '全部' }).click()
  // The number in brackets is part of the option's text, so this also checks the count.
  await tap(app, '非直邀(1)')
  await app.page.getByRole('tab', { name: '普通会员' }).click()
  // Both filters have to be in the same request: changing the level by tab must not drop the
  // choice of how one was invited.
  await expect
    .poll(async () => (await sentTo(app, '/api/vip/team/under_members')).at(-1))
    .toMatchObject({ vip_level: '1', invite_type: '2' })
})

test('the balance leads to the withdrawal', async ({ app }) => {
  await app.open('/pages/member/balance', MEMBER)
  await tap(app, '待结算 (元)')
  await tap(app, '确定')
  await app.page.getByRole('button', { name: '提现', exact: true }).click()
  // Either page is accepted, the withdrawal itself or the binding of a card.
  await expect.poll(() => app.page.url()).toMatch(/withdraw|bind_card/)
})

test('the income is asked for by the chosen period', async ({ app }) => {
  await app.open('/pages_sub/member/income', MEMBER)
  await expect.poll(() => sentTo(app, '/api/vip/award/statistics')).toHaveLength(1)
  await tap(app, '按日')
  await tap(app, '按月')
  await tap(app, '确定')
  // Matches a month that no day follows: 2024年5月 fits, but 2024年5月12日 doesn't, as a digit comes
  // after 月.
  await app.page.getByRole('button', { name: /年\d+月(?!\d)/ }).waitFor()
  // The dialog has to be gone before the next one opens, or the tap on 确定 could hit the one that
  // is closing.
  await app.page.getByRole('dialog').waitFor({ state: 'hidden' })
  await expect.poll(() => sentTo(app, '/api/vip/award/statistics')).toHaveLength(2)
  await app.page.getByRole('button', { name: /年\d+月/ }).click()
  await tap(app, '确定')
  await expect.poll(() => sentTo(app, '/api/vip/award/statistics')).toHaveLength(3)
  // The third request is the one for the month chosen last. It has two digits, such as 05, and the
  // day is sent empty instead of being left at an earlier value.
  expect((await sentTo(app, '/api/vip/award/statistics'))[2]).toMatchObject({
    month: expect.stringMatching(/^\d\d$/),
    day: '',
  })
})
