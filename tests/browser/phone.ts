import { randomUUID } from 'node:crypto'
import { type Browser, type BrowserContext, chromium, type Page } from 'playwright-core'
import { NEWER } from '../../build/lint/newer'
import type { Fault, RecordedCall } from '../../server/world'
import type { Site } from './site'

export const COMPANIES = ['mall', 'dealer', 'agent', 'commission', 'admin', 'live'] as const
export type Company = (typeof COMPANIES)[number]

/** Who holds the phone. */
export interface Visitor {
  /** Whose app it is; at first the mall's. It holds for the calls that follow. */
  company?: Company
  /** A user's id, the company's main user, or nobody. */
  user?: number | 'main' | 'none'
}

/** One phone with a server to itself. */
export interface App {
  page: Page
  /** Uncaught errors and messages to the error console. A test that leaves any fails. */
  errors: string[]
  /** Opens the app on a page, or, without one, as a tap on its icon does. Whoever is signed in stays so. */
  open(address?: string, visitor?: Visitor): Promise<void>
  /** Opens the gallery, by default as the main user: its list, or the examples of a component. */
  openGallery(component?: string, visitor?: Visitor): Promise<void>
  /** Signs the company's main user in, or another of its users. */
  logIn(user?: Visitor['user'], company?: Company): Promise<void>
  /** Faults of the server, until the next call. */
  setFaults(...faults: Fault[]): Promise<void>
  /** The calls that the server has got. */
  calls(): Promise<RecordedCall[]>
  /** Puts the server's clock forward. */
  passTime(ms: number): Promise<void>
  /** Forgets what users have changed. */
  reset(): Promise<void>
}

type Phone = App & { context: BrowserContext }

export const launch = (site: Site, ...args: string[]) =>
  chromium.launch({
    executablePath: site.chromium,
    args: ['--no-sandbox', ...args],
    // Phones lay theirs over the page, and a desk shows them.
    ignoreDefaultArgs: ['--hide-scrollbars'],
  })

/** The console also reports answers that a test has made to fail. */
const isExpected = (message: string) => message.startsWith('Failed to load resource')

/** A script that puts a token where the app keeps its own, or takes it away. */
const keepLogin = (key: string, token: string) => `(async () => {
  const { credentials } = await import('/credentials/credentials.js')
  await credentials.open()
  credentials.remove('${key}')
  localStorage.removeItem('velmora:user')
  if (!'${token}') return
  credentials.set('${key}', '${token}')
  const isKept = () => Object.keys(localStorage).some((name) => name.endsWith('${key}'))
  while (!isKept()) await new Promise((resolve) => setTimeout(resolve, 5))
})()`

/**
 * After opening a page the app ignores links for half a second, and a test taps faster than any hand. So each
 * tap or key finds that time over. The second of a `dblclick` and a script's `click()` still meet the guard, and
 * so does all that happens on a phone that `isHurried`.
 */
const unhurried = `for (const type of ['click', 'keydown']) {
  addEventListener(type, ({ isTrusted, detail, repeat }) => {
    if (!isTrusted || detail > 1 || repeat) return
    const provided = document.querySelector('#app')?.__vue_app__?._context.provides ?? {}
    const services = Reflect.ownKeys(provided).map((key) => provided[key]).find((value) => value?.goPage)
    if (services) services.store.navigateToClicked = false
  }, true)
}`

/** With `LATENCY=300` every answer is that late, which trips a test that goes on before the page is ready. */
async function slowDown(page: Page, latency: number) {
  const session = await page.context().newCDPSession(page)
  await session.send('Network.enable')
  await session.send('Network.emulateNetworkConditions', {
    offline: false,
    latency,
    downloadThroughput: -1,
    uploadThroughput: -1,
  })
}

/** A toast stays for two seconds, which a busy machine can miss: those since the last tap are kept here. */
const keepToasts = `globalThis.toasts = []
addEventListener('pointerdown', () => toasts.splice(0), true)
new MutationObserver((changes) => {
  for (const node of changes.flatMap(({ addedNodes }) => [...addedNodes]))
    if (node.classList?.contains('phone-toast')) toasts.push(node.textContent)
}).observe(document, { childList: true, subtree: true })`

/** Playwright's sockets and its queries by role can't do without. */
const KEPT = ['parse', 'checkVisibility']
/** Many phones are years old. What the oldest lack, a test does without. */
const lacked = NEWER.filter(({ name }) => !KEPT.includes(name))
const grownOld = `for (const { owner, name } of ${JSON.stringify(lacked)}) {
  const found = owner.split('.').reduce((at, step) => at?.[step], globalThis)
  if (found) delete found[name]
}`

const tokenOf = (user: Visitor['user']) =>
  user === 'none' ? '' : user === 'main' ? 'dev-login' : `dev-login-${user}`

export async function createPhone(
  browser: Browser,
  { url }: Site,
  { width = 375, scale = 2, isHurried = false, hasMouse = false } = {},
) {
  const context = await browser.newContext({
    viewport: { width, height: Math.round((width * 812) / 375) },
    deviceScaleFactor: scale,
    hasTouch: !hasMouse,
    isMobile: !hasMouse,
    // The machine's own may be no language tag, which a phone's always is.
    locale: 'zh-CN',
  })
  await context.addCookies([{ name: 'world', value: randomUUID(), url }])
  await context.addInitScript(grownOld)
  if (!isHurried) await context.addInitScript(unhurried)
  await context.addInitScript(keepToasts)
  // A busy machine can take longer than the usual half a minute.
  context.setDefaultTimeout(60_000)
  const page = await context.newPage()
  if (process.env.LATENCY) await slowDown(page, Number(process.env.LATENCY))
  const errors: string[] = []
  page.on('pageerror', (error) => errors.push(error.stack || `nobody caught the rejection: ${error}`))
  page.on('console', (message) => {
    if (message.type() === 'error' && !isExpected(message.text())) errors.push(message.text())
  })

  let platformCode = ''

  async function become({ company, user }: Visitor) {
    if (company && platformCode !== `velmora-${company}`) {
      platformCode = `velmora-${company}`
      await context.addInitScript(`globalThis.platformCode = '${platformCode}'`)
    }
    if (!user) return
    await page.goto(`${url}dev/calls`)
    await page.evaluate(keepLogin(`${platformCode}_token`, tokenOf(user)))
  }

  async function tell<T>(path: string, data?: unknown): Promise<T> {
    const answer = await context.request.post(`${url}dev/${path}`, { data })
    return answer.json()
  }

  await become({ company: 'mall' })
  const phone: Phone = {
    context,
    page,
    errors,
    async open(address = '', visitor = {}) {
      await become(visitor)
      // From another document, so that a mere change of the hash opens the app anew too.
      if (!page.url().endsWith('/dev/calls')) await page.goto('about:blank')
      await page.goto(address ? `${url}#${address}` : url, { waitUntil: 'commit' })
    },
    async openGallery(component, visitor) {
      await become({ user: 'main', ...visitor })
      await page.goto(`${url}gallery/gallery.html${component ? `#/gallery/${component}` : ''}`)
    },
    logIn: (user = 'main', company = undefined) => become({ user, company }),
    setFaults: (...faults) => tell('faults', faults),
    calls: () => tell('calls'),
    passTime: (ms) => tell('clock', { ms }),
    reset: () => tell('reset'),
  }
  return phone
}
