/*
 * Walks through questions and answers: reading and liking, then writing, finding and deleting
 * one's own. The first test moves back and forth between the list, a question and the person's own
 * pages, so each part starts on the page the last one left. The second follows a draft through a
 * reload and a refusal. The requests sent show how the answers were paged and what was published.
 */
import { expect, test } from './app'
import { fill, press, reads, sentTo, tap, toasted, uploadTo } from './hands'

test('answers are paged and liked; an own one is written, seen and deleted', async ({ app }) => {
  const { page } = app
  const answers = page.locator('.answer')
  await app.open('/pages_sub/explore/index', { user: 'main' })
  await page.locator('.question-card').first().click()
  await press(app, '展开图片')
  await reads(app, '1/')
  // Each try scrolls once more, until all twelve answers have been loaded.
  await expect
    .poll(async () => {
      await page.mouse.wheel(0, 2000)
      return answers.count()
    })
    .toBe(12)
  // Two requests bring the answers from 5 and from 10 on; the first five did not come by this
  // address.
  expect(await sentTo(app, '/api/moment/react/list')).toMatchObject([
    { startIndex: '5' },
    { startIndex: '10' },
  ])
  await answers.last().getByLabel('点赞').click()
  await answers.last().getByText('49').waitFor()

  await press(app, '去回答')
  await press(app, '发表')
  await reads(app, '请填写回答')
  await fill(app, '回答', '送过，长辈很喜欢')
  await press(app, '发表')
  await press(app, '确定')
  await page.locator('[data-route$="/success"]').waitFor()
  await press(app, '返回')
  // The own answer makes thirteen of the twelve and stands first.
  await reads(app, '回答（13）')
  await answers.first().getByText('送过，长辈很喜欢').waitFor()

  await page.goBack()
  await press(app, '我的问答')
  await tap(app, '我的回答')
  const own = page.locator('article.card').filter({ hasText: '送过，长辈很喜欢' })
  await own.getByText('删除').click()
  await press(app, '确定')
  await own.waitFor({ state: 'detached' })

  await page.goBack()
  await press(app, '提问')
  await fill(app, '标题', '刚刚问的问题')
  await press(app, '发表')
  await press(app, '确定')
  await page.locator('[data-route$="/success"]').waitFor()
  await press(app, '返回')
  await page.locator('.question-card').first().getByText('刚刚问的问题').waitFor()
})

test('a question keeps its draft through a reload, and is published into the tab of the feed', async ({
  app,
}) => {
  const { page } = app
  await app.open('/pages_sub/explore/index?current=2', { user: 'main' })
  await page.locator('.question-card').first().waitFor()
  await press(app, '提问')
  await fill(app, '标题', '能不能加微信问？')
  await uploadTo(app, '添加照片')
  // The button is enabled before the reload, so that the draft has its picture by then.
  await page.getByRole('button', { name: '查看图片', disabled: false }).waitFor()
  await page.reload()
  await press(app, '发表')
  await press(app, '确定')
  await toasted(app, '内容不符合社区规则，请重新编辑')
  await fill(app, '标题', '这个怎么用？')
  await press(app, '发表')
  await press(app, '确定')
  await page.locator('[data-route$="/success"]').waitFor()
  await press(app, '我的问答')
  await reads(app, '这个怎么用？')
  // Only the title was typed again, so the picture in this request has come through both the
  // reload and the refusal.
  expect((await sentTo(app, '/api/moment/pub/question')).at(-1)).toMatchObject({ tabId: 13, image: [{}] })
})
