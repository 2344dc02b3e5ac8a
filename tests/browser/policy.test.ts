import { expect, test } from './app'
import { reads, tap as tapText, typePassword } from './hands'

const dealer = { company: 'dealer', user: 'main' } as const

test('shares are chosen, and a gift is exchanged through checkout', async ({ app }) => {
  const { page } = app
  const tap = (name: string | RegExp) => page.getByRole('button', { name }).last().click()
  await app.open('/pages_third/active/index?id=601', dealer)
  await tap('选档')
  await page.getByRole('button', { name: '增加' }).first().click()
  await tap('确定')
  await reads(app, '是否选定1个A档')
  await tap('确认')
  await reads(app, '档位 A')

  await tap(/礼品/)
  await tap('选择礼品')
  await tap('确定')
  await tap('立即兑换')
  await reads(app, '日化常规货款余额')
  await tapText(app, '提交订单')
  await typePassword(app)
  await reads(app, '您已成功下单')
  await app.open('/pages_third/active/index?id=601', dealer)
  await reads(app, '1/2')
})

test('a shop is opened for an agent who was found', async ({ app }) => {
  await app.open('/pages_third/active/open?id=6011&aid=601', dealer)
  await reads(app, '暂无开店记录')
  await tapText(app, '添加开店')
  const dialog = app.page.getByRole('dialog')
  await dialog.locator('input').fill('陈掌柜')
  await app.page.keyboard.press('Enter')
  await dialog.getByText('总代理').waitFor()
  await dialog.getByRole('button', { name: '添加' }).click()
  await tapText(app, '余额支付')
  await tapText(app, '确认支付')
  await reads(app, '已开通')
})

test('a good-news poster is painted', async ({ app }) => {
  await app.open('/pages_third/active/postShow?kcid=601', dealer)
  const poster = app.page.getByAltText('喜报')
  await expect.poll(() => poster.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBe(630)
})

test('the share dialog of an outside live copies only by its button', async ({ app }) => {
  await app.openGallery('vPostshare', dealer)
  await tapText(app, 'an outside live')
  await reads(app, '分享直播')
  await app.page.keyboard.press('Escape')
  await app.page.getByText('分享直播').waitFor({ state: 'hidden' })
  expect(await app.page.getByText(/已复制|复制失败/).count()).toBe(0)
  await tapText(app, 'an outside live')
  await tapText(app, '复制链接')
  await app.page.getByText(/已复制|复制失败/).waitFor()
})
