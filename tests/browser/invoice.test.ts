import { expect, test } from './app'
import { reads, tap } from './hands'

test('the orders of one issuer are invoiced, and are not offered again', async ({ app }) => {
  const { page } = app
  await app.logIn()
  await app.open('/pages_sub/invoice/order')
  await tap(app, '下一步')
  await reads(app, '请先选择订单')
  await page.getByText('平台开票').click()
  await tap(app, '下一步')
  await reads(app, '选择已保存的抬头')
  await tap(app, '提交')
  await reads(app, '申请中')
  const reloaded = page.waitForResponse(/invoice\/list/)
  await page.goBack()
  expect(await (await reloaded).text()).not.toContain('"is_independ_invoice":0')
})
