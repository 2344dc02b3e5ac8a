/*
 * Checks the path of a form from its definition to the body that is saved. All tests but the first
 * call `merged`, which sets up the widgets with `Layout.handleData` and passes the same rows and
 * context to `Layout.getObjRules`, so an expected value or check is the joint result of both
 * steps. The samples vary the value, the settings and `whereFrom`. The last table also runs the
 * gathered checks with `Layout.validate`.
 */
import { describe, expect, test } from 'vitest'
import { formOf, OPTIONS, type Sample, SHOPS, sample, shopsSample } from '../../../../tests/support/forms'
import { Layout } from './layout'
import { type FormContext, getAllItem } from './widgets'

const EDIT: FormContext = { formId: 1, recordId: 'r', isEdit: true, whereFrom: '' }

function merged(samples: Sample[], given: Partial<FormContext> = {}) {
  const context = { ...EDIT, ...given }
  const rows = Layout.handleData(formOf(samples), context)
  return { all: getAllItem(rows), ...Layout.getObjRules(rows, context) }
}

test('runs of widgets and groups make the rows, and in a group only the cells of lines are merged', () => {
  const cell = (field: string) => ({ type: 'text', field })
  const inner = { type: 'group', widgets: [{ widgets: [cell('deep')] }] }
  // `a` and `lost` stand side by side and share a row, each group gets a row of its own, and `b`
  // starts a new one because the row before it begins with a group. That gives 2, 1, 1, 1.
  const widgets = [
    cell('a'),
    cell('lost'),
    { type: 'group', widgets: [cell('loose'), inner] },
    { type: 'group' },
    cell('b'),
  ]
  // `lost` has no field here, so its widget stays in the row without being merged. `loose` has one
  // but lies directly in the group instead of in a line, so its value must not turn up in the
  // body, while `deep` is reached through the nested group.
  const fields = ['a', 'b', 'loose', 'deep'].map((key) => ({ key, value: key }))
  const rows = Layout.handleData({ fields, layout: { widgets } }, EDIT)
  expect(rows.map((row) => row.length)).toEqual([2, 1, 1, 1])
  expect(Layout.getObjRules(rows, EDIT).obj).toEqual({
    formId: 1,
    recordId: 'r',
    fieldData: { a: 'a', deep: 'deep', b: 'b' },
  })
})

test('a new record starts from the defaults, and has no id', () => {
  const samples = [
    sample('text', 'a', { value: '旧', defaultValue: '新' }),
    sample('autoRelation', 'b', { required: true }),
  ]
  // The context still carries the `recordId` 'r', so it is `isEdit: false` that keeps it out of
  // the body. The required `b` gives no check because an `autoRelation` is hidden while a record
  // is being added.
  const { obj, rules } = merged(samples, { isEdit: false })
  expect(obj).toEqual({ formId: 1, fieldData: { a: '新' } })
  expect(rules.size).toBe(0)
})

// A number without a value stays empty, but one with a slider starts at 0. A single select takes
// 'b' out of ['b', 'a'], and '1' becomes the 1 of the matching option, so the option's own type
// wins. An expected `undefined` means that the field is left out of the body.
test.each<[string, Partial<Sample>, unknown]>([
  ['number', { value: 0 }, 0],
  ['number', {}, ''],
  ['number', { widget: { method: 'slider' } }, 0],
  ['switch', { value: 'true' }, 'open'],
  ['switch', { value: 'false' }, 'close'],
  ['select', { value: ['b', 'z', 'a'], multiply: true }, ['b', 'z', 'a']],
  ['select', { value: ['b', 'a'] }, 'b'],
  ['select', { multiply: true }, ''],
  ['select', { value: '1', options: [{ name: '一', value: 1 }] }, 1],
  ['flowSelect', { value: 'c', multiply: true }, 'c'],
  ['flowSelect', { value: ['z'] }, 'z'],
  ['check', { value: ['a', 'z'], multiply: true }, ['a', 'z']],
  ['image', {}, []],
  ['subTable', {}, []],
  ['autoNumber', { value: 'KH1' }, undefined],
  ['relation', { value: { ...SHOPS, formTitle: [] }, associateConfig: { fieldsToShow: {} } }, SHOPS.formData],
  ['autoRelation', { value: SHOPS, associateConfig: {} }, SHOPS.formData],
])('an untouched %s of %j is sent as %j', (type, more, sent) => {
  expect(merged([sample(type, 'a', { options: OPTIONS, ...more })]).obj.fieldData.a).toEqual(sent)
})

describe('related records', () => {
  test.each(['select', 'table', 'selectJoint'] as const)('shown as %s go back as they came', (showType) => {
    expect(merged([shopsSample(showType)]).obj.fieldData.shops).toEqual(SHOPS.formData)
  })

  test.each<Record<string, object>>([{ name: {}, sales: {}, open: {} }, { unknown: {} }])(
    'have the title first and no range',
    (fieldsToShow) => {
      // `toMatchObject` lets extra properties pass but not extra items, so both records must have
      // exactly two cells. A list that names only an unknown field gives the same two.
      const { all } = merged([shopsSample('table', { associateConfig: { fieldsToShow } })])
      expect(all.shops?.value).toMatchObject([
        [{ value: '东店', titleKey: true }, { value: '9' }],
        [{}, {}],
      ])
    },
  )

  test("are written as their own form does, not as this form's field of the same key", () => {
    // The scale of 0 belongs to this form's `sales`, so the 12.5 of the related record must come
    // through with its decimal.
    const sales = sample('number', 'sales', { restrains: { scale: 0 } })
    const set = { ...SHOPS, formData: [{ recordId: 'r1', fieldData: { name: '东店', sales: 12.5 } }] }
    const { all } = merged([sales, shopsSample('table', { value: set })])
    expect(all.shops?.value).toMatchObject([[{}, { value: '12.5' }]])
  })

  test("in a sub-table's row name their title field, and its number is kept", () => {
    // Outside a sub-table an `autoNumber` is not sent at all, and the records go back without a
    // `titleKeyValue`.
    const samples = [shopsSample('table'), sample('autoNumber', 'code', { value: 'M1' })]
    expect(merged(samples, { whereFrom: 'subtable' }).obj.fieldData).toEqual({
      shops: SHOPS.formData?.map((record) => ({ ...record, titleKeyValue: 'name' })),
      code: 'M1',
    })
  })
})

test('a partial update empties a relation', () => {
  const samples = [shopsSample('select', { value: { ...SHOPS, formData: [] } })]
  expect(merged(samples, { whereFrom: 'btn_dialog' }).obj.fieldData).toEqual({ shops: [] })
})

test("a button's write list decides what shows, is open and is needed, and the rest is kept", () => {
  const samples = [
    sample('text', 'a', { hidden: true, editable: false }),
    sample('text', 'b', { required: true, value: '旧' }),
    sample('text', 'c', { editable: true }),
  ]
  // `a` is listed, so the list overrides its own hidden and locked state. `c` is listed without
  // `editable` and is locked, though its field allows editing. `b` is not listed, so it is hidden
  // and its `required` is cleared, yet its old value is still sent.
  const showFields = [{ fieldKey: 'a', required: true, editable: true }, { fieldKey: 'c' }]
  const { all, obj, rules } = merged(samples, { whereFrom: 'cusBtnTwoOne', showFields })
  expect([all.a?.hidden, all.b?.hidden, all.c?.hidden]).toEqual([false, true, false])
  expect([all.a?.editable, all.c?.editable]).toEqual([true, false])
  expect([...rules.keys()]).toEqual(['a'])
  expect(obj.fieldData.b).toBe('旧')
})

const LENGTH = { restrains: { limit: true, min: 2, max: 5 } }
// An empty value passes the limits, and 0 counts as filled. '0x3' is refused although JavaScript
// reads it as 3, and the text '1e3' fails on its format while the real number -7.1e-15 passes. An
// empty `max` is no bound, but a `max` of 0 is one.
test.each<[string, Partial<Sample>, string | undefined]>([
  ['text', { ...LENGTH, value: 'abc' }, undefined],
  ['text', LENGTH, undefined],
  ['text', { ...LENGTH, value: 'abcdef' }, 'a-长度范围：2~5'],
  ['text', { ...LENGTH, value: 'a b\nc' }, undefined],
  ['text', { restrains: { pattern: '^1', tip: '以1开头' }, value: '2' }, '以1开头'],
  ['text', { restrains: { pattern: '(' }, value: '2' }, undefined],
  ['text', { required: true, editable: false }, undefined],
  ['text', { required: true, widget: { text: 'rich' } }, undefined],
  ['relation', { required: true }, 'a不能为空'],
  ['autoNumber', { required: true }, undefined],
  ['number', { required: true, value: 0 }, undefined],
  ['number', { ...LENGTH, value: '5' }, undefined],
  ['number', { ...LENGTH, value: 'abc' }, 'a-范围：2~5'],
  ['number', { ...LENGTH, value: '0x3' }, 'a-范围：2~5'],
  ['number', { value: '1e3' }, 'a格式不正确'],
  ['number', { value: '-.5' }, undefined],
  ['number', { value: -7.1e-15 }, undefined],
  ['number', { restrains: { limit: true, min: 1, max: '' }, value: 0 }, 'a-最小值：1'],
  ['number', { restrains: { limit: true, max: 0 }, value: 1 }, 'a-最大值：0'],
  ['number', { restrains: { scale: 2 }, value: '1.23' }, undefined],
  ['number', { restrains: { scale: 0 }, value: '1.2' }, 'a-最多只能保留0位小数'],
])('a %s of %j is refused with %s', async (type, more, message) => {
  const { obj, rules } = merged([sample(type, 'a', more)])
  // A refusal rejects with its message. Catching it turns the message into a plain value, so that
  // it can be compared in the same way as the `undefined` of a pass.
  expect(await Layout.validate(obj.fieldData, rules).catch((said) => said)).toBe(message)
})
