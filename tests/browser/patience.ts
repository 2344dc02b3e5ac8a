import { setTimeout as sleep } from 'node:timers/promises'
import type { Locator, Page, Request } from 'playwright-core'

/** A request that is open for longer is held back by its test, or is a stream. */
const HELD_MS = 2000
const ACTIONS = ['click', 'dblclick', 'tap', 'hover', 'fill'] as const

const asked = new WeakMap<Page, Map<Request, number>>()
let isTaught = false

async function answered(page: Page) {
  const isAsking = () => [...(asked.get(page)?.values() ?? [])].some((since) => Date.now() - since < HELD_MS)
  do {
    while (isAsking()) await sleep(10)
    // The app takes in what has come, and may ask for more.
    await page.evaluate('0').catch(() => {})
  } while (isAsking())
}

function teach(locators: Locator) {
  for (const name of ACTIONS) {
    const act = locators[name] as (this: Locator, ...values: unknown[]) => Promise<void>
    locators[name] = async function (this: Locator, ...values: unknown[]) {
      await this.waitFor()
      await answered(this.page())
      return act.apply(this, values)
    }
  }
  isTaught = true
}

/**
 * The app drops a tap on what is still busy, and a test taps before a user could have seen anything. So on this page
 * each tap and each typing first waits for the answers that are on their way.
 */
export function bePatient(page: Page) {
  const open = new Map<Request, number>()
  const end = (request: Request) => void open.delete(request)
  page.on('requestfinished', end).on('requestfailed', end)
  page.on('request', (request) => {
    if (['fetch', 'xhr', 'script', 'stylesheet'].includes(request.resourceType()))
      open.set(request, Date.now())
  })
  asked.set(page, open)
  if (!isTaught) teach(Object.getPrototypeOf(page.locator('html')))
}
