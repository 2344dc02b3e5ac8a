/*
 * Checks both ends of filtering a list: which rows a view offers, and what the filled rows send.
 * toQueryFilter returns either a query or a message for the user, so the refusals are compared
 * with plain texts.
 */
import { expect, it } from 'vitest'
import { type FilterRow, toFilterRows, toQueryFilter } from './filters'

const row = (type: string, entry: Partial<FilterRow>): FilterRow => ({
  key: 'k',
  name: '日期',
  formId: 1,
  dataType: 'X',
  type,
  ...entry,
})
/**
 * The value 0 shows that a falsy option is still sent and not dropped as empty.
 */
const options = [
  { name: '甲', value: 0 },
  { name: '乙', value: 'b' },
]

it('offers only fields that the view shows, and leaves their data types alone', () => {
  const fields = [{ key: 'a', type: 'PHOTO', widgetType: 'image' }, { key: 'b' }]
  const view = { id: 1, fieldsToShift: ['gone', 'b', 'a'], fieldsToShow: ['a', 'gone'] }
  // The order comes from fieldsToShift: gone has no definition and b isn't shown, which leaves a.
  expect(toFilterRows({ formId: 1, definition: { fields }, view })).toMatchObject([
    { key: 'a', type: 'image', dataType: 'PHOTO' },
  ])
  expect(fields[0]?.type).toBe('PHOTO')
})

// A flowSelect sends just its first value even with multiply set. The filter type is 11 except for
// ranges, which send 7.
it.each<[string, Partial<FilterRow>, unknown, number?]>([
  ['select', { value: options, multiply: true }, [0, 'b']],
  ['check', { value: options }, 0],
  ['flowSelect', { value: options, multiply: true }, 0],
  ['relation', { value: [{ recordId: '7' }, { recordId: '8' }] }, '7,8'],
  ['area', { value: ['省', '市', '区'] }, ['省', '市', '区']],
  ['cascader', { value: ['零售', '商超'] }, '零售,商超'],
  ['number', { value: ' 0 ' }, '0'],
  ['timeRange', { start: '08:00:00', end: '09:00:00' }, '08:00:00,09:00:00', 7],
])('sends a %s', (type, entry, values, filterType = 11) => {
  expect(toQueryFilter([row('text', { value: '' }), row(type, entry)])).toEqual({
    spliceType: 1,
    queryConditions: [{ fieldKey: 'k', dataType: 'X', filterType, values }],
  })
})

it.each([
  [{ start: '2025-01-01' }, '请选择-日期的-结束时间'],
  [{ end: '2025-01-01' }, '请选择-日期的-开始时间'],
  [{}, '请填入筛选条件'],
])('refuses a range of %j', (ends, message) => {
  // A range with neither end isn't half filled; it is dropped as empty like the select, so the
  // general message appears.
  expect(toQueryFilter([row('select', { value: [], multiply: true }), row('dateRange', ends)])).toBe(message)
})
