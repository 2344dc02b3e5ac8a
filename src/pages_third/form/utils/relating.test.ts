/*
 * Checks two steps in choosing related records: gathering the values that must be filled first,
 * and turning the filter entries into query conditions. Both are tested on plain objects, without
 * a page.
 */
import { expect, it } from 'vitest'
import { isAllowTrigger } from './relating'
import { toFilter } from './relationFilter'
import type { FieldWidget, WidgetMap } from './widgets'

const record = { recordId: '7', fieldData: { name: '木言家居' } }
const cell = { ...record, formData: record }
const allItem: WidgetMap = {
  line: { showType: 'select', value: [cell] },
  table: { showType: 'table', value: [[cell]] },
  joint: { showType: 'selectJoint', value: [record] },
  level: { type: 'select', value: [{ name: '重点', value: 'a' }] },
  blank: { value: '', customField: { key: 'blank', name: '客户' } },
}

const needing = (keys: string[], relateRequest = true): FieldWidget => ({
  field: 'visits',
  formId: 1,
  customField: {
    key: 'visits',
    associateConfig: {
      relateRequest,
      relateFields: keys.map((key) => ({ key, type: key === 'level' ? 2 : 1 })),
    },
  },
})

// Records shown as `selectJoint` pass on an empty list, while the other two shapes give the same
// field data. The gathering ends at the first empty field and names it, but an absent field ends
// it with permission, before `blank` is reached.
it.each([
  [
    needing(['line', 'table', 'joint', 'level']),
    { allow: true, preData: { line: [record.fieldData], table: [record.fieldData], joint: [], level: 'a' } },
  ],
  [needing(['level', 'blank']), { allow: false, preData: { level: 'a' }, name: '客户' }],
  [needing(['level', 'absent', 'blank']), { allow: true, preData: { level: 'a' } }],
  [needing(['blank'], false), { allow: true, preData: {} }],
])('gathers what must be filled first, case %#', (widget, expected) => {
  expect(isAllowTrigger(widget, allItem)).toEqual(expected)
})

// The empty `name` and the `day` without an end are dropped. For `level` the value 0 is sent
// instead of its text, so 0 must not be taken for empty. The two ends of `hour` are joined by a
// comma.
it('filters by filled fields and whole ranges only', () => {
  const filter = toFilter([
    { field: { key: 'credit', type: 'number', dataType: 'NUMBER' }, entry: { text: '12' } },
    { field: { key: 'name', type: 'text' }, entry: { text: '' } },
    { field: { key: 'level', type: 'select' }, entry: { text: '无', value: 0 } },
    { field: { key: 'day', type: 'dateRange' }, entry: { start: '2026-01-01' } },
    { field: { key: 'hour', type: 'timeRange' }, entry: { start: '08:00', end: '09:30' } },
  ])
  expect(filter.queryConditions).toEqual([
    { fieldKey: 'credit', dataType: 'NUMBER', filterType: 11, values: '12' },
    { fieldKey: 'level', filterType: 11, values: 0 },
    { fieldKey: 'hour', filterType: 7, values: '08:00,09:30' },
  ])
})
