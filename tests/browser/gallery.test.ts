import { inject } from 'vitest'
import { test } from './app'

test('the gallery shows every component', async ({ app }) => {
  await app.page.goto(`${inject('sourceUrl')}gallery.html`)
  await app.page.locator('#app *').first().waitFor()
})
