import { randomUUID } from 'node:crypto'
import { type Browser, type BrowserContext, chromium, type Page } from 'playwright-core'
import { afterAll, test as base, expect, inject } from 'vitest'
import type { Fault, RecordedCall } from '../../server/world'

/** One phone with a server to itself. */
export interface App {
  page: Page
  /** Uncaught errors and messages to the error console. A test that leaves any fails. */
  errors: string[]
  /** Opens the app on a page, or, without one, as a tap on its icon does. */
  open(url?: string): Promise<void>
  /** Opens the gallery as the tenant's main user: its list, or the examples of a component. */
  openGallery(component?: string): Promise<void>
  /** Signs the tenant's main user in, or another of its users. */
  logIn(userId?: number): Promise<void>
  /** Faults of the server, until the next call. */
  setFaults(...faults: Fault[]): Promise<void>
  /** The calls that the server has got. */
  calls(): Promise<RecordedCall[]>
  /** Forgets what users have changed. */
  reset(): Promise<void>
}

const PHONE = { viewport: { width: 375, height: 812 }, deviceScaleFactor: 2, hasTouch: true, isMobile: true }
const LOGIN_KEY = 'velmora-mall_token'

let browser: Promise<Browser> | undefined

afterAll(async () => (await browser)?.close())

/** The console also reports answers that a test has made to fail. */
const isExpected = (message: string) => message.startsWith('Failed to load resource')

export async function openPhone(): Promise<App & { context: BrowserContext }> {
  browser ??= chromium.launch({ executablePath: inject('chromium'), args: ['--no-sandbox'] })
  const url = inject('appUrl')
  const context = await (await browser).newContext(PHONE)
  await context.addCookies([{ name: 'world', value: randomUUID(), url }])
  const page = await context.newPage()
  const errors: string[] = []
  page.on('pageerror', (error) => errors.push(error.stack || `nobody caught the rejection: ${error}`))
  page.on('console', (message) => {
    if (message.type() === 'error' && !isExpected(message.text())) errors.push(message.text())
  })

  async function tell<T>(path: string, data?: unknown): Promise<T> {
    const answer = await context.request.post(`${url}dev/${path}`, { data })
    return answer.json()
  }

  async function logInAt(site: string, token = 'dev-login') {
    await page.goto(`${site}dev/calls`)
    await page.evaluate(keepLogin(`${inject('galleryUrl')}credentials.js`, token))
  }

  return {
    context,
    page,
    errors,
    async open(address = '') {
      // From an empty document, so that a mere change of the hash opens the app anew too.
      await page.goto('about:blank')
      await page.goto(address ? `${url}#${address}` : url, { waitUntil: 'commit' })
    },
    async openGallery(component) {
      const site = inject('galleryUrl')
      await logInAt(site)
      await page.goto(`${site}gallery.html${component ? `#/gallery/${component}` : ''}`)
    },
    logIn: (userId) => logInAt(url, userId ? `dev-login-${userId}` : undefined),
    setFaults: (...faults) => tell('faults', faults),
    calls: () => tell('calls'),
    reset: () => tell('reset'),
  }
}

/** A script that puts a token where the app keeps its own. */
const keepLogin = (storage: string, token: string) => `(async () => {
  const { credentials } = await import('${storage}')
  await credentials.open()
  credentials.set('${LOGIN_KEY}', '${token}')
  const isKept = () => Object.keys(localStorage).some((name) => name.endsWith('${LOGIN_KEY}'))
  while (!isKept()) await new Promise((resolve) => setTimeout(resolve, 5))
})()`

export const test = base.extend<{ app: App }>({
  // biome-ignore lint/correctness/noEmptyPattern: Vitest reads the needed fixtures from the pattern
  app: async ({}, use) => {
    const { context, ...app } = await openPhone()
    await use(app)
    // A request that the test answers may still be on its way.
    await app.page.unrouteAll({ behavior: 'ignoreErrors' })
    await context.close()
    expect(app.errors, 'errors in the browser').toEqual([])
  },
})

export { expect }
