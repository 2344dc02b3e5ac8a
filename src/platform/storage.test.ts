/*
 * Checks whose values each storage finds as users change, and when a page that the browser brings
 * back is loaded anew. The user is part of the key's prefix, so belongTo changes what can be read;
 * it moves values only when a visitor's storage passes to the next user. The stores are emptied
 * before each test, but the module's own storage keeps its user in memory from one test to the
 * next.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import {
  createUserStorage,
  storage as ownStorage,
  phoneStorage,
  windowSecrets,
  windowStorage,
} from './storage'

beforeEach(() => {
  localStorage.clear()
  sessionStorage.clear()
})

test('each user finds what is theirs, and nobody what a visitor has left to the next one', () => {
  const storage = createUserStorage()
  storage.set('draft', 'by a visitor')
  storage.belongTo('1')
  expect(storage.get('draft')).toBe('by a visitor')
  storage.set('draft', 'by 1')
  storage.belongTo('12')
  expect(storage.get('draft')).toBeUndefined()
  // "12" begins with "1", yet the colon that ends a prefix keeps their keys apart: this leaves
  // what 1 has.
  storage.clear()
  storage.belongTo('')
  expect(storage.get('draft')).toBeUndefined()
  storage.belongTo('1')
  // A second storage starts with the user that belongTo has written to the phone's storage, so it
  // finds the same draft.
  expect([storage.get('draft'), createUserStorage().get('draft')]).toEqual(['by 1', 'by 1'])
})

test("the phone's own keys stay through a change of user, and clearing them clears all", () => {
  const storage = createUserStorage()
  storage.belongTo('1')
  storage.set('draft', 'by 1')
  phoneStorage.set('device', 'a')
  storage.belongTo('2')
  expect(phoneStorage.get('device')).toBe('a')
  // The prefix of a user's keys begins with the phone's own, so the draft of 1 goes too.
  phoneStorage.clear()
  expect(localStorage.length).toBe(0)
})

test('a window keeps to itself what a page hands on, and its next user finds nothing of it', () => {
  // Needs ownStorage to be still a visitor's, as no earlier test has called its belongTo.
  windowStorage.set('bill', ['by a visitor'])
  windowSecrets.set('card', ['6222'])
  ownStorage.belongTo('1')
  expect(windowStorage.get('bill')).toEqual(['by a visitor'])
  expect(ownStorage.get('bill')).toBeUndefined()
  expect([windowSecrets.get('card'), JSON.stringify(sessionStorage)]).toEqual([
    ['6222'],
    expect.not.stringContaining('6222'),
  ])
  ownStorage.belongTo('2')
  expect([windowStorage.get('bill'), windowSecrets.get('card')]).toEqual([undefined, undefined])
})

test.each([
  ['stays as it was', () => {}, false],
  ['is loaded anew after a logout', () => createUserStorage().belongTo(''), true],
  [
    'is loaded anew once its user has signed in again',
    () => localStorage.setItem('velmora-credentials:test_token', 'another'),
    true,
  ],
])('a page that the browser has kept through a visit to another site %s', (_, change, isLoaded) => {
  const reload = vi.spyOn(window.location, 'reload').mockReturnValue()
  ownStorage.belongTo('1')
  change()
  window.dispatchEvent(new Event('pageshow'))
  // Without "persisted" the page has been loaded normally, and the listener leaves it alone.
  expect(reload).not.toHaveBeenCalled()
  window.dispatchEvent(Object.assign(new Event('pageshow'), { persisted: true }))
  expect([reload.mock.calls.length > 0, document.body.hidden]).toEqual([isLoaded, isLoaded])
  // The mocked reload brings no new page, so the hidden body would stay so for the next row.
  document.body.hidden = false
  reload.mockRestore()
})
