/*
 * Scrolls a list of five hundred goods and holds the slow end of its frame times against an idle
 * frame, once with drawings and once with a JPEG in their place.
 */
import { test } from 'vitest'
import type { GoodsRecord } from '@/common/api/goods'
import { compare, frameAfter, intercept, lengthenList, scrollThrough, slowPhone, timeFrame } from './measure'

const GOODS = 500

// The development server's drawings are parsed and painted on the page's own thread; a shop's photos are not.
test.for(['drawings', 'photos'])(`scrolling a list to ${GOODS} goods with %s`, async (pictures) => {
  const { page, open, context } = await slowPhone()
  const frame = await timeFrame(page)
  if (pictures === 'photos') {
    await open('/pages/home/good')
    await page.evaluate(frameAfter(`document.querySelector('.goods-cell img:not(.waiting)')`))
    const body = await page.locator('.goods-cover').first().screenshot({ type: 'jpeg' })
    // Set up only after the shot, which needs a real picture on the screen.
    await intercept(page, '/media/', () => ({ body, contentType: 'image/jpeg' }))
  }
  await lengthenList<GoodsRecord>(page, '/api/goods/list', GOODS, (goods, shift) => {
    // Goods 5 on page 3 becomes 300005, and its picture's address carries that id, so that
    // repeated goods don't share one cached picture.
    goods.goods_id += shift
    for (const picture of goods.head ?? []) picture.pic_thumb += `?goods=${goods.goods_id}`
  })
  await open('/pages/home/good')
  await page.evaluate(frameAfter(`document.querySelector('.goods-cell')`))
  const slowest = await scrollThrough(page, 'goods-cell', GOODS)
  compare(`scrolling ${GOODS} goods with ${pictures}: 95 in 100 frames`, slowest, frame, 1.9)
  await context.close()
})
