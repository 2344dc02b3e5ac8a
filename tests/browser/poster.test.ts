/*
 * Opens the posters of the gallery's vShare and compares what a customer gets with what the screen
 * shows. Scripts run inside the page hand the picture's pixels or bytes to Node as plain arrays of
 * numbers. One test decodes the QR code from those pixels, the other sets downloaded files against
 * the pictures shown.
 */
import { readFile } from 'node:fs/promises'
import { decodeQR } from 'qr/decode.js'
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

/** Reads the bytes of a picture on screen. */
const readPicture = (url: string | null) =>
  `fetch('${url}').then(async (file) => [...new Uint8Array(await file.arrayBuffer())])`

test('the code of a painted poster leads to the shared page', async ({ app }) => {
  const { page } = app
  await app.openGallery('vShare')
  await page.getByText('getPost').click()
  // Until the picture has loaded, drawing it would leave the canvas empty and there would be no
  // code to decode.
  await page.waitForFunction(`document.querySelector('.van-image-preview img')?.naturalWidth > 0`)
  const data = Uint8Array.from(await page.evaluate<number[]>(readFoot))
  expect(decodeQR({ width: 220, height: 200, data })).toMatch(/^\/pages\/index\?shop_id=1&/)
})

test('each style of a poster can be saved to the album', async ({ app }) => {
  const { page } = app
  await app.openGallery('vShare')
  await page.getByText('shop with two backgrounds').click()
  await page.getByText('海报', { exact: true }).click()
  const posters = page.getByAltText('海报')

  // Positions count from 0 and the names of the dots from 1, so save(0) presses 第1页.
  async function save(position: number) {
    const poster = posters.nth(position)
    const dot = page.getByRole('button', { name: `第${position + 1}页` })
    await dot.press('Enter')
    await expect.poll(() => dot.getAttribute('aria-current')).toBe('true')
    // The wait starts before the click, or a quick download could pass unnoticed.
    const download = page.waitForEvent('download')
    await page.getByText('保存相册').click()
    const saved = await readFile(await (await download).path())
    const shown = await page.evaluate<number[]>(readPicture(await poster.getAttribute('src')))
    expect(saved.equals(Buffer.from(shown))).toBe(true)
    return saved
  }
  const first = await save(0)
  // Two styles painted alike would pass both saves, so they are compared too.
  expect(first.equals(await save(1))).toBe(false)
})
