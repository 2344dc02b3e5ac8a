/*
 * Drives the wallet pages as a user would: recharges, transfers, sub-accounts, and awards chosen
 * for withdrawal. A typical test opens a page, fills the form, answers the question and the
 * password, then compares what the screen shows with what the server was sent. Amounts are typed
 * in yuan and sent in hundredths of it, as a number by some endpoints and as a string by others.
 */
import { expect, test } from './app'
import { closeBy, leaves, lookAway, reads, sentTo, tap, typePassword } from './hands'
import type { App } from './phone'

const DEALER = { company: 'dealer', user: 'main' } as const
const card = ({ page }: App, name: string) => page.locator('.account', { hasText: name })
/**
 * The name must match in full, and of several such buttons the one that comes last in the document
 * is taken.
 */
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
  // The balance already includes the 19.99, and a tap on it leads to the flows.
  await card(app, '运费账户').getByText('519.99').click()
  await reads(app, '+19.99')
  // In floating point 19.99 * 100 is 1998.9999999999998, so cutting off the fraction would send
  // 1998.
  expect(await sentTo(app, '/api/recharge/pay')).toMatchObject([{ amount: 1999, accountType: 1, type: 0 }])
})

test('a cancelled transfer sends nothing, a confirmed one is sent once', async ({ app }) => {
  await app.open('/pages_sub/account/index?name=policy', DEALER)
  await card(app, '新品专项货款').getByText('转账', { exact: true }).click()
  await tap(app, '王海燕')
  await typeAmount(app, '19.99')
  await tap(app, '立即转账')
  await reads(app, '是否确认给 王海燕 转账19.99 元？')
  await closeBy(app, '取消')
  await tap(app, '立即转账')
  await button(app, '确定').click()
  await typePassword(app)
  await reads(app, '转账成功')
  const sent = await sentTo(app, '/api/policy/bank/transfer')
  // An array must match in length too, so a request from the cancelled attempt would fail this.
  expect(sent).toMatchObject([{ amount: '1999', toUserId: '2011', policyId: '502' }])
})

test('a transfer to nobody stops before the keypad', async ({ app }) => {
  await app.open('/pages_sub/account/recharge?forother=1', DEALER)
  await typeAmount(app, '1')
  await tap(app, '立即转账')
  await reads(app, '请先选择成员')
})

test('money is rolled out into the chosen account', async ({ app }) => {
  // 0.07 * 100 is 7.000000000000001 in floating point, yet the request must carry a plain '7'.
  await app.open('/pages_sub/account/transfer_funds?type=1&m=0.07', DEALER)
  await tap(app, '确认转出')
  await reads(app, '是否确认给 货款账户 转账 0.07 元')
  await button(app, '确定').click()
  await typePassword(app)
  await reads(app, '转出成功')
  // The result has to stand after a reload as well, not just while the page remembers the form.
  await app.page.reload()
  await reads(app, '转出金额 0.07元')
  expect(await sentTo(app, '/api/bank/transfer')).toMatchObject([{ amount: '7', toAccountType: '3' }])
})

test('the marked plan is bought although its detail fails, and only by a way that can pay it', async ({
  app,
}) => {
  await app.open('/pages_sub/account/recharge_balance', { user: 'main' })
  await reads(app, '周末随心购')
  // Set only after the plans are on screen, so that the list loads and just the detail is refused.
  await app.setFaults({ path: '/api/stored/detail', kind: 'refuse', code: 1, msg: '繁忙' })
  await tap(app, '送15元')
  // Starts from the recharge button each time, because a refused way closes the dialog.
  const payBy = async (way: RegExp) => {
    await tap(app, '立即充值')
    await app.page.getByRole('dialog').getByText(way).first().click()
  }
  await payBy(/支付宝/)
  await reads(app, '该方式暂不支持')
  // Without this wait the second attempt could pick its way in the dialog that is still closing.
  await app.page.getByRole('dialog').waitFor({ state: 'hidden' })
  await payBy(/尾号8001/)
  await typePassword(app)
  await app.page.locator('.totals').getByText('215').waitFor()
  // The plan costs 200 yuan, sent as 20000, and the 15 given on top make the 215 above. A single
  // entry also shows that the way which was turned down sent nothing.
  expect(await sentTo(app, '/api/recharge/pay')).toMatchObject([{ depositId: 802, amount: 20_000 }])
})

test("a junior's pools lead to a transfer without the chooser", async ({ app }) => {
  await app.open('/pages_sub/warehouse/team_detail?id=2011', DEALER)
  await tap(app, '政策账户')
  await app.page.locator('.account').getByText('转账', { exact: true }).first().click()
  await reads(app, '立即转账')
})

test('a recharge that needs the contract offers to sign it', async ({ app }) => {
  await app.open('/pages_sub/account/recharge?type=1&m=20', DEALER)
  // The page has to load first. The refusal then meets the payment alone, after the password, and
  // must end in the offer to sign.
  await app.setFaults({ path: '/api/recharge/pay', kind: 'refuse', code: -30, msg: '尚未签约' })
  await app.page.locator('form').getByText(/余额/).first().click()
  await tap(app, '立即充值')
  await typePassword(app)
  await button(app, '签约').click()
  await app.page.waitForURL(/employed_certification/)
})

test('an application for a recharge is sent only with its voucher', async ({ app }) => {
  await app.open('/pages_sub/account/recharge?forother=12&m=19.99', DEALER)
  await reads(app, '陈掌柜')
  await tap(app, '立即申请')
  await reads(app, '请上传支付凭证')
  // Listening starts before the tap, since the event could otherwise pass unnoticed. It is awaited
  // only once the tap is done.
  const chooser = app.page.waitForEvent('filechooser')
  await app.page.getByText('0/6').click()
  await (await chooser).setFiles({
    name: 'a.png',
    mimeType: 'image/png',
    buffer: await app.page.screenshot(),
  })
  // The count includes a picture that is still on its way.
  await app.page.getByRole('button', { name: '查看图片', disabled: false }).waitFor()
  await tap(app, '立即申请')
  await button(app, '确定').click()
  await reads(app, '申请已提交，请等待审核')
  expect(await sentTo(app, '/api/apply/audit/submit')).toMatchObject([{ amount: 1999 }])
})

test('a sub-account is added and deleted', async ({ app }) => {
  await app.open('/pages_sub/account/sub_account', DEALER)
  await tap(app, '添加子帐号')
  // The keys are parts of the placeholders, which `getByPlaceholder` matches as substrings.
  const typed = { 请输入姓名: '赵出纳', '6到15位': 'chuna01', '6到20位': 'abc123', 请再次输入密码: 'abc123' }
  for (const [hint, text] of Object.entries(typed)) await app.page.getByPlaceholder(hint).fill(text)
  await tap(app, '保存')
  await leaves(app, 'pages_sub/account/sub_account_add')
  await tap(app, 'chuna01')
  await tap(app, '删除子帐号')
  await button(app, '确定').click()
  await app.page.getByText('chuna01').waitFor({ state: 'detached' })
  // The whole request is searched as text, so the password may not appear as typed in any field.
  expect(JSON.stringify(await sentTo(app, '/api/user/sub_account/add'))).not.toContain('abc123')
})

test('chosen awards reach the withdrawal with their total', async ({ app }) => {
  await app.open('/pages_sub/account/exchange_detail?id=2004&type=4', DEALER)
  await tap(app, '82.3')
  await tap(app, '142.8')
  await lookAway(app)
  await tap(app, '申请兑换')
  // 82.3 and 142.8 make 225.1. `inputValue` reads at once, hence the polling until the page has
  // filled the field.
  await expect.poll(() => app.page.getByPlaceholder('请输入金额').inputValue()).toBe('225.1')
})
