import { test } from 'vitest'
import { frameAfter, heapOf, isOnTop, median, report, slowPhone, timeStep } from './measure'

const OPENINGS = 50
/** Longer than pages slide, and than the navigator ignores a second tap. */
const REST_MS = 550

const HOME = '[data-route="pages/index"]'
const DETAIL = '[data-route="pages/goods/detail"]'
const CELL = `document.querySelector('${HOME} .goods-cell img')`

test('opening a goods from the home page, and going back', async () => {
  const { page, session, open, context } = await slowPhone()
  await open('/pages/index', { user: 'main' })
  await page.evaluate(frameAfter(CELL))
  const [frames, contents, returns]: [number[], number[], number[]] = [[], [], []]
  let heap = 0
  // The first few rounds fill caches.
  for (let round = -5; round < OPENINGS; round++) {
    if (round === 0) heap = await heapOf(session)
    await page.waitForTimeout(REST_MS)
    const [frame, content] = await page.evaluate<[number, number]>(`(async () => {
      const start = performance.now()
      ${CELL}.click()
      const frame = ${frameAfter(`document.querySelector('${DETAIL}')`)}
      const content = ${frameAfter(`document.querySelector('${DETAIL} .bottom-bar')`)}
      return [(await frame) - start, (await content) - start]
    })()`)
    frames.push(frame)
    contents.push(content)
    await page.waitForTimeout(REST_MS)
    returns.push(await timeStep(page, 'history.back()', isOnTop('pages/index')))
    await page.locator(DETAIL).waitFor({ state: 'detached' })
  }
  report('goods page: first frame', median(frames), 100, ' ms')
  report('goods page: content', median(contents), 300, ' ms')
  report('goods page: content, the first time', contents[0] ?? 0, 300, ' ms')
  report('going back', median(returns), 100, ' ms')
  report(`heap growth after ${OPENINGS} goods pages`, (await heapOf(session)) - heap, 200, ' KB')
  await context.close()
})
