/*
 * Checks how linkage rules change a form: first single conditions, then whole rules that act on
 * the field `b`, and last the error messages. `linked` turns the rules into maps and hands them to
 * `Layout.handleData`, which puts the entries on each widget. Whether a widget is shown or open is
 * then worked out from the values of the other widgets when it is asked. `Layout.getObjRules`
 * needs the same maps again, since it reads the error rules from them.
 */
import { afterEach, expect, test, vi } from 'vitest'
import type { LinkageCondition, LinkageRule } from '@/common/api/form'
import { formOf, OPTIONS, type Sample, sample, shopsSample } from '../../../../tests/support/forms'
import { evaluate } from './conditions'
import { Layout } from './layout'
import { editableHandle, getRuleMaps, hideHandle } from './linkage'
import { type FormContext, getAllItem, type Widget } from './widgets'

const EDIT: FormContext = { formId: 1, isEdit: true, whereFrom: '' }

function linked(samples: Sample[], rules: LinkageRule[] = []) {
  const maps = getRuleMaps(rules)
  const rows = Layout.handleData(formOf(samples), EDIT, maps)
  return { rows, maps, all: getAllItem(rows) }
}

// This runs after a failed test too, so the fixed clock can't leak into the next one.
afterEach(() => void vi.useRealTimers())

/**
 * `gone` names no field of the test form, so a match has to come from `other`, the multiple select
 * that the test adds with the values 'a' and 'b'.
 */
const OTHER = { dynamicSource: true, dynamicList: [{ key: 'gone' }, { key: 'other' }] }
const of = (type: string, value?: Sample['value'], multiply = false) =>
  sample(type, 'a', { value, options: OPTIONS, multiply })

// `undefined` is a result of its own: `holds` looks only for true and false, so such a condition
// neither fulfils a group nor spoils it. The two cases with `dateRange: 19` lie on either side of
// a border. With the clock at 1 March 2024, in a leap year, 23 February is 7 days back and passes,
// while 22 February is 8 days back and fails.
test.each<[Sample, Omit<LinkageCondition, 'key'>, boolean | undefined]>([
  [of('text', 'xaby'), { dataType: 2, filterType: 1, values: ['no', 'ab'] }, true],
  [of('text', 'xaby'), { dataType: 2, filterType: 2, values: ['ab'] }, false],
  [of('text', ''), { dataType: 3, filterType: 3, values: [''] }, false],
  [of('text', '7'), { dataType: 2, filterType: 3, values: [7] }, true],
  [of('text', 'abc'), { dataType: 2, filterType: 5, values: ['a.c'] }, true],
  [of('text', 'abx'), { dataType: 2, filterType: 6, values: ['ab'] }, false],
  [of('text', '甲,乙'), { dataType: 2, filterType: 3, ...OTHER }, true],
  [of('number', '10'), { dataType: 6, filterType: 13, value: '9' }, true],
  [of('number', 5), { dataType: 6, filterType: 1, max: '5' }, true],
  [of('number', 5), { dataType: 6, filterType: 12, min: 1, max: 5 }, false],
  [of('number', 0), { dataType: 6, filterType: 7 }, false],
  [of('image', ['x']), { dataType: 14, filterType: 8 }, true],
  [of('date', '2024-02-29'), { dataType: 15, dateRange: 2 }, true],
  [of('datetime', '2024-03-01 23:59:00'), { dataType: 15, dateRange: 1 }, true],
  [of('date', '2024-02-23'), { dataType: 15, dateRange: 19 }, true],
  [of('date', '2024-02-22'), { dataType: 15, dateRange: 19 }, false],
  [of('date', '2024-02-22'), { dataType: 15, dateRange: 18, startDate: '2024-01-01' }, false],
  [of('date'), { dataType: 15, dateRange: 18 }, true],
  [
    of('date', '2024-02-22'),
    { dataType: 15, filterType: 13, dynamicSource: true, dynamicList: [{ key: 'day' }] },
    true,
  ],
  [of('select', 'b'), { dataType: 11, filterType: 3, values: ['乙'] }, true],
  [of('check', ['a', 'b'], true), { dataType: 11, filterType: 3, ...OTHER }, true],
  [of('select', ['a', 'b'], true), { dataType: 10, filterType: 2, values: ['a', 'c'] }, true],
  [of('select'), { dataType: 10, filterType: 1, values: ['a'] }, undefined],
  [of('check', [1], true), { dataType: 30, filterType: 1, values: ['1'] }, false],
  [of('check', 'a'), { dataType: 30, filterType: 7 }, true],
  [of('area', ['浙江', '杭州']), { dataType: 24, filterType: 3, values: ['浙江,杭州'] }, true],
  [of('area'), { dataType: 24, filterType: 8 }, undefined],
  [shopsSample('table'), { dataType: 29, filterType: 3, values: ['r1'] }, true],
  [shopsSample('select'), { dataType: 29, filterType: 8, ...OTHER }, undefined],
  [of('text', 'x'), { dataType: 99, filterType: 8 }, undefined],
])('condition %#', (tested, condition, result) => {
  // The clock must be fixed before a condition is evaluated, or the expected results would change
  // with the day of the run. Noon at +08:00 is 04:00 in UTC, so it is 1 March in both.
  vi.useFakeTimers({ now: new Date('2024-03-01T12:00+08:00') })
  const other = sample('select', 'other', { options: OPTIONS, multiply: true, value: ['a', 'b'] })
  const { all } = linked([tested, other, sample('date', 'day', { value: '2024-02-23' })])
  // The shops samples have a key other than `a`, so the key comes from the tested sample.
  expect(evaluate({ key: tested.key, ...condition }, all)).toBe(result)
})

/**
 * This holds for `yes` and `also`, which have a value, and fails for `no`. A `spliceType` of 2
 * closes the group after the condition.
 */
const filled = (key: string, spliceType = 1) => ({ key, dataType: 2, filterType: 8, spliceType })
const rule = (type: number, ...filters: LinkageCondition[]): LinkageRule => ({
  ruleItems: [{ type, controls: [{ key: 'b' }], message: '不行' }],
  filters,
})
/**
 * `b` is required, so it has a check exactly when it is shown and open.
 */
const SAMPLES = [
  sample('text', 'b', { required: true }),
  sample('text', 'yes', { value: 'x' }),
  sample('text', 'also', { value: 'x' }),
  sample('text', 'no'),
]

// 'one group is enough' makes the groups [yes, no] and [yes], and the second one holds. In 'the
// last entry decides' only the show rule holds, yet the field is hidden, because any rule that
// holds triggers the decision and the last entry gives its direction. In 'a missing field' the
// group of `yes` would hold, but all groups are evaluated before one is picked, so the failure on
// `gone` voids the decision: the field is shown and keeps its own `editable`.
test.each<[string, LinkageRule[], { isShown: boolean; isEditable?: boolean }]>([
  ['a rule that holds', [rule(2, filled('yes'))], { isShown: false }],
  ['a disabled one', [{ ...rule(2, filled('yes')), disabled: true }], { isShown: true }],
  ['a group needs all', [rule(2, filled('yes'), filled('no'))], { isShown: true }],
  ['one group is enough', [rule(2, filled('yes'), filled('no', 2), filled('yes'))], { isShown: false }],
  [
    'no result is no objection',
    [rule(2, filled('yes'), { key: 'no', dataType: 10, filterType: 1 })],
    { isShown: false },
  ],
  ['the last entry decides', [rule(1, filled('yes')), rule(2, filled('no'))], { isShown: false }],
  [
    'locking hides nothing',
    [rule(2, filled('no')), rule(4, filled('yes'))],
    { isShown: true, isEditable: false },
  ],
  [
    'a missing field',
    [rule(2, filled('yes', 2), filled('gone')), rule(4, filled('gone'))],
    { isShown: true },
  ],
  [
    'a broken pattern',
    [rule(2, { key: 'yes', dataType: 2, filterType: 5, values: ['('] })],
    { isShown: true },
  ],
  ["the server's decision", [{ ...rule(2, filled('yes')), expressionConfig: { id: 1 } }], { isShown: true }],
])('%s', (_, rules, { isShown, isEditable = true }) => {
  const { all, rows, maps } = linked(SAMPLES, rules)
  const widget = all.b as Widget
  expect([hideHandle(widget, all), editableHandle(widget, all)]).toEqual([isShown, isEditable])
  const { obj, rules: checks } = Layout.getObjRules(rows, EDIT, maps)
  expect(checks.has('b')).toBe(isShown && isEditable)
  // A hidden or locked field loses its check but not its place in the body.
  expect(obj.fieldData).toHaveProperty('b')
})

test('an error is told once, and only on the plain form page', () => {
  // The rule is filed under both `yes` and `also`, so the loop over the widgets meets it twice.
  // The message still comes out once because messages are gathered in a set.
  const { rows, maps } = linked(SAMPLES, [rule(6, filled('yes'), filled('also'))])
  expect(Layout.getObjRules(rows, EDIT, maps).mergeArr).toEqual(['不行'])
  expect(Layout.getObjRules(rows, { ...EDIT, whereFrom: 'relation' }, maps).mergeArr).toEqual([])
})
