/*
 * Checks how extension fields become lines of a form, how a line is split into the values that are
 * sent, and which mistake is reported first.
 */
import { expect, test } from 'vitest'
import type { ExtendField } from '@/common/api/common'
import { checkLines, toGroups, valuesOf } from './fields'

/**
 * The label is the first letter of the name, so a whole region reads 'pcc'.
 */
const field = (fieldName: string, frontType: string, more?: Partial<ExtendField>): ExtendField => ({
  fieldName,
  frontFieldName: fieldName[0],
  frontType,
  category: 'A',
  ...more,
})
const region = (required: 0 | 1) =>
  ['province', 'city', 'county'].map((name) => field(name, 'region', { required }))
/**
 * Gives all lines the same value, since toGroups leaves them empty.
 */
const typed = (fields: ExtendField[], value: string) =>
  [...toGroups(fields).values()].flat().map((line) => ({ ...line, value }))

test('fields join their group, and only a whole region becomes one line', () => {
  // The last two fields lack the county, so each becomes a line of its own. They still join group
  // A, which began before B.
  const fields = [...region(0), field('x', 'string', { category: 'B' }), ...region(0).slice(0, 2)]
  const labels = [...toGroups(fields)].map(([title, lines]) => [title, lines.map(({ label }) => label)])
  expect(labels).toEqual([
    ['A', ['pcc', 'p', 'c']],
    ['B', ['x']],
  ])
})

test('a region is sent in its three parts', () => {
  // Two names fill province and city; the third part has no name left and is sent as ''.
  const sent = typed(region(0), '香港 九龙').flatMap(valuesOf)
  expect(sent.map(({ fieldName, fieldValue }) => `${fieldName}=${fieldValue}`)).toEqual([
    'province=香港',
    'city=九龙',
    'county=',
  ])
})

// With two names the required county is empty, which gives the message of the whole region. When
// all is empty, the first required line is the one told, and an optional phone or email passes.
test.each([
  [region(1), '香港 九龙', '请选择pcc'],
  [[field('name', 'string', { required: 1 }), ...region(1)], '', '请输入n'],
  [[field('tel', 'phone'), field('mail', 'email')], '', undefined],
  [[field('tel', 'phone')], '13800', '手机格式不正确'],
  [[field('mail', 'email')], 'a@b', '邮箱格式不正确'],
])('the first mistake is told (%#)', async (fields, value, mistake) => {
  expect(await checkLines(typed(fields, value)).catch(String)).toBe(mistake)
})
