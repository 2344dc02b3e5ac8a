/*
 * Checks how a goods gets from the spec chooser, or from the number box of a category card, into
 * the cart or straight to the checkout. openChooser opens the goods page and the sheet and returns
 * a tap that works only inside it, so a case reads as a row of options and buttons. The outcome is
 * checked twice over, on the page and in the request that was sent.
 */
import { type App, expect, test } from './app'
import { sentTo, toasted } from './hands'
import type { Visitor } from './phone'

/** Opens a goods, and its spec chooser by a button of the bottom bar. */
async function openChooser({ open, page }: App, goodsId: number, button: RegExp, visitor?: Visitor) {
  // The visitor is spread last, so { company: 'dealer' } keeps the user main, while a visitor with
  // a user of their own replaces it.
  await open(`/pages/goods/detail?goods_id=${goodsId}`, { user: 'main', ...visitor })
  await page.locator('.bottom-bar').getByRole('button', { name: button }).click()
  const sheet = page.getByRole('dialog', { name: '选择规格' })
  async function tap(...names: string[]) {
    // One after another, since a later button may depend on an earlier option. Names must match in
    // full, and the search stays within the sheet because the bottom bar has a 加入购物车 too.
    for (const name of names) await sheet.getByRole('button', { name, exact: true }).click()
  }
  return { sheet, tap }
}

test('a spec chosen by its options goes into the cart, and the badge counts it', async ({ app }) => {
  const { sheet, tap } = await openChooser(app, 10100, /加入购物车/)
  const badge = app.page.locator('.bottom-bar .badge')
  await badge.waitFor()
  // The cart isn't empty to begin with, so the badge is compared with its earlier count, which has
  // to be loaded before it is read.
  const before = Number(await badge.textContent())
  // 特级 is only part of a spec, so nothing may be added yet.
  await tap('特级', '加入购物车')
  await sheet.getByText('还未选择规格').waitFor()

  await app.setFaults({ path: '/api/cart/goods/add', kind: 'refuse', msg: '系统维护中' })
  await tap('100g罐装', '增加', '加入购物车')
  await sheet.getByText('系统维护中').waitFor()
  await app.setFaults()
  // The refusal left the sheet open with its choices, and the same tap is enough to try again.
  await tap('加入购物车')
  await sheet.waitFor({ state: 'hidden' })
  // Up by one although two pieces went in, so the badge doesn't count pieces.
  await expect.poll(() => badge.textContent()).toBe(String(before + 1))
  // Takes the last request, as the refused one came before it.
  expect((await sentTo(app, '/api/cart/goods/add')).at(-1)).toMatchObject({ spec_id: '101003', num: '2' })
})

test('a tap whose code cannot come says so, and the next one works', async ({ app }) => {
  const { page } = app
  const code = '**/assets/chooserSheet-*'
  // Set before the page opens, so that an early fetch of the sheet's code fails as well.
  await page.route(code, (request) => request.abort())
  const button = page.locator('.bottom-bar').getByRole('button', { name: /加入购物车/ })
  await app.open('/pages/goods/detail?goods_id=10100', { user: 'main' })
  await button.click()
  await toasted(app, '网络异常')
  await page.unroute(code)
  // Without a reload in between: the failed import must not be remembered.
  await button.click()
  await page.getByRole('dialog', { name: '选择规格' }).waitFor()
})

test('buying at once takes one line to the checkout, in the chosen unit', async ({ app }) => {
  const { sheet, tap } = await openChooser(app, 10101, /立即/)
  await tap('低脂', '箱', '增加')
  // Twice the price of one, since 增加 raised the number to 2. Counting in whole cents avoids the
  // stray digits of floating point: 0.07 × 100 gives 7.000000000000001, which is rounded to 7.
  const total = (2 * Math.round(Number(await sheet.locator('.price').textContent()) * 100)) / 100
  await tap('立即下单')
  await app.page.waitForURL(/pages\/cart\/order/)
  // The address changes before the preview goes out, hence the polling. The last one counts.
  await expect
    .poll(async () => (await sentTo(app, '/api/order/preview')).at(-1)?.items)
    .toMatchObject([{ goods_id: 10101, spec_id: 101011, unit_id: 101012, num: 2 }])
  await app.page
    .locator('.price', { hasText: String(total) })
    .last()
    .waitFor()
})

test("a dealer's goods goes into the cart of its own pool and stock", async ({ app }) => {
  const { sheet, tap } = await openChooser(app, 20120, /加入购物车/, { company: 'dealer' })
  await tap('加入购物车')
  await sheet.waitFor({ state: 'hidden' })
  // Neither pool nor stock was chosen here; both come with the goods.
  expect(await sentTo(app, '/api/policy/cart/add')).toMatchObject([{ policyId: '502', cartType: 'reserve' }])
  // Anchored at the start, so that 加入购物车 doesn't match.
  await app.page.getByRole('button', { name: /^购物车/ }).click()
  await app.page.locator('.cart-line', { hasText: '积雪草舒缓安瓶' }).waitFor()
})

test('who declines the membership goes on to the checkout', async ({ app }) => {
  const { tap } = await openChooser(app, 40000, /立即/, { company: 'commission', user: 4008 })
  await tap('5斤装', '立即下单')
  await app.page.getByRole('dialog', { name: '提示' }).getByRole('button', { name: '取消' }).click()
  await app.page.waitForURL(/pages\/cart\/order/)
})

test('a card of the category page shows what the cart holds, and changes it', async ({ app }) => {
  await app.open('/pages/goods/index', { user: 'main' })
  // The badge shows that the cart has been loaded into the cards.
  await app.page.locator('.direct-add .badge').first().waitFor()
  const box = app.page.locator('.direct-add', { has: app.page.locator('.number-box') }).first()
  await box.getByRole('button', { name: '增加' }).click()
  await expect.poll(() => box.getByRole('textbox').inputValue()).toBe('1')
  // The next tap waits until the change has been saved.
  await expect.poll(() => box.getAttribute('aria-busy')).toBe('false')
  await box.getByRole('button', { name: '减少' }).click()
  await box.getByRole('textbox').waitFor({ state: 'hidden' })
  // Going down from 1 removes the goods instead of setting its number to 0.
  expect(await sentTo(app, '/api/cart/goods/remove')).toHaveLength(1)
})

test('a box under a discount has one price on its way to the checkout, and a tick of its own', async ({
  app,
}) => {
  const { page } = app
  const { sheet, tap } = await openChooser(app, 10181, /加入购物车/)
  await tap('草莓味', '件', '加入购物车')
  await sheet.waitFor({ state: 'hidden' })
  await page
    .locator('.bottom-bar')
    .getByRole('button', { name: /加入购物车/ })
    .click()
  // The flavour is still chosen from the first time, so only the unit is tapped.
  await tap('箱')
  await expect.poll(() => sheet.locator('.price').first().textContent()).toContain('81.6')
  await tap('加入购物车')
  await sheet.waitFor({ state: 'hidden' })

  await app.open('/pages/cart/index')
  // Both are ticked since they were put in.
  await page.locator('.cart-line', { hasText: '草莓味 件' }).getByRole('checkbox').click()
  // The click took the tick off the single piece, and the total is that of the box alone, as in
  // the chooser.
  await page.locator('.bar-total', { hasText: '81.6' }).waitFor()
  await page.getByRole('button', { name: '去结算' }).click()
  await page.waitForURL(/pages\/cart\/order/)
  // The checkout's total is 6 above the cart's 81.6.
  await page.locator('.bar-total', { hasText: '87.6' }).waitFor()
  // Compared in full: one item, in the unit of the box, and no trace of the line without a tick.
  expect((await sentTo(app, '/api/order/preview')).at(-1)?.items).toEqual([
    { shop_id: 1001, goods_id: 10181, spec_id: 101811, unit_id: 101812, num: 1 },
  ])
})
