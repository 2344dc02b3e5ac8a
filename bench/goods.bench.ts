/*
 * Times how a goods page opens from the home page and closes again, and checks that memory levels
 * off over many visits. For the first test a bare page is made from one recorded opening. Five
 * fresh phones then give a first opening each, and the last of them goes on to the repeated rounds
 * and finally shows the bare page. First frames and returns are held against plain rows, content
 * against the bare page, and first openings against later ones.
 */
import type { Page } from 'playwright-core'
import { test } from 'vitest'
import { noteCalls, type Screen, screenOf, writeBare } from './bare'
import {
  compare,
  frameAfter,
  GOODS,
  goodsIsShown,
  HOME,
  heapOf,
  isOnTop,
  median,
  report,
  slowPhone,
  timeRows,
  timeStep,
} from './measure'

const FIRSTS = 5
const OPENINGS = 15
const WINDOW = 50
/** Longer than pages slide, and than the navigator ignores a second tap. */
const REST_MS = 550
/** A look at the home page, in which the code of the next one comes. */
const LOOK_MS = 4000

const CELL = `document.querySelector('${HOME} .goods-cell img')`

async function openHome() {
  const phone = await slowPhone()
  // Drawing the rows wipes the page's body, so this has to precede the visit.
  const rows = await timeRows(phone.page)
  await phone.open('/pages/index', { user: 'main' })
  await phone.page.evaluate(frameAfter(CELL))
  await phone.page.waitForTimeout(LOOK_MS)
  return { ...phone, rows }
}

/** Milliseconds until the goods' page is there, and until it has its content. */
const openGoods = (page: Page) =>
  page.evaluate<[number, number]>(`(async () => {
    const start = performance.now()
    ${CELL}.click()
    const frame = ${frameAfter(`document.querySelector('${GOODS}')`)}
    const content = ${frameAfter(goodsIsShown)}
    return [(await frame) - start, (await content) - start]
  })()`)

async function goBack(page: Page) {
  await page.waitForTimeout(REST_MS)
  const time = await timeStep(page, 'history.back()', isOnTop('pages/index'))
  // A goods page still in the document would meet the next opening's condition at once and give a
  // time near zero.
  await page.locator(GOODS).waitFor({ state: 'detached' })
  await page.waitForTimeout(REST_MS)
  return time
}

/** A bare page that shows a goods at a call of `draw()`. */
async function writeBareGoods() {
  const { page, context } = await openHome()
  // Starts after the home page has settled, so that its calls stay out.
  const calls = noteCalls(page)
  const { screen, answered } = await page.evaluate<Screen>(`(async () => {
    performance.clearResourceTimings()
    ${CELL}.click()
    await ${frameAfter(goodsIsShown)}
    return ${screenOf(GOODS)}
  })()`)
  // Calls answered after the screen was copied aren't needed to show it. The list of answered
  // addresses was cleared before the tap and read together with the screen, so it tells which
  // calls came in time.
  const made = calls.filter(({ url }) => answered.includes(url))
  const address = await writeBare(page, 'goods', [made], screen)
  await context.close()
  return address
}

test('opening a goods from the home page, and going back', async () => {
  const bare = await writeBareGoods()
  const firsts: number[] = []
  // Starts at 1 because the phone opened after the loop gives the fifth first opening.
  for (let run = 1; run < FIRSTS; run++) {
    const { page, context } = await openHome()
    firsts.push((await openGoods(page))[1])
    await context.close()
  }
  const { page, rows, context } = await openHome()
  firsts.push((await openGoods(page))[1])
  await goBack(page)

  const [frames, contents, returns]: [number[], number[], number[]] = [[], [], []]
  for (let round = 0; round < OPENINGS; round++) {
    const [frame, content] = await openGoods(page)
    frames.push(frame)
    contents.push(content)
    returns.push(await goBack(page))
  }
  await page.goto(bare)
  const least: number[] = []
  for (let round = 0; round < OPENINGS; round++) {
    await page.waitForTimeout(REST_MS)
    // Without the emptying, the screen of the round before would meet the condition straight away.
    // The call to draw isn't awaited, since the condition itself watches for the result.
    const step = `document.querySelector('#bare').replaceChildren(); draw()`
    least.push(await timeStep(page, step, goodsIsShown))
  }
  await context.close()
  compare('a goods page: first frame', median(frames), rows, 1)
  compare('a goods page: content, against a bare page', median(contents), median(least), 2)
  compare('a goods page: content, the first time against later', median(firsts), median(contents), 1.2)
  compare('going back', median(returns), rows, 1)
})

/** Opens a page as a link of the app does. Its guard against a second tap would hold up whoever hurries. */
const follow = (address: string) => `(() => {
  const provided = document.querySelector('#app').__vue_app__._context.provides
  const services = Reflect.ownKeys(provided).map((key) => provided[key]).find((value) => value?.goPage)
  services.store.navigateToClicked = false
  services.goPage('${address}')
})()`

/** Those that shoppers come back to most. */
const VISITED = [
  { address: '/pages/goods/detail?goods_id=10160', content: '.bottom-bar' },
  { address: '/pages/cart/index', content: '.cart-line' },
  { address: '/pages/me/order_detail?id=100001', content: '.bottom-bar' },
]

test(`the memory after ${3 * WINDOW} pages`, async () => {
  const { page, session, context } = await openHome()
  // Only what is left behind counts, so this phone hurries.
  await session.send('Emulation.setCPUThrottlingRate', { rate: 1 })
  const heaps: number[] = []
  for (let opening = 1; opening <= 3 * WINDOW; opening++) {
    // The remainder stays within the list, so the empty entry serves only the type checker. Each
    // address gets 50 of the 150 visits.
    const { address, content } = VISITED[opening % VISITED.length] ?? { address: '', content: '' }
    // The route is the address without its leading slash and query: pages/goods/detail for the
    // first entry.
    const opened = page.locator(`[data-route="${address.slice(1).split('?')[0]}"]`)
    await page.evaluate(follow(address))
    await opened.locator(content).first().waitFor()
    await page.evaluate('history.back()')
    // The next visit, and the heap figure, must not meet a page that is still sliding out.
    await opened.waitFor({ state: 'detached' })
    if (opening % WINDOW === 0) heaps.push(await heapOf(session))
  }
  // Figures are taken after 50, 100 and 150 pages. The first is dropped, as caches still fill
  // then; after that 20,000 KB may grow to 20,200.
  const [, before = 0, after = 0] = heaps
  report(`memory: the last ${WINDOW} pages, against the ${WINDOW} before`, after / before, 1.01)
  await context.close()
})
