/*
 * Follows the login in and out of the app and checks what it leaves behind: which pages are on the
 * stack, what the storage holds and which invitation code or shop goes to the server. A test
 * typically opens a page that needs a user, goes through logInByCode and waits for a text of the
 * page behind it. expectPages compares the whole stack in order, so a login page left over counts
 * as a failure.
 */
import type { Page } from 'playwright-core'
import { type App, expect, test } from './app'
import { lookAway, push, sentTo } from './hands'
import { logInByCode } from './loggingIn'

const openPage = (app: App, url: string) => app.open(`/pages/index?url=${encodeURIComponent(url)}`)

/** The pages that are open, once those that close have gone. */
const expectPages = (page: Page) =>
  expect.poll(
    () => page.locator('[data-route]').evaluateAll((pages) => pages.map(({ dataset }) => dataset.route)),
    { timeout: 15_000 },
  )

test('a page that needs a login leads there and back, and once more when the login has lapsed', async ({
  app,
}) => {
  const { page } = app
  // The note is encoded here and again in openPage: a&b=c becomes a%26b%3Dc, then a%2526b%253Dc.
  // Were it decoded once too often on the way, it would break at the &.
  const asked = `/pages/message/index?note=${encodeURIComponent('a&b=c')}`
  const messages = page.getByText('全部已读')
  await openPage(app, asked)
  await logInByCode(page)
  await messages.waitFor()
  expect(page.url()).toContain(`#${asked}`)

  // The server forgets the login, and on the return several calls learn of it at once.
  await app.reset()
  await lookAway(app)
  await page.getByText('使用手机号登录').waitFor()
  // However many calls fail at once, the stack may gain just one login page.
  await expectPages(page).toEqual(['pages/index', 'pages/message/index', 'pages/login/index'])
  await logInByCode(page)
  await messages.waitFor()
  expect(page.url()).toContain(`#${asked}`)
})

test('back on the home page after a login leads out of the app', async ({ app }) => {
  const { page } = app
  await app.open('/pages/index', { company: 'dealer', user: 'none' })
  await logInByCode(page)
  await page.locator('#J_menu').waitFor()
  // The login page must be gone from the history too, or the step back would land on it and the
  // address would keep its #.
  await expectPages(page).toEqual(['pages/index'])
  await page.goBack()
  expect(page.url()).not.toContain('#')
})

test('logging out leaves nothing of the user', async ({ app }) => {
  const { page } = app
  await app.logIn()
  await openPage(app, '/pages/me/account')
  await page.getByText('林晓晴').waitFor()
  await page.getByText('退出登录').click()
  await page.getByText('使用手机号登录').waitFor()
  await expectPages(page).toEqual(['pages/login/index'])
  const kept = await page.evaluate<string>('JSON.stringify([localStorage, sessionStorage, history.state])')
  expect(kept).not.toMatch(/credentials|林晓晴|13800138001/)
  const ended = (await app.calls()).find(({ path }) => path === '/api/user/logout')
  // The logout call must still carry the token, so it has to go out before the token is dropped.
  expect(ended?.headers['x-user-token']).toBe('dev-login')
})

test('a logout takes the user and their link out of the other tabs too, each of which is loaded anew once', async ({
  app,
}) => {
  const { page } = app
  await app.logIn()
  await openPage(app, '/pages/me/account')
  await page.getByText('林晓晴').waitFor()
  const other = await page.context().newPage()
  // A copy of app with the other tab as its page lets lookAway act on that tab. Both tabs belong
  // to one context, so they share localStorage, but sessionStorage is each tab's own.
  const second = { ...app, page: other }
  const link = `/pages/index?invite_code=YX1004&url=${encodeURIComponent('/pages/me/account')}`
  await other.goto(page.url().replace(/#.*/, `#${link}`))
  await other.getByText('林晓晴').waitFor()
  // Counting begins after the first load, so starts holds reloads alone: 0 after a mere look away,
  // 1 after the logout, and still 1 after the new login.
  let starts = 0
  other.on('load', () => starts++)
  await lookAway(second)
  expect(starts).toBe(0)
  const isLoaded = other.waitForEvent('load')
  await page.getByText('退出登录').click()
  await page.getByText('使用手机号登录').waitFor()
  await isLoaded
  await other.getByText('请先登录').waitFor()
  expect(await other.getByText('林晓晴').count()).toBe(0)
  await lookAway(second)
  await other.getByRole('button', { name: '登录', exact: true }).click()
  await logInByCode(other)
  await other.getByText('林晓晴').waitFor()
  await lookAway(second)
  await other.getByText('林晓晴').waitFor()
  expect(starts).toBe(1)
  const [login] = await sentTo(app, '/api/wx_app/login')
  expect([login?.phone, login?.invite_code]).toEqual(['13800138001', undefined])
})

test('the next user finds nothing of the last one, nor comes by their link; the last one finds all again', async ({
  app,
}) => {
  const { page } = app
  // A locator is looked up anew at each use, so top is the last page on the stack at that moment,
  // whichever it is.
  const top = page.locator('[data-route]').last()
  const searched = top.getByText('只有我搜过')

  async function logIn(phone: string, name: string) {
    // A phone is texted one code a minute.
    await app.passTime(60_000)
    await push(app, '/pages/me/account')
    await logInByCode(page, phone)
    await top.getByText(name).waitFor()
  }
  async function openSearch() {
    await push(app, '/pages/goods/search?type=goods')
    await top.getByRole('searchbox').waitFor()
  }
  async function logOut() {
    await push(app, '/pages/me/account')
    await top.getByText('退出登录').click()
    await expectPages(page).toEqual(['pages/login/index'])
  }

  await app.open('/pages/index?invite_code=YX1004&attach=own')
  await page.locator('#J_menu').waitFor()
  await logIn('13800138001', '林晓晴')
  await openSearch()
  await top.getByRole('searchbox').fill('只有我搜过')
  await page.keyboard.press('Enter')
  await logOut()
  await logIn('13800138008', '吴桐')
  await openSearch()
  expect(await searched.count()).toBe(0)
  await logOut()
  await logIn('13800138001', '林晓晴')
  await openSearch()
  await searched.waitFor()

  const logins = await sentTo(app, '/api/wx_app/login')
  // The code from the link goes with the first login only; it comes back neither for the next user
  // nor on the first one's return.
  expect(logins.map(({ invite_code }) => invite_code)).toEqual(['YX1004', undefined, undefined])
})

test('the next user is in no shop that the last one had come to, also where the login page is loaded anew', async ({
  app,
}) => {
  const { page } = app
  await app.open('/pages/index?shop_id=3002', { company: 'agent', user: 3001 })
  await page.getByText('陈掌柜的小店').first().waitFor()
  await push(app, '/pages/me/account')
  await page.getByText('退出登录').click()
  await page.getByText('使用手机号登录').waitFor()
  await page.reload()
  await logInByCode(page, '13800138008')
  await page.locator('#J_menu').waitFor()
  const visits = async () => (await sentTo(app, '/api/radar/action')).filter(({ type }) => type === 'shop')
  // Earlier visits stay in the list, so the last one decides: 3002 here would mean that the shop
  // from the link had outlived the logout.
  await expect.poll(async () => (await visits()).at(-1)?.shop_id).toBe('3001')
})
