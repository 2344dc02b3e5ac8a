import { expect, test } from './app'
import { reads, sentTo, tap, typePassword } from './hands'
import type { App } from './phone'

const DEALER = { company: 'dealer', user: 'main' } as const
const card = ({ page }: App, name: string) => page.locator('.account', { hasText: name })
const button = ({ page }: App, name: string) => page.getByRole('button', { name, exact: true }).last()
const typeAmount = ({ page }: App, yuan: string) => page.getByPlaceholder('请输入金额').fill(yuan)

test('a recharge shows in the wallet and in the flows', async ({ app }) => {
  await app.open('/pages_sub/account/index', DEALER)
  await card(app, '运费账户').getByText('充值').click()
  await typeAmount(app, '19.99')
  await app.page.locator('form').getByText(/余额/).first().click()
  await tap(app, '立即充值')
  await typePassword(app)
  await reads(app, '充值成功')
  await button(app, '返回').click()
  await card(app, '运费账户').getByText('519.99').click()
  await reads(app, '+19.99')
  expect(await sentTo(app, '/api/recharge/pay')).toMatchObject([{ amount: 1999, accountType: 1, type: 0 }])
})

test('a cancelled transfer sends nothing, a confirmed one is sent once', async ({ app }) => {
  await app.open('/pages_sub/account/index?name=policy', DEALER)
  await card(app, '新品专项货款').getByText('转账', { exact: true }).click()
  await tap(app, '王海燕')
  await typeAmount(app, '19.99')
  await tap(app, '立即转账')
  await reads(app, '是否确认给 王海燕 转账19.99 元？')
  await button(app, '取消').click()
  await tap(app, '立即转账')
  await button(app, '确定').click()
  await typePassword(app)
  await reads(app, '转账成功')
  const sent = await sentTo(app, '/api/policy/bank/transfer')
  expect(sent).toMatchObject([{ amount: '1999', toUserId: '2011', policyId: '502' }])
})

test('a transfer to nobody stops before the keypad', async ({ app }) => {
  await app.open('/pages_sub/account/recharge?forother=1', DEALER)
  await typeAmount(app, '1')
  await tap(app, '立即转账')
  await reads(app, '请先选择成员')
})

test('money is rolled out into the chosen account', async ({ app }) => {
  await app.open('/pages_sub/account/transfer_funds?type=1&m=0.07', DEALER)
  await tap(app, '确认转出')
  await reads(app, '是否确认给 货款账户 转账 0.07 元')
  await button(app, '确定').click()
  await typePassword(app)
  await reads(app, '转出成功')
  expect(await sentTo(app, '/api/bank/transfer')).toMatchObject([{ amount: '7', toAccountType: '3' }])
})

test('the marked plan is bought although its detail fails, and only by a way that can pay it', async ({
  app,
}) => {
  await app.open('/pages_sub/account/recharge_balance', { user: 'main' })
  await reads(app, '周末随心购')
  await app.setFaults({ path: '/api/stored/detail', kind: 'refuse', code: 1, msg: '繁忙' })
  await tap(app, '送15元')
  const payBy = async (way: RegExp) => {
    await tap(app, '立即充值')
    await app.page.getByRole('dialog').getByText(way).first().click()
  }
  await payBy(/支付宝/)
  await reads(app, '该方式暂不支持')
  await payBy(/尾号8001/)
  await typePassword(app)
  await app.page.locator('.totals').getByText('215').waitFor()
  expect(await sentTo(app, '/api/recharge/pay')).toMatchObject([{ depositId: 802, amount: 20_000 }])
})
