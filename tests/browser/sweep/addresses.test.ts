/*
 * Checks that each address listed for the sweep leads to a known route.
 */
import { expect, test } from 'vitest'
import { windows } from '@/start/windows'
import { listed, routeOf } from '../addresses'

test('every listed address has a route', () => {
  expect(listed.filter(({ address }) => !windows[routeOf(address)])).toEqual([])
})
