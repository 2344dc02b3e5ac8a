/*
 * Pins down how `fillPath` encodes an id into its path and drops it from the parameters, and which
 * ids empty the path.
 */
import { expect, test } from 'vitest'
import { fillPath } from './path'

test('an id moves into its path, encoded', () => {
  expect(fillPath('/api/form/:formId/view', { formId: 'a/b?c', page: 1 })).toEqual({
    path: '/api/form/a%2Fb%3Fc/view',
    params: { page: 1 },
  })
})

test.each([undefined, '', '.', '..'])('the id %j leaves no path', (formId) => {
  expect(fillPath('/api/form/:formId/view', { formId }).path).toBe('')
})
