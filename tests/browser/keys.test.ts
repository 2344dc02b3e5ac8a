/*
 * Works the forms and dialogs with the keyboard, in a browser set up with a mouse. The common
 * question is where the focus goes: on to the next field, into a dialog, and back to the button
 * that opened it. Text is typed to the page and not to a named field, so it lands wherever the
 * focus really is, and a wrong target shows up in the value.
 */
import { test as base, expect } from './app'
import { fill, leaves, reads, sentTo } from './hands'
import type { Visitor } from './phone'

/**
 * Overrides this option of the fixture for all tests below.
 */
const test = base.extend({ hasMouse: true })

test('an address is filled in by keys, but for its region', async ({ app }) => {
  const { page } = app
  const { keyboard } = page
  await app.logIn()
  await app.open('/pages/me/address_edit')
  await page.getByRole('textbox', { name: '姓名' }).focus()
  await keyboard.type('陈志远')
  await keyboard.press('Tab')
  await keyboard.type('13900000001')
  await keyboard.press('Tab')
  // Enter on the region opens its picker. The options are clicked, being the part that the keys
  // leave out.
  await keyboard.press('Enter')
  for (const name of ['江苏省', '苏州市', '昆山市']) await page.getByRole('option', { name }).click()
  await page.getByRole('dialog').waitFor({ state: 'hidden' })
  // Works because the focus is back on the region once the picker has closed; otherwise the street
  // would be typed into another place.
  await keyboard.press('Tab')
  await keyboard.type('前进中路1号')
  // Enter in the last field saves the address, without a press on any button.
  await keyboard.press('Enter')
  await leaves(app, 'pages/me/address_edit')
  expect(await sentTo(app, '/api/user/address/create')).toMatchObject([
    { name: '陈志远', phone: '13900000001', county: '昆山市', detail: '前进中路1号' },
  ])
})

// Each row gives the address, the visitor, the field to fill and the field that Tab should reach.
// `%s` in the title takes the first of them.
test.for<[string, Visitor, string, string]>([
  ['/pages_third/form/layout?formId=1001', { company: 'admin', user: 'main' }, '联系人', '联系电话'],
  ['/pages_third/account/open?typeId=0', { company: 'agent', user: 'main' }, '真实姓名', '身份证号'],
  ['/pages_sub/account/sub_account_add', { user: 'main' }, '姓名', '帐号'],
])(
  'Tab leads past the mark that empties a field, to the next one: %s',
  async ([address, visitor, from, to], { app }) => {
    const { page } = app
    await app.open(address, visitor)
    await fill(app, from, '陈志远')
    // The mark has to be there before Tab is pressed, or the test would pass without anything to
    // skip.
    await page.getByRole('button', { name: /清除|清空/ }).waitFor()
    await page.keyboard.press('Tab')
    await page.keyboard.type('11')
    await expect.poll(() => page.getByRole('textbox', { name: to }).inputValue()).toBe('11')
  },
)

test('a dialog for a single text has the caret and takes Enter, which does not open it again; what is typed then replaces the old text', async ({
  app,
}) => {
  const { page } = app
  const dialog = page.getByRole('dialog')
  const opener = page.getByRole('button', { name: '批量设置利润' })
  await app.open('/pages_sub/goods/manage_detail?id=30189', { company: 'agent', user: 3004 })
  await opener.click()
  await dialog.locator('input:focus').waitFor()
  await page.keyboard.type('-1')
  await page.keyboard.press('Enter')
  await reads(app, '请输入正确的利润')
  // Two presses, one for each character of -1. The caret must have stayed in the field after the
  // refusal.
  await page.keyboard.press('Backspace')
  await page.keyboard.press('Backspace')
  await page.keyboard.type('2.5')
  await page.keyboard.press('Enter')
  // Requires that the opener itself has the focus. The dialog must then stay closed, as the same
  // Enter could also activate the button that has just received the focus.
  await opener.and(page.locator(':focus')).waitFor()
  await dialog.waitFor({ state: 'hidden' })
  await opener.click()
  await dialog.locator('input:focus').waitFor()
  await page.keyboard.type('3')
  // The old text is 2.5. Had it not been selected, the field would now hold both, such as 2.53.
  await expect.poll(() => dialog.locator('input').inputValue()).toBe('3')
})

test('keys go on where they led to another page, or to a dialog that had to load', async ({ app }) => {
  const { page } = app
  const { keyboard } = page
  // Waits until a button of that name is also the focused element.
  const focused = (name: RegExp) => page.getByRole('button', { name }).and(page.locator(':focus')).waitFor()
  await app.open('/pages_third/form/layout?formId=1001', { company: 'admin', user: 'main' })
  await page.getByRole('button', { name: '所属行业' }).focus()
  await keyboard.press('Enter')
  await reads(app, '级联选择')
  await page.getByRole('button', { name: '返回' }).last().click()
  await focused(/所属行业/)

  await app.open('/pages/cart/index', { company: 'dealer', user: 2004 })
  await page.getByRole('button', { name: '50g' }).first().focus()
  await keyboard.press('Enter')
  // The dialog itself takes the focus here, and Escape gives it back to the button behind it.
  await page.getByRole('dialog', { name: '选择规格' }).and(page.locator(':focus')).waitFor()
  await keyboard.press('Escape')
  await focused(/50g/)
})

test('a page that has just opened scrolls by keys', async ({ app }) => {
  const { page } = app
  await app.open('/pages/goods/detail?goods_id=10160', { user: 'main' })
  // The key is pressed again in each round, since an early press may find nothing to scroll yet.
  // No click comes before it, so the page must have taken the focus by itself.
  await expect
    .poll(async () => {
      await page.keyboard.press('PageDown')
      return page.locator('.page-scroller').evaluate(({ scrollTop }) => scrollTop)
    })
    .toBeGreaterThan(0)
})
