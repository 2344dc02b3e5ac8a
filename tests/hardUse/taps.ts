import type { App } from '../browser/phone'
import { isSeen, settle } from '../browser/visit'

/** Taps that end the login, without which the others lead nowhere. */
const PARTING = /退出|注销/

/** The page on top, over which the one before may still slide away. */
export const topPage = `[...document.querySelectorAll('.page-frame:not(.covered)')]
  .filter(({ dataset }) => location.hash.startsWith('#/' + dataset.route)).pop()`

/** What answers a tap on the page on top, by a name. Of rows that are alike, the first stands for all. */
const targets = `(() => {
  const isHeard = (element) => Object.getOwnPropertySymbols(element)
    .some((key) => key.description === '_vei' && element[key].onClick)
  const nameOf = (element) => {
    const text = element.getAttribute('aria-label') ?? element.textContent.trim()
    return [element.tagName, element.className, text.length < 9 ? text : ''].join(' ')
  }
  const found = [...${topPage}.querySelectorAll('*')]
    .filter((element) => (isHeard(element) || element.type === 'submit') && !element.disabled && ${isSeen}(element))
  return new Map(found.reverse().map((element) => [nameOf(element), element]))
})()`

/** Of a long list, as that of all countries. */
const MOST_ALIKE = 20

const listed = `(() => {
  const counts = {}
  const isAmongFirst = ({ tagName, className }) => {
    const kind = tagName + className
    counts[kind] = (counts[kind] ?? 0) + 1
    return counts[kind] <= ${MOST_ALIKE}
  }
  return [...${targets}].reverse().filter(([, element]) => isAmongFirst(element)).map(([name]) => name)
})()`

export const listTargets = async ({ page }: App) =>
  (await page.evaluate<string[]>(listed)).filter((name) => !PARTING.test(name))

/** What a user sees: where they are, what stands there, and what is chosen or unfolded. */
const screen = `location.hash + document.body.innerText + toasts + [...document.querySelectorAll(
  '[aria-pressed], [aria-checked], [aria-selected], [aria-expanded], [aria-current]',
)].map((element) => ['pressed', 'checked', 'selected', 'expanded', 'current']
  .map((state) => element.getAttribute('aria-' + state)))`

export const closeDialogs = `for (let layer = 0; layer < 3; layer++)
  dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }))`

/** Says yes in the dialog on top, if there is one, to its first choice or to what its wheel shows. */
export const confirm = `(() => {
  const dialog = [...document.querySelectorAll('[aria-modal=true]')].filter(${isSeen}).pop()
  dialog?.querySelector('[aria-pressed=false]')?.click()
  dialog && [...dialog.querySelectorAll('.confirm, .btn.main')].filter(${isSeen}).pop()?.click()
})()`

/** A button stays busy under the dialog that it has opened. */
const isAsking = `[...document.querySelectorAll('[aria-modal=true]')].some(${isSeen})`

/** Does what may open a dialog, and waits until the page rests or asks. */
export const settleAct = ({ page }: App, act: () => Promise<unknown>) => settle(page, act, isAsking)

/** Taps, and tells whether the user sees anything come of it, or why the page never rests. */
export async function tap(app: App, name: string) {
  const { page } = app
  const place = await page.evaluate<{ x: number; y: number } | undefined>(`(() => {
    const element = ${targets}.get(${JSON.stringify(name)})
    element?.scrollIntoView({ block: 'center' })
    const { x, y, width, height } = element?.getBoundingClientRect() ?? {}
    const middle = { x: x + width / 2, y: y + height / 2 }
    return element?.contains(document.elementFromPoint(middle.x, middle.y)) ? middle : undefined
  })()`)
  if (!place) return { isMissing: true }
  await page.evaluate('toasts.splice(0)')
  const before = await page.evaluate<string>(screen)
  const unrest = await settleAct(app, () => page.mouse.click(place.x, place.y))
  const after = await page.evaluate<string>(screen)
  const isAnswered = after !== before || after.includes('网络异常')
  return { unrest, isAnswered, toasts: await page.evaluate<string[]>('toasts') }
}
