/*
 * Fills in the forms with which sellers keep their own goods, and compares the requests with what
 * was typed. A form spreads over several pages, so `returnToForm` leads back from a side page
 * before the whole is confirmed. Refused entries, reloads and double clicks are put in on purpose,
 * to see that nothing is lost or sent twice. The first test edits the goods that it has created,
 * and so depends on its own earlier steps.
 */
import { expect, test } from './app'
import { fill, press, reads, sentTo, tap } from './hands'
import { fillGoods, returnToForm } from './selling'

const owner = { company: 'agent', user: 3004 } as const

test('an own goods goes through every page of its form into the catalogue, and is edited there', async ({
  app,
}) => {
  const { page } = app
  await app.open('/pages_sub/goods/add', owner)
  await fillGoods(app, { name: '手作桂花糕', price: '19.9', stock: '10' })
  // The second click must not create a second piece of goods; the single entry expected below
  // checks that.
  await page.getByRole('button', { name: '确认' }).dblclick()
  await reads(app, '创建成功')
  // The price goes out in hundredths, 19.9 as 1990, and the stock typed as '10' goes out as a
  // number.
  expect(await sentTo(app, '/api/shop/goods/add')).toMatchObject([
    {
      goodsName: '手作桂花糕',
      logisticsExpress: 1,
      expressTplId: 300201,
      detailImage: [{ type: 'HEAD' }, { type: 'DETAIL' }],
      specList: [{ price: 1990, weight: 1500, stockList: [{ num: 10 }] }],
    },
  ])

  await app.open('/pages/goods/search?shop_id=3002', owner)
  await page.getByRole('searchbox').fill('手作桂花糕')
  await page.keyboard.press('Enter')
  await page.getByText('销量').waitFor()
  await page.getByText('手作桂花糕').filter({ visible: true }).nth(1).waitFor()
  await tap(app, '手作桂花糕')
  await page.waitForURL(/goods_id=/)
  // The new goods have no id known beforehand, so it is taken from the address of their page. It
  // stays a string, as the update is expected to send it.
  const id = /goods_id=(\d+)/.exec(page.url())?.[1]

  await app.open(`/pages_sub/goods/add?id=${id}`, owner)
  await page.getByRole('switch', { name: '多规格' }).click()
  await press(app, '商品规格 已设置')
  await press(app, '修改库存 10')
  await tap(app, '减少')
  await fill(app, '数量', '3')
  await press(app, '确定')
  await press(app, '添加规格')
  // A spec without a name is refused. It is deleted afterwards, which leaves the one spec that the
  // update is expected to contain.
  await press(app, '确认')
  await reads(app, '请输入规格名称')
  await press(app, '删除')
  await returnToForm(app)
  await press(app, '确认')
  // Stock goes out as a change: 10 less 3 gives `num` -3, and `_num` holds the 7 that remain.
  // Price and weight were not touched and must come back as they were saved.
  await expect
    .poll(() => sentTo(app, '/api/shop/goods/updateShopGoods'))
    .toMatchObject([
      { goodsId: id, specList: [{ price: 1990, weight: 1500, stockList: [{ num: -3, _num: 7 }] }] },
    ])
})

test('a category of the third level is found by its row or by a search', async ({ app }) => {
  const { page } = app
  await app.open('/pages_sub/goods/add', { company: 'commission', user: 4004 })
  await press(app, '商品分类 请选择')
  await press(app, '时令鲜果')
  await page.getByRole('radio', { name: '草莓' }).click()
  await press(app, '热带水果')
  await page.getByRole('radio', { name: '芒果' }).waitFor()
  await returnToForm(app)
  // The row's name now includes the chosen category, which shows that the choice reached the form.
  await press(app, '商品分类 草莓')
  await page.getByRole('searchbox').fill('茶')
  await page.getByRole('radio', { name: '抹茶' }).click()
  await returnToForm(app)
  await page.getByRole('button', { name: '商品分类 抹茶' }).waitFor()
})

test('a tree of two levels asks for a category of the second', async ({ app }) => {
  const { page } = app
  // The second entry has no children on a third level, so it has to be offered as a choice itself.
  const data = [
    { catId: 1, catName: '糕点', catLevel: 1, parentId: 0 },
    { catId: 2, catName: '手作桂花糕与各式江南时令茶点礼盒装', catLevel: 2, parentId: 1, thirdCatNum: 0 },
  ]
  // Set before the page opens, as the list may be asked for at once.
  await page.route('**/api/goods/category/list*', (route) => route.fulfill({ json: { code: 0, data } }))
  await app.open('/pages_sub/goods/add', owner)
  await press(app, '商品分类 请选择')
  await page.getByRole('radio', { name: '桂花糕' }).waitFor()
  await press(app, '确认')
  await reads(app, '请选择分类')
  await page.getByRole('radio', { name: '桂花糕' }).click()
  await returnToForm(app)
  await page.getByRole('button', { name: '商品分类 手作桂花糕' }).waitFor()
})

test("a goods' delivery is kept through a refusal, and saved once", async ({ app }) => {
  const path = '/api/shop/goods/updateLogistics'
  // A locator is looked up anew at each use, so this one still works after the reload and on the
  // reopened page.
  const selfTake = app.page.getByRole('checkbox', { name: '自提' })
  await app.open('/pages_sub/goods/add_freight?id=30000', owner)
  await selfTake.click()
  await press(app, '请选择运费模板')
  await press(app, '确定')
  await reads(app, '普通快递')
  // Both changes are still unsaved here. The request sent later contains them, so they have to
  // survive the reload.
  await app.page.reload()
  await app.setFaults({ path, kind: 'refuse', code: 1, msg: '暂时不能保存' })
  await press(app, '确认')
  await reads(app, '暂时不能保存')
  // Without arguments no fault is left, and the next save goes through.
  await app.setFaults()
  await app.page.getByRole('button', { name: '确认' }).dblclick()
  await reads(app, '已保存')
  const sent = { goodsId: 30000, expressTplId: expect.any(Number), logisticsSelfTake: 0 }
  // Two entries: the refused save, and one for the double click. Equal contents show that the
  // refusal changed nothing in the form.
  expect(await sentTo(app, path)).toMatchObject([sent, sent])
  await app.open('/pages_sub/goods/add_freight?id=30000')
  expect(await selfTake.getAttribute('aria-checked')).toBe('false')
})

test('a commission is saved for each spec, and comes back as it was typed', async ({ app }) => {
  const { page } = app
  const address = '/pages_sub/goods/add_commission?id=10000'
  const ratios = page.getByRole('textbox', { name: '按比例' })
  await app.open(address, { company: 'mall', user: 1000 })
  await press(app, '确认')
  await reads(app, '请选择分佣模式')
  // `all()` takes what is there at that moment and doesn't wait. The message read above makes sure
  // that the form is on show.
  for (const mode of await page.getByRole('radio', { name: '按比例' }).all()) await mode.click()
  for (const ratio of await ratios.all()) await ratio.fill('12.5')
  await press(app, '确认')
  await reads(app, '已保存')
  await app.open(address)
  // The box has to show '12.5' again, whatever form the ratio was saved in.
  expect(await ratios.last().inputValue()).toBe('12.5')
})
