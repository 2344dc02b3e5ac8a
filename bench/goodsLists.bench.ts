import { test } from 'vitest'
import type { GoodsRecord } from '@/common/api/goods'
import { frameAfter, intercept, lengthenList, report, scrollThrough, slowPhone } from './measure'

const GOODS = 500

// The development server's drawings are parsed and painted on the page's own thread; a shop's photos are not.
test.for(['drawings', 'photos'])(`scrolling a list to ${GOODS} goods with %s`, async (pictures) => {
  const { page, open, context } = await slowPhone()
  if (pictures === 'photos') {
    await open('/pages/home/good')
    await page.evaluate(frameAfter(`document.querySelector('.goods-cell img:not(.waiting)')`))
    const body = await page.locator('.goods-cover').first().screenshot({ type: 'jpeg' })
    await intercept(page, '/media/', () => ({ body, contentType: 'image/jpeg' }))
  }
  await lengthenList<GoodsRecord>(page, '/api/goods/list', GOODS, (goods, shift) => {
    goods.goods_id += shift
    for (const picture of goods.head ?? []) picture.pic_thumb += `?goods=${goods.goods_id}`
  })
  await open('/pages/home/good')
  await page.evaluate(frameAfter(`document.querySelector('.goods-cell')`))
  const slowest = await scrollThrough(page, 'goods-cell', GOODS)
  report(`the slowest of 95 in 100 frames, with ${pictures}`, slowest, 32, ' ms')
  await context.close()
})
