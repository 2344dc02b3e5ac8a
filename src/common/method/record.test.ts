/*
 * Checks how ids are sent and how an edited form is laid over newer data.
 */
import { expect, it } from 'vitest'
import { sentId, withChanges } from './record'

// "007" would become 7, and the 19-digit id exceeds the safe integers, so both stay text.
it.each([
  ['12', 12],
  [12, 12],
  ['9223372036854775807', '9223372036854775807'],
  ['007', '007'],
  ['', ''],
  [undefined, ''],
])('an id that came as %j goes out as %j', (given, sent) => expect(sentId(given)).toBe(sent))

it('a saved form changes only what was entered', () => {
  const before = { name: '周林', phone: '1', tags: ['a'], note: null }
  // Null and "" count as equal, so note isn't a change and "VIP" survives.
  const mine = { name: '周琳', phone: '1', tags: ['a', 'b'], note: '' }
  const now = { name: '周林', phone: '2', tags: [], note: 'VIP' }
  expect(withChanges<object>(now, mine, before)).toEqual({
    name: '周琳',
    phone: '2',
    tags: ['a', 'b'],
    note: 'VIP',
  })
})
