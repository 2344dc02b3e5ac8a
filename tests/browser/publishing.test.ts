/*
 * Writes community notes the way a person does, with pictures, a video, tags and goods, and
 * follows them into the feed or the note's own page. Each test builds up one draft step by step,
 * so the counts of tags and pictures depend on the steps before. Reloads, cancelled choosers and a
 * refusal come in between, and what survived is read from the screen and finally from the request
 * that published the note.
 */
import { expect, test } from './app'
import { fill, press, reads, sentTo, swipe, tap, toasted, uploadTo } from './hands'

test('a note with pictures, tags and goods outlasts a reload and a refusal, and reaches the feed', async ({
  app,
}) => {
  const { page } = app
  // Slides out of sight are inert, so only the tags of the picture on show are counted.
  const tags = page.locator('.slide:not([inert]) .note-tag')
  const rows = page.locator('button.goods')
  await app.open('/pages/community/index', { user: 'main' })
  await tap(app, '好物开箱')
  await press(app, '发表')
  // This title gets the note refused after the reload, until another one replaces it.
  await fill(app, '标题', '加微信看开箱')
  await press(app, '发表笔记')
  await reads(app, '请选择图片或视频')

  // The first picture stays bare. The goods and the tag that follow go on the second.
  await uploadTo(app, '添加照片')
  await reads(app, '给图片加上标签或商品吧')
  await press(app, '完成')
  await uploadTo(app, '添加照片')
  await reads(app, '2/2')
  await press(app, '商品')
  for (const at of [0, 1]) await rows.nth(at).click()
  await press(app, '完成')
  await expect.poll(() => tags.count()).toBe(2)
  await press(app, '商品')
  await reads(app, '已选 2/20')
  await press(app, '取消')
  // The chooser has to be gone before the mouse can take hold of a tag on the picture.
  await rows.first().waitFor({ state: 'detached' })

  // Dragged to the upper right, the tag is dropped in the delete corner, which leaves one of two.
  // The move goes in steps so that the page sees a drag and not a single jump.
  await tags.last().hover({ position: { x: 40, y: 8 } })
  await page.mouse.down()
  await page.mouse.move(370, 50, { steps: 5 })
  await page.mouse.up()
  await expect.poll(() => tags.count()).toBe(1)
  await press(app, '标签')
  await fill(app, '标签', '闭眼入')
  await press(app, '提交')
  await expect.poll(() => tags.count()).toBe(2)
  await press(app, '完成')
  // Removes the bare picture. The one left carries a goods and a custom tag, which the request at
  // the end must show.
  await page.getByLabel('删除图片').first().click()
  await page.getByRole('button', { name: '# 参与话题' }).click()
  await tap(app, '# 开箱日记')
  await page.getByRole('button', { name: '# 参与话题 开箱日记' }).waitFor()

  await page.reload()
  await page.getByLabel('查看图片').click()
  await expect.poll(() => tags.count()).toBe(2)
  await press(app, '完成')
  await press(app, '发表笔记')
  await press(app, '确定')
  await toasted(app, '内容不符合社区规则，请重新编辑')
  // Only the title is typed again, so the rest of the note has to outlast the refusal.
  await fill(app, '标题', '我的第一次开箱')
  await press(app, '发表笔记')
  await press(app, '确定')
  await reads(app, '查看笔记')
  await press(app, '返回')
  await reads(app, '我的第一次开箱')
  // The last request is the one that counts, as the refused title was tried before it.
  expect((await sentTo(app, '/api/moment/pub/zone/image')).at(-1)).toMatchObject({
    tabId: 2,
    topicId: 802,
    image: [{ tag: [{ type: 'goods' }, { type: 'custom', title: '闭眼入' }] }],
  })
  // Once the note is out, no key of its draft may stay behind in the browser's storage.
  const keys = await page.evaluate(() => Object.keys(localStorage))
  expect(keys.filter((key) => /:(dy_|c_|topic)/.test(key))).toEqual([])
})

test('a video note keeps its goods through a chooser that is cancelled after a reload, and a reload of its own', async ({
  app,
}) => {
  const { page } = app
  await app.open('/pages_sub/community/add', { user: 'main' })
  await fill(app, '标题', '六秒看完')
  await uploadTo(app, '添加视频', 'server/clip.webm')
  await page.locator('.play-mark').waitFor()
  await page.getByLabel('查看图片').click()
  await page.locator('.video-preview video').waitFor()
  await press(app, '关闭')
  await press(app, '商品')
  await page.locator('button.goods').first().click()
  await press(app, '完成')
  await page.locator('button.goods').first().waitFor({ state: 'detached' })
  // Opened again, the chooser must know the goods already taken. The reload then strikes while it
  // is open, and cancelling must still lead back to a form that holds them.
  await press(app, '商品')
  await reads(app, '已选 1/')
  // The phone has dropped the app.
  await page.reload()
  await reads(app, '已选 1/')
  await press(app, '取消')
  await page.locator('button.goods').first().waitFor({ state: 'detached' })

  await page.reload()
  await reads(app, '添加商品')
  await press(app, '发表笔记')
  await press(app, '确定')
  await press(app, '查看笔记')
  await page.locator('[data-route="pages_sub/community/detail_video"]').getByText('六秒看完').waitFor()
  expect(await sentTo(app, '/api/moment/pub/zone/video')).toMatchObject([{ goods: [{}] }])
})

test('a finger turns pictures and moves tags; the feed shows the note in its category on return', async ({
  app,
}) => {
  const { page } = app
  const tags = page.locator('.slide:not([inert]) .note-tag')
  const topOf = (at: number) => tags.nth(at).evaluate((tag) => (tag as HTMLElement).offsetTop)
  await app.open('/pages/community/index', { user: 'main' })
  await reads(app, '好物开箱')
  await press(app, '发表')
  await fill(app, '标题', '两张图的笔记')
  await page.getByRole('button', { name: '# 笔记分类' }).click()
  await press(app, '确定')
  await uploadTo(app, '添加照片')
  await press(app, '完成')
  await uploadTo(app, '添加照片')
  await reads(app, '2/2')
  // A swipe to the right goes back from the second picture to the first, which then takes all nine
  // goods.
  await swipe(page.locator('.v-carousel').last(), 160)
  await reads(app, '1/2')
  await press(app, '商品')
  await page.locator('button.goods').nth(7).scrollIntoViewIfNeeded()
  for (let at = 0; at < 9; at++) await page.locator('button.goods').nth(at).click()
  await press(app, '完成')
  await expect.poll(() => tags.count()).toBe(9)

  // The last lies in the delete corner from the start.
  const top = await topOf(8)
  // The drag starts at the tag's dot. The locator is looked up anew each time, so after a deletion
  // it would mean another tag.
  const drag = (right: number, down: number) => swipe(tags.last(), right, down, tags.last().locator('.dot'))
  await drag(-200, 8)
  await drag(0, 240)
  // The two drags went down 8 and 240, together 248. The counter still reads 1/2, so moving a tag
  // does not turn the picture.
  await expect.poll(() => topOf(8)).toBe(top + 248)
  await reads(app, '1/2')
  // Sideways the drags add up to -200 + 240 = 40, and downwards to 248 - 270 = -22, so the tag
  // ends above and to the right of its start, in the delete corner.
  await drag(240, -270)
  await expect.poll(() => tags.count()).toBe(8)
  await press(app, '完成')
  await press(app, '发表笔记')
  await press(app, '确定')
  await reads(app, '查看笔记')
  await press(app, '返回')
  await page.locator('.note-columns').getByText('两张图的笔记').waitFor()
  expect(await sentTo(app, '/api/moment/pub/zone/image')).toMatchObject([
    { tabId: 2, image: [{ tag: { length: 8 } }, { tag: [] }] },
  ])
})
