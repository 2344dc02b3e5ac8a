import { test } from 'vitest'
import { frameAfter, report, scrollThrough, slowPhone } from './measure'

const GOODS = 500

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
  const slowest = await scrollThrough(page, 'goods-cell', GOODS)
  report(`the slowest of 95 in 100 frames, with ${pictures}`, slowest, 32, ' ms')
  await context.close()
})
