/*
 * Walks a browser through the member pages and checks both what the pages show and what they send.
 * The visitor given to `app.open` picks the company and user; the helpers then tap and read by
 * visible text, and `sentTo` gives the requests that reached an address. The steps within a test
 * build on each other: an application has to be sent before `decide` can approve it, and a code
 * has to be asked for before it is typed.
 */
import { expect, test } from './app'
import { decide, reads, sentTo, tap } from './hands'

test('the member home of a mall leads to the invitees and the poster', async ({ app }) => {
  await app.open('/pages/index?name=member', { user: 'main' })
  await tap(app, '我的导师')
  await reads(app, 'velmora_kefu')
  await tap(app, '确定')
  await tap(app, '立即邀请')
  await reads(app, '阿哲')
  await tap(app, '邀请好友成为会员')
  await tap(app, '海报')
  // `toMatchObject` compares the length of an array too, so exactly one request for the list may
  // have gone out.
  await expect.poll(() => sentTo(app, '/api/poster/list')).toMatchObject([{ type: '1' }])
})

test('a commission member’s settlement is asked for again at each look', async ({ app }) => {
  await app.open('/pages/member/index', { user: 'main', company: 'commission' })
  await reads(app, '直推奖')
  await tap(app, '当月')
  await app.page.getByText(/[已未]达标/).waitFor()
  await app.page.getByRole('tab', { name: '今日' }).last().click()
  // The month's verdict has to disappear, or it would be read as today's.
  await app.page.getByText(/[已未]达标/).waitFor({ state: 'detached' })
  // The first 'today' is sent by opening the page, the other two by the tabs. `toEqual` also
  // checks the order, so answering the third look from memory would fail.
  const asked = ['today', 'month', 'today'].map((type) => ({ type }))
  await expect.poll(() => sentTo(app, '/api/vip/award/settlement')).toEqual(asked)
})

test('an applicant is stopped at the start, applies, and is let in once approved', async ({ app }) => {
  const { page } = app
  await app.open('/pages/index', { user: 1200 })
  await reads(app, '会员申请')
  // The inner address is encoded so that its own `?` and `=` stay inside `url`. Its invite code
  // has to come out again in the submitted application.
  await app.open(`/pages/index?url=${encodeURIComponent('/pages_third/examine/index?invite_code=YX1001')}`)
  await page.getByPlaceholder('请输入您的真实姓名').fill('方圆')
  await page.getByRole('checkbox').click()
  await tap(app, '提交申请')
  await reads(app, '请填写经营方式')
  await tap(app, '实体门店')
  await tap(app, '提交申请')
  await reads(app, '审核中')
  // One entry, though submit was tapped twice: the first try, without a way of business, was
  // stopped on the page.
  expect(await sentTo(app, '/api/vip/audit/apply/submit')).toMatchObject([{ inviteCode: 'YX1001' }])

  await decide(app, '会员审核', '通过')
  await tap(app, '刷新')
  await tap(app, '进入商城')
  await page.locator('[data-route="pages/index"]').waitFor()
})

test('a member is sent to the certification, and passes it with a signed code request', async ({ app }) => {
  const { page } = app
  await app.open('/pages/member/index', { user: 1006 })
  await tap(app, '去认证')
  await page.getByPlaceholder('请输入真实姓名').fill('赵敏')
  await page.getByPlaceholder('请输入手机号码').fill('13800138006')
  await tap(app, '下一步')
  await tap(app, '获取验证码')
  await reads(app, '获取验证码成功')
  // It is read in another app, for which the phone drops this one.
  await page.reload()
  // Name and phone number are not typed again after the reload, so the page must have kept them
  // and its step.
  await page.getByPlaceholder('请输入验证码').fill('888888')
  await tap(app, '提交')
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await page.waitForURL(/name=me/)
  await app.open('/pages_sub/account/auth')
  await reads(app, '已认证成功')
})

test('each tab of the partner award lists its own members', async ({ app }) => {
  await app.open('/pages_sub/me/partner_award', { user: 'main', company: 'commission' })
  await reads(app, '阿哲')
  await app.page.getByRole('tab', { name: '间接成员' }).click()
  await reads(app, '罗小满')
  // `count()` looks once and doesn't wait. It is right here because the new tab's member has
  // already been read.
  expect(await app.page.getByText('阿哲').count()).toBe(0)
})
