/*
 * Tries the ways of paying on the payment sheet, from the password to a provider's page in a
 * frame. `choose` opens the sheet in the gallery, which then reports 'resolved' or 'rejected' as
 * the sheet's outcome. Some tests go on to the order itself, because the sheet can succeed before
 * the server has heard of the money.
 */
import { type App, expect, test } from './app'
import { chooseWay } from './buying'
import { decide, press, reads, sentTo, tap, typePassword } from './hands'
import type { Company } from './phone'

/** Opens the sheet for the main user's unpaid order, with just that way ticked. */
async function choose(app: App, company: Company, way: string) {
  await app.openGallery('payDialog', { company })
  // The first digit differs between companies: the order is 100100 for the mall and 300100 for the
  // agent.
  await app.page.getByText(/order \d00100\b/).click()
  await chooseWay(app, way)
}

test('the balance pays once the password is right, and only once', async ({ app }) => {
  await choose(app, 'mall', '余额支付')
  await tap(app, '立即支付')
  await typePassword(app, '000000')
  await reads(app, '支付密码错误')
  // Typed again without a new tap on pay, so the sheet must stay open after a wrong password.
  await typePassword(app)
  await reads(app, 'resolved')
  // The wrong password didn't lead to a payment request of its own.
  expect(await sentTo(app, '/api/order/pay/new')).toHaveLength(1)

  await app.open('/pages/cart/success?id=100100&pay_state=1')
  await reads(app, '您已成功下单')
  await reads(app, '下单成功')
})

// The way, what is tapped at the provider, and what the sheet reports. Failing and cancelling both
// reject.
test.for([
  ['微信支付', '支付成功', 'resolved'],
  ['支付宝', '支付失败', 'rejected'],
  ['微信支付', '取消支付', 'rejected'],
] as const)('%s ends with %s', async ([way, outcome, told], { app }) => {
  await choose(app, 'mall', way)
  await tap(app, '立即支付')
  await tap(app, outcome)
  await reads(app, told)
})

test('a payment is being confirmed until its notice arrives', async ({ app }) => {
  const order = '/pages/me/order_detail?id=100100'
  await choose(app, 'mall', '微信支付')
  await tap(app, '立即支付')
  await tap(app, '支付成功，稍后通知')
  // The sheet resolves on the phone's word alone. The order says that it is being paid until
  // `decide` delivers the notice.
  await reads(app, 'resolved')
  await app.open(order)
  await reads(app, '支付中')
  await decide(app, '微信支付', '通知到达')
  await app.open(order)
  await reads(app, '待发货')
})

test('a combination that was given up is paid for its rest', async ({ app }) => {
  await choose(app, 'agent', '微信支付')
  // The card pays its part and WeChat is to pay the rest. Cancelling WeChat doesn't undo the
  // card's part.
  await tap(app, '通用储值卡')
  await tap(app, '立即支付')
  await typePassword(app)
  await tap(app, '取消支付')
  await reads(app, 'rejected')
  // The reload clears what the page remembers, so the part already paid has to be learnt from the
  // server.
  await app.page.reload()
  await tap(app, 'order 300100')
  await reads(app, '剩余未支付')
  await tap(app, '立即支付')
  await app.page.getByRole('button', { name: '取消支付' }).waitFor()
  await press(app, '支付成功')
  await reads(app, 'resolved')
})

test("a payee's code stays until it is paid", async ({ app }) => {
  await choose(app, 'agent', '支付宝扫码支付')
  await tap(app, '立即支付')
  await reads(app, '支付宝付款码')
  // Plays the payer, who pays on another device. Nothing is tapped here afterwards, so the sheet
  // has to find out by itself.
  await app.page.evaluate(() =>
    fetch('/dev/provider/order/300100', { method: 'POST', body: new URLSearchParams({ outcome: 'paid' }) }),
  )
  await reads(app, 'resolved')
})

test("Alipay's page opens in the app, and the server is asked on return", async ({ app }) => {
  await choose(app, 'commission', '支付宝网页支付')
  await tap(app, '立即支付')
  const provider = app.page.frameLocator('iframe')
  await provider.getByText('确认付款').click()
  await provider.getByText('请返回应用查看结果').waitFor()
  // Closing the provider's page proves nothing about the payment; the next tap makes the app ask.
  await app.page.getByRole('button', { name: '返回' }).last().click()
  await tap(app, '遇到问题')
  await reads(app, 'resolved')
})

test.for([
  ['尾号8001', '充值成功'],
  ['尾号4444', '支付未完成'],
] as const)('a recharge by the card %s ends with "%s"', async ([card, told], { app }) => {
  await app.openGallery('payModal')
  await tap(app, card)
  await app.page.getByRole('button', { name: 'pay', exact: true }).click()
  await typePassword(app)
  await reads(app, told)
})
