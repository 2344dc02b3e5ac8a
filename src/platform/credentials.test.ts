/*
 * Opens several instances over one localStorage, each standing for a restart or another window, so
 * a new instance shows what was really stored. Setting a value answers from memory at once and
 * encrypts afterwards, which is why storage is awaited before it is checked.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { createCredentials } from './credentials'

/**
 * Shared by the instances, or a later one couldn't decrypt what an earlier one stored.
 */
const key = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt'])
const open = async (findKey: () => Promise<CryptoKey | undefined> = async () => key) => {
  const credentials = createCredentials(findKey)
  await credentials.open()
  return credentials
}
const stored = () => JSON.stringify({ ...localStorage })

beforeEach(() => localStorage.clear())

test('a credential survives a restart and is never stored in the clear', async () => {
  const first = await open()
  first.set('token', '秘密-abc')
  expect(first.get('token')).toBe('秘密-abc')
  await vi.waitFor(() => expect(localStorage.length).toBe(1))
  expect(stored()).not.toContain('abc')
  expect((await open()).get('token')).toBe('秘密-abc')
})

test('a credential removed while it is being encrypted stays removed', async () => {
  const credentials = await open()
  credentials.set('token', 'old')
  credentials.remove('token')
  credentials.set('other', 'x')
  // Waiting for the other credential gives the overtaken write time to end. A length of 1 then
  // means that the token was not stored.
  await vi.waitFor(() => expect(localStorage.length).toBe(1))
  expect((await open()).get('token')).toBeNull()
})

test('a removed credential is gone from storage, but not the one that another window has stored since', async () => {
  const setUp = await open()
  setUp.set('token', 'old')
  await vi.waitFor(() => expect(localStorage.length).toBe(1))
  const [first, second] = [await open(), await open()]
  second.set('token', 'new')
  await vi.waitFor(async () => expect((await open()).get('token')).toBe('new'))
  // The first window still knows only the text of old, finds another in storage and leaves it
  // there.
  first.remove('token')
  expect(first.get('token')).toBeNull()
  expect((await open()).get('token')).toBe('new')
  second.set('token', 'newer')
  // newer is still being encrypted at this point. What goes from storage is the text of new, which
  // the second window knows as its own.
  second.remove('token')
  expect(localStorage.length).toBe(0)
})

test('a start without the database brings no old login back after somebody else has signed in', async () => {
  const first = await open()
  first.set('token', 'of A')
  await vi.waitFor(() => expect(localStorage.length).toBe(1))
  vi.useFakeTimers()
  // This key never comes, so opening gives up after 3000 ms with nothing held.
  const opening = open(() => new Promise(() => {}))
  await vi.advanceTimersByTimeAsync(3000)
  vi.useRealTimers()
  const second = await opening
  expect(second.get('token')).toBeNull()
  second.set('token', 'of B')
  // Without a key, storing B's login drops A's text instead, so B's lives in memory only and a
  // later start finds neither.
  await vi.waitFor(() => expect(localStorage.length).toBe(0))
  expect([second.get('token'), (await open()).get('token')]).toEqual(['of B', null])
})

test('a key that comes late serves whoever signs in after it', async () => {
  vi.useFakeTimers()
  localStorage.setItem('velmora-credentials:token', 'of A')
  const opening = open(() => new Promise((resolve) => setTimeout(resolve, 5000, key)))
  await vi.advanceTimersByTimeAsync(5000)
  vi.useRealTimers()
  const credentials = await opening
  expect(credentials.get('token')).toBeNull()
  // Opening gave up at 3000 ms and the key came at 5000. Both sides of the race are settled by
  // now, and the key wins because it is listed first.
  credentials.set('token', 'of B')
  await vi.waitFor(async () => expect((await open()).get('token')).toBe('of B'))
})

test('without its key a stored credential is forgotten, and new ones live in memory', async () => {
  localStorage.setItem('velmora-credentials:token', 'spoilt')
  expect((await open()).get('token')).toBeNull()
  expect(localStorage.length).toBe(0)
  const memory = await open(async () => undefined)
  memory.set('token', 'abc')
  expect(memory.get('token')).toBe('abc')
  expect(localStorage.length).toBe(0)
})
