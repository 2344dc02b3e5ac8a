import type { Page, Request } from 'playwright-core'
import type { Fault } from '../../server/world'
import type { Visit } from './addresses'
import type { App } from './phone'

const PATIENCE_MS = 30_000
const QUIET_MS = 150

/** What the app asks for whichever page it is opened on. */
export const START_UP = [
  '/api/app/config/template',
  '/api/company/business/config',
  '/api/home/conf',
  '/api/shop/info',
  '/api/user/profile',
  '/api/user/config/check',
  '/api/vip/audit/apply/result',
  '/api/agent/detail',
]

/** The first fault that fits a path holds, and an answer that is late by nothing is a sound one. */
const afterStartUp = (kind: Fault['kind']): Fault[] => [
  ...START_UP.map((path): Fault => ({ path, kind: 'late', ms: 0 })),
  { path: '*', kind },
]

/** How the server may behave. From the worst to the best, so that nothing that a phone keeps hides a failure. */
export const STATES = {
  /** Nothing is answered, not even the company's configuration. */
  down: [{ path: '*', kind: 'status' }],
  /** Every answer is without data, the company's configuration too. */
  hollow: [{ path: '*', kind: 'empty' }],
  /** The app starts, and the page's own requests fail. */
  failing: afterStartUp('status'),
  /** The app starts, and the page's own requests are answered without data. */
  empty: afterStartUp('empty'),
  data: [],
} satisfies Record<string, Fault[]>

export type State = keyof typeof STATES

export const topScroller = `[...document.querySelectorAll('.page-frame:not(.covered) .page-scroller')].pop()`

export const pullDown = `(() => {
  const target = ${topScroller}
  const send = (type, ...heights) => {
    const touches = heights.map((clientY) => new Touch({ identifier: 1, target, clientX: 9, clientY }))
    target.dispatchEvent(new TouchEvent(type, { touches, bubbles: true, cancelable: true }))
  }
  send('touchstart', 100)
  send('touchmove', 500)
  send('touchend')
})()`

const showsSomething = `(() => {
  const body = ${topScroller}
  return !!body && (body.innerText.trim() !== '' || !!body.querySelector('img, svg, canvas, iframe, video'))
})()`

/** A script: whether an element can be seen. */
export const isSeen = `((element) =>
  element.getClientRects().length > 0 && getComputedStyle(element).visibility === 'visible')`

/** The pane of a tab that was never chosen is hidden, and hasn't begun to load. */
const isWaiting = `[...document.querySelectorAll(
  '.page-frame:not(.covered) :is([aria-busy="true"], .page-pull.moving, .page-wait), .system.mask',
)].some(${isSeen})`

/**
 * Does a step and waits until the page has come to rest. Tells what it does instead, if it never does. `isRest`: a
 * script that tells of rest though something on the page still waits.
 */
export async function settle(
  page: Page,
  step: () => Promise<unknown>,
  isRest = 'false',
): Promise<string | undefined> {
  const open = new Set<Request>()
  let changes = 0
  function begin(request: Request) {
    // What the document before had asked for will never end.
    if (request.isNavigationRequest() && !request.frame().parentFrame()) open.clear()
    if (!['fetch', 'xhr', 'script', 'stylesheet'].includes(request.resourceType())) return
    if (new URL(request.url()).hostname === '127.0.0.1') open.add(request)
    changes++
  }
  const end = (request: Request) => void (open.delete(request) && changes++)
  const look = () =>
    page.evaluate<string>(
      `${isRest} ? '' : ${isWaiting} ? 'waits for ever' : ${showsSomething} ? '' : 'is blank'`,
    )

  page.on('request', begin).on('requestfinished', end).on('requestfailed', end)
  try {
    await step()
    const deadline = Date.now() + PATIENCE_MS
    for (;;) {
      const before = changes
      // By the page's own clock, which a busy machine slows as it slows the app.
      const unrest = await page
        .evaluate(`new Promise((resolve) => setTimeout(() => requestAnimationFrame(resolve), ${QUIET_MS}))`)
        .then(look)
        .catch((error) => (page.isClosed() ? Promise.reject(error) : 'reloads for ever'))
      if (!unrest && !open.size && changes === before) return undefined
      if (Date.now() > deadline) return unrest || 'asks the server for ever'
    }
  } finally {
    page.off('request', begin).off('requestfinished', end).off('requestfailed', end)
  }
}

/** Opens a page while the server is in a state, and lets it settle. */
export async function visit(app: App, { address, company = 'mall', user = 'main' }: Visit, state: State) {
  await app.logIn(user, company)
  await app.setFaults(...STATES[state])
  return settle(app.page, () => app.open(address))
}

const shownFlaws = (unfit: RegExp) => `(() => {
  const fields = [...document.querySelectorAll('input, textarea')].flatMap((field) => [field.value, field.placeholder])
  const lines = [...document.body.innerText.split('\\n'), ...fields]
  const flaws = lines.filter((line) => ${unfit}.test(line)).map((line) => 'shows "' + line + '"')
  return document.querySelector('[data-thrown]') ? ['shows the view for a thrown error', ...flaws] : flaws
})()`

/** What no user should see, and the errors since the last look. */
export async function findFlaws(
  { page, errors }: App,
  unfit = /undefined|NaN|\[object Object]/,
): Promise<string[]> {
  return [...(await page.evaluate<string[]>(shownFlaws(unfit))), ...errors.splice(0)]
}
