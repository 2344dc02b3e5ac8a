/*
 * Covers asking for invoices and keeping the titles they are issued to. The first test takes
 * orders from the list to a request; the second adds a title, uses it for an existing request,
 * edits another and deletes its own. The title is created first because the later steps pick it by
 * its company name.
 */
import { expect, test } from './app'
import { closeBy, leaves, reads, sentTo, tap } from './hands'

test('the orders of one issuer are invoiced, and are not offered again', async ({ app }) => {
  const { page } = app
  await app.logIn()
  await app.open('/pages_sub/invoice/order')
  await reads(app, '平台开票')
  await tap(app, '下一步')
  await reads(app, '请先选择订单')
  await page.getByText('平台开票').click()
  await tap(app, '下一步')
  await reads(app, '选择已保存的抬头')
  await tap(app, '提交')
  await reads(app, '申请中')
  // Registered before going back, as the answer could otherwise arrive before anyone listens. It
  // is awaited after the navigation.
  const reloaded = page.waitForResponse(/invoice\/list/)
  await page.goBack()
  expect(await (await reloaded).text()).not.toContain('"is_independ_invoice":0')
})

test('a title is added, picked for the older request, and deleted', async ({ app }) => {
  const { page } = app
  const title = { company: '宁波海川贸易有限公司', identifier: '91330200MA2J5T6W7P', email: 'a@example.com' }
  await app.logIn()
  await app.open('/pages_sub/invoice/index')
  await tap(app, '发票说明')
  await closeBy(app, '知道了')
  await tap(app, '管理常用抬头')
  await tap(app, '添加发票抬头')
  await page.getByLabel('公司名称').fill(title.company)
  await page.getByLabel('税号').fill(title.identifier)
  await page.getByLabel('邮箱').fill(title.email)
  // This click switches the default off, hence `is_default: '0'` in the request.
  await page.getByLabel('设为默认').click()
  // A double click must still add a single title.
  await page.getByRole('button', { name: '保存' }).dblclick()
  await reads(app, `税号：${title.identifier}`)
  expect(await sentTo(app, '/api/invoice/title/add')).toEqual([{ ...title, is_default: '0' }])

  // %2C is an encoded comma, so the address names two orders, 100004 and 100021.
  await app.open('/pages_sub/invoice/add?id=100004%2C100021')
  await tap(app, '选择已保存的抬头')
  await tap(app, title.company)
  await tap(app, '提交')
  await reads(app, '申请中')
  const [sent] = await sentTo(app, '/api/invoice/create')
  expect(sent).toMatchObject(title)
  // The request must leave the amount out altogether; a property with any value fails here.
  expect(sent).not.toHaveProperty('amt_invoice')

  await app.open('/pages_sub/invoice/rise')
  await tap(app, '杭州云杉')
  await page.getByLabel('邮箱').fill('new@example.com')
  await tap(app, '保存')
  await leaves(app, 'pages_sub/invoice/rise_add')
  await tap(app, title.company)
  await tap(app, '删除发票抬头')
  // `exact` keeps out buttons whose label merely contains this word.
  await page.getByRole('button', { name: '确定', exact: true }).click()
  await page.getByText(title.company).waitFor({ state: 'detached' })
})
