/*
 * Drives the checkout page and checks both the total the buyer sees and the body of the create
 * request. A typical case starts with buyNow, changes the order, waits with totals until the new
 * price has settled, then submits, pays and looks at created. In between come disturbances such as
 * refused previews, a lapsed login, a reload, passing days or a burst of taps, and the order must
 * come through them as chosen, or not be made at all.
 */
import type { OrderBody } from '@/common/api/checkout'
import { type App, expect, test } from './app'
import { buyNow, chooseWay } from './buying'
import { choose, closeBy, leaves, lookAway, press, reads, sentTo, tap, toasted, typePassword } from './hands'
import { logInByCode } from './loggingIn'

/**
 * Serves both as the path to look for among the calls and as the tail of the pattern that holds
 * the request back.
 */
const CREATE = '/api/order/create'
const DAY = 24 * 3_600_000

/**
 * Passes over a total still marked as pending, so it also serves as the wait for a new price
 * before the next step. The amount gets two decimals: '25.6' is awaited as 合计：25.60.
 */
const totals = ({ page }: App, yuan: string) =>
  expect
    .poll(() => page.locator('.bar-total:not(.pending)').last().innerText())
    .toBe(`合计：${Number(yuan).toFixed(2)}`)

/**
 * Comparing this list with a list of one also rules out a second order, as the lengths must agree.
 */
const created = async (app: App) => (await app.calls()).filter(({ path }) => path === CREATE)

test('address, coupon and points each price the order anew, and that price is paid', async ({ app }) => {
  await buyNow(app, { company: 'mall' }, 10160, '400g×3把')
  await totals(app, '38')
  await tap(app, '华星时代广场')
  await tap(app, '咸亨新村')
  await totals(app, '42')
  // The coupon takes 10 off the 42 that the new address has led to.
  await tap(app, '有1张优惠券可用')
  await app.page.getByRole('checkbox', { name: '生日礼券' }).click()
  await totals(app, '32')
  // The points take off a fifth of what is left: 32 − 6.4 = 25.6. At 100 points to the yuan that
  // is the 640 in the request, which would differ if the coupon weren't counted first.
  await app.page.getByRole('switch', { name: '积分' }).click()
  await totals(app, '25.6')

  await tap(app, '提交订单')
  await tap(app, '立即支付')
  await typePassword(app)
  await reads(app, '您已成功下单')
  expect(await created(app)).toMatchObject([{ params: { addr_id: 302, coupon_id: 611, point_num: 640 } }])

  await app.open('/pages/me/order_list?t=to_deliver', { company: 'mall', user: 'main' })
  // The s flag lets the pattern run across the line breaks between the state and the amount.
  await expect.poll(() => app.page.locator('.order-item').first().innerText()).toMatch(/待发货.*25\.6/s)
})

test('after signing a contract and a look at another app, the order goes as it was chosen', async ({
  app,
}) => {
  const { page } = app
  await buyNow(app, { company: 'agent' }, 30000)
  await page.getByLabel('买家留言').fill('放门口')
  await tap(app, '提交订单')
  // 余额支付 is ticked from the start, so its tap takes it away; the other two are added.
  for (const name of ['余额支付', '微信支付', '通用储值卡'])
    await page.getByRole('checkbox', { name }).click()
  // Closed without paying. No way is picked again later, so the request proves that the sheet kept
  // these ticks.
  await page.getByRole('dialog').getByRole('button', { name: '关闭' }).click()

  // Confirming the delivery way asks for a new preview, and its refusal is what leads to the
  // contracts.
  await app.setFaults({ path: '/api/order/preview', kind: 'refuse', code: -30, msg: '尚未签约' })
  await tap(app, '配送方式')
  await tap(app, '确定')
  await tap(app, '尚未签约')
  await reads(app, '合同列表')
  // Lifted before going back, so that the checkout can get its price again.
  await app.setFaults()
  await page.goBack()
  await totals(app, '27')
  await lookAway(app)
  await press(app, '提交订单')
  await tap(app, '立即支付')
  await typePassword(app)
  await tap(app, '支付成功')
  await reads(app, '您已成功下单')
  // The store card comes first although WeChat was ticked before it, and the order of this list
  // counts in the comparison.
  const union_pay_params = [{ payment: 'storeCard' }, { payment: 'wxpay' }]
  expect(await created(app)).toMatchObject([{ params: { remark: '放门口', union_pay_params } }])
})

test('a flash sale that ends behind the keypad is not paid for at the usual price unasked', async ({
  app,
}) => {
  await buyNow(app, { company: 'mall' }, 10130, '2斤装')
  await totals(app, '89.6')
  await tap(app, '提交订单')
  await chooseWay(app, '余额支付')
  await tap(app, '立即支付')
  // The keypad is already open at 89.6 when the sale runs out, and the password is typed after
  // that.
  await app.passTime(3 * DAY)
  await lookAway(app)
  await typePassword(app)
  await toasted(app, '订单金额已变为¥128.00')
  await totals(app, '128')
  // The new price is noticed before anything is created, so the buyer can still decide on the 128.
  expect(await created(app)).toEqual([])
})

test('after a reload and a login that had lapsed, the order goes as it was chosen', async ({ app }) => {
  const { page } = app
  await buyNow(app, { company: 'mall' }, 10160, '400g×3把')
  await page.getByLabel('买家留言').fill('放门口')
  await page.getByRole('switch', { name: '积分' }).click()
  await totals(app, '30.4')
  await page.reload()
  await totals(app, '30.4')

  await tap(app, '提交订单')
  await chooseWay(app, '微信支付')
  // 立即支付 asks for a preview before it creates the order, and this makes that preview find the
  // login lapsed.
  await app.setFaults({ path: '/api/order/preview', kind: 'lapse' })
  await tap(app, '立即支付')
  await page.getByText('使用手机号登录').waitFor()
  // Cleared before logging in, or the preview after the return would lapse as well.
  await app.setFaults()
  await logInByCode(page)
  await leaves(app, 'pages/login/index')
  await totals(app, '30.4')
  // The sheet has to be opened and the way chosen once more after the login; the remark and the
  // points must have stayed.
  await tap(app, '提交订单')
  await chooseWay(app, '微信支付')
  await tap(app, '立即支付')
  await tap(app, '支付成功')
  await reads(app, '您已成功下单')
  expect(await created(app)).toMatchObject([{ params: { remark: '放门口', point_num: 760 } }])
})

test('a slow server and many taps make one order', async ({ app }) => {
  const { page } = app
  // A placeholder for the type checker. The promise runs its function at once, so answer is the
  // real resolve before anything uses it.
  let answer = () => {}
  const answered = new Promise<void>((resolve) => {
    answer = resolve
  })
  await buyNow(app, { company: 'mall' }, 10160, '400g×3把')
  await totals(app, '38')
  // Holds the create request open until answer is called, then passes it on as if it hadn't been
  // caught.
  await page.route(`**${CREATE}`, (route) => answered.then(() => route.fallback()))
  // As events, which neither a mask nor a closing sheet keeps from the buttons.
  const hammer = (text: string) =>
    page.locator('button', { hasText: text }).evaluateAll((buttons: HTMLElement[]) => {
      // Clicks every matching button three times within one task of the page, leaving it no time
      // to disable them in between.
      for (const button of [...buttons, ...buttons, ...buttons]) button.click()
    })

  await hammer('提交订单')
  await page.getByRole('checkbox', { name: '余额支付' }).click()
  await page.getByRole('checkbox', { name: '微信支付' }).click()
  const sent = page.waitForRequest(`**${CREATE}`)
  await hammer('立即支付')
  // Makes sure the next burst falls while the first request is under way.
  await sent
  await hammer('提交订单')
  await hammer('立即支付')
  answer()
  await page.getByRole('button', { name: '支付成功', exact: true }).waitFor()
  // A third burst, now with the order made and the WeChat dialog open.
  await hammer('提交订单')
  await hammer('立即支付')
  await page.getByRole('button', { name: '支付成功', exact: true }).click()
  await reads(app, '您已成功下单')
  expect(await created(app)).toHaveLength(1)
})

test('a store card and WeChat pay a delivery within the city together', async ({ app }) => {
  await buyNow(app, { company: 'agent' }, 30000)
  await totals(app, '27')
  await tap(app, '提交订单')
  for (const name of ['余额支付', '微信支付', '通用储值卡'])
    await app.page.getByRole('checkbox', { name }).click()
  await tap(app, '立即支付')
  await typePassword(app)
  await tap(app, '支付成功')
  await reads(app, '您已成功下单')
  // In cents: of the 27 yuan the card gives 20, and WeChat pays the remaining 7.
  const union_pay_params = [
    { payment: 'storeCard', amount: 2000 },
    { payment: 'wxpay', amount: 700 },
  ]
  expect(await created(app)).toMatchObject([{ params: { logistics_type: 'store', union_pay_params } }])
})

test('a pick-up carries the reserved phone and a slot that is still to come', async ({ app }) => {
  await buyNow(app, { company: 'mall' }, 10160, '400g×3把')
  await app.page.getByRole('tab', { name: '自提' }).click()
  await totals(app, '32')
  // The phone's clock stays: the app goes by the server's.
  await app.passTime(2 * DAY)
  await lookAway(app)
  await tap(app, '提交订单')
  await reads(app, '自提时间已过')
  // The outdated slot stops the order before any request.
  expect(await created(app)).toEqual([])
  await choose(app, '自提时间')
  await totals(app, '32')
  await tap(app, '手机号')
  // Typed key by key with blanks, which must be gone from the number that is sent.
  await app.page.getByLabel('预留手机号').pressSequentially('139 0000 0000')
  await closeBy(app, '确认')
  await totals(app, '32')
  await tap(app, '提交订单')
  await tap(app, '立即支付')
  await typePassword(app)
  await reads(app, '您已成功下单')
  expect(await created(app)).toMatchObject([
    { params: { addr_id: null, self_take: { reserved_phone: '13900000000' } } },
  ])
  const [sent] = await sentTo(app, CREATE)
  // Without an end time this is '', which parses to NaN, and the comparison below then fails as it
  // should.
  const { pick_up_end_time = '' } = (sent?.self_take as OrderBody['self_take']) ?? {}
  expect(Date.parse(pick_up_end_time)).toBeGreaterThan(Date.now() + DAY)
})

test('the gift of a reached tier goes with a goods that is bought at once', async ({ app }) => {
  await buyNow(app, { company: 'mall' }, 10165, '250g')
  await totals(app, '199.8')
  await tap(app, '提交订单')
  await tap(app, '立即支付')
  await typePassword(app)
  await reads(app, '您已成功下单')
  // Exactly two items: the goods that was bought and, after it, the gift, which the buyer never
  // picked.
  const items = [{ spec_id: 101651 }, { is_present: true, market_id: 1165, num: 1 }]
  expect(await created(app)).toMatchObject([{ params: { items } }])
})
