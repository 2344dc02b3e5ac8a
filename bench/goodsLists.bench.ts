import { test } from 'vitest'
import { frameAfter, report, slowPhone } from './measure'

const GOODS = 500
const PIXELS_A_FRAME = 60

/** Scrolls down a step a frame until all goods have come and the end is in view. Gives each frame's length. */
const scrollToEnd = `new Promise((resolve) => {
  const scroller = document.querySelector('.page-scroller')
  const cells = document.getElementsByClassName('goods-cell')
  const frames = []
  let before
  requestAnimationFrame(function step(now) {
    if (before) frames.push(now - before)
    before = now
    const from = scroller.scrollTop
    scroller.scrollTop = from + ${PIXELS_A_FRAME}
    if (scroller.scrollTop === from && cells.length >= ${GOODS}) resolve(frames)
    else requestAnimationFrame(step)
  })
})`

// The development server's drawings are parsed and painted on the page's own thread; a shop's photos are not.
test.for(['drawings', 'photos'])(`scrolling a list to ${GOODS} goods with %s`, async (pictures) => {
  const { page, open, context } = await slowPhone()
  if (pictures === 'photos') {
    await open('/pages/home/good')
    await page.evaluate(frameAfter(`document.querySelector('.goods-cell img:not(.waiting)')`))
    const body = await page.locator('.goods-cover').first().screenshot({ type: 'jpeg' })
    await page.route(/\/media\//, (route) => route.fulfill({ body, contentType: 'image/jpeg' }))
  }
  // No company has so many: each page repeats the first.
  await page.route(/\/api\/goods\/list/, async (route) => {
    const asked = new URL(route.request().url())
    const shift = Number(asked.searchParams.get('page')) * 100_000
    asked.searchParams.set('page', '1')
    const answer = await (await route.fetch({ url: asked.href })).json()
    for (const goods of answer.data) {
      goods.goods_id += shift
      for (const picture of goods.head) picture.pic_thumb += `?goods=${goods.goods_id}`
    }
    await route.fulfill({ json: { ...answer, page: { total: GOODS } } })
  })
  await open('/pages/home/good')
  await page.evaluate(frameAfter(`document.querySelector('.goods-cell')`))
  const frames = (await page.evaluate<number[]>(scrollToEnd)).sort((one, other) => one - other)
  const slowest = frames[Math.floor(frames.length * 0.95)] ?? 0
  report(`the slowest of 95 in 100 frames, with ${pictures}`, slowest, 32, ' ms')
  await context.close()
})
