/*
 * Two runs through the content pages. The first lets a trial video reach its limit, buys the
 * course and goes back down the open pages to the same video, which must then play past that
 * limit. The second likes and comments on an article and checks that the list behind it shows the
 * same count.
 */
import { expect, test } from './app'
import { chooseWay } from './buying'
import { press, reads, sentTo, tap, toasted, typePassword } from './hands'

test("a course's trial ends, the course is bought and plays on", async ({ app }) => {
  const { page } = app
  const video = page.locator('.course-media video')
  const position = () => video.evaluate((one: HTMLVideoElement) => one.currentTime)
  // The sound is muted because browsers may refuse to start an audible video by script. A pause
  // that cuts `play()` short rejects its promise, hence the empty `catch`.
  const playFrom = (seconds: number) =>
    video.evaluate((one: HTMLVideoElement, from) => {
      Object.assign(one, { muted: true, currentTime: from })
      one.play().catch(() => {})
    }, seconds)

  await app.open('/pages_sub/dynamics/article_detail?id=101130', { user: 1004 })
  await page.waitForFunction(() => document.querySelector('video')?.readyState)
  await playFrom(4)
  await reads(app, '可试看5秒，购买视频可看完整版')
  await reads(app, '立即购买')
  // Second 15 lies beyond the trial of 5 seconds, so the position has to fall back to 5.
  await playFrom(15)
  await expect.poll(position).toBe(5)

  await tap(app, '立即购买')
  await page.locator('[data-route="pages/goods/detail"] button', { hasText: /立即购买|自购/ }).click()
  await page.getByRole('dialog').getByRole('button', { name: '立即下单' }).click()
  await tap(app, '提交订单')
  await chooseWay(app, '余额支付')
  await tap(app, '立即支付')
  await typePassword(app)
  await reads(app, '下单成功')
  await page.goBack()
  // Waiting for the goods page between the two steps back keeps the second from overtaking the
  // first.
  await page.locator('[data-route="pages/goods/detail"]').waitFor()
  await page.goBack()
  await video.waitFor()

  await page.locator('.trial').waitFor({ state: 'detached' })
  await playFrom(await position())
  // From second 5, a position above 6.5 is out of the trial's reach.
  await expect.poll(position).toBeGreaterThan(6.5)
  await expect.poll(() => sentTo(app, '/api/moment/college/read')).toHaveLength(1)
})

test('an article is reached through the hub, liked and commented on', async ({ app }) => {
  const { page } = app
  await app.open('/pages/home/page?uri=page_401', { company: 'commission', user: 'main' })
  // Each try scrolls a further 2000 pixels, until the tab exists.
  await expect
    .poll(async () => {
      await page.mouse.move(180, 400)
      await page.mouse.wheel(0, 2000)
      return page.getByRole('tab', { name: '学院' }).count()
    })
    .toBe(1)
  await page.getByRole('tab', { name: '学院' }).click()
  await reads(app, '开店第一周')
  await page.getByText('开店第一周').click()
  await page.locator('.bottom-bar').getByRole('button', { name: '点赞' }).click()
  await page.locator('.bottom-bar').getByText('429').waitFor()
  await page.goBack()
  await page.locator('.entry').getByRole('button', { name: '点赞 429', pressed: true }).waitFor()
  await page.locator('.entry').getByText('开店第一周').click()

  await tap(app, '说点什么吧～')
  await press(app, '发布')
  await toasted(app, '请先输入评论哦~')
  await page.getByPlaceholder('请输入评论').fill('学到了')
  await page.getByRole('button', { name: '发布' }).dblclick()
  await reads(app, '(共 4 条评论)')
  // One entry shows that neither the empty comment nor the second click was sent.
  expect(await sentTo(app, '/api/moment2/content/comment/create')).toMatchObject([{ text_body: '学到了' }])
})
