/*
 * Opens goods by their address and checks what depends on the link or on time: a shared link's way
 * back, a flash sale's start, the layout of its price, and the request for a group purchase. Time
 * and server answers are altered where a test needs a state that it can't wait for.
 */
import { expect, test } from './app'
import { toasted } from './hands'

const detail = (goodsId: number) => `/pages/goods/detail?goods_id=${goodsId}`
const PAGE = '[data-route="pages/goods/detail"]'

test('a shared link opens the goods for a visitor, with the tabs behind it', async ({ app }) => {
  const { page } = app
  // The inner address has a query of its own, so it is encoded to stay one parameter of the outer
  // link.
  await app.open(`/pages/index?shop_id=1001&invite_code=YX1004&url=${encodeURIComponent(detail(10_100))}`)
  const goods = page.locator(PAGE)
  await goods.getByRole('heading', { name: /西湖龙井/ }).waitFor()

  await goods.getByText('商品详情').scrollIntoViewIfNeeded()
  await goods.getByRole('tab', { name: '评论' }).click()
  await goods.getByRole('tab', { name: '评论', selected: true }).waitFor()

  await goods.getByRole('button', { name: '返回' }).click()
  await page.locator('[data-route="pages/index"]:not(.covered)').getByText('购物车').last().waitFor()
})

test("a flash sale's count-down ends, and the buttons change", async ({ app }) => {
  const { page } = app
  const HOURS = 2 * 3_600_000
  // Installed before the page opens, so that its timers run on this clock from the start and can
  // be moved on below.
  await page.clock.install()
  await app.open(detail(10_132), { user: 'main' })
  await page.getByText('距开始仅剩').waitFor()
  await page.getByRole('button', { name: /开抢$/ }).click()
  await toasted(app, '活动暂未开始')

  await app.passTime(HOURS)
  await page.clock.fastForward(HOURS)
  await page.getByText('距结束仅剩').waitFor()
  await page.locator('footer').getByRole('button', { name: '立即购买' }).waitFor()
  expect(await page.getByRole('button', { name: /开抢$|原价购买/ }).count()).toBe(0)
})

test("in large letters, a flash sale's price lies clear of its count-down", async ({ app }) => {
  const { page } = app
  await page.route('**/api/goods/detail?*', async (request) => {
    const json = await (await request.fetch()).json()
    // 50 hours in milliseconds, so that the count-down has more than two days to show beside the
    // enlarged price.
    json.data.seckill.count_down = 50 * 3_600_000
    await request.fulfill({ json })
  })
  await app.open(detail(10_130), { user: 'main' })
  await page.addStyleTag({ content: 'body { text-size-adjust: 160% !important; }' })
  // The price is clear of the clock when it ends to the left of it or above it, so the smaller
  // difference decides. A right edge at 180 and a clock from 200 give -20, whatever their heights.
  const overlap = `(() => {
    const [price, clock] = ['.amounts .line > span', '.clock'].map((part) =>
      document.querySelector('.activity-bar ' + part).getBoundingClientRect())
    return Math.min(price.right - clock.left, price.bottom - clock.top)
  })()`
  await page.getByText('距结束仅剩').waitFor()
  expect(await page.evaluate(overlap)).toBeLessThanOrEqual(0)
})

test('a place in an open team goes into the checkout, with the live room and nothing else of the link', async ({
  app,
}) => {
  const { page } = app
  // `order_type` is the part of the room that must not decide the purchase: the preview below is
  // still sent as 'group'.
  const room = encodeURIComponent(JSON.stringify({ foreignId: 5, scene: 'live', order_type: 'agent' }))
  await app.open(`${detail(10_135)}&room=${room}`, { user: 'main' })
  await page.getByRole('button', { name: '去参团' }).first().click()
  await page.getByRole('dialog').getByText('2个装').click()
  const previewed = page.waitForRequest(/order\/preview/)
  await page.getByRole('button', { name: '拼团购买' }).click()
  expect((await previewed).postDataJSON()).toMatchObject({
    type: 'group',
    group: { group_id: 1135, og_id: 11_351 },
    foreign_id: 5,
    scene: 'live',
  })
})
