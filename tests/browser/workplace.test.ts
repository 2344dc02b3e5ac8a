/*
 * Checks which shop counts for staff at work when a link, a choice of store or an invitation
 * points elsewhere. The till, the guides and the figures must stay with their own shop, while
 * shopping follows the link. The proof lies in the shop ids that the server was sent, above all
 * the last one entered.
 */
import { type App, expect, test } from './app'
import { press, push, reads, sentTo, showCode, tap } from './hands'

const SPEC = '300000'

/**
 * Sells one scanned piece with offline payment. The till must be open already, and it ends where
 * the next order can begin.
 */
async function sell(app: App) {
  await app.page.getByRole('button', { name: '商品条码开单' }).click()
  await showCode(app, `69${SPEC}`)
  await press(app, '选好了')
  // The pattern wants a price that doesn't begin with 0, so the press waits until the sum is
  // there.
  await app.page.getByRole('button', { name: /^收款￥[1-9]/ }).click()
  await tap(app, '线下支付')
  await press(app, '确定')
  await reads(app, '继续开单')
}

test('a link to another shop moves nobody from the till, the guides and the figures of their own', async ({
  app,
}) => {
  await app.open('/pages/index?shop_id=3001&invite_code=YX3001', { company: 'agent', user: 3004 })
  await reads(app, '回我的店铺')
  await push(app, '/pages_third/pos/index')
  await reads(app, '正在为「陈掌柜的小店」开单')
  await sell(app)
  const [sale] = await sentTo(app, '/api/order/create')
  expect(sale).toMatchObject({ type: 'shop_pos', items: [{ shop_id: 3002 }] })
  // The link named 3001, but the till has to enter the user's own shop, 3002.
  expect((await sentTo(app, '/api/user/in_shop')).at(-1)).toEqual({ shopId: 3002 })

  await push(app, '/pages_third/shop/shoppers_list')
  await reads(app, '添加导购')
  await push(app, '/pages_third/shop/shoppers_change')
  await expect
    .poll(() => app.page.locator('.row', { hasText: '当前门店' }).last().innerText())
    .toContain('陈掌柜的小店')
  await push(app, '/pages/goods/detail?goods_id=30000')
  // Back among the goods, the linked shop applies again, so the till hasn't overwritten it.
  await expect.poll(async () => (await sentTo(app, '/api/user/in_shop')).at(-1)).toEqual({ shopId: 3001 })
})

test('whoever goes back to their own shop sells there, and no longer in the store that they had chosen', async ({
  app,
}) => {
  await app.open('/pages_third/shop/shoppers_change', { company: 'agent', user: 3004 })
  await tap(app, '陈掌柜的小店（滨江店）')
  await tap(app, '回我的店铺')
  // The link disappears once the return is done. Opening the till earlier could still sell in the
  // chosen store.
  await expect.poll(() => app.page.getByText('回我的店铺').count()).toBe(0)
  await push(app, '/pages_third/pos/index')
  await sell(app)
  expect((await sentTo(app, '/api/order/create')).at(-1)).toMatchObject({ items: [{ shop_id: 3002 }] })
})

test('who has accepted an invitation works in that store, and a manager of several stores invites', async ({
  app,
}) => {
  const invitation = 'sid=3002&shop_id=3002&invite_code=YX3004&ddl=4102444800'
  await app.open(`/pages_third/shop/shoppers_invite?${invitation}`, { company: 'agent', user: 3008 })
  await press(app, '接受邀请')
  // The menu shows that the acceptance went through, and only then does the list have to count the
  // new member.
  await app.page.locator('#J_menu').waitFor()
  await app.open('/pages_third/shop/shoppers_list')
  await reads(app, '共4人')

  await app.open('/pages_third/shop/shoppers_list', { company: 'admin', user: 5004 })
  await press(app, '添加导购')
  await reads(app, '请对方扫描二维码')
})
