/*
 * Breaks what the app relies on, its answers and its storage, and checks that it stays usable. The
 * first two tests spoil a response, look for the retry, take the spoilt route away and then press
 * it. They also empty app.errors, because the app fixture fails any test that leaves errors
 * behind. The last one starts the app twice on storage that is full, denied or spoilt.
 */
import { expect, test } from './app'

test('a page that throws as it is drawn offers a retry, and tells the console', async ({ app }) => {
  const { page } = app
  const path = '**/api/user/realname/list*'
  // The answer claims success but holds a null where an entry belongs, so the page fails while
  // drawing and not while loading.
  await page.route(path, (request) => request.fulfill({ json: { code: 0, data: [null] } }))
  await app.logIn()
  await app.open('/pages_sub/me/real/list')
  const retry = page.locator('[data-thrown]').getByText('重新加载')
  await retry.waitFor()
  // splice reads the errors and empties the list in one go, so that the expected TypeError doesn't
  // fail the test at its end.
  expect(app.errors.splice(0).join()).toContain('TypeError')
  // The route goes before the retry, which would otherwise get the same broken answer.
  await page.unroute(path)
  await retry.click()
  await page.getByText('添加实名信息').waitFor()
  // The count below doesn't wait, so the loading has to be over first.
  await page.locator('[aria-busy="true"]').waitFor({ state: 'detached' })
  expect(await page.locator('[data-thrown]').count()).toBe(0)
})

test('a tab that throws or leads nowhere leaves the others standing', async ({ app }) => {
  const { page } = app
  const path = '**/api/app/config/template*'
  await page.route(path, async (request) => {
    // The real answer is fetched and only three things in it are changed, so that the other tabs
    // have what they need.
    const json = await (await request.fetch()).json()
    // One tab has a name but no address and the other is null; neither may appear in the menu or
    // take it down.
    json.data.tab.push({ name: '坏的', url: null }, null)
    json.data.mine.meBlock = 7
    await request.fulfill({ json })
  })
  await app.logIn()
  await app.open('/pages/index?name=me')
  const retry = page.locator('.home-pane [data-thrown]').getByText('重新加载')
  await retry.waitFor()
  await page.locator('#J_menu').getByText('购物车').waitFor()
  expect(await page.getByText('坏的').count()).toBe(0)

  await page.unroute(path)
  await retry.click()
  await page.getByText('我的订单').waitFor()
  app.errors.splice(0)
})

test.for([
  ['full', `Storage.prototype.setItem = () => { throw new DOMException('', 'QuotaExceededError') }`],
  [
    'denied',
    `for (const name of ['localStorage', 'sessionStorage', 'indexedDB'])
      Object.defineProperty(window, name, { get() { throw new DOMException('', 'SecurityError') } })`,
  ],
  ['spoilt', `if (location.host) sessionStorage.setItem('velmora-launch', '{')`],
])('the app starts, and starts again, with storage that is %s', async ([, script = ''], { app }) => {
  // Runs before the page's own scripts at every load, so the reload meets the same storage.
  await app.page.addInitScript(script)
  await app.open('/pages/index')
  await app.page.locator('#J_menu').waitFor()
  // The second start also meets whatever the first one managed to store.
  await app.page.reload()
  await app.page.locator('#J_menu').waitFor()
})
