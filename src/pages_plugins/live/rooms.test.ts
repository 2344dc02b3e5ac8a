import { expect, test } from 'vitest'
import { playerAddress } from './rooms'

test.each([
  ['A1', 'pages_plugins/live/mini?id=7&invite_code=A1&header=a'],
  [undefined, 'pages_plugins/live/mini?id=7&header=a'],
])('the player is handed the room and, of the code %s, the path %s', (invite_code, path) => {
  const query = new URL(playerAddress(7, { invite_code, header: 'a' })).searchParams
  expect(query.get('room_id')).toBe('7')
  expect(JSON.parse(query.get('custom_params') ?? '')).toEqual({ path, pid: 1 })
})
