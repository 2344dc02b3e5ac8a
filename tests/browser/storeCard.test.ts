/*
 * Follows a deposit on a customer's card from the form to the request, the new balance and the
 * card's history.
 */
import { expect, test } from './app'
import { fill, press, reads, sentTo } from './hands'

test("a deposit of 12.3 is sent once as 1230, and shows on the customer's card", async ({ app }) => {
  const { page } = app
  await app.logIn('main', 'admin')
  await app.open('/pages_sub/me/relation/customer?id=500101&tab=storeCard')
  const card = page.getByRole('article').filter({ hasText: '通用储值卡' })
  await card.getByRole('button', { name: '储值', exact: true }).click()
  await fill(app, '储值金额', '12.3')
  await press(app, '充值')
  await reads(app, '确定给赵老师充值12.3元吗？')
  // Clicked twice on purpose: the list of requests below must still hold only one.
  await page.getByRole('button', { name: '确定' }).dblclick()

  // The new balance shows that the deposit has been answered, so the requests can be read without
  // polling.
  await card.filter({ hasText: '1,292.80' }).waitFor()
  expect(await sentTo(app, '/api/store/card/recharge/guide/recharge')).toEqual([
    { amtRecharge: 1230, pic: '', remark: '', cardId: '5021', userId: '5006' },
  ])
  await card.getByRole('button', { name: '查看流水' }).click()
  await reads(app, '+12.3')
})
