/*
 * Runs over coupons, the lottery wheel and a shop's campaigns. Each starts from a link and ends by
 * comparing what the pages show with what was sent or is listed afterwards, such as the number of
 * coupons in a tab. The coupon taken in the first run is spent in the same run, so its steps can't
 * be reordered.
 */
import { expect, test } from './app'
import { buyNow } from './buying'
import { leaves, press, reads, sentTo, tap, toasted, typePassword } from './hands'
import { logInByCode } from './loggingIn'

test('a visitor takes a coupon through the login and spends it', async ({ app }) => {
  await app.open('/pages_third/me/coupon_receive?id=602', { company: 'mall' })
  await tap(app, '立即领取')
  await logInByCode(app.page)
  await leaves(app, 'pages/login/index')
  // The first tap only led to the login and took nothing, so it is repeated. The single request
  // confirms this.
  await tap(app, '立即领取')
  await toasted(app, '领取成功')
  expect(await sentTo(app, '/api/coupon/take')).toHaveLength(1)

  await buyNow(app, { company: 'mall' }, 10160, '400g×3把')
  await tap(app, '有2张优惠券可用')
  await app.page.getByRole('checkbox', { name: '周末随心购' }).click()
  // A total still marked `pending` is passed over, so the sum is read once the coupon has been
  // counted in.
  await expect.poll(() => app.page.locator('.bar-total:not(.pending)').last().innerText()).toBe('合计：33.00')
  await tap(app, '提交订单')
  await tap(app, '立即支付')
  await typePassword(app)
  await reads(app, '您已成功下单')

  await app.open('/pages_third/me/coupon', { company: 'mall', user: 'main' })
  await tap(app, '已使用(2)')
  await reads(app, '周末随心购')
})

test('a coupon that one goes out to spend is chosen at the checkout', async ({ app }) => {
  await app.open('/pages_third/me/coupon', { company: 'mall', user: 'main' })
  await app.page.locator('.coupon', { hasText: '生日礼券' }).getByRole('button', { name: '去使用' }).click()
  await tap(app, '去购物车')
  await tap(app, '全选')
  await tap(app, '去结算')
  await app.page.getByRole('button', { name: '生日礼券' }).waitFor()
})

test('the wheel tells the prize won, and without chances sends nothing', async ({ app }) => {
  await app.open('/pages_third/active/lottery?id=801', { user: 'main' })
  const pointer = app.page.getByRole('button', { name: '抽奖', exact: true })
  // Each pair holds the text that the result shows and the one that is tapped to close it.
  for (const [told, close] of [
    ['获得奖品 10元优惠券', '再来一次'],
    ['6.6元', '6.6元'],
    ['很遗憾', '再来一次'],
  ] as const) {
    await pointer.dblclick()
    await reads(app, told)
    await tap(app, close)
  }
  await pointer.click()
  await reads(app, '今天的机会用完啦')
  // Three double taps and one tap without chances leave three draws: the second tap of a pair and
  // the fourth try send nothing.
  expect(await sentTo(app, '/api/lottery/draw')).toHaveLength(3)
})

test('a redeemed coupon is among my coupons', async ({ app }) => {
  await app.open('/pages_third/me/coupon', { user: 'main' })
  await reads(app, '未使用(2)')
  await tap(app, '兑换口令')
  await app.page.getByPlaceholder('请输入您的口令').fill(' VIP888 ')
  await app.page.keyboard.press('Enter')
  await reads(app, '已领取')
  await app.page.goBack()
  await reads(app, '未使用(3)')
})

// Leaving is sent as state '2' by one kind of campaign and as '0' by the other, while joining is
// '1' in both.
test.for([
  ['marketing?cur=1', '/api/shop/coupon/enterin', '2'],
  ['market_list?mt=group&cur=1', '/api/shop/market/enterin', '0'],
] as const)(
  'a shop leaves in the detail of %s and joins again in the list',
  async ([list, path, leaving], { app }) => {
    const { page } = app
    const joining = page.getByRole('button', { name: '参与活动' })
    await app.open(`/pages_third/active/${list}`, { company: 'agent', user: 3004 })
    // `count()` doesn't wait, so the list has to be there before the buttons are counted.
    await page.getByText('查看详情').first().waitFor()
    const others = await joining.count()
    await page.getByText('查看详情').first().click()
    await tap(app, '取消参与')
    await press(app, '确定')
    await joining.last().waitFor()
    await press(app, '返回')
    // While the detail is open, its own join button would be found and counted too.
    await page.locator('[data-route$="_detail"]').waitFor({ state: 'detached' })
    await joining.first().click()
    await press(app, '确定')
    await expect.poll(() => joining.count()).toBe(others)
    expect((await sentTo(app, path)).map(({ state }) => String(state))).toEqual([leaving, '1'])
  },
)
