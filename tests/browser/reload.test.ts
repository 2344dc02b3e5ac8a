import { expect, test } from './app'
import { buyShown, priced } from './buying'
import { push, sentTo } from './hands'
import { logInByCode } from './loggingIn'
import type { App } from './phone'

const GOODS = '/pages/goods/detail?goods_id=30000'

/** Another app has taken the memory of this one, which is loaded anew. */
async function comeBack({ page }: App) {
  await page.reload()
  await page.locator('#app').waitFor()
}

const sellers = async (app: App) =>
  (await sentTo(app, '/api/order/preview')).map(({ items }) => (items as { shop_id: unknown }[])[0]?.shop_id)

test("who looks up the login's code in another app buys in the shop of their link", async ({ app }) => {
  await app.open(`${GOODS}&shop_id=3002`, { company: 'agent', user: 'none' })
  await app.page.locator('button', { hasText: /立即购买|自购/ }).click()
  await app.page.getByRole('dialog').getByRole('button', { name: '立即下单' }).click()
  await app.page.getByText('使用手机号登录').waitFor()
  await comeBack(app)
  await logInByCode(app.page)
  await buyShown(app)
  expect(new Set(await sellers(app))).toEqual(new Set([3002]))
})

test('who has gone on to another shop buys there, and finds it at home, also after a reload', async ({
  app,
}) => {
  await app.open('/pages/index?shop_id=3002&invite_code=YX3004', { company: 'agent', user: 3001 })
  await app.page.locator('#J_menu').waitFor()
  await push(app, `${GOODS}&shop_id=3001&invite_code=YX3001`)
  await app.page.getByText('加入购物车').waitFor()
  await comeBack(app)
  await buyShown(app)
  await comeBack(app)
  await priced(app)
  expect(new Set(await sellers(app))).toEqual(new Set([3001]))
  await app.page.evaluate('history.go(-2)')
  await app.page.locator('#J_menu').waitFor()
  await comeBack(app)
  await app.page.locator('#J_menu').waitFor()
  const asked = (await sentTo(app, '/api/shop/info')).map(({ shop_id }) => shop_id)
  expect(asked.at(-1)).toBe('3001')
})
