/*
 * Covers what hangs on lists of orders: passing an order on, tracking a second parcel, and
 * operating the rows by keyboard. The names of the rows are matched by patterns, because they are
 * what a screen reader speaks.
 */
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
  // Read before the tap, since choosing a parcel may take the dialog away.
  const number = (await second.innerText()).trim()
  await second.click()
  await expect.poll(() => app.page.locator('.waybill').innerText()).toContain(number)
})

test('who hears a list is offered an order with its price in one piece, and an address', async ({ app }) => {
  const { page } = app
  await app.open('/pages/me/order_list?w=me&t=to_pay', { user: 'main' })
  // The `$` makes the price end the name, with no gap between the digits: '共2件商品 合计：¥39.80' fits,
  // '¥39 .80' doesn't. Enter stands in for the tap.
  await page
    .getByRole('button', { name: /共\d+件商品 合计：\s*¥\d+\.\d\d$/ })
    .first()
    .press('Enter')
  await page.locator('[data-route="pages/me/order_detail"]').waitFor()
  await app.open('/pages/me/address_list')
  await page.getByRole('button', { name: /^林晓晴 .*文三路/ }).press('Enter')
  await page.locator('[data-route="pages/me/address_edit"]').waitFor()
})
