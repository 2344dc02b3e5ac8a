/*
 * Shows the gallery's vRichText and checks that markup from outside is tamed while its links still
 * work.
 */
import { expect, test } from './app'

test('markup from outside can neither run nor ask nor leave its place', async ({ app }) => {
  const { page } = app
  await app.openGallery('vRichText')
  const text = page.locator('.rich-text')
  // Counting does not wait, and a text not yet there would also count none of the forbidden
  // elements.
  await text.getByText('柔软').waitFor()
  expect(await text.locator('[onerror], [href^="javascript"], style, form, input, script').count()).toBe(0)
  const place = await text.boundingBox()
  const [picture, table, fixed] = await Promise.all([
    text.locator('img').first().boundingBox(),
    text.locator('table').boundingBox(),
    text.getByText('stays inside').boundingBox(),
  ])
  expect(picture?.width).toBe(place?.width)
  expect(table?.width).toBeLessThanOrEqual(place?.width ?? 0)
  // The element level with the top of the text has not escaped to the window.
  expect(fixed?.y).toBe(place?.y)

  await text.getByText('用户须知').click()
  await page.locator('[data-route="pages/me/agree"]').waitFor()
})

test('an area of an image map is a link like any other', async ({ app }) => {
  await app.openGallery('vRichText')
  // An area is not drawn itself, so the click is sent to it without the mouse.
  await app.page.locator('.rich-text area').dispatchEvent('click')
  await app.page.locator('[data-route="pages/me/agree"]').waitFor()
})
