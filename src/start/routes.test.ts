/*
 * Compares both lists in full, so an entry missing on either side fails the test.
 */
import { expect, test } from 'vitest'
import { routes } from './routes'

test('every route has its page, and every page its route', () => {
  const files = Object.keys(import.meta.glob(['../pages*/**/*.vue', '!**/component/**']))
  expect(routes.map(({ route }) => `../${route}.vue`).sort()).toEqual(files.sort())
})
