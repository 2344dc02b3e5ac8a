import { expect, test } from 'vitest'
import { routes } from './routes'

test('every page that is built can be opened', () => {
  const files = Object.keys(import.meta.glob(['../pages*/**/*.vue', '!**/component/**']))
  const known = new Set(routes.map(({ route }) => `../${route}.vue`))
  expect(files.filter((file) => !known.has(file))).toEqual([])
})
