/*
 * Runs a table of entries through getSBData twice, plainly and with hidesZero, against one shared
 * data object.
 */
import { expect, it } from 'vitest'
import type { MenuItem } from '@/common/api/layout'
import { type CentreData, getSBData } from './values'

const data: CentreData = {
  userInfo: { order: { to_pay: 3, delivered: 0 }, account: { amt: 150 }, tags: { new: 'a' } },
  unReadMsg: 6,
  pnData: { '/api/x_count': 99 },
}

// Each row holds the entry, the plain text and the text with hidesZero. The tag 'a' is hidden in
// the last column because Number('a') is NaN, which isn't above zero.
it.each<[MenuItem, string, string]>([
  [{ pn: 'order.to_pay' }, '3', '3'],
  [{ pn: 'order.delivered' }, '0', ''],
  [{ pn: 'order.none' }, '-', ''],
  [{ pn: 'account.amt', isMoney: 1, unit: '元' }, '1.50元', '1.50元'],
  [{ pn: 'tags[new]' }, 'a', ''],
  [{ pn: '', parent: 'unReadMsg' }, '6', '6'],
  [{ pn: 'count', api: '/api/x', isMoney: 1 }, '0.99', '0.99'],
  [{ pn: 'count', api: '/api/failed' }, '-', ''],
  [{ name: 'nothing bound' }, '', ''],
])('%o', (item, shown, badge) => {
  expect(getSBData(item, 'userInfo', data)).toBe(shown)
  expect(getSBData(item, 'userInfo', data, true)).toBe(badge)
})
