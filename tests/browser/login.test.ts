import type { Page } from 'playwright-core'
import { type App, expect, test } from './app'
import { lookAway } from './hands'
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
  const asked = `/pages/me/account?note=${encodeURIComponent('a&b=c')}`
  const account = page.getByText('登录帐号')
  await openPage(app, asked)
  await logInByCode(page)
  await account.waitFor()
  expect(page.url()).toContain(`#${asked}`)

  // The server forgets the login, and on the return several calls learn of it at once.
  await app.reset()
  await lookAway(app)
  await page.getByText('使用手机号登录').waitFor()
  await expectPages(page).toEqual(['pages/index', 'pages/me/account', 'pages/login/index'])
  await logInByCode(page)
  await account.waitFor()
  expect(page.url()).toContain(`#${asked}`)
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
  expect(ended?.headers['x-user-token']).toBe('dev-login')
})
