/*
 * Takes users in a browser through the live pages: from the list and its search to a preview,
 * through the purchase of a ticket, and through lives that open in outside apps. The tests open an
 * address under a company and a user, then find their way by the visible Chinese texts, so a
 * changed label stops them. What the screen can't prove is read from the address or from the
 * requests that sentTo returns.
 */
import { expect, test } from './app'
import { chooseWay } from './buying'
import { press, reads, sentTo, tap, typePassword } from './hands'
import { logInByCode } from './loggingIn'

test('the live company leads a newcomer through the login to its lives, previews and playbacks', async ({
  app,
}) => {
  const { page } = app
  await app.open(undefined, { company: 'live' })
  await logInByCode(page)
  await page.getByRole('heading', { name: '星浪直播' }).waitFor()
  await reads(app, '正在直播')

  await page.getByPlaceholder('搜索直播').fill('工厂')
  await page.keyboard.press('Enter')
  await reads(app, '没有找到相关内容')
  await tap(app, '工厂溯源之旅')
  await press(app, '关注主播')
  await press(app, '开播提醒')
  await reads(app, '已订阅提醒')
  await press(app, '返回')
  await reads(app, '已关注')
  await page.getByRole('tab', { name: '关注' }).click()
  await page.locator('.tile', { hasText: '工厂溯源之旅' }).waitFor()
})

test('a visitor on a shared preview is led to the login, and back to it', async ({ app }) => {
  await app.open('/pages_sub/live/notice?id=5', { user: 'none' })
  await press(app, '关注主播')
  await press(app, '去登录')
  await logInByCode(app.page)
  await app.page.waitForURL('**/live/notice?id=5')
  await press(app, '关注主播')
  await reads(app, '开播提醒')
})

test('a paid live holds its viewer on the preview until the ticket is bought', async ({ app }) => {
  const { page } = app
  await app.open('/pages_sub/live/notice?id=2', { company: 'live', user: 'main' })
  await page.getByRole('timer').waitFor()
  // 26 × 3,600,000 ms makes 26 hours. The timer is awaited first, so that the page already shows
  // it when the time is moved on.
  await app.passTime(26 * 3_600_000)
  await press(app, '购票观看')
  await page.locator('button', { hasText: /立即购买|自购/ }).click()
  await page.getByRole('dialog').getByRole('button', { name: '立即下单' }).click()
  await tap(app, '提交订单')
  await chooseWay(app, '余额支付')
  await tap(app, '立即支付')
  await typePassword(app)
  await press(app, '返回直播间')
  await reads(app, '您已购票')
  await press(app, '前往')
  await page.waitForURL('**/live/user?id=6004')
})

test("an outside live's code is the sharer's on the landing page and the user's own on the list", async ({
  app,
}) => {
  // The wait starts before the page opens, as an answer that came earlier would be missed; its
  // result is read only afterwards.
  const profile = app.page.waitForResponse(/user\/profile/).then((answer) => answer.json())
  await app.open('/pages_third/kuai/list', { company: 'commission', user: 4004 })
  const sharer = (await profile).data.info.invite_code
  await tap(app, '品牌官方号：')
  await reads(app, '复制口令，再打开抖音APP~')

  await app.open(`/pages_third/kuai/index?id=1&invite_code=${sharer}`, { user: 'main' })
  await press(app, '去看直播')
  await press(app, '点击复制口令')
  await press(app, '分享赚钱')
  await tap(app, '老铁福利场')
  await reads(app, '复制口令，再打开快手APP~')
  // An expected array must match in length too, so exactly two requests were sent, both with the
  // sharer's code.
  expect(await sentTo(app, '/api/douyin/password')).toMatchObject([
    { inviteCode: sharer },
    { inviteCode: sharer },
  ])
  expect((await sentTo(app, '/api/kwai/liveLink/get'))[0]?.inviteCode).not.toBe(sharer)
})
