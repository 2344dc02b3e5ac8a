/*
 * Checks summary texts over plain rows and over related records, then the texts that values get by
 * widget type and dates by pattern. The plain rows hold their value under `x`, the key that both
 * the filters and the summary settings read.
 */
import { expect, test } from 'vitest'
import type { FormField, SummaryConfig } from '@/common/api/form'
import { formOf, SHOPS, sample, shopsSample } from '../../../../tests/support/forms'
import { dataFormat, dateFtt, getSummary, summaryOf } from './common'
import { Layout } from './layout'
import { type FieldWidget, getAllItem } from './widgets'

/**
 * Counts the rows that pass. Each pair is a filter type and its wanted value; a splice type of 1
 * asks for all conditions, 2 for at least one.
 */
const where = (spliceType: number, ...conditions: [number, unknown][]) => ({
  summaryType: 5,
  queryFieldsFilter: {
    spliceType,
    queryConditions: conditions.map(([filterType, values]) => ({ fieldKey: 'x', filterType, values })),
  },
})

// In the case of filters 14 and 2, 'abx' fails the first and 'ab' the second, which leaves 'xab'.
// In the last, 1 equals '1', 5 and '9' lie within 4 to 9, and the unknown filter 99 passes
// nothing, so 3 rows count.
test.each<[unknown[], SummaryConfig, Partial<FormField>, string]>([
  [[0.1, '0.2'], { summaryType: 1 }, {}, '0.3'],
  [[1, -1], { summaryType: 1, unit: '件' }, {}, '0件'],
  [[1, 2, 'x', ''], { summaryType: 2 }, {}, '1'],
  [['', null], { summaryType: 5, unit: '件' }, {}, '-'],
  [['9', '10'], { summaryType: 3 }, {}, '10'],
  [
    [1234.5],
    { summaryType: 1, unit: '¥', unitType: 1 },
    { showThousandFlag: true, restrains: { scale: 2 } },
    '¥1,234.50',
  ],
  [[1002.6], { summaryType: 4 }, { restrains: { scale: 0 } }, '1003'],
  [
    ['2024-3-5 10:00', '2024-03-04'],
    { summaryType: 7, dateFormat: 'yyyy-MM-dd' },
    { restrains: { scale: 2 } },
    '2024-03-05',
  ],
  [['xab', 'abx', 'ab'], where(1, [14, 'ab'], [2, 'ab']), {}, '1'],
  [[1, 5, '9', 12], where(2, [7, [4, 9]], [1, '1'], [99, 0]), {}, '3'],
])('%j summarised by %j', (values, config, field, text) => {
  const rows = values.map((x) => ({ x }))
  expect(getSummary(rows, { key: 's', ...field, summaryConfig: { relationFieldKey: 'x', ...config } })).toBe(
    text,
  )
})

test.each(['select', 'table', 'selectJoint'] as const)('a summary reads records shown as %s', (showType) => {
  const summaryConfig = { fieldKey: 'shops', relationFieldKey: 'sales', summaryType: 1 }
  const form = formOf([shopsSample(showType), sample('summary', 'sum', { summaryConfig, value: 7 })])
  const all = getAllItem(Layout.handleData(form, { formId: 1, whereFrom: 'detail' }))
  expect(summaryOf(all.sum as FieldWidget, all)).toBe('19')
  // Without the relation's widget there are no records to add up, so the field's stored 7 is
  // shown.
  expect(summaryOf(all.sum as FieldWidget, {})).toBe('7')
})

// An "otherTable" value is read by the shape of its entries, and attachments without names are
// only counted.
test.each([
  ['number', 0, '0'],
  ['select', ['甲', '乙'], '甲, 乙'],
  ['area', '浙江', ''],
  ['relation', [{ title: '东店' }, { title: '西店' }], '东店, 西店'],
  ['cascader', [{ label: '食品' }, { label: '零食' }], '食品-零食'],
  ['attachments', [{ fileName: 'a', ext: '.pdf' }], 'a.pdf'],
  ['attachments', [{}, {}, {}], '3个附件'],
  ['text', null, ''],
  ['otherTable', [{ recordId: '1', title: '东店' }], '东店'],
  ['otherTable', SHOPS, '东店, 西店'],
  ['otherTable', [{ label: '食品', value: 1 }], '食品'],
  ['otherTable', [{ fileName: 'a', ext: '.pdf' }], 'a.pdf'],
  [undefined, [{ amount: 1 }, { amount: 2 }], '2行'],
])('a %s of %j reads %j', (type, value, text) => {
  expect(dataFormat({ type, value })).toBe(text)
})

// Single letters give no leading zero, and `q` is the quarter: April gives 2.
test.each([
  ['yy/MM/dd hh:mm', '2024-01-02 03:04', '24/01/02 03:04'],
  ['h:m q', '2024-04-02 03:04', '3:4 2'],
  ['yyyy', '不是日期', ''],
])('a date as %s', (pattern, date, text) => {
  expect(dateFtt(pattern, date)).toBe(text)
})
