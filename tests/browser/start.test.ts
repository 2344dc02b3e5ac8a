/*
 * Tests how the app starts: at home, from links, after reloads, when requests or code files fail,
 * and in browsers that can't run it. Whatever must affect the start, such as a log-in, faults,
 * routes or init scripts, is set before the app is opened, as it would come too late afterwards.
 * The tests then wait for something that only the right page shows, and count requests with
 * sentTo. Those that cause browser errors on purpose take them out of app.errors at the end.
 */
import { type App, expect, test } from './app'
import { sentTo } from './hands'

const inner = '/pages/me/address_list?from=test'
/**
 * Encoded, so that the inner page's own query stays part of the url parameter.
 */
const toInner = `/pages/index?url=${encodeURIComponent(inner)}`

test('a start leads through the guide to the home tabs', async ({ app }) => {
  await app.open()
  await app.page.locator('#J_menu').getByText('购物车').waitFor()
  await app.page.waitForURL('**/#/pages/index')
  expect(await sentTo(app, '/api/home/conf')).toHaveLength(1)
})

test.for([
  ['', 'none'],
  ['', 'main'],
  ['/pages/goods/detail?goods_id=10001', 'none'],
  ['/pages/goods/detail?goods_id=10001', 'main'],
  ['/pages/goods/detail?goods_id=30001&header=velmora-agent', 'main'],
] as const)('a start on "%s" as %s asks for the configuration once', async ([address, user], { app }) => {
  await app.logIn(user)
  await app.open(address)
  // The requests are counted only once the page stands: the tabs are the sign of the home page,
  // the bottom bar that of a goods page.
  await app.page.locator(address ? '.bottom-bar' : '#J_menu').waitFor()
  expect(await sentTo(app, '/api/app/config/template')).toHaveLength(1)
})

test("a friend's link to a goods asks for the configuration before the app has come", async ({ app }) => {
  const { page } = app
  // The wait begins before the app is opened, as the request may go out while open is still
  // running.
  const asked = page.waitForRequest('**/api/app/config/template')
  // Holds the start file back until the configuration has been asked for. If the request depended
  // on that file, each would wait for the other and the test would time out. The catch keeps a
  // wait or a request that is cut short from ending as an unhandled rejection.
  await page.route('**/assets/start-*.js', (request) => asked.then(() => request.continue()).catch(() => {}))
  const goods = encodeURIComponent('/pages/goods/detail?goods_id=10001')
  await app.open(`/pages/index?shop_id=1001&invite_code=YX1001&url=${goods}&header=velmora-mall`)
  await asked
  await page.locator('.bottom-bar').waitFor()
  expect(await sentTo(app, '/api/app/config/template')).toHaveLength(1)
})

test('a new user on Android is asked for consent, and then comes in', async ({ app }) => {
  const { page } = app
  await page.addInitScript(`Object.defineProperty(navigator, 'userAgent', { value: 'Android 12' })`)
  await app.open()
  await page.getByText('温馨提示').waitFor()
  await page.getByText('同意', { exact: true }).click()
  await page.locator('#J_menu').waitFor()
})

test('the question for consent outlasts a reload over its terms, and a mall checks the membership after it', async ({
  app,
}) => {
  const { page } = app
  await page.addInitScript(`Object.defineProperty(navigator, 'userAgent', { value: 'Android 12' })`)
  // Passes on the server's real answer with only vipAudit switched on, so that the rest of the
  // configuration stays as it is.
  await page.route('**/api/app/config/template', async (route) => {
    const answer = await (await route.fetch()).json()
    answer.data.config.vipAudit.enable = true
    await route.fulfill({ json: answer })
  })
  await app.open()
  await page.getByRole('dialog').getByText('用户协议').click()
  const terms = page.locator('[data-route="pages/home/webview"]')
  await terms.waitFor()
  await page.reload()
  await terms.waitFor()
  await page.goBack()
  const agree = page.getByText('同意', { exact: true })
  await agree.waitFor()
  // While the question is open, nothing may have been asked about the membership. Only the tap on
  // 同意 leads on to the examination page.
  expect(await sentTo(app, '/api/vip/audit/apply/result')).toEqual([])
  await agree.click()
  await page.locator('[data-route="pages_third/examine/index"]').waitFor()
})

test('the browser leads back and forth between pages, and a reload keeps the page', async ({ app }) => {
  const { page } = app
  const list = page.locator('[data-route="pages/me/address_list"]')
  await app.logIn()
  // Opened by way of /pages/index, so that the home tabs lie beneath the list when the browser
  // goes back.
  await app.open(toInner)
  await list.waitFor()
  await page.goBack()
  await list.waitFor({ state: 'detached' })
  await page.locator('#J_menu').waitFor()
  await page.goForward()
  await list.waitFor()
  await page.reload()
  await list.waitFor()
})

test('a typed address opens the app anew, and a reload keeps its company but follows no link again', async ({
  app,
}) => {
  const { page } = app
  const list = page.locator('[data-route="pages/me/address_list"]')
  await app.logIn()
  await app.open('/pages/index')
  await page.locator('#J_menu').waitFor()
  // Changing the hash does what typing an address into the same tab does. The link already has a
  // question mark, so the company is added with an ampersand.
  await page.evaluate(`location.hash = '${toInner}&header=velmora-dealer'`)
  await list.waitFor()
  await page.reload()
  await list.waitFor()
  await page.goBack()
  // 云仓 among the tabs shows that the typed company outlasted the reload. That the list goes and
  // stays away shows that the link to it wasn't followed a second time.
  await page.locator('#J_menu').getByText('云仓').waitFor()
  await list.waitFor({ state: 'detached' })
})

test('a company whose platform is closed is told so, without a retry', async ({ app }) => {
  await app.setFaults({ path: '/api/app/config/template', kind: 'refuse', code: -60, msg: '平台已到期' })
  await app.open('/pages/index')
  await app.page.getByText('平台已到期').waitFor()
  // count doesn't wait, so it is read only after the message has appeared.
  expect(await app.page.getByText('重新加载').count()).toBe(0)
})

test('a link to an unknown company has a way home', async ({ app }) => {
  const { page } = app
  await app.open('/pages/index?header=guess')
  await page.getByText('返回首页').click()
  await page.locator('#J_menu').waitFor()
  // The reload shows that the way home lasts and the unknown company doesn't return.
  await page.reload()
  await page.locator('#J_menu').waitFor()
})

test('the home page recovers from a failed start', async ({ app }) => {
  await app.setFaults({ path: '/api/app/config/template', kind: 'status', status: 502 })
  await app.open('/pages/index', { company: 'agent', user: 'main' })
  const retry = app.page.getByText('重新加载')
  await retry.waitFor()
  // Lifts the fault before the retry, which would otherwise fail like the start did.
  await app.setFaults()
  await retry.click()
  await app.page.locator('#J_menu').waitFor()
  // Polled, because this request may follow the tabs, and it must be sent once in spite of the two
  // attempts.
  await expect.poll(() => sentTo(app, '/api/user/config/check')).toHaveLength(1)
})

test('a page whose code did not come opens on a retry', async ({ app }) => {
  const { page } = app
  const code = '**/assets/address_list-*.js'
  await app.logIn()
  await page.route(code, (request) => request.abort())
  await app.open(toInner)
  const retry = page.getByText('重新加载')
  await retry.waitFor()
  // From here on the file can arrive, so the page opens only if the retry really asks for it
  // again.
  await page.unroute(code)
  await retry.click()
  await page.locator('[data-route="pages/me/address_list"] .bottom-bar').waitFor()
})

test('a page whose style keeps silent offers a retry', async ({ app }) => {
  const { page } = app
  const style = '**/assets/address_list-*.css'
  await app.logIn()
  await app.open('/pages/me/account')
  // The clock is replaced after the account page has opened, so that its start runs on real time.
  await page.clock.install()
  const asked = page.waitForRequest(style)
  // A handler that does nothing leaves the request hanging, neither answered nor failed, so only a
  // time limit of the app's own can end the wait.
  await page.route(style, () => {})
  await page.getByText('我的地址').click()
  await asked
  // Time is skipped only after the style was asked for; skipped earlier, it wouldn't count towards
  // the limit on that request.
  await page.clock.fastForward(15_000)
  const retry = page.getByText('重新加载')
  await retry.waitFor()
  await page.unroute(style)
  await retry.click()
  await page.locator('[data-route="pages/me/address_list"] .bottom-bar').waitFor()
})

test('a page that lost its code at the start can be opened anew', async ({ app }) => {
  const { page } = app
  const code = '**/assets/sale-*.js'
  // Whichever asks first, the preload or the page.
  await page.route(code, (request) => request.abort())
  await app.open('/pages/goods/detail?goods_id=10001')
  const retry = page.getByText('重新加载', { exact: true })
  await retry.waitFor()
  await page.unroute(code)
  await retry.click()
  await page.locator('.bottom-bar').waitFor()
  // The browser's own words about the file.
  app.errors.splice(0)
})

test('a home page that lacks a part, as a newer release has others, can be opened anew', async ({ app }) => {
  const { page } = app
  const code = '**/assets/vSeckill-*.js'
  await page.route(code, (request) => request.fulfill({ status: 404 }))
  await app.open('/pages/index')
  const restart = page.getByText('重新打开', { exact: true })
  await restart.waitFor()
  await page.unroute(code)
  await restart.click()
  await page.locator('.goods-cell').first().waitFor()
  // It also reaches the error console.
  app.errors.splice(0)
})

test('a test may tap on as soon as a page has opened', async ({ app }) => {
  const { page } = app
  await app.open('/pages/me/account', { user: 'main' })
  // The guard against double taps never ends by itself.
  await page.getByText('支付密码').waitFor()
  // Swallows timers of exactly 500 ms and lets the others through. If the page relied on the guard
  // running out, it would ignore the taps below. The braces keep set out of the page's global
  // names.
  await page.evaluate(
    '{ const set = setTimeout; setTimeout = (run, ms, ...rest) => ms === 500 ? 0 : set(run, ms, ...rest) }',
  )
  await page.getByText(/地址/).first().click()
  await page.getByText('添加地址').click()
  await page.getByText('保存地址').waitFor()
})

test('the app opens though the file that tells of a failure never comes', async ({ app }) => {
  // The request stays open for good, so the tabs would never appear if the start waited for this
  // script.
  await app.page.route('**/unsupported.js', () => {})
  await app.open('/pages/index')
  await app.page.locator('#J_menu').waitFor()
})

// The function is what unsupported.js has to wait for. In the first case that is nothing; in the
// second it is the first entry in errors, so the script arrives when the start has already failed.
test.for([
  ['soon', () => {}],
  ['only afterwards', ({ errors }: App) => expect.poll(() => errors).not.toEqual([])],
] as const)(
  'who comes with a browser in which the start fails late is told so %s',
  async ([, until], { app }) => {
    // The app's code loads and parses as usual, and fails only when it reads the user agent.
    await app.page.addInitScript(
      "Object.defineProperty(navigator, 'userAgent', { get() { throw new Error('unknown') } })",
    )
    await app.page.route('**/unsupported.js', async (route) => {
      await until(app)
      await route.continue()
    })
    await app.open()
    await app.page.getByText('换一个浏览器').waitFor()
    // splice returns what it removes, so this checks for exactly one error and empties the list in
    // one go.
    expect(app.errors.splice(0)).toHaveLength(1)
  },
)

// The doubled comma is a syntax error, so nothing of the first file runs. The second file parses
// and throws when it calls a function that doesn't exist.
test.for([
  ['can’t read the code', 'const { a, , b } = 1'],
  ['lacks a function', 'document.missing()'],
] as const)('who comes with a browser that %s is told so', async ([, body], { app }) => {
  await app.page.route(/assets\/index-.*\.js$/, (route) =>
    route.fulfill({ contentType: 'text/javascript', body }),
  )
  await app.open()
  await app.page.getByText('换一个浏览器').waitFor()
  expect(app.errors.splice(0)).toHaveLength(1)
})
