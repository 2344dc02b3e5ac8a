/*
 * Drives a dealer's activity pages as a user would, from choosing shares to sharing a live. Each
 * test opens its page by address as the company's main user, goes by the texts and button names on
 * screen, and checks the outcome on the page or among the calls that the server recorded. Steps
 * wait for one another through what the page shows, so a wait that looks idle often guards the
 * step after it.
 */
import { type App, expect, test } from './app'
import {
  fill,
  lookAway,
  press,
  reads,
  sentTo,
  tap as tapText,
  toasted,
  typePassword,
  uploadTo,
} from './hands'

const dealer = { company: 'dealer', user: 'main' } as const

test('shares are chosen, and a gift is exchanged through checkout', async ({ app }) => {
  const { page } = app
  // A string matches any part of a button's name, so several can fit. The last in the document is
  // taken, as a click on an ambiguous locator would fail.
  const tap = (name: string | RegExp) => page.getByRole('button', { name }).last().click()
  await app.open('/pages_third/active/index?id=601', dealer)
  await tap('选档')
  await page.getByRole('button', { name: '增加' }).first().click()
  await lookAway(app)
  await tap('确定')
  await reads(app, '是否选定1个A档')
  await tap('确认')
  await reads(app, '档位 A')

  await tap(/礼品/)
  await tap('选择礼品')
  await tap('确定')
  await lookAway(app)
  await tap('立即兑换')
  await reads(app, '日化常规货款余额')
  await tapText(app, '提交订单')
  await typePassword(app)
  await reads(app, '您已成功下单')
  // Opening with a visitor signs in on another page first, so the app starts anew and can't show
  // 1/2 from the memory of the page before.
  await app.open('/pages_third/active/index?id=601', dealer)
  await reads(app, '1/2')
})

test('a meeting place is taken on the outer page, and counted on return', async ({ app }) => {
  const site = app.page.frameLocator('iframe')
  await app.open('/pages_third/active/index?id=601', dealer)
  await app.page.getByRole('button', { name: /会议1/ }).filter({ hasText: '2/6' }).click()
  await press(app, '报名')
  await site.getByLabel('姓名').fill('周小满')
  await site.getByText('提交报名').click()
  // Two of six places were taken and this one makes three, so three are left. Going back before
  // that shows could find the count still at 2/6.
  await site.getByText('剩余名额：3').waitFor()
  await press(app, '返回')
  await reads(app, '3/6')
})

/**
 * Leaves the dialog open with the agent found in it, so the caller's next step has to be 添加.
 */
async function findAgent(app: App) {
  const dialog = app.page.getByRole('dialog')
  await app.open('/pages_third/active/open?id=6011&aid=601', dealer)
  // Adding waits for the number of places.
  await app.page.locator('.card', { hasText: '可用名额' }).getByText('4').waitFor()
  await tapText(app, '新增开店')
  await dialog.locator('input').fill('陈掌柜')
  await app.page.keyboard.press('Enter')
  await dialog.getByText('总代理').waitFor()
}

test('a shop is opened for an agent who was found', async ({ app }) => {
  await findAgent(app)
  await press(app, '添加')
  await tapText(app, '余额支付')
  await lookAway(app)
  await tapText(app, '确认支付')
  await reads(app, '已开通')
  // Arrays have to match in length too, so this also holds the opening to a single call. Fields
  // other than the payment aren't compared.
  expect(await sentTo(app, '/api/active/shop/add')).toMatchObject([{ payment: 'balance' }])
})

test('an opening whose payment is left open is made once, and can be paid from its row', async ({ app }) => {
  await findAgent(app)
  await press(app, '添加')
  await tapText(app, '微信支付')
  await press(app, '确认支付')
  await tapText(app, '取消支付')
  await toasted(app, '支付未完成')
  await press(app, '继续支付')
  await expect.poll(() => sentTo(app, '/api/common/jumpUrl')).toHaveLength(1)
  // Read after the jump to the payment was asked for, so a second opening sent ahead of it by 继续支付
  // would be counted here.
  expect(await sentTo(app, '/api/active/shop/add')).toHaveLength(1)
})

test('a voucher needs three pictures', async ({ app }) => {
  // The count is the total after this picture, not how many to add. Only enabled buttons are
  // numbered, from zero: addPicture(2) waits for nth(1), which is there once two pictures can be
  // viewed.
  const addPicture = async (count: number) => {
    await uploadTo(app, '添加图片')
    await app.page
      .getByRole('button', { name: '查看图片', disabled: false })
      .nth(count - 1)
      .waitFor()
  }
  await app.open('/pages_third/active/voucher_add?id=6011&aid=601', dealer)
  await addPicture(1)
  await press(app, '提交')
  await toasted(app, '至少上传3张图片')
  await addPicture(2)
  await addPicture(3)
  await press(app, '提交')
  await toasted(app, '提交成功')
})

test('a meeting is filed for reimbursement with a picture of each kind', async ({ app }) => {
  const { page } = app
  await app.open('/pages_third/active/bao_list?id=601&rid=2&mid=71', dealer)
  await reads(app, '春季财富峰会')
  await press(app, '新增报销')
  await reads(app, '每类图片请上传')
  // all() takes what is there without waiting, so the text before it must have shown first, or the
  // loop could run over no grids and upload nothing.
  for (const grid of await page.locator('.upload-grid').all()) {
    // Listening starts before the click, since a chooser that opens sooner would be missed.
    const chooser = page.waitForEvent('filechooser')
    await grid.getByLabel('添加图片').click()
    await (await chooser).setFiles('public/static/image/me/avatar.png')
    await grid.getByRole('button', { name: '查看图片', disabled: false }).waitFor()
  }
  await fill(app, '备注', '飞机往返')
  await press(app, '提交')
  await page.locator('.tap', { hasText: '飞机往返' }).waitFor()
})

test('good news is saved and listed', async ({ app }) => {
  await app.open('/pages_third/active/post?id=602&make=1', dealer)
  await press(app, '制作喜报')
  await fill(app, '代理名称', '周小满')
  await fill(app, '手机号', '13900139000')
  await app.page.getByRole('button', { name: '卡位金额' }).click()
  await press(app, '确定')
  await press(app, '生成')
  await app.page.locator('.tap', { hasText: '周小满' }).waitFor()
})

test('a good-news poster is painted', async ({ app }) => {
  await app.open('/pages_third/active/postShow?kcid=601', dealer)
  const poster = app.page.getByAltText('喜报')
  // An image that hasn't loaded has a natural width of 0, hence the polling. The 630 are the
  // picture's own pixels, whatever size the page shows it at.
  await expect.poll(() => poster.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBe(630)
})

test('the share dialog of an outside live copies only by its button', async ({ app }) => {
  await app.openGallery('vPostshare', dealer)
  await tapText(app, 'an outside live')
  await reads(app, '分享直播')
  await app.page.keyboard.press('Escape')
  await app.page.getByText('分享直播').waitFor({ state: 'hidden' })
  // The phone's script empties this list at each pointerdown, and Escape is none. So a toast from
  // opening the dialog or from closing it would still be here.
  expect(await app.page.evaluate('toasts')).toEqual([])
  await tapText(app, 'an outside live')
  await tapText(app, '复制链接')
  await toasted(app, '复制')
})
