import { expect, test } from './app'
import { reads, sentTo, tap } from './hands'

test('the wheel tells the prize won, and without chances sends nothing', async ({ app }) => {
  await app.open('/pages_third/active/lottery?id=801', { user: 'main' })
  const pointer = app.page.getByRole('button', { name: '抽奖', exact: true })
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

test.for([
  ['marketing?cur=1', '/api/shop/coupon/enterin', '2'],
  ['market_list?mt=group&cur=1', '/api/shop/market/enterin', '0'],
] as const)('a shop joins in %s and leaves in the detail', async ([list, path, leaving], { app }) => {
  await app.open(`/pages_third/active/${list}`, { company: 'agent', user: 3004 })
  await app.page.getByRole('button', { name: '参与活动' }).first().click()
  await tap(app, '确定')
  await reads(app, '操作成功')
  await app.page.getByText('查看详情').first().click()
  await tap(app, '取消参与')
  await app.page.getByRole('button', { name: '确定' }).last().click()
  await expect
    .poll(async () => (await sentTo(app, path)).map(({ state }) => String(state)))
    .toEqual(['1', leaving])
})
