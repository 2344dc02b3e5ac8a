/*
 * Drives the home page through the `app` fixture: the way from a goods to the badge of the cart,
 * the geometry of the bars while the page scrolls, and a config answer that is held back. Each
 * test opens the page as a visitor of its own. The steps wait for visible text or an element's
 * state before they act, so they follow the loading of the page and not a clock.
 */
import { expect, test } from './app'

/**
 * A string and not a locator, as it is spliced into source that `evaluate` and `waitForFunction`
 * run inside the browser.
 */
const SCROLLER = `document.querySelector('[data-route="pages/index"] .page-scroller')`

test('the home page leads to a goods, whose spec goes into the cart and onto its badge', async ({ app }) => {
  const { page } = app
  await app.open('/pages/index', { user: 1008 })
  await page.getByText('3种优惠券已自动到卡券').waitFor()
  await page.getByRole('button', { name: '关闭' }).tap()
  await page.getByText('手工蔓越莓曲奇').tap()
  const detail = page.locator('[data-route="pages/goods/detail"]')
  await detail.locator('.bottom-bar').getByRole('button', { name: '加入购物车' }).tap()
  const chooser = page.getByRole('dialog')
  await chooser.getByText('400g').tap()
  await chooser.getByRole('button', { name: /加入购物车|确定/ }).tap()
  await chooser.waitFor({ state: 'hidden' })
  await page.goBack()
  await page.locator('#J_menu .badge').getByText('1').waitFor()
})

test('the bars stick, the bottom brings more blocks, and another category begins under its strip', async ({
  app,
}) => {
  const { page } = app
  await app.open('/pages/index', { user: 'none' })
  await page.getByText('群友专享价').waitFor()
  // 1e6 lies far beyond the scroll range; the browser clamps it to the bottom.
  await page.evaluate(`${SCROLLER}.scrollTo(0, 1e6)`)
  await page.getByRole('tab', { name: '猜你喜欢' }).waitFor()
  const [title, search, strip] = await Promise.all(
    ['.title-bar', '.search-block', '.categories'].map((part) => page.locator(part).boundingBox()),
  )
  // With 0 digits, `toBeCloseTo` tolerates less than half a pixel, which covers fractional layout.
  // A bar without a box gives undefined or NaN and fails.
  expect(search?.y).toBeCloseTo(Number(title?.height), 0)
  expect(strip?.y).toBeCloseTo(Number(search?.y) + Number(search?.height), 0)

  await page.getByRole('tab', { name: '粮油干货' }).tap()
  await page.getByText('古法压榨花生油').waitFor()
  await page.waitForFunction(`${SCROLLER}.scrollTop < 5`)
  expect(await page.getByText('群友专享价').count()).toBe(0)
})

test('a page that comes late leaves the title of another tab alone', async ({ app }) => {
  const { page } = app
  // The executor below runs at once, so `release` is already the real resolver when the route is
  // registered.
  let release = () => {}
  const released = new Promise<void>((resolve) => {
    release = resolve
  })
  await page.route('**/api/app/config/page*', (request) => released.then(() => request.continue()))
  await app.open('/pages/index', { user: 'main' })
  await page.locator('#J_menu').getByText('分类').tap()
  await page.locator('.title-bar').getByText('分类').waitFor()
  release()
  // The home page lies behind another tab now, so this asks for presence in the DOM; the default
  // would wait for visibility.
  await page.locator('.search-block').waitFor({ state: 'attached' })
  expect(await page.locator('.title-bar').innerText()).toBe('分类')
  await page.locator('#J_menu').getByText('首页').tap()
  await page.locator('.title-bar').getByText('云栖良品').waitFor()
})
