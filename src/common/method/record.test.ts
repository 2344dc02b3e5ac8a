import { expect, it } from 'vitest'
import { sentId } from './record'

it.each([
  ['12', 12],
  [12, 12],
  ['9223372036854775807', '9223372036854775807'],
  ['007', '007'],
  ['', ''],
  [undefined, ''],
])('an id that came as %j goes out as %j', (given, sent) => expect(sentId(given)).toBe(sent))
