/*
 * Tests the cart from the screen and from the server's side. openCart opens the page and returns
 * functions that ask the server with the page's own headers, so that lines, stock and balance can
 * be compared before and after. payByBalance takes an order from the checkout to its payment and
 * hands back its id. The remaining tests deal with gestures, the keyboard, separate pools and a
 * change that is still on its way.
 */
import type { Locator } from 'playwright-core'
import type { CartLine } from '@/common/api/cart'
import { Deferred } from '@/common/deferred'
import { type App, expect, test } from './app'
import { priced } from './buying'
import { closeBy, reads, swipe, tap, typePassword } from './hands'

const rowOf = ({ page }: App, name: string) => page.locator('.cart-line', { hasText: name })

/** Opens the cart, and tells what the server holds for its user. */
async function openCart(app: App) {
  // Listens before the page opens, because the cart's first request is the one whose headers are
  // borrowed.
  const lines = app.page.waitForResponse(/cart\/goods\/list/)
  await app.open('/pages/cart/index', { user: 'main' })
  // These headers make the later questions come from the same user as the page. They are those of
  // this one moment, so a change of user needs a new openCart.
  const headers = (await lines).request().headers()
  const ask = async (path: string) =>
    (await (await app.page.request.get(new URL(path, app.page.url()).href, { headers })).json()).data
  return {
    ask,
    // Asks anew at each call, so that one function serves for the state before and after.
    lines: (): Promise<CartLine[]> => ask('/api/cart/goods/list?shop_id=1001&cart_type=default'),
    balance: async (): Promise<number> => (await ask('/api/user/profile')).account.amt_available,
  }
}

/**
 * Expects the checkout to be open or opening. It waits for the price, because no order is taken
 * before that, and returns the order's id once the success page shows.
 */
async function payByBalance(app: App) {
  await priced(app)
  const created = app.page.waitForResponse(/order\/create/)
  await tap(app, '提交订单')
  const balance = app.page.getByRole('checkbox', { name: '余额支付' })
  // Clicked only if it isn't ticked yet, as a click on a ticked box would take the balance away
  // again.
  if (!(await balance.isChecked())) await balance.click()
  await tap(app, '立即支付')
  await typePassword(app)
  await reads(app, '您已成功下单')
  return (await (await created).json()).data.order_id
}

test('a ticked line is paid from the balance, and stock and balance change by just that', async ({ app }) => {
  const server = await openCart(app)
  // Read before anything is touched: the first line is bought, and the others are kept to prove
  // that they stay as they are.
  const [[bought, ...others], balance] = [await server.lines(), await server.balance()]
  await rowOf(app, bought?.goods_name ?? '')
    .getByLabel('增加')
    .click()
  await tap(app, '去结算')
  const order = await server.ask(`/api/order/detail?order_id=${await payByBalance(app)}`)

  expect(order.items).toMatchObject([{ spec_id: bought?.spec_id, num: 2 }])
  expect(await server.balance()).toBe(balance - order.amt_total)
  const goods = await server.ask(`/api/goods/detail?goods_id=${bought?.goods_id}`)
  // The plus has raised the number to 2, so the stock must fall by exactly 2 from what the cart's
  // line told before.
  expect(goods.spec[0].n_available).toBe((bought?.spec?.n_available ?? 0) - 2)
  // The paid line has left the cart, and the rest is unchanged and in the same order.
  expect(await server.lines()).toEqual(others)
})

test('a tier that is reached brings the chosen gift into the order', async ({ app }) => {
  const server = await openCart(app)
  await app.open('/pages/goods/detail?goods_id=10165')
  await tap(app, '加入购物车')
  await app.page.getByRole('dialog').getByText('125g').last().click()
  const added = app.page.waitForResponse(/cart\/goods\/add/)
  await app.page.getByRole('dialog').getByRole('button', { name: '加入购物车' }).click()
  // The cart is opened next, and that would cut the adding short if its answer weren't awaited.
  await added
  await app.open('/pages/cart/index')
  // The second piece is what brings the cart to the tier of 199 yuan; the order below has 2 of it.
  await rowOf(app, '茉莉花茶').getByLabel('增加').click()
  await reads(app, '已满足满199元送赠品')
  await tap(app, '更换赠品')
  await app.page.getByRole('checkbox', { name: '品牌帆布袋' }).click()
  await closeBy(app, '确定')
  await tap(app, '去结算')
  const order = await server.ask(`/api/order/detail?order_id=${await payByBalance(app)}`)
  // The gift is an item of its own, after the goods that earned it.
  expect(order.items).toMatchObject([
    { goods_id: 10165, num: 2 },
    { goods_id: 10118, num: 1 },
  ])
})

/**
 * Drags one row to the left and waits until it has moved. The finger travels 150 pixels, but the
 * row only has to end beyond -60, as it needn't follow the finger all the way.
 */
async function swipeOpen({ page }: App, at: number) {
  const row = page.locator('.cart-line').nth(at)
  // A finger doesn't wait by itself for the row to stand still and uncovered.
  await row.click({ trial: true })
  await swipe(row, -150)
  await expect.poll(() => leftOf(row)).toBeLessThan(-60)
}

/**
 * The distance from the left edge of the window, negative once a row is pushed out; undefined if
 * the row isn't visible.
 */
const leftOf = async (row: Locator) => (await row.boundingBox())?.x

test('a swipe uncovers the delete of one line at a time, and the tap that closes it ticks nothing', async ({
  app,
}) => {
  const server = await openCart(app)
  // The second line is skipped: it is the one to be deleted.
  const [first, , third] = await server.lines()
  const rows = app.page.locator('.cart-line')
  await swipeOpen(app, 0)
  // This tap lands on the open row. It may only close it, so the box is checked to be unticked
  // right after.
  await rows.first().locator('.amount p').click()
  await expect.poll(() => leftOf(rows.first())).toBeGreaterThan(0)
  expect(await rows.first().getByRole('checkbox').isChecked()).toBe(false)

  await swipeOpen(app, 0)
  // The first row is still open here; opening the second has to close it.
  await swipeOpen(app, 1)
  await expect.poll(() => leftOf(rows.first())).toBeGreaterThan(0)
  // The label is read while the row exists, and picks the one delete button that belongs to it.
  const name = await rows.nth(1).getByRole('checkbox').getAttribute('aria-label')
  await app.page.getByRole('button', { name: `删除：${name}` }).click()
  await expect.poll(() => rows.count()).toBe(2)
  await app.page.getByRole('status').getByText('已删除').waitFor()
  // The function itself is handed over, so poll asks the server again until the deletion has
  // arrived there.
  await expect.poll(server.lines).toEqual([first, third])
})

// With a mouse there is no swipe, so the focus has to uncover the button.
test.extend({ hasMouse: true })(
  'at a desk, Tab shows the delete of a line and pushes nothing aside',
  async ({ app }) => {
    await openCart(app)
    const row = app.page.locator('.cart-line').first()
    const remove = app.page.getByRole('button', { name: '删除' }).first()
    // Both places are measured together, since the test is about one moving while the other stands
    // still.
    const places = () => Promise.all([leftOf(row), leftOf(remove)])
    const [left, hidden] = await places()
    await row.getByLabel('数量').focus()
    // Two steps of Tab, from the number past the plus to the delete button; the words only name
    // the stops.
    for (const _ of ['增加', '删除']) await app.page.keyboard.press('Tab')
    // The row keeps its place while the button comes in by 78 pixels: hidden at 375, it would now
    // be at 297. closeTo allows for fractions of a pixel.
    expect(await places()).toEqual([left, expect.closeTo(Number(hidden) - 78)])
    // A click elsewhere takes the focus away, and both must be back where they started.
    await row.locator('.amount p').click()
    expect(await places()).toEqual([left, hidden])
  },
)

/**
 * The list of pools must be unfolded first; the pool is then picked by a part of its text.
 */
async function choosePool({ page }: App, name: string) {
  await page.locator('.pools-now').click()
  await page.locator('.pool', { hasText: name }).click()
}

test("each pool of a dealer has a cart of its own, to which a look at another pool's goods leads back", async ({
  app,
}) => {
  await app.open('/pages/goods/detail?goods_id=20120', { company: 'dealer', user: 'main' })
  await app.page.getByRole('button', { name: /^购物车/ }).click()
  await rowOf(app, '玻尿酸补水面膜').waitFor()
  await tap(app, '全选')
  await choosePool(app, '新品专项货款')
  await rowOf(app, '持久指甲油套装').waitFor()
  // Waiting for the new pool's line isn't enough: the old one must be gone too, or the carts would
  // be mixed.
  await rowOf(app, '玻尿酸补水面膜').waitFor({ state: 'detached' })
  await choosePool(app, '日化常规货款')
  await rowOf(app, '玻尿酸补水面膜').waitFor()
  await tap(app, '全选')
  const previewed = app.page.waitForRequest(/order\/preview/)
  await tap(app, '去结算')
  // The request names its pool in a header, so this shows that the settlement went to the pool
  // chosen last and not to the one looked at in between.
  expect((await previewed).headers()['x-policy']).toBe('501')
})

test('a cart with every promotion is settled apart and paid', async ({ app }) => {
  await app.open('/pages/cart/index', { user: 1004 })
  await app.page.locator('.cart-line').first().waitFor()
  await tap(app, '全选')
  await tap(app, '去结算')
  // The cart can't be settled as a whole, so a dialog asks which part goes first; only that part
  // is paid.
  await app.page.getByRole('dialog').getByText('自营商品').last().click()
  await closeBy(app, '确认')
  await payByBalance(app)
})

test('a spec that is still on its way is the one that is settled', async ({ app }) => {
  const [line] = await (await openCart(app)).lines()
  const held = new Deferred()
  // Holds the change of spec back until the test lets it go, so that the settlement is tapped
  // while it is under way.
  await app.page.route(/cart\/goods\/change/, (route) => held.promise().then(() => route.continue()))
  await app.page.getByRole('checkbox', { name: line?.goods_name }).click()
  await rowOf(app, line?.goods_name ?? '')
    .getByText('5斤装')
    .click()
  await app.page.getByRole('dialog').getByText('10斤').last().click()
  await tap(app, '完成')
  const previewed = app.page.waitForRequest(/order\/preview/)
  await tap(app, '去结算')
  // Let go only after the tap. The preview is awaited after this line, since a page that waits for
  // the change would otherwise never send it.
  held.resolve()
  // The preview must carry the newly chosen spec, whose id is one above that of the line read at
  // the start; the old id would mean that the change was overtaken.
  expect((await previewed).postDataJSON().items).toMatchObject([{ spec_id: Number(line?.spec_id) + 1 }])
})
