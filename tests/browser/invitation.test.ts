/*
 * Walks a new member through the page that asks for an inviter, once with a code from the link and
 * once with a typed one. Both ways meet at the same confirmation, after which the question has to
 * vanish.
 */
import { expect, test } from './app'
import { toasted } from './hands'

/** She has to name an inviter before she goes on. */
const NEWCOMER = 1005

test('a newcomer follows the person whose link started the app', async ({ app }) => {
  const { page } = app
  await app.logIn(NEWCOMER)
  await app.open('/pages/index?name=me&invite_code=YX1001')
  await page.getByText('林晓晴').waitFor()
  await page.getByText('绑定邀请人').waitFor()
  await page.getByText('成为ta的粉丝').click()
  await page.getByText('绑定邀请人').waitFor({ state: 'hidden' })
  // The whole list is compared, so binding twice would fail too.
  const bound = (await app.calls()).filter(({ path }) => path === '/api/vip/invite_code')
  expect(bound.map(({ params }) => params)).toEqual([{ invite_code: 'YX1001' }])
})

test('a newcomer without a link types a code, which has to be that of somebody else', async ({ app }) => {
  const { page } = app
  const code = page.getByPlaceholder('请输入邀请码')
  await app.logIn(NEWCOMER)
  await app.open('/pages/index?name=me')
  // The code of the newcomer herself, which is refused.
  await code.fill('YX1005')
  await page.getByText('立即绑定').click()
  await toasted(app, '该会员不能邀请')
  // Lower case and a hyphen are accepted, and still lead to the member with YX1004.
  await code.fill('yx-1004')
  await page.getByText('立即绑定').click()
  await page.getByText('陈掌柜').waitFor()
  await page.getByText('成为ta的粉丝').click()
  await page.getByText('绑定邀请人').waitFor({ state: 'hidden' })
})
