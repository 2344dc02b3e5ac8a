/*
 * Tries single components in the gallery, apart from the pages that use them. Each test opens one
 * component by name, then uses touch, scrolling or keys on it and checks the state it shows. Much
 * here depends on timing, so the tests wait for slides, lists and pictures to settle before the
 * next gesture.
 */
import type { Locator } from 'playwright-core'
import { expect, test } from './app'
import { swipe } from './hands'

test('a carousel follows the finger, round a ring but not beyond an end', async ({
  app: { page, openGallery },
}) => {
  await openGallery('vCarousel')
  const row = page.getByRole('group', { name: 'counter' })
  // Dragging to the right on the first picture must do nothing, so the drag back leads to 2 of 4.
  // If this row were a ring, the two drags would cancel out at 1 of 4.
  await swipe(row, 150)
  await swipe(row, -150)
  await row.getByText('2/4').waitFor()

  const ring = page.getByRole('group', { name: 'two in a ring' })
  async function shows(name: string) {
    await ring.locator(`[aria-label=${name}][aria-current=true]`).waitFor()
    // While it slides, another picture may lie under the finger.
    await ring.evaluate((element) =>
      Promise.allSettled(element.getAnimations({ subtree: true }).map(({ finished }) => finished)),
    )
  }
  // The same drag in a ring of two goes from the first picture round to the second.
  await swipe(ring, 150)
  await shows('第2页')
  // The slides out of view are inert, so this finds the button of the one shown. Its index counts
  // from 0, hence 1 on the second page.
  await ring.locator('.slide:not([inert]) button').tap()
  await page.getByText('tapped 1').waitFor()
  await ring.tap({ position: { x: 20, y: 40 } })
  await shows('第1页')

  // A drag with the mouse ends in a click, which is no tap.
  await ring.dragTo(ring, { sourcePosition: { x: 280, y: 40 }, targetPosition: { x: 100, y: 40 } })
  await shows('第2页')
  // The picture under the mouse was the first, index 0; its button must not have reacted to the
  // click that ended the drag.
  expect(await page.getByText('tapped 0').count()).toBe(0)
})

test('an inner list pages and refreshes by itself, and its page keeps still', async ({ app }) => {
  await app.openGallery('categoryColumn')
  const list = app.page.locator('.inner-list')
  const rows = list.locator('.row')
  await rows.first().waitFor()
  // Reaching the end brings the next rows; index 8 is the ninth.
  await list.evaluate((element) => element.scrollTo(0, element.scrollHeight))
  await rows.nth(8).waitFor()
  await list.evaluate((element) => element.scrollTo(0, 0))
  // Pulled down from the top, the list starts over, so the ninth row goes away again.
  await swipe(list, 0, 300)
  await rows.nth(8).waitFor({ state: 'detached' })
  // Waits for the refresh to end before looking whether the page around the list was refreshed as
  // well.
  await list.locator('.page-dots:not(.moving)').waitFor({ state: 'attached' })
  expect(await app.page.getByText('the page is refreshed').count()).toBe(0)
})

test('a picture is fetched when it comes near, and has a stand-in', async ({
  app: { page, openGallery },
}) => {
  await openGallery('vPicture')
  // The natural width stays 0 until the picture has loaded.
  const hasCome = (picture: Locator) => picture.evaluate((img: HTMLImageElement) => img.naturalWidth > 0)
  const broken = page.locator('figure', { hasText: 'broken' }).locator('img[src$="no-img.jpg"]')
  await expect.poll(() => hasCome(broken), { timeout: 30000 }).toBe(true)
  const last = page.locator('.v-picture').last()
  // The last picture is still far from the view, so it must not have been fetched yet.
  expect(await hasCome(last)).toBe(false)
  await last.scrollIntoViewIfNeeded()
  await expect.poll(() => hasCome(last), { timeout: 30000 }).toBe(true)
})

test('a text area keeps the blank that is left when a word is taken back', async ({
  app: { page, openGallery },
}) => {
  await openGallery('vTextarea')
  const area = page.getByLabel('说明')
  await area.pressSequentially('a b')
  // Leaves "a " with its blank. If the component trimmed its value here, the next key would make
  // it "ac".
  await area.press('Backspace')
  await area.press('c')
  expect(await area.inputValue()).toBe('a c')
})

test('picked pictures reach the server and the grid', async ({ app: { page, openGallery } }) => {
  await openGallery('uploadGrid')
  const grid = page.locator('.upload-grid').first()
  // Listens before the click that opens the chooser, so the event cannot be missed.
  const chooser = page.waitForEvent('filechooser')
  await grid.getByLabel('添加图片').click()
  // The paths are relative to the directory in which the tests are run.
  await (await chooser).setFiles(['public/static/image/no-img.jpg', 'public/static/image/post_good.png'])
  await grid.getByRole('button', { name: '查看图片', disabled: false }).nth(1).waitFor()
  await grid.getByText('2/3').waitFor()
})
