/*
 * Reloads the app in the middle of a task, as happens when a phone drops it from memory, and
 * checks that the person can go on. What lives in the page's scripts is lost by then, while the
 * address, the history and the browser's storage remain. The tests cover the shop someone buys in,
 * half-filled forms, the number typed for a login, and a choice made on a second page.
 */
import { expect, test } from './app'
import { buyShown, priced } from './buying'
import { fill, press, push, reads, sentTo, tap } from './hands'
import { logInByCode } from './loggingIn'
import type { App } from './phone'

/**
 * The shop is left out, as each test appends its own.
 */
const GOODS = '/pages/goods/detail?goods_id=30000'

/** Another app has taken the memory of this one, which is loaded anew. */
async function comeBack({ page }: App) {
  await page.reload()
  await page.locator('#app').waitFor()
}

/**
 * The shop of the first item in each order preview, in the order they were sent. The tests turn
 * the list into a set, since one purchase may ask for several previews.
 */
const sellers = async (app: App) =>
  (await sentTo(app, '/api/order/preview')).map(({ items }) => (items as { shop_id: unknown }[])[0]?.shop_id)

test("who looks up the login's code in another app buys in the shop of their link", async ({ app }) => {
  await app.open(`${GOODS}&shop_id=3002`, { company: 'agent', user: 'none' })
  await app.page.locator('button', { hasText: /立即购买|自购/ }).click()
  await app.page.getByRole('dialog').getByRole('button', { name: '立即下单' }).click()
  await app.page.getByText('使用手机号登录').waitFor()
  await comeBack(app)
  await logInByCode(app.page)
  await buyShown(app)
  expect(new Set(await sellers(app))).toEqual(new Set([3002]))
})

test('who has gone on to another shop buys there, and finds it at home, also after a reload', async ({
  app,
}) => {
  await app.open('/pages/index?shop_id=3002&invite_code=YX3004', { company: 'agent', user: 3001 })
  await app.page.locator('#J_menu').waitFor()
  // The link opens inside the running app, so shop 3001 has to take the place of 3002, with which
  // the app was entered.
  await push(app, `${GOODS}&shop_id=3001&invite_code=YX3001`)
  await app.page.getByText('加入购物车').waitFor()
  await comeBack(app)
  await buyShown(app)
  await comeBack(app)
  await priced(app)
  expect(new Set(await sellers(app))).toEqual(new Set([3001]))
  // Two steps back lie the home page, whose address still names 3002. After the reload it must ask
  // for 3001 all the same.
  await app.page.evaluate('history.go(-2)')
  await app.page.locator('#J_menu').waitFor()
  await comeBack(app)
  await app.page.locator('#J_menu').waitFor()
  const asked = (await sentTo(app, '/api/shop/info')).map(({ shop_id }) => shop_id)
  expect(asked.at(-1)).toBe('3001')
})

const NUMBER = '330106199305201224'

// Each row gives the company, the address of the form, the name of the field and the text typed.
// The address form comes twice, once without and once with a parameter m.
test.for([
  ['agent', '/pages_third/account/open?typeId=0', '身份证号', NUMBER],
  ['agent', '/pages_sub/account/employed_certification?shi=1', '身份证号', NUMBER],
  ['mall', '/pages_third/shop/add', '门店名称', '云栖小店'],
  ['agent', '/pages_sub/goods/add', '商品名称', '手工皂'],
  ['mall', '/pages/me/address_edit', '详细地址', '文三路 90 号'],
  ['mall', '/pages/me/address_edit?m=302', '详细地址', '文三路 90 号'],
  ['mall', '/pages_sub/invoice/rise_add', '税号', '91310115MA1K000003'],
  ['admin', '/pages_four/custom/add', '姓名', '小满'],
  ['agent', '/pages_sub/me/real/add', '身份证号', NUMBER],
  ['agent', '/pages_sub/account/withdraw?type=0', '本次提现金额', '12'],
  ['agent', '/pages_four/member/bind_card?t=1', '身份证号', NUMBER],
] as const)(
  'of the company %s, %s keeps what was typed until it is left',
  async ([company, address, name, typed], { app }) => {
    const field = app.page.getByRole('textbox', { name })
    const home = app.page.locator('#J_menu')
    // The form is pushed on top of the home page, so that going back later has somewhere to lead.
    await app.open('/pages/index', { company, user: 'main' })
    await home.waitFor()
    await push(app, address)
    await field.fill(typed)
    await comeBack(app)
    await expect.poll(() => field.inputValue()).toBe(typed)
    // The field may get its text back, but the identity number must not be readable in either
    // storage. Rows that type something else pass this check anyway.
    const stored = await app.page.evaluate<string>('JSON.stringify([localStorage, sessionStorage])')
    expect(stored).not.toContain(NUMBER)

    await app.page.evaluate('history.go(-1)')
    const leave = app.page.getByRole('button', { name: '离开' })
    // Some forms ask before they are left and others go straight home, so whichever shows first is
    // waited for.
    await leave.or(home).first().waitFor()
    if (await leave.count()) await leave.click()
    await home.waitFor()
    await push(app, address)
    await expect.poll(() => field.inputValue()).not.toBe(typed)
  },
)

test("who looks up the login's code in another app finds their number again", async ({ app }) => {
  const phone = app.page.getByPlaceholder('输入手机号')
  await app.open('/pages/login/index', { user: 'none' })
  await tap(app, '使用手机号登录')
  await phone.fill('13912345678')
  await comeBack(app)
  await expect.poll(() => phone.inputValue()).toBe('13912345678')
})

test("a live's plan and the coupons chosen for it meet again after a reload", async ({ app }) => {
  await app.open('/pages_sub/live/start_play?type=2', { user: 'main' })
  await fill(app, '直播间名称', '周末专场')
  await tap(app, '添加优惠券')
  await reads(app, '已添加0张')
  // The reload strikes on the coupon page, with the half-filled form behind it. The form must
  // still get both its name and the coupon.
  await comeBack(app)
  await app.page.locator('.coupon').first().click()
  await press(app, '确定')
  await reads(app, '已添加1张')
  await expect.poll(() => app.page.getByRole('textbox', { name: '直播间名称' }).inputValue()).toBe('周末专场')
})
