import type { CDPSession, Locator } from 'playwright-core'
import { expect } from 'vitest'
import type { App } from './phone'

export const tap = ({ page }: App, name: string) =>
  page.getByText(name).filter({ visible: true }).last().click()

/**
 * What takes the tap lies over a layout's text. A forced click would hit whatever is at that place, be it the
 * tab bar or an entry that has just moved there.
 */
export async function tapEntry({ page }: App, name: string) {
  const taker = await page.waitForFunction<Element>(`(() => {
    const isNamed = (text) => text.textContent.trim() === '${name}'
    const text = [...document.querySelectorAll('#app *')].reverse().find(isNamed)
    if (!text) return
    text.scrollIntoView({ block: 'center' })
    const { x, y, width, height } = text.getBoundingClientRect()
    const top = document.elementFromPoint(x + width / 2, y + height / 2)
    return (text.closest('.pelto') ?? text.parentElement).contains(top) && top
  })()`)
  await taker.asElement()?.click()
}

export const press = ({ page }: App, name: string) =>
  page.getByRole('button', { name, exact: true }).last().click()
export const fill = ({ page }: App, name: string, text: string) =>
  page.getByRole('textbox', { name }).fill(text)
export async function fillAll(app: App, typed: Record<string, string>) {
  for (const [name, text] of Object.entries(typed)) await fill(app, name, text)
}

/** Gives the open scanner a code, and waits until it has closed. */
export async function showCode(app: App, text: string) {
  await fill(app, '手动输入编码', text)
  await app.page.keyboard.press('Enter')
  await app.page.getByRole('dialog', { name: '扫一扫' }).waitFor({ state: 'hidden' })
}

/**
 * The keys of a hardware scanner, all in one instant, into whatever has the focus. Its Enter presses a button, as
 * that of a keyboard does.
 */
export const shoot = ({ page }: App, text: string) =>
  page.evaluate((text) => {
    const options = { bubbles: true, cancelable: true }
    const events = [...text, 'Enter'].map((key) => new KeyboardEvent('keydown', { key, ...options }))
    const target = document.activeElement ?? document.body
    for (const event of events) {
      const isHeeded = target.dispatchEvent(event)
      if (target instanceof HTMLInputElement && event.key !== 'Enter') {
        target.value += event.key
        target.dispatchEvent(new Event('input', options))
      }
      if (target instanceof HTMLButtonElement && event.key === 'Enter' && isHeeded) target.click()
    }
  }, text)

export const typePassword = ({ page }: App, digits = '123456') =>
  page.getByLabel('支付密码', { exact: true }).fill(digits)

const wasToasted = ({ page }: App, text: string) =>
  page.evaluate<boolean>(`toasts.some((one) => one.includes(${JSON.stringify(text)}))`)

/** Waits for a text on the screen. A toast that came and went between two looks counts. */
export async function reads(app: App, text: string) {
  const shown = app.page.getByText(text).filter({ visible: true }).first()
  const isRead = async () => (await shown.isVisible()) || wasToasted(app, text)
  await expect.poll(isRead, { message: `the text "${text}"`, timeout: 60_000 }).toBe(true)
}

/** Waits for a toast since the last tap: an older one with the same text doesn't count. */
export async function toasted(app: App, text: string) {
  await expect.poll(() => wasToasted(app, text), { message: `the toast "${text}"` }).toBe(true)
}

/** Taps a text of the open dialog, and waits until that has gone: one that still fades takes taps in vain. */
export async function closeBy({ page }: App, text: string | RegExp) {
  const choice = page.getByRole('dialog').getByText(text, { exact: true }).last()
  await choice.click()
  await choice.waitFor({ state: 'hidden' })
}

/** Opens the wheel of a row and takes an entry, or the one at which it stands. */
export async function choose({ page }: App, row: string, entry?: string) {
  await page.getByRole('button', { name: row }).click()
  const sheet = page
    .getByRole('dialog')
    .filter({ has: page.getByRole('listbox') })
    .last()
  if (entry) {
    const option = sheet.getByRole('option', { name: entry })
    // A tap on a wheel that still slides in can miss.
    await expect.poll(() => option.click().then(() => option.getAttribute('aria-selected'))).toBe('true')
  }
  await sheet.getByText('确定').click()
  await sheet.waitFor({ state: 'hidden' })
}

/** Waits until a page has closed, which outlasts the toast that it leaves. */
export const leaves = ({ page }: App, route: string) =>
  page.locator(`[data-route="${route}"]`).waitFor({ state: 'detached' })

/** The parameters of each call to a path so far. */
export const sentTo = async ({ calls }: App, path: string) =>
  (await calls()).filter((call) => call.path === path).map(({ params }) => params)

/** Presses a button of the newest errand with this title, as somebody outside the app would at /dev/provider. */
export async function decide({ page }: App, title: string, choice: string) {
  const at = (path: string) => new URL(path, page.url()).href
  const waiting = await (await page.request.get(at('/dev/provider'))).text()
  const form = waiting.split('<form').findLast((one) => one.includes(title)) ?? ''
  const action = /action="(.+?)"/.exec(form)?.[1]
  const outcome = new RegExp(`value="([^"]+)"[^>]*>${choice}<`).exec(form)?.[1]
  if (!action || !outcome) throw new Error(`Nothing with "${title}" waits for "${choice}"`)
  await page.request.post(at(action), { form: { outcome }, failOnStatusCode: true })
}

/** From now on the server does what this call asks, and the phone never hears of it. */
export const loseAnswers = ({ page }: App, path: string) =>
  page.route(`**${path}`, async (route) => {
    await route.fetch()
    await route.abort()
  })

/** Looks at another app for a moment, as at a texted code or the album. */
export const lookAway = ({ page }: App) =>
  page.evaluate(`(async () => {
    for (const state of ['hidden', 'visible']) {
      Object.defineProperty(document, 'visibilityState', { value: state, configurable: true })
      document.dispatchEvent(new Event('visibilitychange'))
      await new Promise((resolve) => setTimeout(resolve))
    }
  })()`)

/** Opens a page as a tapped notification does, without a restart of the app. */
export async function push({ page }: App, target: string) {
  // Any key ends the time in which the app follows no link.
  await page.keyboard.press('Shift')
  await page.evaluate(
    (payload) => dispatchEvent(new CustomEvent('phone:push-click', { detail: { payload } })),
    { page: target },
  )
}

/** Answers the picker that a tap on the button opens with a picture. */
export async function uploadTo({ page }: App, name: string, file = 'public/static/image/me/avatar.png') {
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name }).click()
  await (await chooser).setFiles(file)
}

const sessions = new WeakMap<App['page'], Promise<CDPSession>>()
function sessionOf(page: App['page']) {
  const session = sessions.get(page) ?? page.context().newCDPSession(page)
  sessions.set(page, session)
  return session
}

/** Draws a finger from the middle of an element, or of its grip. */
export async function swipe(target: Locator, right: number, down = 0, grip = target) {
  // Waits as a tap would: until the element stands still, and no page that is leaving lies over it.
  await target.hover({ trial: true })
  const box = await grip.boundingBox()
  if (!box) throw new Error('Nothing to swipe')
  const session = await sessionOf(target.page())
  const at = (share: number) => [
    { x: box.x + box.width / 2 + right * share, y: box.y + box.height / 2 + down * share },
  ]
  await session.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: at(0) })
  for (const share of [0.25, 0.5, 0.75, 1])
    await session.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: at(share) })
  // The finger rests before it lifts: after a fling, the browser takes the next tap for stopping it.
  await target.page().waitForTimeout(150)
  await session.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
}

/** Two quick taps of a finger. The second lands on whatever lies there by then. */
export async function tapTwice(target: Locator) {
  await target.hover({ trial: true })
  const box = await target.boundingBox()
  if (!box) throw new Error('Nothing to tap')
  const session = await sessionOf(target.page())
  const touchPoints = [{ x: box.x + box.width / 2, y: box.y + box.height / 2 }]
  const tapOnce = () =>
    Promise.all([
      session.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints }),
      session.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] }),
    ])
  const first = tapOnce()
  // Fingers don't wait for a busy phone.
  await target.page().waitForTimeout(150)
  await Promise.all([first, tapOnce()])
}

/**
 * The phone's own back key. The browser passes over what the app has added since the last touch, which `goBack` never
 * does. Look with `glimpses` in between: whatever else a test does to a page counts as a touch.
 */
export async function backKey({ page }: App) {
  const session = await sessionOf(page)
  await session.send('Input.dispatchMouseEvent', { type: 'mouseReleased', button: 'back', x: 1, y: 1 })
}

/** Waits until an expression holds on the page, or has that value, without touching it. */
export async function glimpses({ page }: App, expression: string, value: unknown = true) {
  const session = await sessionOf(page)
  const look = async () => {
    const { result } = await session.send('Runtime.evaluate', { expression, returnByValue: true })
    return result.value
  }
  await expect.poll(look, { message: expression }).toEqual(value)
}
