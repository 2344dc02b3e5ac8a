/*
 * Checks the company's settings for message groups and the text of a single message.
 */
import { expect, it } from 'vitest'
import { messageText, shownGroups } from './types'

it("hides, renames and redraws types as the company's settings say", () => {
  // Type 2 is hidden. Type 9 has no entry in the table, so it keeps its own name but gets an empty
  // icon.
  const groups = [1, 2, 3, 9].map((msgTypeId) => ({ msgTypeId, name: `类型${msgTypeId}` }))
  const shown = shownGroups(groups, { hide: { 2: 1 }, names: { 1: '公告' }, icons: { 3: '/own.png' } })
  expect(shown.map(({ _name, _icon }) => [_name, _icon])).toEqual([
    ['公告', '/static/image/message/notice.svg'],
    ['类型3', '/own.png'],
    ['类型9', ''],
  ])
})

it('takes the markup out of interactive messages only', () => {
  const message = { id: 1, content: '<p>你好</p>' }
  expect([messageText(message, '7'), messageText(message, '1')]).toEqual(['你好', '<p>你好</p>'])
})
