/*
 * Checks what a mouse does where a phone would have a finger: dragging, turning the wheel and
 * double clicking. The tests open single components in the gallery and act at window coordinates,
 * so they first wait for animations to end or take the box of their target. Results are read from
 * the page itself, as a scroll offset, a selected option or a dialog's visibility.
 */
import { test as base, expect } from './app'
import { tap } from './hands'
import type { App } from './phone'

const test = base.extend({ hasMouse: true })

/**
 * Moves `right` pixels from the starting point, or to the left if negative. The five steps produce
 * moves in between, as a real drag does.
 */
async function drag({ page }: App, [fromX, fromY]: [number, number], right: number) {
  await page.mouse.move(fromX, fromY)
  await page.mouse.down()
  await page.mouse.move(fromX + right, fromY, { steps: 5 })
  await page.mouse.up()
}

test('a mouse turns the pictures, even if it leaves the window on the way', async ({ app }) => {
  const { page } = app
  await app.openGallery('pictureGrid')
  await page.getByLabel('查看图片').first().click()
  const pictures = page.getByRole('dialog', { name: '查看图片' })
  await pictures.getByText('1 / 4').waitFor()
  await page.waitForFunction('!document.getAnimations().length')
  // From 300 by -400 ends at -100, left of the window, so the button is released outside it.
  await drag(app, [300, 400], -400)
  await pictures.getByText('2 / 4').waitFor()
})

// The selector for the tabs wants a row with a twelfth child, which picks a long one among the
// rows on show.
test.for([
  ['scrollRow', '.scroll-row:has(figure)'],
  ['miniTabs', '.mini-tabs:has(:nth-child(12))'],
] as const)('what lies beyond the edge of a %s is reached by its bar', async ([component, row], { app }) => {
  await app.openGallery(component)
  const target = app.page.locator(row)
  await target.scrollIntoViewIfNeeded()
  const box = await target.boundingBox()
  if (!box) return expect.unreachable()
  // Four pixels above the lower edge is where the bar lies. Dragging it to the right raises
  // `scrollLeft`.
  await drag(app, [box.x + 40, box.y + box.height - 4], 200)
  await expect.poll(() => target.evaluate(({ scrollLeft }) => scrollLeft)).toBeGreaterThan(0)
})

test('a notch of the wheel turns a picker by one row, and scrolls the page from beside it', async ({
  app,
}) => {
  const { page } = app
  await page.setViewportSize({ width: 900, height: 500 })
  await app.openGallery('vPicker')
  await page.getByText('limit').waitFor()
  const way = () => page.locator('.page-scroller').evaluate(({ scrollTop }) => scrollTop)
  await page.mouse.move(20, 200)
  await page.mouse.wheel(0, 20)
  // Proves that the wheel does scroll the page at this spot, without which the last check would
  // mean nothing.
  await expect.poll(way).toBeGreaterThan(0)
  const before = await way()

  await tap(app, 'wheel with')
  const rows = page.getByRole('listbox')
  await rows.hover()
  await page.mouse.wheel(0, 100)
  await rows.getByRole('option', { name: '赵强', selected: true }).waitFor()
  // The same spot as before, but now with the picker open: the page behind must stay where it was.
  await page.mouse.move(20, 200)
  await page.mouse.wheel(0, 100)
  await page.keyboard.press('Escape')
  await rows.waitFor({ state: 'hidden' })
  expect(await way()).toBe(before)
})

test('a double click on a button leaves the question open that it asks', async ({ app }) => {
  const { page } = app
  await app.openGallery('vModal')
  const opener = page.getByText('confirm and cancel')
  const { x, y } = (await opener.boundingBox()) ?? { x: 0, y: 0 }
  const dialog = page.getByRole('dialog', { name: '删除地址' })
  // The second click lands on the same spot while the dialog is opening, and must not dismiss it.
  await opener.dblclick({ position: { x: 5, y: 5 } })
  await dialog.waitFor()
  await page.waitForFunction('!document.getAnimations().length')
  expect(await dialog.isVisible()).toBe(true)
  // Once the dialog stands still, a click on that very spot does close it, so the double click had
  // a real chance to.
  await page.mouse.click(x + 5, y + 5)
  await dialog.waitFor({ state: 'hidden' })
})
