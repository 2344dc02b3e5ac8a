/*
 * Checks that tenantOfSocket goes by the token first, uses the app code only to choose among
 * companies that know it, and otherwise finds none.
 */
import { expect, test } from 'vitest'
import { openPlace } from './model/testing'
import { logIn, tenantOfSocket } from './sessions'

test('a socket belongs to the company of its login, whatever the build names', () => {
  const place = openPlace('live')
  const codeOf = (token: string) => tenantOfSocket(place.world, token, 'velmora-dealer')?.code
  expect(codeOf(logIn(place, 6001))).toBe('velmora-live')
  expect(codeOf('dev-login')).toBe('velmora-dealer')
  expect(codeOf('made-up')).toBeUndefined()
})
