import { expect, test } from './app'
import { fill, press, reads, sentTo, tap, uploadTo } from './hands'

const owner = { company: 'agent', user: 3004 } as const

test('an own goods goes through every page of its form into the catalogue, and is edited there', async ({
  app,
}) => {
  const { page } = app
  const pictures = page.getByRole('button', { name: '查看图片' })
  /** The page that slides away has the same button as the form below it. */
  async function returnToForm() {
    await press(app, '确认')
    await page.getByRole('switch', { name: '多规格' }).waitFor()
    await expect.poll(() => page.getByRole('button', { name: '确认' }).count()).toBe(1)
  }
  await app.open('/pages_sub/goods/add', owner)
  await fill(app, '商品名称', '手作桂花糕')
  await press(app, '商品分类 请选择')
  await page.getByRole('radio', { name: '伴手礼' }).click()
  await returnToForm()
  await fill(app, '规格名', '六块装')
  await fill(app, '价格', '19.9')
  await fill(app, '库存', '10')
  await uploadTo(app, '添加商品图片')
  await pictures.waitFor()
  await press(app, '商品详情 请添加')
  await uploadTo(app, '添加详情图片')
  await page.getByRole('button', { name: '添加详情图片' }).getByText('1/9').waitFor()
  await returnToForm()
  await press(app, '配送方式 请设置')
  await page.getByRole('checkbox', { name: '物流配送' }).click()
  await press(app, '请选择运费模板')
  await press(app, '确定')
  await reads(app, '普通快递')
  await returnToForm()
  await fill(app, '重量', '1.5')
  await page.getByRole('button', { name: '确认' }).dblclick()
  await reads(app, '创建成功')
  expect(await sentTo(app, '/api/shop/goods/add')).toMatchObject([
    {
      ...{ goodsName: '手作桂花糕', logisticsExpress: 1, expressTplId: 300201 },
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
  const id = /goods_id=(\d+)/.exec(page.url())?.[1]

  await app.open(`/pages_sub/goods/add?id=${id}`, owner)
  await page.getByRole('switch', { name: '多规格' }).click()
  await press(app, '商品规格 已设置')
  await press(app, '修改库存 10')
  await tap(app, '减少')
  await fill(app, '数量', '3')
  await press(app, '确定')
  await press(app, '添加规格')
  await press(app, '确认')
  await reads(app, '请输入规格名称')
  await press(app, '删除')
  await returnToForm()
  await press(app, '确认')
  await expect
    .poll(() => sentTo(app, '/api/shop/goods/updateShopGoods'))
    .toMatchObject([
      { goodsId: id, specList: [{ price: 1990, weight: 1500, stockList: [{ num: -3, _num: 7 }] }] },
    ])
})
