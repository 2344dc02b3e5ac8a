/*
 * Acts in a real browser as an impatient user would: pressing Enter repeatedly, tapping twice,
 * going back during a payment or saving with a lapsed login. Each test then checks what the screen
 * shows and, where data is written, how many requests went out. Answers are held back or made to
 * fail where the moment between sending and answering is what counts.
 */
import { type App, expect, test } from './app'
import { leaves, press, reads, sentTo, tap, tapTwice, typePassword } from './hands'
import { logInByCode } from './loggingIn'

test('Enter three times saves once, and no key reaches the page under the mask', async ({ app }) => {
  const { page } = app
  const SAVE = '/api/user/info/set'
  let answer = () => {}
  const answered = new Promise<void>((resolve) => {
    answer = resolve
  })
  await app.logIn()
  // The save stays unanswered until the test calls answer, so the mask is sure to be up while the
  // next keys are pressed. After that, fallback hands the request on as if it had not been caught.
  await page.route(`**${SAVE}`, (route) => answered.then(() => route.fallback()))
  await app.open('/pages_third/me/edit_nickname')

  const field = page.locator('form input')
  await field.fill('小满')
  for (const key of ['Enter', 'Enter', 'Enter']) await page.keyboard.press(key)
  await page.locator('.system.mask').waitFor()
  for (const key of ['Tab', 'Tab', 'x']) await page.keyboard.press(key)
  expect(await field.inputValue()).toBe('小满')
  // The keys went nowhere: the name has no x at its end, and Tab has brought the focus to nothing
  // within the page.
  expect(await page.locator('.page-frame :focus').count()).toBe(0)

  answer()
  await field.waitFor({ state: 'detached' })
  expect(await sentTo(app, SAVE)).toHaveLength(1)
  // Once the mask is gone, no page may stay inert, or it would take no more input.
  expect(await page.locator('.page-frame[inert]').count()).toBe(0)
})

const hurried = test.extend({ isHurried: true })

/** Gives a second tap the time to do whatever it does. */
const rest = ({ page }: App) => page.evaluate('new Promise((resolve) => setTimeout(resolve, 600))')

hurried('whoever taps everything twice buys once, by the way to pay that they chose', async ({ app }) => {
  const { page } = app
  const button = (name: string) => page.getByRole('button', { name, exact: true }).last()
  await app.open('/pages/goods/detail?goods_id=10000', { user: 'main' })
  await tapTwice(button('查看大图'))
  const pictures = page.getByRole('dialog', { name: '查看图片' })
  await pictures.waitFor()
  // A second tap could close the pictures a moment after they appear, so their being visible at
  // first proves little.
  await rest(app)
  expect(await pictures.isVisible()).toBe(true)
  await page.keyboard.press('Escape')
  await pictures.waitFor({ state: 'hidden' })

  await tapTwice(page.getByRole('button', { name: '5斤装' }))
  for (const name of ['立即下单', '提交订单']) await tapTwice(button(name))
  await page.getByRole('checkbox', { name: '余额支付', checked: true }).waitFor()
  // Submitting leads only to the choice of payment. The order is created when it is paid, so the
  // single request is counted at the end.
  expect(await sentTo(app, '/api/order/create')).toEqual([])
  await tapTwice(button('立即支付'))
  await typePassword(app)
  await reads(app, '您已成功下单')
  expect(await sentTo(app, '/api/order/create')).toHaveLength(1)
})

hurried("two quick taps on the title bar's arrow leave one page", async ({ app }) => {
  const { page } = app
  const button = (name: string) => page.getByRole('button', { name, exact: true }).last()
  await app.open('/pages/me/order_detail?id=100003', { user: 'main' })
  await tapTwice(button('申请售后'))
  await tapTwice(button('返回'))
  // This button belongs to the order, one page below the after-sales form. Had the arrow been
  // obeyed twice, the order would be gone too and the button not found.
  await tapTwice(button('确认收货'))
  await tapTwice(button('已收货'))
  await reads(app, '已完成')
})

hurried.for([
  ['dealer', 'main', '/pages/goods/index', '搜索店内全部商品', '取消'],
  ['mall', 'main', '/pages/cart/index', '编辑', '清空购物车'],
  ['agent', 3004, '/pages_sub/goods/manage_list', '批量入库', '确认入库'],
  ['admin', 'main', `/pages_third/form/cascader?obj={"formId":1001,"field":"trade"}`, '零售', '返回上一层'],
] as const)(
  '%s: two quick taps open what one does',
  async ([company, user, address, name, opened], { app }) => {
    await app.open(address, { company, user })
    await tapTwice(app.page.getByRole('button', { name, exact: true }).last())
    await reads(app, opened)
    // The second tap may undo the first a little later, so the text is looked for once more after
    // a rest.
    await rest(app)
    expect(await app.page.getByText(opened).isVisible()).toBe(true)
  },
)

hurried('two quick taps on a plus add two', async ({ app }) => {
  const { page } = app
  await app.open('/pages/goods/detail?goods_id=10000', { user: 'main' })
  await page.locator('button', { hasText: /立即购买|自购/ }).click()
  const chooser = page.getByRole('dialog')
  await tapTwice(chooser.getByLabel('增加'))
  // The quantity starts at 1, so both taps must count to reach 3. Here a quick second tap is meant
  // and must not be swallowed.
  await expect.poll(() => chooser.getByLabel('数量').inputValue()).toBe('3')
})

hurried.for([
  ['live', 6004, '/pages_sub/live/mute_list?liveId=1&roomId=60040', '禁言', '/api/live/mute/mute'],
  ['live', 6005, '/pages_sub/live/user?id=6004', '已关注', '/api/live/subscribe'],
  ['mall', 'main', '/pages_sub/community/homepage?id=1004', '+关注', '/api/moment/home/concern'],
  ['mall', 'main', '/pages_sub/explore/detail?id=701', '点赞 48', '/api/moment/liked'],
] as const)(
  '%s: two quick taps mute, follow or like once, and take nothing back',
  async ([company, user, address, name, path], { app }) => {
    await app.open(address, { company, user })
    await tapTwice(app.page.getByRole('button', { name, exact: true }).first())
    // The first check waits for the request to leave; the one after the rest catches a second that
    // comes late. These buttons switch back and forth, so a second request could undo the first.
    await expect.poll(() => sentTo(app, path)).toHaveLength(1)
    await rest(app)
    expect(await sentTo(app, path)).toHaveLength(1)
  },
)

test('a form whose login has lapsed is saved after signing in again, with nothing retyped', async ({
  app,
}) => {
  const { page } = app
  const SAVE = '/api/user/address/create'
  await app.open('/pages/me/address_edit', { user: 'main' })
  const [name, details] = [
    page.getByPlaceholder('请填写收货人的名字'),
    page.getByPlaceholder(/^粘贴地址信息/),
  ]
  await details.fill('李雷，13900000002，北京市朝阳区建国路88号')
  await tap(app, '识别')
  await expect.poll(() => name.inputValue()).toBe('李雷')

  // The save is answered as if the login had lapsed, which brings up the login page. The fault is
  // lifted before signing in, so that the second save can succeed.
  await app.setFaults({ path: SAVE, kind: 'lapse' })
  await tap(app, '保存地址')
  await page.getByText('使用手机号登录').waitFor()
  await app.setFaults()
  await logInByCode(page)
  await leaves(app, 'pages/login/index')
  expect(await name.inputValue()).toBe('李雷')
  // Signing in doesn't send the form again by itself: there is still only the one request that
  // failed.
  expect(await sentTo(app, SAVE)).toHaveLength(1)

  await tap(app, '保存地址')
  await leaves(app, 'pages/me/address_edit')
  // Both requests carry the same name, which shows that the form outlived the login with its
  // contents.
  expect(await sentTo(app, SAVE)).toMatchObject([{ name: '李雷' }, { name: '李雷' }])
})

test('going back waits for the outcome of a payment', async ({ app }) => {
  const { page } = app
  const PAY = '/api/policy/bank/transfer'
  await app.open('/pages_sub/account/index?name=policy', { company: 'dealer', user: 'main' })
  await page.locator('.account', { hasText: '新品专项货款' }).getByText('转账', { exact: true }).click()
  await tap(app, '王海燕')
  await page.getByPlaceholder('请输入金额').fill('19.99')
  let answer = () => {}
  const answered = new Promise<void>((resolve) => {
    answer = resolve
  })
  // Holds the answer to the payment, so that going back and Escape both fall into the time in
  // which its outcome is unknown.
  await page.route(`**${PAY}?*`, (route) => answered.then(() => route.fallback()))
  await tap(app, '立即转账')
  await press(app, '确定')
  await typePassword(app)
  await page.locator('.system.mask').waitFor()
  const paying = page.url()
  await page.goBack()
  await page.keyboard.press('Escape')
  // Polled, because the address may change for a moment before the app puts it back.
  await expect.poll(() => page.url()).toBe(paying)
  answer()
  await reads(app, '转账成功')
  // The attempts to leave must neither lose the outcome nor send the money twice.
  expect(await sentTo(app, PAY)).toHaveLength(1)
})
