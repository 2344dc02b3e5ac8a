/*
 * Runs a shop's shelf from the owner's side: putting goods on and off sale, taking them in from a
 * catalogue, binding them to freight templates and reading their reports. The tests stand alone,
 * each opening its own page. Several first try a step with something missing, to see the page ask
 * for it, and then do it properly. Where the screen cannot show enough, the requests sent are
 * compared, and their number matters as much as their content.
 */
import { expect, test } from './app'
import { fill, press, reads, sentTo, tap } from './hands'

const owner = { company: 'agent', user: 3004 } as const

test('ticked goods go off the shelf together, and one comes back by its menu', async ({ app }) => {
  const { page } = app
  await app.open('/pages_sub/goods/manage_list', owner)
  await reads(app, '售价:')
  await press(app, '批量管理')
  // With nothing ticked the page asks for goods. No request goes out, as the two compared at the
  // end are the whole list.
  await press(app, '下架')
  await reads(app, '请选择商品')
  for (const at of [0, 1]) await page.getByRole('checkbox').nth(at).click()
  // The ticked goods are on sale already, so they cannot be put on the shelf again.
  expect(await page.getByRole('button', { name: '上架' }).isDisabled()).toBe(true)
  await press(app, '下架')
  await press(app, '确定')
  await reads(app, '下架成功')
  await tap(app, '已下架(')
  await page.getByRole('button', { name: '操作' }).first().click()
  await press(app, '上架')
  await reads(app, '上架成功')
  expect(await sentTo(app, '/api/shop/goods/update_shelves')).toMatchObject([
    { type: 'off', goodsIds: { length: 2 } },
    { type: 'on', goodsIds: { length: 1 } },
  ])
})

test('a goods of the catalogue is taken in with a profit', async ({ app }) => {
  await app.open('/pages_sub/goods/manage_detail?id=30189', owner)
  await press(app, '批量设置利润')
  await fill(app, '利润', '-1')
  // A negative profit is turned down and the dialog stays open for a better one.
  await press(app, '确定')
  await reads(app, '请输入正确的利润')
  await fill(app, '利润', '2.5')
  await press(app, '确定')
  await press(app, '保存')
  await reads(app, '请填写库存')
  // Taking all the fields does not wait for them, but the message about the stock shows that the
  // form is there. Each of them needs a figure.
  for (const stock of await app.page.getByRole('textbox', { name: '库存' }).all()) await stock.fill('5')
  await press(app, '保存')
  await reads(app, '已保存')
})

test("a freight template's rule takes its amounts from the rule page, and shares no region", async ({
  app,
}) => {
  const region = (name: string) => app.page.getByRole('checkbox', { name })
  await app.open('/pages_third/freight/index', { company: 'mall', user: 1004 })
  await press(app, '新建运费模板')
  await fill(app, '模板名称', '生鲜')
  await tap(app, '按重量')
  await press(app, '保存')
  await reads(app, '请完善配送区域字段')
  await press(app, '配送区域 请选择')
  await region('北京').click()
  await app.page.getByRole('dialog').getByRole('button', { name: '保存' }).click()
  await press(app, '不配送区域 请选择')
  // A region that is delivered to cannot also be excluded, so 北京 is locked in the second list.
  await expect.poll(() => region('北京').isDisabled()).toBe(true)
  await press(app, '关闭')
  await press(app, '运费设置 请设置')
  const amounts = { 首重重量: '0.5', 运费金额: '8', 续重重量: '1', 续费金额: '2.5' }
  for (const [name, text] of Object.entries(amounts)) await fill(app, name, text)
  // The reload strikes on the rule page before anything there is saved, and the amounts typed must
  // come back.
  await app.page.reload()
  await press(app, '保存')
  await reads(app, '0.5kg内8元')
  await app.page.getByRole('textbox', { name: '模板名称' }).click()
  // Enter in the name field sends the form, just as the button would.
  await app.page.keyboard.press('Enter')
  // Weights are sent in thousandths and money in hundredths: 0.5 kg becomes 500, 8 becomes 800 and
  // 2.5 becomes 250. A single request is expected, so the save that was turned down sent none.
  await expect
    .poll(() => sentTo(app, '/api/express/template/create'))
    .toMatchObject([
      { type: 'weight', special: [{ num: 500, carriage: 800, num_added: 1000, carriage_added: 250 }] },
    ])
})

test('goods are bound to a template, and leave it singly or together', async ({ app }) => {
  const ticks = app.page.getByRole('checkbox')
  await app.open('/pages_third/freight/good?id=100201', { company: 'mall', user: 1004 })
  await press(app, '添加商品')
  await reads(app, '库存')
  // Three goods are bound. One leaves by its own button and the other two together, which gives
  // the lengths 1 and 2 compared at the end.
  for (const at of [0, 1, 2]) await ticks.nth(at).click()
  await press(app, '确定')
  await press(app, '添加')
  await press(app, '移除')
  await press(app, '确认')
  await reads(app, '操作成功')
  await press(app, '批量移除')
  await press(app, '移除')
  await reads(app, '请先选择')
  await tap(app, '全选')
  await press(app, '移除')
  await press(app, '确认')
  await reads(app, '暂无关联商品')
  expect(await sentTo(app, '/api/express/template/goods/remove')).toMatchObject([
    { goods_ids: { length: 1 } },
    { goods_ids: { length: 2 } },
  ])
})

test("a day's fee is confirmed, and its order opens at the partner's", async ({ app }) => {
  await app.open('/pages_third/match/list', owner)
  // The day may end in a payment or a refund, so either wording will do.
  await app.page.getByRole('button', { name: /确认(支付|退款)/ }).click()
  await press(app, '确定')
  await app.page.getByText(/已(支付|退款)/).waitFor()
  await tap(app, '查看订单')
  await tap(app, '订单详情')
  await app.page
    .frameLocator('iframe')
    .getByText(/订单号：\d+/)
    .waitFor()
})

test('a chip of the second level narrows the shelf, and a goods opens its report', async ({ app }) => {
  await app.open('/pages/goods/shop_goods', { company: 'commission', user: 4004 })
  await reads(app, '售价：')
  // Only a chip that is not yet chosen is pressed, so the list is asked for a second time, with
  // 120 after 110.
  await app.page.getByRole('button', { pressed: false, name: /保养|热带水果/ }).click()
  await expect
    .poll(() => sentTo(app, '/api/shop/goods/list'))
    .toMatchObject([{ cat_id: '110' }, { cat_id: '120' }])
  await tap(app, '售价：')
  await app.page
    .frameLocator('iframe')
    .getByText(/商品编号：\d+/)
    .waitFor()
})
