/*
 * Covers how a sub-table's row is shown, drafted, saved and found again. The draft tests share one
 * field definition, so a value left behind in it by one row would turn up in the next.
 */
import { expect, it } from 'vitest'
import type { FormField } from '@/common/api/form'
import { cellText, draftRow, findRow, finishRow } from './subtable'
import type { Widget } from './widgets'

/**
 * One value is a text and one a number, and the first case asks for them the other way round: 1
 * and '2' still find their options, while 9 has none and stands for itself.
 */
const options = [
  { name: '交通', value: '1' },
  { name: '住宿', value: 2 },
]
const guest = { recordId: '7', fieldData: { name: '木言家居' }, titleKeyValue: 'name' }
/**
 * The case with 19 digits is more than a number holds exactly, so it must come back digit for
 * digit.
 */
const grouped = { type: 'NUMBER', showThousandFlag: true, restrains: { scale: 2 } }

it.each<[Partial<FormField>, unknown, string]>([
  [{ type: 'OPTION', options }, [1, 9, '2'], '交通,9,住宿'],
  [{ type: 'PHOTO' }, ['a.png', 'b.png'], 'a.png'],
  [{ type: 'AREA' }, ['浙江省', '杭州市'], '浙江省 杭州市'],
  [{ type: 'LAYER_RELATION' }, [{ label: '零售' }, { label: '商超' }], '零售-商超'],
  [{ type: 'ASSOCIATION_FORM' }, [guest, { recordId: '8' }, guest], '木言家居,木言家居'],
  [grouped, '1234.5', '1,234.50'],
  [grouped, '', ''],
  [grouped, '6222021234567890123', '6222021234567890123'],
  [{ type: 'NUMBER' }, 0, '0'],
])('a column %j shows %j as %j', (column, value, text) => {
  expect(cellText({ key: value }, { key: 'key', ...column })).toBe(text)
})

const item: Widget = {
  formId: 3,
  subFormId: 4,
  customField: {
    key: 'lines',
    subTableConfigDto: {
      fields: [
        { key: 'kind', name: '类型', required: true, options },
        { key: 'amount', defaultValue: 5 },
        { key: 'guest' },
        { key: 'voucher', hidden: true, defaultValue: 'none' },
      ],
      layout: {
        widgets: [
          { type: 'select', field: 'kind' },
          { type: 'group', widgets: [{ widgets: [{ type: 'number', field: 'amount' }] }] },
          { type: 'relation', field: 'guest', showType: 'table' },
          { type: 'text', field: 'voucher' },
        ],
      },
    },
  },
}

it('saves an untouched row as it was, and lends the next row nothing of it', async () => {
  const row = { kind: 2, amount: 0, guest: [guest], voucher: 'PZ-1' }
  // The stored 0 must win over the default 5, and the hidden `voucher` must survive though no
  // widget holds it.
  expect(await finishRow(draftRow(item, row))).toEqual(row)

  const next = draftRow(item)
  expect(next.widgets.map(({ field, value, subFormId }) => [field, value, subFormId])).toEqual([
    ['kind', '', 4],
    ['amount', 5, 4],
    ['guest', '', 4],
  ])
  // `kind` is required and empty here; the rejection is the bare message, not an Error.
  await expect(finishRow(next)).rejects.toBe('类型不能为空')
})

it.each([
  [
    'itself among its like',
    [
      { amount: 5, tax: 1 },
      { amount: 5, tax: 2 },
    ],
    1,
  ],
  [
    'itself worked out anew',
    [
      { amount: 4, tax: 2 },
      { amount: 5, tax: 3 },
    ],
    1,
  ],
  ['none that others have changed', [{ amount: 4, tax: 2 }], -1],
])('a row finds %s', (_, rows, index) => {
  // `tax` is worked out, so a row with tax 3 is still found by its amount of 5. An exact match
  // goes first, which is why the first case gives 1 and not 0.
  const fields = [{ key: 'amount' }, { key: 'tax', useExpression: true }]
  const holder = { customField: { key: 'lines', subTableConfigDto: { fields } } }
  expect(findRow(holder, rows, { amount: 5, tax: 2 })).toBe(index)
})
