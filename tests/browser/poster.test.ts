import { decodeQR } from 'qr/decode.js'
import { inject } from 'vitest'
import { expect, test } from './app'

/** The foot of the picture on screen, where the code stands. */
const readFoot = `(() => {
  const picture = document.querySelector('.van-image-preview img')
  const canvas = document.createElement('canvas')
  canvas.width = 220
  canvas.height = 200
  const context = canvas.getContext('2d')
  context.drawImage(picture, 220 - picture.naturalWidth, 200 - picture.naturalHeight)
  return [...context.getImageData(0, 0, 220, 200).data]
})()`

test('the code of a painted poster leads to the shared page', async ({ app: { page } }) => {
  await page.goto(`${inject('sourceUrl')}gallery.html#/gallery/vShare`)
  await page.getByText('getPost').click()
  await page.waitForFunction(`document.querySelector('.van-image-preview img')?.naturalWidth > 0`)
  const data = Uint8Array.from(await page.evaluate<number[]>(readFoot))
  expect(decodeQR({ width: 220, height: 200, data })).toMatch(/^\/pages\/index\?shop_id=1&/)
})
