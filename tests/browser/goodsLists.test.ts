/*
 * Checks two ways to goods: scrolling through the categories, and searching by a word. Both
 * compare what the page shows with itself, and the first also inspects the recorded calls for the
 * order of loading and for repeats.
 */
import { expect, test } from './app'
import { lookAway, sentTo } from './hands'

test('a category runs on into the next, and the column follows', async ({ app }) => {
  const { page } = app
  const column = page.getByRole('tablist', { name: '分类' })
  const headings = page.locator('.goods-list .heading')
  const scroll = () => page.locator('.page-scroller').evaluate((scroller) => scroller.scrollBy(0, 400))
  await app.open('/pages/goods/index', { user: 'main' })
  await headings.waitFor()
  const names = (await column.getByRole('tab').allInnerTexts()).map((name) => name.trim())

  // Each look scrolls 400 pixels further first, so the polling itself drives the page until the
  // second category is selected.
  await expect
    .poll(
      async () => {
        await scroll()
        return column.getByRole('tab', { selected: true }).innerText()
      },
      { timeout: 20_000 },
    )
    .toBe(names[1])

  expect((await headings.allTextContents()).slice(0, 2)).toEqual(names.slice(0, 2))
  // Written as category/page: 100/1, 100/2, later 200/1. Comparing the set's size with the list's
  // shows that no page was asked for twice.
  const pages = (await app.calls())
    .filter(({ path }) => path === '/api/goods/list')
    .map(({ params }) => `${params.cat_id}/${params.page}`)
  expect(pages.slice(0, 2)).toEqual(['100/1', '100/2'])
  expect(pages).toContain('200/1')
  expect(new Set(pages).size).toBe(pages.length)

  await page.locator('.goods-cell .name').last().click()
  await page.locator('[data-route="pages/goods/detail"]').waitFor()
  await page.goBack()
  // The categories are fetched again on returning from a detail, and once more when the app comes
  // back to the front. Neither may disturb the goods already listed.
  await expect.poll(() => sentTo(app, '/api/goods/category/list')).toHaveLength(2)
  await lookAway(app)
  await expect.poll(() => sentTo(app, '/api/goods/category/list')).toHaveLength(3)
  expect((await headings.allTextContents()).slice(0, 2)).toEqual(names.slice(0, 2))
})

test('a goods is searched for, sorted by price and found again in the history', async ({ app }) => {
  const { page } = app
  await app.open('/pages/goods/search?type=goods')
  await page.getByRole('searchbox').fill('果')
  await page.keyboard.press('Enter')
  const prices = page.locator('.results .price')
  await prices.first().waitFor()
  const first = async () => Number(await prices.first().textContent())

  await page.getByRole('tab', { name: '价格' }).click()
  const cheapest = await first()
  // A second tap on the same tab reverses the order, so the first price must now be higher.
  await page.getByRole('tab', { name: '价格' }).click()
  expect(await first()).toBeGreaterThan(cheapest)

  await app.open('/pages/goods/search?type=goods')
  await page.locator('.history').getByText('果').click()
  await prices.first().waitFor()
})
