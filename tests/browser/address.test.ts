/*
 * Follows an address from being written to being used. The first test opens the address list with
 * a url to return to, creates two addresses there and taps one, which must lead to that url with
 * the address id added. The second chooses an address on a product page, edits it on the way
 * through the checkout and checks which id the order is sent with.
 */
import { expect, test } from './app'
import { buyShown, priced } from './buying'
import { fill, leaves, press, reads, sentTo, tap, typePassword } from './hands'

const web = '/media/square/0/red-apple.svg'

test('an address is made with the region picker, another from a pasted text, and that one is chosen', async ({
  app,
}) => {
  const { page } = app
  const rows = page.locator('.address-row')
  const editor = page.locator('[data-route="pages/me/address_edit"]')
  const save = page.getByText('保存地址')
  await app.logIn()
  // The return url is encoded to travel as one query value.
  await app.open(`/pages/me/address_list?c=1&url=${encodeURIComponent(web)}`)

  await page.getByText('添加地址').click()
  await page.getByPlaceholder('请填写收货人的名字').fill('陈志远')
  await page.getByPlaceholder('请填写收货人手机号码').fill('13900000001')
  await page.getByText('收货地址').click()
  for (const name of ['江苏省', '苏州市', '昆山市']) await page.getByRole('option', { name }).click()
  await page.getByPlaceholder(/^请填写详细地址/).fill('前进中路1号')
  await save.click()
  await rows.getByText('江苏省苏州市昆山市前进中路1号').waitFor()
  // The editor must be gone before it is opened again, or the next fields could be looked up on
  // the page that is still leaving.
  await editor.waitFor({ state: 'detached' })

  await page.getByText('添加地址').click()
  await page.getByPlaceholder(/^粘贴地址信息/).fill('李雷，13900000002，北京市朝阳区建国路88号')
  await page.getByText('识别').click()
  // Set up after the first address is already saved, so the answer it catches, and the addr_id
  // read from it, belong to the second one.
  const created = page.waitForResponse(/address\/create/)
  await save.click()
  // The pasted text names 北京市 once, but the row shows it twice, as province and as city.
  await rows.filter({ hasText: '李雷' }).getByText('北京市北京市朝阳区建国路88号').click()

  await page.locator('[data-route="pages/home/webview"]').waitFor()
  // The names are compared as a whole list, which also proves the order and that neither address
  // was created twice.
  const calls = await app.calls()
  const made = calls
    .filter(({ path }) => path === '/api/user/address/create')
    .map(({ params }) => params.name)
  expect(made).toEqual(['陈志远', '李雷'])
  const { data } = await (await created).json()
  expect(decodeURIComponent(page.url())).toMatch(new RegExp(`src=${web}\\?addr_id=${data.addr_id}$`))
})

test('a parcel goes to the address that was chosen for it, and the next one to the default address', async ({
  app,
}) => {
  const { page } = app
  const goods = page.locator('[data-route="pages/goods/detail"]')
  await app.open('/pages/goods/detail?goods_id=10160', { user: 'main' })
  await goods.getByText('文三路478号').click()
  await tap(app, '咸亨新村')
  await leaves(app, 'pages/me/address_list')
  await buyShown(app, '400g×3把')

  await tap(app, '咸亨新村')
  await page.getByRole('listitem').filter({ hasText: '咸亨新村' }).getByLabel('编辑').click()
  await fill(app, '详细地址', '解放北路1号')
  await press(app, '保存地址')
  await leaves(app, 'pages/me/address_edit')
  await page.goBack()
  await leaves(app, 'pages/me/address_list')
  // The edited text has to reach the checkout before the order is submitted.
  await page.locator('[data-route="pages/cart/order"]').getByText('解放北路1号').waitFor()
  await priced(app)
  await press(app, '提交订单')
  await press(app, '立即支付')
  await typePassword(app)
  await reads(app, '您已成功下单')
  // An array pattern must match in length too, so exactly one order may have been sent; its other
  // fields are ignored.
  expect(await sentTo(app, '/api/order/create')).toMatchObject([{ addr_id: 302 }])

  await page.goBack()
  // Back on the product page the default address shows again: the choice held for that one order.
  await goods.getByText('文三路478号').waitFor()
})
