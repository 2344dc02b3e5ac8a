/*
 * Follows an owner from the fund overview into the bills of one account, filters them, and starts
 * a withdrawal. The last recorded request must carry that account and the chosen filters, and the
 * withdrawal must ask for the shop's bank account.
 */
import { expect, test } from './app'
import { closeBy, reads, sentTo, tap } from './hands'

test('an owner filters the bills of the 中金 account, and withdraws from that account', async ({ app }) => {
  const { page } = app
  const lastAsked = async () => (await sentTo(app, '/api/shop/account/bills')).at(-1) ?? {}
  // The period's button is named after its present choice, so a call must give what the previous
  // one set: 最近7天 first, then 昨天.
  async function filter(label: string, choice: string) {
    await page.getByRole('button', { name: label }).first().click()
    await page.getByRole('dialog').getByText(choice).click()
    await closeBy(app, '确定')
  }
  await app.open('', { company: 'admin', user: 5004 })
  await tap(app, '资金管理')
  await tap(app, '各账户余额')
  await page.locator('header', { hasText: '中金账户' }).getByText('账单与提现').click()
  await reads(app, '待收货')
  await filter('待入账', '已入账')
  await filter('订单类型', '快递订单')
  await page.getByRole('button', { name: /中金：.*已完成/ }).waitFor()
  await filter('最近7天', '昨天')
  await reads(app, '暂无账单数据')
  // Yesterday is a range of one day, so it starts and ends on the same date.
  await expect.poll(lastAsked).toSatisfy(({ startDate, endDate }) => startDate === endDate)
  expect(await lastAsked()).toMatchObject({ accountType: 'zj', settleState: '1', recordType: 'express' })
  await filter('昨天', '自定义')

  await tap(app, '流水明细')
  await reads(app, '订单收入')
  await page.goBack()
  await filter('自定义', '最近7天')
  await tap(app, '已完成')
  await reads(app, '订单实付')
  await page.goBack()
  await page.getByRole('button', { name: '提现', exact: true }).click()
  await expect
    .poll(() => sentTo(app, '/api/bank/account_info'))
    .toMatchObject([{ type: '11', accountType: 'shop' }])
})
