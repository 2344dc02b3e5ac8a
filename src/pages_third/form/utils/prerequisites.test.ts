/*
 * Checks which values `isAllowTrigger` gathers from the fields that a relation needs first, and
 * when it stops. The widgets cover the shapes that related records have in each `showType`, a
 * chosen option and an empty field.
 */
import { expect, it } from 'vitest'
import { isAllowTrigger } from './prerequisites'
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

// An empty field stops the gathering but keeps what was found before it. An absent field also
// stops it, yet allows the choice, so `blank` after `absent` is never looked at. Without
// `relateRequest` nothing is needed.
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
