/*
 * Checks in a browser what the eye, the finger and the keyboard meet: focus, touch areas, room
 * around the bottom bar, contrast and scrolling. The tests open a page or an example from the
 * gallery, and many then change the viewport, the letters or the scale before they measure. The
 * measuring code is handed over as strings that run in the page and return plain numbers or texts;
 * expect.poll repeats it where the layout needs time to follow.
 */
import type { Page } from 'playwright-core'
import { getLuminance } from '@/common/method/colour'
import { expect, test } from './app'
import { buyNow } from './buying'
import { swipe, toasted } from './hands'

/** The text or name of what has the focus. */
const focused = (page: Page) =>
  expect.poll(() => page.evaluate('document.activeElement.ariaLabel ?? document.activeElement.innerText'))

test('a popup holds the focus, closes on Escape and hands the focus back', async ({ app }) => {
  const { page } = app
  await app.openGallery('vModal')
  const dialog = page.getByRole('dialog', { name: '删除地址' })
  // The first opening makes the popup, the second finds it made.
  for (const _opening of [1, 2]) {
    // press focuses the element before it sends the key, so this is where the focus has to return
    // on Escape.
    await page.getByText('confirm and cancel').press('Enter')
    await focused(page).toBe('删除地址')
    // The dialog has two stops: the third Tab must come round to the first instead of leaving for
    // the page behind.
    for (const stop of ['取消', '删除', '取消']) {
      await page.keyboard.press('Tab')
      await focused(page).toBe(stop)
      expect(await page.evaluate('getComputedStyle(document.activeElement).outlineStyle')).toBe('solid')
    }
    await page.keyboard.press('Escape')
    await dialog.waitFor({ state: 'hidden' })
    await focused(page).toBe('confirm and cancel')
  }
})

test("the phone's own sheets do the same", async ({ app }) => {
  const { page } = app
  await app.openGallery('uploadForm')
  await page.getByText('查看示例').press('Enter')
  await focused(page).toBe('查看图片')
  await page.keyboard.press('Escape')
  await focused(page).toBe('查看示例')

  await app.openGallery('vAuth')
  await page.getByText('chooseAddress').press('Enter')
  await page.locator('.phone-layer [aria-modal]:focus').waitFor()
  await page.keyboard.press('Escape')
  await focused(page).toBe('chooseAddress')
})

test('Enter submits a form from any field, and a wrong field says why', async ({ app }) => {
  const main = app.page.getByRole('main')
  await app.openGallery('formPage')
  await main.getByRole('textbox', { name: '开户支行' }).press('Enter')
  await main.getByRole('alert').getByText('请输入持卡人姓名').waitFor()
  await main.getByRole('textbox', { name: '持卡人' }).fill('林晓晴')
  await main.getByRole('button', { name: '开户银行 请选择' }).click()
  await main.getByRole('textbox', { name: '金额' }).press('Enter')
  await toasted(app, '已提交')
})

test.for([
  ['numberBox', '[aria-label="增加"]'],
  ['numberBox', '[aria-label="减少"]'],
  ['numberBox', '[aria-label="数量"]'],
  ['couponItem', '.coupon-button'],
])('on the narrowest phone, %s gives a finger 44 px at %s', async ([example, selector = ''], { app }) => {
  await app.page.setViewportSize({ width: 320, height: 640 })
  await app.openGallery(example)
  await app.page.locator(selector).first().waitFor()
  // Probes 121 points from -60 to 60 px around the centre, across and down, and returns the
  // smaller number of hits. elementFromPoint names the element for its pseudo-elements too, so a
  // touch area that reaches beyond the box counts: a box of 24 px with an area of 44 px gives
  // about 44, and less where a neighbour covers it.
  const reach = `(() => {
    const target = document.querySelector('${selector}')
    const { x, y, width, height } = target.getBoundingClientRect()
    const steps = Array.from({ length: 121 }, (_, step) => step - 60)
    const hits = (right, down) => document.elementFromPoint(x + width / 2 + right, y + height / 2 + down)
    return Math.min(
      steps.filter((step) => target.contains(hits(step, 0))).length,
      steps.filter((step) => target.contains(hits(0, step))).length,
    )
  })()`
  // Counting whole pixels may lose one at the edges.
  expect(await app.page.evaluate(reach)).toBeGreaterThanOrEqual(43)
})

test.for([
  ['/pages_third/shop/add', '周边品牌'],
  ['/pages/index?name=cart', '数量'],
])(
  'at %s, a keyboard leaves what is typed into clear of the bottom bar',
  async ([address, name], { app }) => {
    const { page } = app
    await app.open(address, { user: 'main' })
    // As on a phone, the focus comes first and the height shrinks after it, so the page has to
    // make room for a field already in use. With the field's bottom at 340 and the bar's top at
    // 360 the gap is 20; a covered field gives a negative one.
    await page.getByRole('textbox', { name }).last().focus()
    await page.setViewportSize({ width: 375, height: 420 })
    await page.keyboard.type('1')
    const gap = `document.querySelector('.bottom-bar').getBoundingClientRect().top -
    document.activeElement.getBoundingClientRect().bottom`
    await expect.poll(() => page.evaluate(gap)).toBeGreaterThanOrEqual(0)
  },
)

test('a bottom bar that large letters break into lines has all the room that it takes', async ({ app }) => {
  const { page } = app
  await app.open('/pages/cart/index', { user: 'main' })
  await page.getByRole('button', { name: '去结算' }).waitFor()
  // How much higher the parent is than the bar in it: 80 px around a bar of 60 leave 20. Once the
  // bar outgrows that, the parent must grow along, which gives 0; a parent that stayed behind
  // would give less.
  const spare = `(() => {
    const bar = document.querySelector('.bottom-bar')
    return bar.parentElement.offsetHeight - bar.offsetHeight
  })()`
  expect(await page.evaluate(spare)).toBeGreaterThan(0)
  await page.addStyleTag({ content: '.bottom-bar * { font-size: 32px !important }' })
  await expect.poll(() => page.evaluate(spare)).toBe(0)
})

test.for([
  ['/pages_sub/account/recharge_balance', '.plans'],
  ['/pages_third/me/coupon', '.coupon-foot > *'],
] as const)(
  'on a small phone with large letters, %s cuts nothing of %s',
  async ([address, part], { app }) => {
    const { page } = app
    await app.open(address, { user: 'main' })
    await page.setViewportSize({ width: 320, height: 693 })
    await page.addStyleTag({ content: 'body { text-size-adjust: 200% !important; }' })
    // Without this wait, a page that had none of these parts yet would count 0 and pass.
    await page.locator(part).first().waitFor()
    const cut = `[...document.querySelectorAll('${part}')].filter((at) => at.scrollWidth > at.clientWidth).length`
    expect(await page.evaluate(cut)).toBe(0)
  },
)

test('a tap on the name of a row above the bottom bar leaves the page where it is', async ({ app }) => {
  const { page } = app
  await app.openGallery('formPage')
  const name = page.getByText('开户银行', { exact: true })
  const { y, height } = (await name.boundingBox()) ?? { y: 0, height: 0 }
  // Puts the bottom edge 80 px below the row: at y 400 and height 20, the viewport is 500 high.
  // The row stays within the viewport, so the click itself has no need to scroll, and a change of
  // y would come from the page.
  await page.setViewportSize({ width: 375, height: Math.ceil(y + height) + 80 })
  await name.click()
  await page.getByText('招商银行').waitFor()
  expect((await name.boundingBox())?.y).toBe(y)
})

test('a checkout that was enlarged with two fingers is moved about with one', async ({ app }) => {
  const { page } = app
  await buyNow(app, { company: 'mall' }, 10160, '400g×3把')
  // The zoom of two fingers is set over the DevTools protocol, which Playwright offers for
  // Chromium only.
  const session = await page.context().newCDPSession(page)
  await session.send('Emulation.setPageScaleFactor', { pageScaleFactor: 2 })
  await swipe(page.locator('.page-scroller .v-picture').last(), -40)
  await expect.poll(() => page.evaluate('visualViewport.offsetLeft')).toBeGreaterThan(0)
})

test('a toast leaves the retry button of a failure in sight', async ({ app }) => {
  await app.logIn()
  await app.setFaults({ path: '/api/user/address/list', kind: 'status' })
  await app.open('/pages/me/address_list')
  await app.page.getByRole('button', { name: '重新加载' }).waitFor()
  // One of its own, as the app's may have gone by now.
  const gap = await app.page.evaluate<number>(`(() => {
    const toast = Object.assign(document.createElement('div'), { className: 'phone-toast', textContent: '网络异常' })
    document.querySelector('#app').append(toast)
    return document.querySelector('[role=alert] > .btn').getBoundingClientRect().top - toast.getBoundingClientRect().bottom
  })()`)
  expect(gap).toBeGreaterThan(0)
})

test.for([
  ['formPage', 'input[placeholder]', '::placeholder', '.card'],
  ['formPage', '.empty', '', '.card'],
  ['vTab', '.bgtran .on', '', '.on'],
])('in %s, %s%s has a contrast of 4.5:1', async ([example, selector = '', part, ground], { app }) => {
  await app.openGallery(example)
  await app.page.locator(selector).first().waitFor()
  // An empty part makes getComputedStyle read the element itself. closest begins with the element
  // too, which is how .on is its own ground.
  const colours = await app.page.evaluate<string[]>(`((text) => [
    getComputedStyle(text, '${part}').color,
    getComputedStyle(text.closest('${ground}')).backgroundColor,
  ])(document.querySelector('${selector}'))`)
  const [ink = 0, paper = 0] = colours.map((colour) => getLuminance(colour.match(/\d+/g)?.map(Number) ?? []))
  // The contrast formula of WCAG, with the ground as the lighter side: black on white gives 1.05 /
  // 0.05 = 21. Light ink on a dark ground would come out below 1 and fail.
  expect((paper + 0.05) / (ink + 0.05)).toBeGreaterThan(4.5)
})
