import type { Fault } from '../../server/world'
import { lookAway } from '../browser/hands'
import type { App } from '../browser/phone'
import { isSeen, settle } from '../browser/visit'
import { closeDialogs, confirm, settleAct, topPage } from './taps'

/** What fits a field, by the keyboard that it opens and its label. */
const FITTING = [
  ['手机|电话', '13912345678'],
  ['身份证|证件号', '11010519491231002X'],
  ['密码', '246824'],
  ['数量', '2'],
  ['^(numeric|decimal|tel|number)', '18'],
  ['', '春风'],
]

/** What the page on top lets its user change, by names that hold when its rows move. */
const fields = `(() => {
  const found = new Map()
  for (const element of ${topPage}?.querySelectorAll('input:not([type=file], [aria-label=播放进度]), textarea, [aria-checked], .chooser') ?? []) {
    if (element.disabled || element.readOnly || !${isSeen}(element)) continue
    const { ariaLabel, inputMode, type, placeholder, textContent } = element
    const label = element.closest('.field')?.querySelector('.field-label')?.textContent
    const name = [inputMode || type, label ?? ariaLabel ?? textContent.trim(), placeholder].join(' ').trim()
    let count = 1
    while (found.has(name + count)) count++
    found.set(name + count, element)
  }
  return found
})()`

const entries = `Object.fromEntries([...${fields}].map(([name, { value, ariaChecked, textContent }]) =>
  [name, ariaChecked ?? (value || textContent.trim())]))`

/** Types into each field and turns on whatever can be on. Tells what should stand then. */
const enter = `Object.fromEntries([...${fields}].map(([name, field]) => {
  if (field.ariaChecked === 'false') field.click()
  if (!field.matches('input, textarea')) return [name, field.ariaChecked && 'true']
  const text = ${JSON.stringify(FITTING)}.find(([kind]) => RegExp(kind).test(name))[1]
  field.focus()
  field.value = text
  for (const event of ['input', 'change']) field.dispatchEvent(new Event(event, { bubbles: true }))
  field.blur()
  return [name, text]
}))`

const choosers = `[...${fields}].flatMap(([name, { className }]) => (className.includes('chooser') ? name : []))`
const hasWheel = `!!document.querySelector('[aria-modal=true] [role=listbox]')`

/** Since the last look. */
const askedPaths = `(() => {
  const paths = performance.getEntriesByType('resource').map(({ name }) => new URL(name).pathname)
  performance.clearResourceTimings()
  return [...new Set(paths)].filter((path) => path.startsWith('/api/'))
})()`

/** Another page may have taken the place of the one that led there. Going back would then leave the app. */
const isAbove = 'history.state.pages.length > 1'

/** Opens another page, where something changes. */
const visitAnother = `(() => {
  const { provides } = document.querySelector('#app').__vue_app__._context
  const services = Reflect.ownKeys(provides).map((key) => provides[key]).find((value) => value?.goPage)
  services.store.navigateToClicked = false
  services.goPage('/pages/me/account')
  services.changes.note()
})()`

/** The page's last button sends, and each dialog that asks is answered with yes. */
async function submit(app: App) {
  const { page } = app
  await settleAct(app, () =>
    page.evaluate(`[...${topPage}.querySelectorAll('.btn.main')].filter(${isSeen}).pop()?.click()`),
  )
  await settleAct(app, () => page.evaluate(confirm))
  await page.evaluate(closeDialogs)
}

async function submitInVain(app: App, kind: 'refuse' | 'drop') {
  await app.setFaults({ path: '*', kind })
  await submit(app)
  await app.setFaults()
}

/** What happens to a form on a phone before it is sent. */
const DISTURBANCES: Record<string, (app: App) => Promise<unknown>> = {
  'a look at another app': lookAway,
  async 'a lost network'({ page }) {
    await page.context().setOffline(true)
    await page.context().setOffline(false)
  },
  async 'a change on another page'({ page }) {
    await settle(page, () => page.evaluate(visitAnother))
    await page.evaluate(`${isAbove} && history.back()`)
  },
  'a refused submit': (app) => submitInVain(app, 'refuse'),
  async 'a submit without an answer'(app) {
    await submitInVain(app, 'drop')
    // The app looks again by itself.
    await app.page.waitForResponse(/stat_type/, { timeout: 3000 }).catch(() => {})
  },
}

type Entries = Record<string, string>

/** What is empty or off may go: it came with a dialog, or with a mode of the page. */
const isEntered = (value: string) => value !== '' && value !== 'false'

const lost = (before: Entries, after: Entries, step: string) =>
  Object.entries(before)
    .filter(([name, value]) => after[name] !== value && (name in after || isEntered(value)))
    .map(([name, value]) => `${step}: ${name} "${value}" is "${after[name]}"`)

export const hasEntries = `${fields}.size > 0`

/** Enters something everywhere, and tells what doesn't stand after a disturbance. */
export async function disturbEntries(app: App, open: () => Promise<unknown>): Promise<string[]> {
  const { page } = app
  const read = () => page.evaluate<Entries>(entries)
  const address = () => page.evaluate<string>('location.hash')
  const found: string[] = []

  // One answer after the other comes late, and the user begins with what is there.
  const asked = await page.evaluate<string[]>(askedPaths)
  await app.setFaults(...asked.map((path, at): Fault => ({ path, kind: 'late', ms: 300 * at })))
  let early = {}
  await settle(page, async () => {
    await open()
    await page.waitForFunction(`${topPage} && ${fields}.size`, { timeout: 5000 }).catch(() => {})
    const entered = await page.evaluate<Entries>(enter)
    early = Object.fromEntries(
      Object.entries(await read()).filter(([name, value]) => value === entered[name]),
    )
  })
  await app.setFaults()
  found.push(...lost(early, await read(), 'late answers'))

  // A wheel gives the entry at which it stands. Whatever else opens is left again.
  const own = await address()
  for (const name of await page.evaluate<string[]>(choosers)) {
    await settleAct(app, () => page.evaluate(`${fields}.get(${JSON.stringify(name)})?.click()`))
    // It may wait until the keyboard has gone.
    await page.waitForSelector('[aria-modal=true]', { timeout: 500 }).catch(() => {})
    await settle(page, () => page.evaluate(`${hasWheel} ? ${confirm} : (() => { ${closeDialogs} })()`))
    if ((await address()) === own) continue
    const canReturn = await page.evaluate<boolean>(isAbove)
    await settle(page, () => (canReturn ? page.evaluate('history.back()') : open()))
  }
  await settle(page, () => page.evaluate(enter))
  await page.evaluate(closeDialogs)

  for (const [step, disturb] of Object.entries(DISTURBANCES)) {
    const before = await read()
    if (!Object.keys(before).length) break
    await settle(page, () => disturb(app))
    // Nothing had to be sent, or another page comes first.
    if ((await address()) !== own) break
    found.push(...lost(before, await read(), step))
  }
  return found
}
