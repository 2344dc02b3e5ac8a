/*
 * Covers two ways to a store: switching to one near a chosen address, and applying for a new one
 * at a place picked on the map. Both pick the place on a second page, and wait until that page is
 * detached before they read the choice on the page beneath.
 */
import { expect, test } from './app'
import { fill, press, reads, sentTo } from './hands'

test('a buyer chooses an address and switches to a store near it', async ({ app }) => {
  const { page } = app
  await app.logIn('main', 'admin')
  await app.open('/pages/shop/index')
  await reads(app, '定位失败')

  await press(app, '选择地址')
  await page.getByText('林建国').click()
  await page.locator('[data-route="pages_third/shop/choose_address"]').waitFor({ state: 'detached' })
  await reads(app, '远山办公（绍兴店）')
  expect(await page.getByText('进入门店').count()).toBe(1)

  await press(app, '进入门店')
  await page.locator('[data-route="pages/index"]').waitFor()
  await expect.poll(() => sentTo(app, '/api/shop/switch')).toEqual([{ shopId: 5023 }])
  // The home page must load again for the new store. Here the id is text, while the switch above
  // sent it as a number.
  await expect.poll(async () => (await sentTo(app, '/api/home/conf')).at(-1)?.shop_id).toBe('5023')

  await page.locator('#J_menu').getByText('我的').click()
  // The place to tap lies over the entry's name.
  await page.locator('.element:has-text("切换门店") + .area').click()
  await page.getByRole('listitem').filter({ hasText: '绍兴店' }).getByText('当前门店').waitFor()
})

test('a store is applied for at a place found by dragging the map', async ({ app }) => {
  const { page } = app
  await app.logIn('main', 'admin')
  await app.open('/pages_third/shop/add')
  await fill(app, '门店名称', '东单店')

  await press(app, '门店地址 请选择')
  await reads(app, '和平广场')
  const map = page.getByRole('img', { name: '地图' })
  await map.hover()
  await page.mouse.down()
  // Split into five moves, so that the map sees a drag with a path instead of one leap.
  await page.mouse.move(20, 120, { steps: 5 })
  await page.mouse.up()
  // One search for the whole drag, not one for each move.
  await expect.poll(() => sentTo(app, '/api/amap/search/around')).toHaveLength(1)
  // The old results must be gone first, or the tap could hit one that is about to be replaced.
  await page.getByText('和平公寓').waitFor({ state: 'detached' })
  await page.getByText('和平大厦').click()
  await page.locator('[data-route="pages_third/shop/address"]').waitFor({ state: 'detached' })
  await reads(app, '北京市东城区和平大厦')

  await press(app, '门店类型 请选择')
  await press(app, '确定')
  await page.getByRole('dialog').waitFor({ state: 'hidden' })
  const typed = { 详细地址: '一层', 门店面积: '86.5', 租金: '9000', 其他经营: '花店', 周边品牌: '青禾' }
  for (const [name, text] of Object.entries(typed)) await fill(app, name, text)
  const choose = async (name: string, file: string) => {
    const field = page.getByRole('group', { name })
    // The wait starts before the click, as the event could otherwise be missed.
    const chooser = page.waitForEvent('filechooser')
    await field.getByRole('button').click()
    await (await chooser).setFiles(file)
    await field.getByLabel('删除图片').waitFor()
  }
  for (const name of ['内部', '外部', '周景']) await choose(name, 'public/static/image/me/avatar.png')
  await choose('视频', 'server/clip.webm')
  await page.getByRole('group', { name: '视频' }).locator('img').waitFor()
  await press(app, '提交申请')
  await reads(app, '审核中')
  // The typed 一层 is joined to the picked place, and 86.5 and 9000 were typed as text but arrive as
  // numbers.
  expect(await sentTo(app, '/api/shopApply/add')).toMatchObject([
    { shopName: '东单店', shopType: 'street', addressDetail: '和平大厦一层', area: 86.5, rent: 9000 },
  ])
})
