/*
 * Times going back from a goods page and opening it again through the browser's history, and
 * measures how much the heap grows over the rounds.
 */
import { test } from 'vitest'
import { frameAfter, heapOf, isOnTop, median, report, slowPhone, timeStep } from './measure'

const OPENINGS = 50
/** Longer than pages slide. */
const SLIDE_MS = 300
const INNER = 'pages/goods/detail'

test('opening pages and going back', async () => {
  const { page, session, open, context } = await slowPhone()
  const time = (step: string, route: string) => timeStep(page, step, isOnTop(route))
  await open(`/pages/index?url=${encodeURIComponent(`/${INNER}?goods_id=10000`)}`)
  await page.evaluate(frameAfter(isOnTop(INNER)))
  const [opened, closed]: [number[], number[]] = [[], []]
  let heap = 0
  // The first few rounds fill caches.
  for (let round = -5; round < OPENINGS; round++) {
    // Measured after the five warming rounds, so the growth reported covers the 50 that follow.
    if (round === 0) heap = await heapOf(session)
    // Going back comes first because the goods page already lies on top; going forward restores
    // that for the next round.
    closed.push(await time('history.back()', 'pages/index'))
    await page.waitForTimeout(SLIDE_MS)
    opened.push(await time('history.forward()', INNER))
    await page.waitForTimeout(SLIDE_MS)
  }
  report('opening a page', median(opened), 100, ' ms')
  report('going back', median(closed), 100, ' ms')
  report(`heap growth after ${OPENINGS} pages`, (await heapOf(session)) - heap, 200, ' KB')
  await context.close()
})
