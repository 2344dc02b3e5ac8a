/*
 * Checks which records of a layout show and what text, picture, bar width, colour and goods they
 * yield. The cases read one shared data object, and those that need other data spread it into a
 * copy. Records that are looked up by name pass through `keyed` first, as their answers are found
 * in `pnData` only under the name that `getRandom` builds.
 */
import { expect, test } from 'vitest'
import type { PeltoContent, PeltoRule } from '@/common/api/layout'
import { allColor, getBarWidth, getGoodList, getImg, getText } from './content'
import type { PeltoData } from './data'
import { canShow, isExpected } from './rules'
import { getRandom } from './values'

/**
 * The keys of `pnData` must be spelled as `getRandom` does it: `/api/a` with `pn` "name" gives
 * `/api/a_name`, and with `pnChu` "a" and "b" it gives `/api/a_ab`.
 */
const data = {
  userInfo: {
    info: { user_id: 1, phone: '13800138001' },
    identity: 'seller',
    progress: { state: 2, current: 50, expected: 200 },
  },
  shop: { shop_id: 1, my_shop: { shop_id: 1 } },
  companyType: 'agent',
  onGoshop: 'buyer',
  nickname: '林晓晴的小店铺',
  level: 2,
  clickIndex: 1,
  pnData: { '/api/a_': { open: 0 }, '/api/a_name': '甲', '/api/a_ab': { a: 1, b: 0 } },
} as unknown as PeltoData

const keyed = <T extends PeltoContent>(record: T) => ({ ...record, _random: getRandom(record) })

// The order of the checks matters here. `showValue` wins over `showVal`, so state 2 fails against
// 1. A numeric `show` is compared with `clickIndex` 1 and ends the matter before `level` is read,
// just as a matching `level` ends it before `identity`. An empty `showVal` is still an
// expectation: it matches the missing `done`, but not state 2.
test.each<[PeltoRule & PeltoContent, boolean]>([
  [{}, true],
  [{ show: 'userInfo.info.phone' }, true],
  [{ show: 'userInfo.info.avatar' }, false],
  [{ show: 'info.phone', parent: 'userInfo' }, true],
  [{ show: 'userInfo.progress.state', showVal: '2' }, true],
  [{ show: 'userInfo.progress.state', showVal: '' }, false],
  [{ show: 'userInfo.progress.done', showVal: '' }, true],
  [{ show: 'userInfo.progress.state', showValue: [1, 2] }, true],
  [{ show: 'userInfo.progress.state', showVal: 2, showValue: 1 }, false],
  [{ show: 1 }, true],
  [{ show: 2, level: [2] }, false],
  [{ level: [2, 3], identity: ['buyer'] }, true],
  [{ level: [] }, false],
  [{ goShop: 'seller' }, true],
  [{ goShop: 'buyer' }, false],
  [{ identity: ['buyer'] }, false],
])('%j shows: %s', (record, shown) => {
  expect(canShow(keyed(record), data)).toBe(shown)
})

// A boolean is spelled both ways, true as "true" and "1", false as "false" and "0". A missing
// value has no spelling, so it doesn't match 0.
test.each([
  [true, 1, true],
  [0, [false], true],
  [true, 0, false],
  [undefined, 0, false],
])('%j is the expected %j: %s', (value, expected, matches) => {
  expect(isExpected(value, expected)).toBe(matches)
})

test('the way to the other view of a shop is for its owner', () => {
  expect(canShow(keyed({ goShop: 'seller' }), { ...data, shop: null })).toBe(false)
  // The view must differ from the present one: the same `goShop` fails in the table above, where
  // `onGoshop` is already "buyer".
  expect(canShow(keyed({ goShop: 'buyer' }), { ...data, onGoshop: 'seller' })).toBe(true)
})

// Null isn't the same as absent in these records, and `JSON.parse` gets it past the type check. An
// answer goes before the record's own `text`, which steps in when nothing is kept under the name,
// as for `/api/a_none`.
test.each<[PeltoContent, string]>([
  [{ lei: 'nickname', maxlength: 4 }, '林晓晴的...'],
  [{ lei: 'phone' }, '- -'],
  [JSON.parse('{ "text": null }'), ''],
  [JSON.parse('{ "parent": "userInfo", "pn": "info.user_id", "unit": null }'), '1'],
  [{ lei: 'level_name', text: '会员' }, '会员'],
  [{ api: '/api/a', pn: 'name', text: '乙' }, '甲'],
  [{ api: '/api/a', pn: 'none', text: '乙' }, '乙'],
  [{ api: '/api/a', pn: 'name', noRead: 1 }, ''],
  [{ parent: 'userInfo', pn: 'info.user_id', unit: '号' }, '1号'],
  [{ pn: 'nickname', text: '丙' }, '丙'],
])('%j reads %j', (record, text) => {
  expect(getText(keyed(record), data)).toBe(text)
})

test('a picture falls back to its own', () => {
  expect(getImg(keyed({ lei: 'avatar' }), data)).toBe('/static/image/me/avatar.png')
  // The shop in the data has no `cover`, so the record's `img` is used.
  expect(getImg(keyed({ parent: 'shop', pn: 'cover', img: '/a.png' }), data)).toBe('/a.png')
})

// The first bar is 50 of 200, hence 25%. In the second the whole is 0, and the width must still be
// valid instead of an infinite share.
test.each<[PeltoContent, string]>([
  [{ parent: 'userInfo', pnChu: ['progress.current', 'progress.expected'] }, '25%'],
  [{ api: '/api/a', pnChu: ['a', 'b'] }, '0%'],
  [{ parent: 'userInfo', pn: 'identity' }, '0%'],
  [{}, '0%'],
])('the bar %j is filled to %s', (record, width) => {
  expect(getBarWidth(keyed(record), data)).toBe(width)
})

test('the colour of a layout may follow a value', () => {
  const obj = { 2: '#333', toString: '#000' }
  expect(allColor({ color: { pn: 'level', obj } }, data)).toBe('#333')
  // "agent" is no key of `obj`, which leaves the default white.
  expect(allColor({ color: { pn: 'companyType', obj } }, data)).toBe('#fff')
})

test("a layout's goods are sold in the shop that is shown, and a hole among them is passed over", () => {
  const record = keyed({ api: '/api/goods/list' })
  const pnData = { [record._random]: [null, { goods_id: 5, shop_id: 1 }] }
  // The item's `shop_id` 1 equals that of the shown shop and is left out of the result.
  expect(getGoodList(record, { ...data, pnData })).toEqual([{ goods_id: 5 }])
})
