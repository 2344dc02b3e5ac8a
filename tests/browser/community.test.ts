/*
 * Browser runs over the community: its list of notes, a note's page with comments, a video note,
 * the author's page and the making of a topic. Most runs change something on one page and then
 * look for the effect on the page behind it or in the requests that `sentTo` gives back. The
 * counts and names expected depend on the user and company given to `app.open`, so changing the
 * visitor means changing them too.
 */
import { expect, test } from './app'
import { fill, press, reads, sentTo, tap, toasted } from './hands'

test('a broken cover hides no batch; likes and a removal on a note’s page are seen behind it', async ({
  app,
}) => {
  const { page } = app
  const cards = page.locator('[data-route="pages/community/index"] .flow-item')
  // The route has to be set before the app opens, or the first covers would load. The eight cards
  // must appear although these pictures fail.
  await page.route(/\/media\/tall\//, (route) => route.abort())
  await app.open('/pages/community/index', { user: 'main' })
  await expect.poll(() => cards.count()).toBe(8)

  await cards.filter({ hasText: '326' }).getByLabel('点赞').click()
  await cards.filter({ hasText: '327' }).locator('h3').click()
  // The like given in the list is already pressed here, so this click takes it back and 327 falls
  // to 326.
  await page.getByRole('button', { name: '点赞笔记 327', pressed: true }).click()
  await page.getByRole('button', { name: '点赞笔记 326', pressed: false }).waitFor()
  await page.goBack()
  await cards.filter({ hasText: '326' }).waitFor()
  const own = cards.filter({ hasText: '送朋友被夸了' })
  await own.getByLabel('点赞').click()
  await toasted(app, '笔记正在审核中～,暂不支持点赞。')
  // Action '0' is the like and '1' its withdrawal. The list is compared whole, so the refused like
  // of the own note must not have been sent.
  expect(await sentTo(app, '/api/moment/liked')).toEqual([
    { relateId: '902', relateType: 'moment', action: '0' },
    { relateId: '902', relateType: 'moment', action: '1' },
  ])

  await own.locator('h3').click()
  await press(app, '删除')
  expect(await page.getByText('分享', { exact: true }).count()).toBe(0)
  await press(app, '确定')
  await page.locator('[data-route="pages_sub/community/detail_image"]').waitFor({ state: 'detached' })
  // The card has to vanish from the list that was open behind the note, without a reload.
  await own.waitFor({ state: 'detached' })
  await app.open('/pages_sub/community/detail?id=1&t=image')
  await reads(app, '找不到你想看的笔记……')
})

test('the search bar gives way to an icon below the top, and is back with another tab', async ({ app }) => {
  const { page } = app
  const bar = page.locator('.community .search')
  await app.open('/pages/community/index', { company: 'live' })
  await expect.poll(() => page.locator('.flow-item').count()).toBe(8)
  await page.evaluate(`document.querySelector('.page-scroller').scrollTop = 400`)
  await bar.waitFor({ state: 'hidden' })
  await page.locator('.tab-row').getByLabel('搜索笔记').waitFor()
  // Taking another tab brings the bar back, with no scrolling up by the test.
  await tap(app, '生活日常')
  await bar.waitFor()
})

test('comments are paged, and a reply to a reply lands under its comment after the list has shifted', async ({
  app,
}) => {
  const { page } = app
  const comments = page.locator('.comment')
  // Locators are looked up anew at each use, so this one finds the thread by its comment's text
  // even after the comment has moved to another place in the list.
  const thread = comments.filter({ hasText: '被种草了' }).locator('.reply')
  await app.open('/pages_sub/community/detail?id=901&t=image&c=recommendZone', { user: 'main' })
  // One comment shows at first and each press adds up to five: 1, 6, 11, and then the last one
  // makes 12.
  for (const count of [1, 6, 11]) {
    await expect.poll(() => comments.count()).toBe(count)
    await press(app, '展开更多评论')
  }
  await expect.poll(() => comments.count()).toBe(12)
  await press(app, '展开更多回复')
  await expect.poll(() => thread.count()).toBe(7)

  // The reply is given up for a new comment, which pushes the thread down.
  await thread.getByText('：第二天就到了').click()
  await reads(app, '回复评论给：')
  await page.keyboard.press('Escape')
  // The reply must be given up before the next step, or the text would go to the person just
  // chosen.
  await page.getByText('回复评论给：').waitFor({ state: 'hidden' })
  await tap(app, '说点什么吧～')
  await press(app, '发布')
  await toasted(app, '请先输入评论哦~')
  await fill(app, '评论', '真不错')
  await press(app, '发布')
  await reads(app, '(共 13 条评论)')
  await expect.poll(() => thread.count()).toBe(8)
  // The new comment now stands first and must have no replies: the thread moves with its comment
  // and doesn't stay at the old place.
  expect(await comments.first().locator('.reply').count()).toBe(0)

  await thread.getByText('：眼光不错～').click()
  await fill(app, '评论', '违禁的话')
  await press(app, '发布')
  await toasted(app, '内容含有违规信息')
  // The form survives the refusal with its target, so the text is replaced without choosing the
  // reply again.
  await fill(app, '评论', '谢谢夸奖')
  await press(app, '发布')
  await thread.filter({ hasText: '回复 @孙立：谢谢夸奖' }).waitFor()
  // The last request is taken because the refused text may have been sent as well. It must name
  // both the comment that holds the thread and the user whose reply is answered.
  expect((await sentTo(app, '/api/comment/reply/save')).at(-1)).toMatchObject({
    id: '90100',
    replyUserId: '1007',
  })
})

test('a video plays, is commented on, pauses under its author’s page, and the author is followed', async ({
  app,
}) => {
  const { page } = app
  // Gives `undefined` while there is no video, which matches neither `true` nor `false`, so the
  // polls also wait for the video to appear.
  const isPaused = () => page.evaluate(`document.querySelector('video')?.paused`)
  await app.open('/pages/community/index', { user: 'main' })
  await tap(app, '开箱，比想象的还好')
  await expect.poll(isPaused).toBe(false)
  // The first click pauses the video and the second lets it go on.
  for (const paused of [true, false]) {
    await page.locator('.note-video').click({ position: { x: 180, y: 80 } })
    await expect.poll(isPaused).toBe(paused)
  }

  await app.page.getByLabel('查看评论').last().click()
  await tap(app, '被种草了')
  await page.getByPlaceholder('回复评论给：新朋友小雅').fill(' 我也是 ')
  await press(app, '发布')
  // The words follow the colon directly, so the space typed before them has been trimmed.
  await reads(app, '：我也是')
  await page.getByPlaceholder('发表点评论吧~').waitFor()
  await page.keyboard.press('Escape')

  await page.locator('.note-author .writer').click()
  const head = page.locator('.homepage-head')
  await head.getByText('+关注').click()
  // The video is still in the document under the author's page, which is why its state can be read
  // from here.
  await expect.poll(isPaused).toBe(true)
  await head.getByText('4 粉丝').waitFor()
  await head.getByText('已关注').click()
  await head.getByText('3 粉丝').waitFor()
  await head.getByText('+关注').click()
  await head.getByText('4 粉丝').waitFor()
  await page.goBack()
  // The follow count went 3, 4, 3, 4, so the author ends up followed, and the note's page behind
  // has to know it.
  await page.locator('.note-author').getByText('已关注').waitFor()
})

test('a topic that is too long is refused, and a new one is kept for the note', async ({ app }) => {
  const { page } = app
  await app.open('/pages_sub/community/topic', { user: 'main' })
  await page.getByRole('searchbox').fill('长'.repeat(16))
  await tap(app, '创建话题')
  await toasted(app, '话题字数不能超过15个字')
  await page.getByRole('searchbox').fill('长'.repeat(15))
  await tap(app, '创建话题')
  await toasted(app, '创建成功')
  // Sixteen characters are one too many and fifteen just fit. The single request shows that the
  // refused name never left the page.
  expect(await sentTo(app, '/api/moment/topic/create')).toHaveLength(1)
  await expect.poll(() => page.evaluate('JSON.stringify(localStorage)')).toContain('长'.repeat(15))
})

test('a tap on a picture of a note shows it whole, also where a tag lies on it', async ({ app }) => {
  const { page } = app
  await app.open('/pages_sub/community/detail_image?id=901&t=image&c=recommendZone', { user: 'main' })
  const { x, y } = (await page.locator('.note-tag').first().boundingBox()) ?? { x: 0, y: 0 }
  // The point lies 20 pixels right of and 10 below the tag's corner, thus on the tag and not
  // beside it.
  await page.touchscreen.tap(x + 20, y + 10)
  await page.getByRole('dialog', { name: '查看图片' }).waitFor()
})
