/*
 * Measures a start of the app and its page changes on a slowed phone, and prints each figure
 * beside its aim. The start test records one visit at full speed, writes the calls, markup and
 * styles it saw into a floor page in the site's folder, then times app and floor in turn, so that
 * its aim is a ratio and not a number of milliseconds. Recording has to come before writing, and
 * writing before timing. The other test steps back and forth in one phone's history and compares
 * the heap before and after.
 */
import { writeFileSync } from 'node:fs'
import { gzipSync } from 'node:zlib'
import type { CDPSession } from 'playwright-core'
import { expect, inject, test } from 'vitest'
import { openPhone } from '../tests/browser/app'

const SLOWER = 4
const STARTS = 7
const OPENINGS = 50
/** Longer than pages slide. */
const SLIDE_MS = 300
const INNER = 'pages/goods/detail'
/**
 * Lies in the assets folder so that relative addresses in the copied styles still lead to their
 * files.
 */
const FLOOR = 'assets/floor.html'

/**
 * Sorts a copy, so the caller's list keeps its order. Seven values give index 3, the middle; an
 * even count gives the upper of the two middle values, and an empty list gives 0.
 */
const median = (values: number[]) => values.toSorted((one, other) => one - other)[values.length >> 1] ?? 0

/** The tabs are there, and something above them. */
const homeIsShown = `(() => {
  const home = document.querySelector('[data-route="pages/index"], #floor')
  const tabs = home?.querySelector('#J_menu')
  return !!tabs && !home.querySelector('[aria-busy="true"]') && home.innerText.length > tabs.innerText.length
})()`

/** Resolves with the time of the first frame that is drawn after the condition holds. */
const frameAfter = (condition: string) => `new Promise((resolve) => {
  const look = () => requestAnimationFrame((${condition}) ? () => resolve(performance.now()) : look)
  look()
})`

async function slowPhone() {
  const phone = await openPhone()
  const session = await phone.context.newCDPSession(phone.page)
  await session.send('Emulation.setCPUThrottlingRate', { rate: SLOWER })
  return { ...phone, session }
}

/** Milliseconds until an address shows the home page. */
async function timeHome(address: string): Promise<number> {
  const { page, session, context } = await slowPhone()
  // Has to be registered before the visit, so that the watch begins with the document. The page's
  // clock starts at the navigation, so the resolved time is already the duration.
  await page.addInitScript(`window.shown = ${frameAfter(homeIsShown)}`)
  // Waiting for the load event, as is the default, could outlast the moment to be measured.
  await page.goto(address, { waitUntil: 'commit' })
  // Asked past Playwright, whose own script would run in the middle of the start.
  const asked = { expression: 'window.shown', awaitPromise: true, returnByValue: true }
  const { result } = await session.send('Runtime.evaluate', asked)
  await context.close()
  return result.value
}

interface Recorded {
  scriptBytes: number
  calls: { url: string; init: { method: string; headers: Record<string, string>; body?: string } }[]
  screen: string
  style: string
}

/** What a start loads until the home page is shown, and what it then shows. */
async function recordStart(): Promise<Recorded> {
  const { page, context } = await openPhone()
  // The listener can't wait, so it keeps promises of the bodies, which are read once the home page
  // is shown.
  const scripts: Promise<Buffer>[] = []
  const calls: Recorded['calls'] = []
  page.on('response', (answer) => {
    const asked = answer.request()
    if (asked.resourceType() === 'script') scripts.push(answer.body())
    if (!new URL(asked.url()).pathname.startsWith('/api/')) return
    const init = { method: asked.method(), headers: asked.headers(), body: asked.postData() ?? undefined }
    calls.push({ url: asked.url(), init })
  })
  await page.goto(inject('site').url)
  await page.evaluate(frameAfter(homeIsShown))
  // Each script is compressed by itself, so the sum doesn't depend on how the server sent them.
  const scriptBytes = (await Promise.all(scripts)).reduce((sum, body) => sum + gzipSync(body).length, 0)
  const screen = await page.evaluate<string>(`document.querySelector('[data-route="pages/index"]').outerHTML`)
  const style = await page.evaluate<string>(
    `[...document.styleSheets].flatMap(({ cssRules }) => [...cssRules].map(({ cssText }) => cssText)).join('')`,
  )
  await context.close()
  return { scriptBytes, calls, screen, style }
}

/** The least that a start can take: the same calls, the same screen, and nothing else. */
function writeFloor({ calls, screen, style }: Recorded) {
  // The first call to be answered goes alone and the others together after it: for a, b and c the
  // floor takes a, then the slower of b and c. At least one call must have been recorded, since
  // undefined has no JSON text to escape.
  const [first, ...others] = calls
  // A closing script tag within the recorded markup would end the floor's script early. The added
  // backslash changes nothing in the string that JavaScript reads.
  const text = (value: unknown) => JSON.stringify(value).replaceAll('</', '<\\/')
  writeFileSync(
    `${inject('site').folder}/${FLOOR}`,
    `<!doctype html><meta charset="utf-8"><meta name="viewport" content="width=device-width">
    <style>${style}</style><div id="floor"></div><script type="module">
    const ask = ({ url, init }) => fetch(url, init).then((answer) => answer.json())
    await ask(${text(first)})
    await Promise.all(${text(others)}.map(ask))
    document.querySelector('#floor').innerHTML = ${text(screen)}
    </script>`,
  )
}

/** Prints a line of the report and tells whether the aim is met. */
function report(what: string, value: number, aim: number, unit: string) {
  const isMet = value <= aim
  console.log(
    `${isMet ? 'ok  ' : 'OVER'} ${what}: ${value.toFixed(unit ? 0 : 2)}${unit} (aim: at most ${aim}${unit})`,
  )
  // A soft expectation fails the test but lets it go on, so the later figures are still printed.
  expect.soft(value, what).toBeLessThanOrEqual(aim)
}

test('the start', async () => {
  const recorded = await recordStart()
  report('scripts before the home page, compressed', recorded.scriptBytes / 1024, 150, ' KB')
  writeFloor(recorded)
  const [app, floor]: [number[], number[]] = [[], []]
  for (let run = 0; run < STARTS; run++) {
    app.push(await timeHome(inject('site').url))
    // Taking turns spreads a change in the machine's speed over both lists. The site's address has
    // to end in a slash, as the floor's path has none in front.
    floor.push(await timeHome(inject('site').url + FLOOR))
  }
  console.log(`     home page after ${median(app).toFixed()} ms, floor ${median(floor).toFixed()} ms`)
  report('home page, against the floor', median(app) / median(floor), 1.5, '')
})

/**
 * All nodes lie in one flat list, with as many numbers for each as there are field names. A node's
 * type is an index into the first list of types.
 */
interface Snapshot {
  snapshot: { meta: { node_fields: string[]; node_types: [string[]] } }
  nodes: number[]
}

/** KB that live objects take. Compiled code doesn't count: it grows until the engine has learnt the app. */
async function heapOf(session: CDPSession): Promise<number> {
  const chunks: string[] = []
  const keep = ({ chunk }: { chunk: string }) => void chunks.push(chunk)
  session.on('HeapProfiler.addHeapSnapshotChunk', keep)
  // Garbage that still waits for collection would otherwise count as growth.
  await session.send('HeapProfiler.collectGarbage')
  await session.send('HeapProfiler.takeHeapSnapshot')
  session.off('HeapProfiler.addHeapSnapshotChunk', keep)
  const { snapshot, nodes } = JSON.parse(chunks.join('')) as Snapshot
  const { node_fields, node_types } = snapshot.meta
  const [type, size, code] = [
    node_fields.indexOf('type'),
    node_fields.indexOf('self_size'),
    node_types[0].indexOf('code'),
  ]
  let bytes = 0
  // If a node had seven fields with its size at index 3, the sizes would be at 3, 10, 17 and so
  // on.
  for (let node = 0; node < nodes.length; node += node_fields.length) {
    if (nodes[node + type] !== code) bytes += nodes[node + size] ?? 0
  }
  return bytes / 1024
}

test('opening pages and going back', async () => {
  const { page, session, open, context } = await slowPhone()
  const isOnTop = (route: string) =>
    `!!document.querySelector('[data-route="${route}"]:not(.covered) .page-scroller')?.innerText.trim()`
  // Step and wait run in one script within the page, so the messages between test and browser
  // aren't timed.
  const time = (step: string, route: string) =>
    page.evaluate<number>(`(async () => {
      const start = performance.now()
      ${step}
      return (await ${frameAfter(isOnTop(route))}) - start
    })()`)
  await open(`/pages/index?url=${encodeURIComponent(`/${INNER}?goods_id=10000`)}`)
  await page.evaluate(frameAfter(isOnTop(INNER)))
  const [opened, closed]: [number[], number[]] = [[], []]
  let heap = 0
  // The first few rounds fill caches.
  for (let round = -5; round < OPENINGS; round++) {
    if (round === 0) heap = await heapOf(session)
    closed.push(await time('history.back()', 'pages/index'))
    await page.waitForTimeout(SLIDE_MS)
    opened.push(await time('history.forward()', INNER))
    await page.waitForTimeout(SLIDE_MS)
  }
  report('opening a page', median(opened), 100, ' ms')
  report('going back', median(closed), 100, ' ms')
  // Every round ends with a step forward, so both heap figures are taken with the inner page on
  // top.
  report(`heap growth after ${OPENINGS} pages`, (await heapOf(session)) - heap, 200, ' KB')
  await context.close()
})
