import { expect, test } from './app'
import { sentTo } from './hands'

test('Enter three times saves once, and no key reaches the page under the mask', async ({ app }) => {
  const { page } = app
  const SAVE = '/api/user/info/set'
  let answer = () => {}
  const answered = new Promise<void>((resolve) => {
    answer = resolve
  })
  await app.logIn()
  await app.open('/pages_third/me/edit_nickname')
  await page.route(`**${SAVE}`, (route) => answered.then(() => route.fallback()))

  const field = page.locator('form input')
  await field.fill('小满')
  for (const key of ['Enter', 'Enter', 'Enter']) await page.keyboard.press(key)
  await page.locator('.system.mask').waitFor()
  for (const key of ['Tab', 'Tab', 'x']) await page.keyboard.press(key)
  expect(await field.inputValue()).toBe('小满')
  expect(await page.locator('.page-frame :focus').count()).toBe(0)

  answer()
  await field.waitFor({ state: 'detached' })
  expect(await sentTo(app, SAVE)).toHaveLength(1)
  expect(await page.locator('.page-frame[inert]').count()).toBe(0)
})
