import type { CartLine } from '@/common/api/cart'
import { type App, expect, test } from './app'
import { reads, tap, typePassword } from './hands'

const rowOf = ({ page }: App, name: string) => page.locator('.cart-line', { hasText: name })

/** Opens the cart, and tells what the server holds for its user. */
async function openCart(app: App) {
  const lines = app.page.waitForResponse(/cart\/goods\/list/)
  await app.open('/pages/cart/index', { user: 'main' })
  const headers = (await lines).request().headers()
  const ask = async (path: string) =>
    (await (await app.page.request.get(new URL(path, app.page.url()).href, { headers })).json()).data
  return {
    ask,
    lines: (): Promise<CartLine[]> => ask('/api/cart/goods/list?shop_id=1001&cart_type=default'),
    balance: async (): Promise<number> => (await ask('/api/user/profile')).account.amt_available,
  }
}

async function payByBalance(app: App) {
  const created = app.page.waitForResponse(/order\/create/)
  await tap(app, '提交订单')
  const balance = app.page.getByRole('checkbox', { name: '余额支付' })
  if (!(await balance.isChecked())) await balance.click()
  await tap(app, '立即支付')
  await typePassword(app)
  await reads(app, '您已成功下单')
  return (await (await created).json()).data.order_id
}

test('a ticked line is paid from the balance, and stock and balance change by just that', async ({ app }) => {
  const server = await openCart(app)
  const [[bought, ...others], balance] = [await server.lines(), await server.balance()]
  await rowOf(app, bought?.goods_name ?? '')
    .getByLabel('增加')
    .click()
  await tap(app, '去结算')
  const order = await server.ask(`/api/order/detail?order_id=${await payByBalance(app)}`)

  expect(order.items).toMatchObject([{ spec_id: bought?.spec_id, num: 2 }])
  expect(await server.balance()).toBe(balance - order.amt_total)
  const goods = await server.ask(`/api/goods/detail?goods_id=${bought?.goods_id}`)
  expect(goods.spec[0].n_available).toBe((bought?.spec?.n_available ?? 0) - 2)
  expect(await server.lines()).toEqual(others)
})

test('a tier that is reached brings the chosen gift into the order', async ({ app }) => {
  const server = await openCart(app)
  await app.open('/pages/goods/detail?goods_id=10165')
  await tap(app, '加入购物车')
  await app.page.getByRole('dialog').getByText('125g').last().click()
  const added = app.page.waitForResponse(/cart\/goods\/add/)
  await app.page.getByRole('dialog').getByRole('button', { name: '加入购物车' }).click()
  await added
  await app.open('/pages/cart/index')
  await rowOf(app, '茉莉花茶').getByLabel('增加').click()
  await reads(app, '已满足满199元送赠品')
  await tap(app, '更换赠品')
  await app.page.getByRole('checkbox', { name: '品牌帆布袋' }).click()
  await tap(app, '确定')
  await tap(app, '去结算')
  const order = await server.ask(`/api/order/detail?order_id=${await payByBalance(app)}`)
  expect(order.items).toMatchObject([
    { goods_id: 10165, num: 2 },
    { goods_id: 10118, num: 1 },
  ])
})
