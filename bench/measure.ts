import type { CDPSession, Page } from 'playwright-core'
import { expect } from 'vitest'
import { openPhone } from '../tests/browser/app'

const SLOWER = 4

export const median = (values: number[]) =>
  values.toSorted((one, other) => one - other)[values.length >> 1] ?? 0

/** Makes the processor of a phone as slow as a cheap one's. */
export async function slowDown(page: Page): Promise<CDPSession> {
  const session = await page.context().newCDPSession(page)
  await session.send('Emulation.setCPUThrottlingRate', { rate: SLOWER })
  return session
}

export async function slowPhone() {
  const phone = await openPhone()
  return { ...phone, session: await slowDown(phone.page) }
}

const ROWS = 800

/** As much work as a tap may cost. */
const drawRows = `document.body.innerHTML = Array.from({ length: ${ROWS} }, (_, at) =>
  '<p style="display: flex; gap: 8px"><b>Row ' + at + '</b><span>a text of its own</span><i>12.50</i></p>').join('')`

/**
 * Milliseconds that the phone takes to draw a list of plain rows. What no bare page could do is told in these, so
 * that a report from one machine holds for another.
 */
export async function timeRows(page: Page): Promise<number> {
  const times: number[] = []
  for (let run = 0; run < 9; run++) {
    const step = `document.body.replaceChildren(); setTimeout(() => { ${drawRows} })`
    times.push(await timeStep(page, step, 'document.body.firstChild'))
  }
  return median(times)
}

/** Resolves with the time of the first frame that is drawn after the condition holds. */
export const frameAfter = (condition: string) => `new Promise((resolve) => {
  const look = () => requestAnimationFrame((${condition}) ? () => resolve(performance.now()) : look)
  look()
})`

/** Milliseconds until an address shows what the condition tells of. */
export async function timeVisit(page: Page, session: CDPSession, address: string, condition: string) {
  await page.addInitScript(`window.shown = ${frameAfter(condition)}`)
  await page.goto(address, { waitUntil: 'commit' })
  // Asked past Playwright, whose own script would run in the middle of the start.
  const asked = { expression: 'window.shown', awaitPromise: true, returnByValue: true }
  const { result } = await session.send('Runtime.evaluate', asked)
  return result.value as number
}

/** A condition: the page of this route is on top and shows a text. */
export const isOnTop = (route: string) =>
  `!!document.querySelector('[data-route="${route}"]:not(.covered) .page-scroller')?.innerText.trim()`

/** Milliseconds from a step to the first frame after a condition holds. Both are scripts of the page. */
export const timeStep = (page: Page, step: string, condition: string) =>
  page.evaluate<number>(`(async () => {
    const start = performance.now()
    ${step}
    return (await ${frameAfter(condition)}) - start
  })()`)

export const HOME = '[data-route="pages/index"]'

/** The tabs are there, and something above them. */
export const homeIsShown = `(() => {
  const home = document.querySelector('${HOME}, #bare')
  const tabs = home?.querySelector('#J_menu')
  return !!tabs && !home.querySelector('[aria-busy="true"]') && home.innerText.length > tabs.innerText.length
})()`

export const GOODS = '[data-route="pages/goods/detail"]'

/** All that its first screen holds: the rows come last. */
export const goodsIsShown = `(() => {
  const goods = document.querySelector('${GOODS}, #bare')
  return !!goods?.querySelector('.bottom-bar') && !!goods.querySelector('.card.rows')
})()`

type Answer = { contentType: string; body: Buffer }

/**
 * Answers the requests whose address contains a text. Playwright's own routes turn the browser's cache off, so
 * that a picture is fetched again for every element that shows it, which no phone does.
 */
export async function intercept(
  page: Page,
  text: string,
  answer: (url: string, headers: Record<string, string>) => Answer | Promise<Answer>,
) {
  const session = await page.context().newCDPSession(page)
  session.on('Fetch.requestPaused', async ({ requestId, request }) => {
    try {
      const { contentType, body } = await answer(request.url, request.headers)
      const responseHeaders = [{ name: 'content-type', value: contentType }]
      await session.send('Fetch.fulfillRequest', {
        requestId,
        responseCode: 200,
        responseHeaders,
        body: body.toString('base64'),
      })
    } catch (error) {
      if (!page.isClosed()) console.error(error)
    }
  })
  await session.send('Fetch.enable', { patterns: [{ urlPattern: `*${text}*` }] })
}

/** No company has so many rows: each page of a list repeats the first, whose rows `renew` makes others. */
export const lengthenList = <Row>(
  page: Page,
  path: string,
  total: number,
  renew: (row: Row, shift: number) => void,
) =>
  intercept(page, path, async (url, headers) => {
    const asked = new URL(url)
    const shift = Number(asked.searchParams.get('page')) * 100_000
    asked.searchParams.set('page', '1')
    const answer = await (await page.request.get(asked.href, { headers })).json()
    for (const row of answer.data) renew(row, shift)
    return {
      contentType: 'application/json',
      body: Buffer.from(JSON.stringify({ ...answer, page: { total } })),
    }
  })

const PIXELS_A_FRAME = 60

/** How long the display shows a frame while the page does nothing. */
export async function timeFrame(page: Page): Promise<number> {
  const frames = await page.evaluate<number[]>(`new Promise((resolve) => {
    const times = []
    requestAnimationFrame(function next(now) {
      if (times.push(now) > 60) resolve(times.slice(1).map((time, at) => time - times[at]))
      else requestAnimationFrame(next)
    })
  })`)
  return median(frames)
}

/**
 * Scrolls down a step a frame, until so many cells of a class have come and the end is in view. Gives the
 * milliseconds of the slowest of 95 in 100 frames.
 */
export async function scrollThrough(page: Page, cell: string, count: number): Promise<number> {
  const frames = await page.evaluate<number[]>(`new Promise((resolve) => {
    const scroller = document.querySelector('.page-scroller')
    const cells = document.getElementsByClassName('${cell}')
    const frames = []
    let before
    requestAnimationFrame(function step(now) {
      if (before) frames.push(now - before)
      before = now
      const from = scroller.scrollTop
      scroller.scrollTop = from + ${PIXELS_A_FRAME}
      if (scroller.scrollTop === from && cells.length >= ${count}) resolve(frames)
      else requestAnimationFrame(step)
    })
  })`)
  return frames.sort((one, other) => one - other)[Math.floor(frames.length * 0.95)] ?? 0
}

interface Snapshot {
  snapshot: { meta: { node_fields: string[]; node_types: [string[]] } }
  nodes: number[]
}

/** KB that live objects take. Compiled code doesn't count: it grows until the engine has learnt the app. */
export async function heapOf(session: CDPSession): Promise<number> {
  const chunks: string[] = []
  const keep = ({ chunk }: { chunk: string }) => void chunks.push(chunk)
  session.on('HeapProfiler.addHeapSnapshotChunk', keep)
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
  for (let node = 0; node < nodes.length; node += node_fields.length) {
    if (nodes[node + type] !== code) bytes += nodes[node + size] ?? 0
  }
  return bytes / 1024
}

/** Prints a line of the report: what, its figure, the milliseconds behind it, and the aim. */
export function report(what: string, value: number, aim: number, { unit = 'times', ms = Number.NaN } = {}) {
  const figure = `${value.toFixed(unit === 'times' ? 2 : 0)} ${unit}`
  const time = Number.isNaN(ms) ? '' : `${ms.toFixed()} ms`
  console.log(
    `${value <= aim ? 'ok  ' : 'OVER'} ${what.padEnd(72)} ${figure.padStart(10)} ${time.padStart(9)}   at most ${aim}`,
  )
  expect.soft(value, what).toBeLessThanOrEqual(aim)
}

/** Prints how many times one time is another. */
export const compare = (what: string, ms: number, against: number, aim: number) =>
  report(what, ms / against, aim, { ms })
