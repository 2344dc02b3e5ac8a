/*
 * Checks the rows of the customer's fields on their way through folding, checking and saving.
 * `region` builds the three rows that `foldRegion` makes into one, and `toSaved` has to turn that
 * one back into three.
 */
import { expect, test } from 'vitest'
import { type Block, type Field, foldRegion, mistakeIn, toSaved } from './fields'

const region = (...names: string[]) =>
  names.map((value, at): Field => {
    const title = '省市区'.charAt(at)
    return { id: at, title, value, format: 'region', keyFlag: `k${at}`, required: 1, operationDimension: at }
  })

test('a region is folded in its place, and saved as its rows', () => {
  const rows = foldRegion([
    { title: '爱好', value: ['茶', '书'] },
    ...region('浙', '杭', '西'),
    { title: '职业' },
  ])
  expect(rows.map(({ title }) => title)).toEqual(['爱好', '省市区', '职业'])
  // The dimensions 0, 1 and 2 all become 0, because the folded row is a copy of the first region
  // row and `toSaved` takes the dimension from it.
  expect(rows.flatMap(toSaved)).toEqual([
    { title: '爱好', value: '茶 书' },
    { title: '省', value: '浙', keyFlag: 'k0', operationDimension: 0 },
    { title: '市', value: '杭', keyFlag: 'k1', operationDimension: 0 },
    { title: '区', value: '西', keyFlag: 'k2', operationDimension: 0 },
    { title: '职业', value: '' },
  ])
})

test('a masked phone is not saved, a new one is, without the blanks that were pasted with it', () => {
  const phone = (value: string): Field => ({
    title: '手机号',
    keyFlag: 'phone',
    value,
    before: '138****8004',
  })
  // The masked phone yields no row, so two are left of three. The last isn't a mobile number and
  // keeps its blank.
  expect(
    [phone('138****8004'), phone('139 0013 9000'), phone('010-8888 6666')].flatMap(toSaved),
  ).toMatchObject([{ value: '13900139000' }, { value: '010-8888 6666' }])
})

// A wrong email passes where it isn't required. A masked phone passes only as it came, and an age
// of 0 counts as filled in.
test.each<[Field[], Block, string | undefined]>([
  [foldRegion(region('', '', '')), 2, '请填写所有必填项！'],
  [[{ title: '邮箱', keyFlag: 'email', value: 'a@b', required: 1 }], 1, '邮箱地址格式不正确'],
  [[{ title: '邮箱', keyFlag: 'email', value: 'a@b' }], 1, undefined],
  [[{ title: '手机号', keyFlag: 'phone', value: '138****8004', before: '138****8004' }], 1, undefined],
  [[{ title: '手机号', keyFlag: 'phone', value: '139****8004', before: '138****8004' }], 1, '手机格式不正确'],
  [[{ title: '年龄', keyFlag: 'age', value: '1.5', required: 1 }], 2, '年龄请输入数字'],
  [[{ title: '年龄', keyFlag: 'age', value: 0, required: 1 }], 2, undefined],
])('a block is checked before it is saved (%#)', (rows, block, mistake) => {
  expect(mistakeIn(rows, block)).toBe(mistake)
})
