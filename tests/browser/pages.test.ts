/*
 * Opens the app's routes one after another under good and bad answers, and collects those that
 * fail, stay blank or keep loading. The jobs wait in one queue, from which several phones take the
 * next until it is empty. For each job a phone sets its faults, and `findFault` opens the route,
 * waits for it to settle and then pulls it down to refresh. The small scripts given as strings run
 * inside the page.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { windows } from '@/start/windows'
import type { Fault } from '../../server/world'
import { type App, openPhone } from './app'

/** How many pages are open at once. */
const PHONES = 6
/**
 * `quiet` looks three times in this span, every 50 ms, for a request or a response.
 */
const QUIET_MS = 150

/** What a page needs in its address to show anything. */
const queries: Record<string, string> = {
  'pages/goods/detail': 'goods_id=10000',
  'pages/home/page': 'uri=page_101',
  'pages/home/webview': `src=${encodeURIComponent('/media/square/0/red-apple.svg')}`,
  'pages/saveimg': 'img=/media/square/0/red-apple.svg',
  'pages_sub/image': `src=${encodeURIComponent('/media/square/0/red-apple.svg')}`,
}

/**
 * The keys are paths such as '../../src/pages/goods/detail.vue', which is why `built` puts the
 * same ends around a route before it compares.
 */
const files = Object.keys(import.meta.glob('../../src/pages*/**/*.vue'))
const routes = Object.keys(windows)
/** The others share one notice, which asks the server for nothing. */
const built = routes.filter((route) => files.includes(`../../src/${route}.vue`))

/** Whether the page on top shows a text or a picture. */
const showsSomething = `(() => {
  const body = [...document.querySelectorAll('.page-frame:not(.covered) .page-scroller')].at(-1)
  return !!body && (body.innerText.trim() !== '' || !!body.querySelector('img, svg, canvas, iframe, video'))
})()`

/** Whether the app waits for nothing any more. */
const isDone = `!document.querySelector(
  '.page-frame:not(.covered) :is([aria-busy="true"], .page-pull.moving), .system.mask',
)`

/**
 * Plays a finger that goes down at 100, moves to 500 and lifts. The last call has no heights and
 * so sends an empty list of touches, as when the last finger leaves the glass.
 */
const pullDown = `(() => {
  const target = [...document.querySelectorAll('.page-frame:not(.covered) .page-scroller')].at(-1)
  const send = (type, ...heights) => {
    const touches = heights.map((clientY) => new Touch({ identifier: 1, target, clientX: 9, clientY }))
    target.dispatchEvent(new TouchEvent(type, { touches, bubbles: true, cancelable: true }))
  }
  send('touchstart', 100)
  send('touchmove', 500)
  send('touchend')
})()`

/** Waits until the page has asked for nothing for a moment. */
async function quiet(page: Page) {
  // Starting from now makes even a page that asks for nothing wait out the full span.
  let last = Date.now()
  const note = () => {
    last = Date.now()
  }
  page.on('request', note).on('response', note)
  while (Date.now() - last < QUIET_MS) await page.waitForTimeout(QUIET_MS / 3)
  // The same page serves many routes, and listeners left on it would pile up.
  page.off('request', note).off('response', note)
}

/**
 * Returns the first fault found, or undefined. Errors come before blankness, because an error is
 * often what left the page blank and says more.
 */
async function findFault({ open, page, errors }: App, route: string): Promise<string | undefined> {
  // Emptied in place: the phone goes on adding to this same array, so a new one would stay empty.
  errors.length = 0
  await open(`/${route}?${queries[route] ?? ''}`)
  const isShown = await page
    .waitForFunction(showsSomething, undefined, { timeout: 15_000 })
    .catch(() => false)
  await quiet(page)
  if (errors.length) return `${route}: ${errors.join('\n')}`
  if (!isShown) return `${route}: blank`
  const comesToRest = () => page.waitForFunction(isDone, undefined, { timeout: 15_000 }).catch(() => false)
  if (!(await comesToRest())) return `${route}: loads for ever`
  // Pulled only once the page is at rest, so a busy mark seen afterwards belongs to the refresh.
  await page.evaluate(pullDown)
  return (await comesToRest()) ? undefined : `${route}: refreshes for ever`
}

const states: { name: string; faults: Fault[]; opened: string[] }[] = [
  { name: 'with data', faults: [], opened: routes },
  { name: 'with empty answers', faults: [{ path: '*', kind: 'empty' }], opened: built },
  { name: 'with a failing server', faults: [{ path: '*', kind: 'status' }], opened: built },
]

test('every page opens with data, with empty answers and with a failing server', {
  timeout: 300_000,
}, async () => {
  // One job for each pair of state and route. With 10 routes, 8 of them built, that makes 10 + 8 +
  // 8 = 26.
  const waiting = states.flatMap(({ opened, ...state }) => opened.map((route) => ({ ...state, route })))
  const found: string[] = []
  async function work() {
    const phone = await openPhone()
    await phone.logIn()
    // `shift` runs without a pause in between, so two phones can't take the same job.
    for (let next = waiting.shift(); next; next = waiting.shift()) {
      // Set for each job, after the login, which therefore meets no faults. An empty list clears
      // those of the job before.
      await phone.setFaults(...next.faults)
      const fault = await findFault(phone, next.route)
      if (fault) found.push(`${next.name}, ${fault}`)
    }
    await phone.context.close()
  }
  await Promise.all(Array.from({ length: PHONES }, work))
  expect(found).toEqual([])
})
