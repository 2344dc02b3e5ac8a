/*
 * Follows those who run live rooms: preparing a live or a preview, muting watchers, handling
 * playbacks and filling the shelf of a running room. The tests act as the main account or as an
 * owner, and in the last case as a visitor who is not signed in. Several set a fault for one
 * endpoint first and lift it later, to see that a failed load or a refused change leaves the page
 * in a state from which it can go on. What was chosen is checked in the request that finally goes
 * out.
 */
import { expect, test } from './app'
import { fill, press, reads, sentTo, tap, toasted, uploadTo } from './hands'

const main = { company: 'live', user: 'main' } as const
const owner = { company: 'live', user: 6004 } as const

test('a live starts with goods from both ways, a coupon and an outside encoder', async ({ app }) => {
  const { page } = app
  // Matches the last box of that name, since the same goods may also be listed on a page further
  // down the stack.
  const tick = (name: RegExp) => page.getByRole('checkbox', { name }).last().click()
  await app.open('/pages_sub/live/start_play?type=1', main)
  await fill(app, '直播间名称', '今晚上新')
  await uploadTo(app, '选封面')
  // The cover counts as uploaded once its picture comes from the server's media path.
  await page.locator('.cover img[src*="/media/file/"]').waitFor()
  await press(app, '自定义')
  await tick(/氨基酸洁面乳/)
  await tick(/植萃卸妆油/)
  await press(app, '确定')
  await press(app, '品牌推荐')
  // The second way starts from the choice of the first. There the cleanser is unticked and the
  // mask ticked, so two goods remain: the oil from the first way and the mask from the second.
  await reads(app, '已选择2件')
  await tick(/氨基酸洁面乳/)
  await tick(/玻尿酸补水面膜/)
  await press(app, '关闭')
  // The page shows again after this, and must not take the unticked goods back.
  await tap(app, '添加优惠券')
  await tick(/周末随心购/)
  await press(app, '确定')
  await tick(/开启Obs/)
  await press(app, '开始视频直播')
  await press(app, '开播')
  await page.waitForURL(/live\/index/)
  // `toMatchObject` compares arrays with their length, so a third goods, or the cleanser coming
  // back, would fail.
  expect(await sentTo(app, '/api/live/create')).toMatchObject([
    { roomGoods: [{ goodsId: 60114 }, { goodsId: 60001 }], couponIds: ['602'], openObs: 1 },
  ])
})

test('a preview that has not loaded cannot be saved; one that has keeps its goods and coupons', async ({
  app,
}) => {
  // Set before opening, so that the very first load is refused.
  await app.setFaults({ path: '/api/live/preacquaint/detail', kind: 'refuse' })
  await app.open('/pages_sub/live/start_play?type=2&id=4', main)
  await reads(app, '重新加载')
  // Saving an empty form would overwrite the stored preview, hence no button until the data is
  // there.
  expect(await app.page.getByRole('button', { name: '保存' }).count()).toBe(0)
  // Without an argument the fault is lifted.
  await app.setFaults()
  await tap(app, '重新加载')
  await tap(app, '开播时间')
  await press(app, '确定')
  await press(app, '保存')
  await toasted(app, '修改成功')
  const [sent] = await sentTo(app, '/api/live/preacquaint/update')
  // The goods and coupons were not touched here, so they must come from the loaded preview. For
  // the goods their number, 6, is enough.
  expect(sent).toMatchObject({ id: 4, couponIds: [601, 602, 604, 606], preGoods: { length: 6 } })
  // The picked time goes out with its seconds set to 00.
  expect(sent?.liveTime).toMatch(/ \d\d:00$/)
})

test("a watcher is muted, and the room's switch shows what the server holds", async ({ app }) => {
  const all = app.page.getByRole('switch')
  await app.open('/pages_sub/live/mute_list?liveId=1&roomId=60040', owner)
  await press(app, '禁言')
  await toasted(app, '禁言成功')
  await app.page.getByRole('tab', { name: '已禁言' }).click()
  await expect.poll(() => app.page.getByText('解除禁言').count()).toBe(2)

  // The server refuses the change, so the switch has to stay off although it was clicked and
  // confirmed. After the fault is lifted the same steps turn it on.
  await app.setFaults({ path: '/api/live/config/update', kind: 'refuse' })
  await all.click()
  await press(app, '确认')
  await toasted(app, '系统繁忙')
  expect(await all.isChecked()).toBe(false)
  await app.setFaults()
  await all.click()
  await press(app, '确认')
  await expect.poll(() => all.isChecked()).toBe(true)
})

test('a playback goes on the shelf and shows its data', async ({ app }) => {
  await app.open('/pages_sub/live/playback', main)
  await press(app, '管理')
  await press(app, '立即上架')
  await toasted(app, '上架成功')
  await app.page.getByRole('tab', { name: '已上架' }).click()
  await reads(app, '周末闲聊')
  // The playback has moved to the other tab, so its menu is opened again from there.
  await press(app, '管理')
  await press(app, '查看数据')
  await tap(app, '回放数据')
  await reads(app, '暂无分享数据')
})

test('goods are bound to a freight template after a question', async ({ app }) => {
  await app.open('/pages_sub/live/customize?ids=60000&tplId=600201', owner)
  await reads(app, '已添加')
  await tap(app, '全选')
  // More than the first page holds.
  const length = Number.parseInt((await app.page.getByText(/^已选\d\d+件$/).innerText()).slice(2), 10)
  await press(app, '确定')
  await reads(app, `是否要添加已选的${length}个商品到关联商品？`)
  await press(app, '添加')
  // The same number has to appear in the question and in the request, so goods that were not yet
  // on the screen must be sent as well.
  await expect
    .poll(() => sentTo(app, '/api/express/template/goods/add'))
    .toMatchObject([{ tpl_id: '600201', goods_ids: { length } }])
})

test('choosing another brand enters that company', async ({ app }) => {
  await app.open('/pages_sub/live/me_brand?t=1', main)
  await tap(app, '云栖良品')
  await press(app, '确定')
  await app.page.waitForURL(/pages\/index/)
  // No visitor is given here, so the page shows the company that was entered by the choice above.
  await app.open('/pages_sub/live/me')
  await reads(app, '云栖良品')
})

test('the panel of a running room adds goods and a coupon, and recovers from a failed load', async ({
  app,
}) => {
  const { page } = app
  const panel = page.getByRole('dialog', { name: '直播货架' })
  // Refuses only the list of coupons, so the room itself opens and the failure shows inside its
  // panel.
  await app.setFaults({ path: '/api/live/coupon/anchor_list', kind: 'refuse' })
  await app.open('/pages_sub/live/index', owner)
  await tap(app, '推流成功')
  await press(app, '商品')
  await tap(app, '发券')
  await panel.getByText('重新加载').waitFor()
  await app.setFaults()
  await press(app, '重新加载')
  await reads(app, '剩余数额')
  // The coupon has to be added to the room before it can be handed out; the button then changes to
  // offer it once more.
  await press(app, '添加')
  await page.getByRole('checkbox', { name: /会员日/ }).click()
  await press(app, '确定')
  // Narrowed down to the line of this coupon, as others in the panel may have the same button.
  await panel.getByRole('listitem').filter({ hasText: '会员日' }).getByText('立即发券').click()
  await reads(app, '再次发券')

  // Changing the shelf makes the same add button open a choice of goods instead of coupons.
  await tap(app, '预售货架')
  await press(app, '添加')
  await page.getByRole('checkbox', { name: /氨基酸洁面乳/ }).click()
  await press(app, '确定')
  await panel.getByText('氨基酸洁面乳').waitFor()
})

test('an anchor is not offered to follow themselves', async ({ app }) => {
  await app.open('/pages_sub/live/me?auth=1', main)
  await press(app, '我的主页')
  await reads(app, '直播回放')
  // The playbacks are on the page by now, so a count of 0 does not merely mean that it is still
  // loading.
  expect(await app.page.getByRole('button', { name: /关注|开播提醒/ }).count()).toBe(0)
})

test('a visitor who wants a coupon is led to the login', async ({ app }) => {
  // The address names the room and its company, as there is no signed-in user.
  await app.open('/pages_sub/live/index?roomId=60040&companyId=6000', { company: 'live', user: 'none' })
  await tap(app, '领券')
  await press(app, '立即领取')
  await app.page.waitForURL(/pages\/login/)
})
