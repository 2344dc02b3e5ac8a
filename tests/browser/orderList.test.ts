import { expect, test } from './app'
import { reads, tap, typePassword } from './hands'

test("a dealer passes a member's order on, and finds it among the transfers", async ({ app }) => {
  await app.open('/pages_third/me/transfer_order?id=200071', { company: 'dealer', user: 'main' })
  await reads(app, '东门 2 号月台')
  await tap(app, '确认转单')
  await typePassword(app)
  await expect.poll(() => app.page.getByRole('button', { name: '转单记录' }).count()).toBe(2)
})

test('the second parcel of an order is tracked', async ({ app }) => {
  await app.open('/pages_third/me/logistics_detail?id=100008', { user: 'main' })
  await tap(app, '切换单号')
  const second = app.page.getByRole('dialog').getByRole('button').last()
  const number = (await second.innerText()).trim()
  await second.click()
  await expect.poll(() => app.page.locator('.waybill').innerText()).toContain(number)
})
