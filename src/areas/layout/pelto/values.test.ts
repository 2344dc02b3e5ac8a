// biome-ignore-all lint/suspicious/noTemplateCurlyInString: the placeholders of layouts look like this
import { expect, test } from 'vitest'
import { displayFilters } from '@/common/filters'
import { readPath } from '@/common/method'
import { getPosition, getStyle } from './look'
import { fillAddress, fillDialog } from './placeholders'
import { getRandom, toText } from './values'

// A path that goes on past a number ends with that number, so `to_pay.more` gives 0, while one
// that starts at a missing member gives undefined. The empty path means the root itself, even
// though the root has a member with an empty name.
test('a path reaches own members only', () => {
  const root = { order: { list: [{ name: '苹果' }], to_pay: 0 }, '': 1 }
  expect(readPath(root, 'order.list[0].name')).toBe('苹果')
  expect(readPath(root, 'order.to_pay.more')).toBe(0)
  expect(readPath(root, '')).toBe(root)
  for (const path of ['constructor', 'order.__proto__', 'order.list.map', 'none.more'])
    expect(readPath(root, path), path).toBeUndefined()
})

// Amounts are in hundredths, so 99 becomes 0.99. An empty text counts as zero, but a missing value
// returns before unit and `fix` are added, so no bare unit is drawn. The `$&` case holds because
// `fix` is filled through a function: as a plain replacement string it would insert the matched
// `%fix%` again.
test.each([
  [0, { isMoney: 1 }, '0.00'],
  [99, { isMoney: 1 }, '0.99'],
  [123450, { isMoney: 1, unit: '元' }, '1,234.50元'],
  ['', {}, '0'],
  [undefined, { isMoney: 1, unit: '元', fix: '共%fix%' }, ''],
  [3, { fix: '共%fix%件' }, '共3件'],
  ['$&', { fix: '共%fix%件' }, '共$&件'],
  [123456, { filter: 'numberFilter' }, '12.3万'],
  [7, { filter: 'toString' }, '7'],
  [7, { filter: 'unknown' }, '7'],
] as const)('%j with %j is drawn as %j', (value, format, text) => {
  expect(toText(value, format)).toBe(text)
})

// Going through the keys of the table covers a filter that is added later too.
test('no display filter fails on a text', () => {
  for (const filter of Object.keys(displayFilters)) expect(() => toText('x', { filter })).not.toThrow()
})

// Brackets, dots and the signs of a query each turn into one underscore, so `c[0].d` becomes
// `c_0__d` with two in a row.
test('records that differ in what they read have names of their own', () => {
  const api = '/api/a?b=1'
  const names = [{ api }, { api, pn: 'c[0].d' }, { api, pnChu: ['c', 'd'] }, { api, show: 'c' }].map(
    (record) => getRandom(record as Parameters<typeof getRandom>[0]),
  )
  expect(names).toEqual(['/api/a_b_1_', '/api/a_b_1_c_0__d', '/api/a_b_1_cd', '/api/a_b_1_c'])
})

// Bottom and right padding fall back to top and left. `pr` is 0, which counts as not set, so the
// right side takes the 20 of `pl`. In the shadow only `4rpx` is converted, while `8px` and the
// digits of the colour stay.
test('sizes are design units or shares, and zero is none', () => {
  const look = getStyle({
    width: 100,
    height: '50%',
    pt: 8,
    pl: '20',
    pr: 0,
    size: 0,
    boxShadow: '0 4rpx 8px #0001',
  })
  expect(look).toMatchObject({
    width: 'calc(100 * var(--rpx))',
    height: '50%',
    paddingBottom: 'calc(8 * var(--rpx))',
    paddingRight: 'calc(20 * var(--rpx))',
    fontSize: undefined,
    boxShadow: '0 calc(4 * var(--rpx)) 8px #0001',
  })
  // A background picture keeps its proportions: the given height of 100 is ignored.
  expect(getStyle({ type: 'img', bg: 1, width: 750, height: 100 }).height).toBe('auto')
  expect(getPosition({ top: 10, right: 5 })).toMatchObject({
    position: 'absolute',
    left: 0,
    top: 'calc(10 * var(--rpx))',
    right: 'calc(5 * var(--rpx))',
  })
  expect(getPosition({ relative: 1, left: 5 })).not.toHaveProperty('position')
})

// Fields are encoded only after the question mark, so `page` goes in as it is and `name` is
// escaped. An `id` of 0 is kept, and a missing field leaves an empty text.
test('an address takes the fields of the value, which change nothing else in it', () => {
  const value = { id: 0, name: '茶 & 咖啡', page: 'detail' }
  expect(fillAddress('/pages/${page}?id=${id}&name=${name}&no=${none}', value)).toBe(
    '/pages/detail?id=0&name=%E8%8C%B6%20%26%20%E5%92%96%E5%95%A1&no=',
  )
  // Without a value the placeholders stay, by which `useTaps` can tell that the address isn't
  // complete yet.
  expect(fillAddress('/pages/a?id=${id}', undefined)).toBe('/pages/a?id=${id}')
})

test('a dialog text is filled from its paths, asked one after another', async () => {
  const answers: Record<string, unknown> = { a: { name: '<b>小雅</b>', n: 0 }, b: { n: 2 }, c: undefined }
  let open = 0
  const ask = async (path: string) => {
    // The counter is still raised while a call waits, so a second call begun before the first one
    // ends would find 2 here.
    expect(++open).toBe(1)
    await Promise.resolve()
    open--
    return answers[path]
  }
  const def = { gift: '好礼' }
  const text = '${name}: ${n} ${gift}${toString}'
  // Later answers override earlier ones, so `n` is 2 from "b", and the undefined answer of "c"
  // changes nothing. `gift` comes from `def`, and `toString` stays empty because only own members
  // count.
  expect(await fillDialog({ content: text, api: ['a', 'b', 'c'], def }, ask)).toBe('<b>小雅</b>: 2 好礼')
  // Only the filled-in values are escaped; the markup of the template itself remains. With "a"
  // alone, `n` is 0 and is drawn rather than treated as missing.
  expect(await fillDialog({ rich: `<i>${text}</i>`, api: 'a', def }, ask)).toBe(
    '<i>&#60;b&#62;小雅&#60;/b&#62;: 0 好礼</i>',
  )
  expect(await fillDialog({ content: text }, ask)).toBe(text)
})
