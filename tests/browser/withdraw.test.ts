/*
 * Follows money out of the app: withdrawals with their limits, fees and certificates, the binding,
 * editing and deleting of bank cards, and a superior's decision on an application. The card data
 * and the texted code come from shared helpers, and most flows run from a form through a question
 * to a result page. Requests are checked where the amount matters, in hundredths of a yuan and as
 * strings.
 */
import { expect, test } from './app'
import { CARD, enterCode } from './banking'
import { buyNow, chooseWay } from './buying'
import { closeBy, fill, fillAll, leaves, press, reads, sentTo, tap, typePassword, uploadTo } from './hands'
import type { App } from './phone'

const BIND_PAGE = 'pages_four/member/bind_card'

/** The texted code is, and the phone drops this one for it. */
async function readInOtherApp(app: App) {
  // After the reload only the code is typed again, so the other fields must have been kept for the
  // form to go through.
  await app.page.reload()
  await fill(app, '验证码', '888888')
}

test('a withdrawal is refused outside its limits, then made with its fee', async ({ app }) => {
  await app.logIn()
  await app.open('/pages_sub/account/withdraw?type=0')
  await reads(app, '6688')
  // The first two amounts are refused. The third has to come last, because its question, which
  // names the fee of 0.12, stays open for the confirmation after the loop.
  for (const [amount, answer] of [
    ['9.99', '最低可提现10元'],
    ['99999', '最多可提现'],
    ['19.99', '0.12元'],
  ] as const) {
    await app.page.getByLabel('本次提现金额').fill(amount)
    await tap(app, '立即提现')
    await reads(app, answer)
  }
  await tap(app, '确定')
  await reads(app, '申请成功')
  const sent = (await app.calls()).filter(({ path }) => path === '/api/bank/new/cash_out')
  // One entry means that neither refused amount was sent. The fee isn't taken off: 19.99 goes out
  // as 1999.
  expect(sent.map(({ params }) => params.amtAccount)).toEqual(['1999'])
})

test('a card is bound for quick pay, with its bank looked up', async ({ app }) => {
  await app.logIn()
  await app.open('/pages_four/member/bind_card?t=4')
  await fillAll(app, { ...CARD, 手机号码: '13800138001' })
  // Nothing was typed here. The bank follows from the card number, and the lookup takes a moment.
  await expect.poll(() => app.page.getByRole('textbox', { name: '开户行' }).inputValue()).toBe('中国农业银行')
  await enterCode(app)
  await readInOtherApp(app)
  await tap(app, '确认绑定')
  await press(app, '确定')
  await leaves(app, BIND_PAGE)
})

// An `id` in the query means that a bound card is replaced, which also changes the name of the
// button. For t=2 and t=11 the ending depends on it: without an `id` they go on to a webview, with
// one they end at the card.
for (const [company, user, query, ending] of [
  ['mall', 1004, 't=1', 'a bound card'],
  ['mall', 1001, 't=1&id=1', 'a bound card'],
  ['agent', 3001, 't=2&id=1', 'a bound card'],
  ['agent', 3004, 't=2', 'webview'],
  ['mall', 1004, 't=7&ac=0', 'a bound card'],
  ['live', 6004, 't=8&shop=1', 'a bound card'],
  ['commission', 4001, 't=10&id=1', 'a bound card'],
  ['live', 6001, 't=11&id=1', 'a bound card'],
  ['live', 6004, 't=11', 'webview'],
] as const)
  test(`binding with ${query} ends in ${ending}`, async ({ app }) => {
    await app.open(`/pages_four/member/bind_card?${query}`, { company, user })
    await fillAll(app, CARD)
    // Some variants lock these fields, and filling a locked one would fail, so only those that are
    // open get a value.
    for (const [name, value] of Object.entries({ 开户行: '中国农业银行', 手机号码: '13800138004' }))
      if (await app.page.getByRole('textbox', { name }).isEnabled()) await fillAll(app, { [name]: value })
    await enterCode(app)
    await tap(app, query.includes('id=') ? '确认换绑' : '确认绑定')
    await press(app, '确定')
    await leaves(app, BIND_PAGE)
    // Tested both ways: a row that ends in a bound card must not land in the webview.
    await expect.poll(() => app.page.url().includes('webview')).toBe(ending === 'webview')
  })

test('from the balance through the e-sign to a withdrawal, which wants a certification above the threshold', async ({
  app,
}) => {
  await app.open('/pages/member/balance', { company: 'commission', user: 4004 })
  // Waits for an amount with a digit other than 0, so that an empty balance doesn't pass for a
  // loaded one.
  await app.page.locator('.free b', { hasText: /[1-9]/ }).waitFor()
  await press(app, '提现')
  await fillAll(app, { ...CARD, 开户行: '中国农业银行' })
  await enterCode(app)
  // Each button appears only through the one before: bind, confirm, draw up the contract, sign, go
  // on to withdraw.
  for (const name of ['确认绑定', '确定', '生成合同', '确认签署', '去提现']) await press(app, name)
  await fillAll(app, { 提现金额: '1000' })
  await press(app, '确认')
  await reads(app, '当月累计提现金额已超限')
  await closeBy(app, '关闭')
  // 1000 was over the monthly threshold and 999.99 is just under it. Only the latter may be sent,
  // as 99999.
  await fillAll(app, { 提现金额: '999.99' })
  await press(app, '确认')
  await reads(app, '个税金额')
  await press(app, '确定')
  await leaves(app, 'pages_four/member/withdraw_cash')
  expect(await sentTo(app, '/api/bank/cashout')).toMatchObject([{ amt_count: '99999' }])
})

test('promotion certificates are asked for and handed in', async ({ app }) => {
  await app.open('/pages_four/member/withdraw_cash', { company: 'live', user: 'main' })
  await fillAll(app, { 提现金额: '20' })
  await press(app, '确认')
  await reads(app, '提现前需上传推广凭证')
  const chooser = app.page.waitForEvent('filechooser')
  await press(app, '确定')
  await (await chooser).setFiles({
    name: 'a.png',
    mimeType: 'image/png',
    buffer: await app.page.screenshot(),
  })
  await press(app, '提交')
  await leaves(app, 'pages_sub/account/upload_certification')
  // The amount isn't typed again, so the 20 must have outlasted the trip to the upload page.
  await press(app, '确认')
  await reads(app, '实际到账')
})

test('a card is edited, then deleted', async ({ app }) => {
  await app.open('/pages_sub/me/bank_list?t=1', { user: 'main' })
  await press(app, '修改银行卡')
  // Only the number is replaced. Whatever else the form needs, apart from the code, is already
  // there.
  await fillAll(app, { 银行卡号: CARD.银行卡号 })
  await enterCode(app)
  await readInOtherApp(app)
  await press(app, '保存')
  await closeBy(app, '确定')
  await reads(app, '6228 4804 0256 0001')
  for (const name of ['删除银行卡', '确定']) await press(app, name)
  await typePassword(app)
  await reads(app, '暂无银行卡')
})

test("whoever's only card for quick pay is declined deletes it, binds another one, and pays with that", async ({
  app,
}) => {
  await app.open('/pages_sub/me/bank_list', { user: 1004 })
  await tap(app, '4444')
  for (const name of ['删除银行卡', '确定']) await press(app, name)
  await typePassword(app)
  await leaves(app, 'pages_sub/me/bank_card')
  await tap(app, '快捷支付')
  await press(app, '添加银行卡')
  await fillAll(app, { ...CARD, 手机号码: '13800138004' })
  await enterCode(app)
  await tap(app, '确认绑定')
  await press(app, '确定')
  await leaves(app, BIND_PAGE)
  // The new card has to be listed before the purchase begins.
  await reads(app, '6228 **** **** 0001')

  // The old card is deleted by now, so the payment can succeed only with the one just bound.
  await buyNow(app, { user: 1004 }, 10160, '400g×3把')
  await tap(app, '提交订单')
  await chooseWay(app, '银行卡快捷支付')
  await tap(app, '立即支付')
  await typePassword(app)
  await reads(app, '您已成功下单')
})

test('a superior refuses one withdrawal without a voucher, and approves another with one', async ({
  app,
}) => {
  // Each application is opened as the superior who decides on it, hence the user beside the id.
  const audit = (id: number, user: number) =>
    app.open(`/pages_sub/account/record_detail?id=${id}&type=1`, { company: 'dealer', user })
  await audit(2903, 2004)
  await press(app, '拒绝申请')
  await press(app, '拒绝')
  await reads(app, '上级审核拒绝')

  await audit(2904, 2001)
  await uploadTo(app, '添加图片')
  // The picture's button is disabled while the upload runs, and an approval before its end could
  // go without the voucher.
  await app.page.getByRole('button', { name: '查看图片', disabled: false }).waitFor()
  await press(app, '通过申请')
  await press(app, '通过')
  await reads(app, '审核通过')
})
