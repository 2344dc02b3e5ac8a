/*
 * Opens every component listed in the gallery, waits for a heading of the same name, and goes back
 * for the next.
 */
import { test } from './app'

test('the gallery shows every component', async ({ app }) => {
  await app.openGallery()
  const rows = app.page.locator('.row.link')
  await rows.first().waitFor()
  for (const name of await rows.allTextContents()) {
    await rows.getByText(name.trim(), { exact: true }).click()
    await app.page.getByRole('heading', { name: name.trim(), exact: true }).waitFor()
    await app.page.goBack()
  }
})
