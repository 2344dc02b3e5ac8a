/*
 * Tests one linkage condition against the fields of a form. `evaluate` finds the kind of data by
 * `dataType`, takes the operands from the condition or from other fields, and hands them with the
 * field's present value to a numbered operator. The numbers have a meaning only within their kind:
 * 1 is "contains" for texts but "between" for numbers. No state is kept, though the tests by days
 * depend on the server's clock.
 */
import type { LinkageCondition } from '@/common/api/form'
import { serverDate } from '@/common/clock'
import { isEmpty } from '@/common/method/form'
import { midnight, readInstant } from '@/common/method/instant'
import { widgetNow } from './current'
import { relatedRecords } from './relations'
import { chosenOptions, isChoice } from './values'
import { listOf, type Widget, type WidgetMap } from './widgets'

/** Undefined: the condition says nothing, and its group goes by the others. */
type Result = boolean | undefined
type Operator = (value: unknown, operands: unknown[], condition: LinkageCondition) => Result

interface DataKind {
  /** The value that is tested; else it is the one held. */
  read?(widget: Widget): unknown
  /** What another field gives as an operand; without it, the operands are always the fixed ones. */
  readOperand?(widget: Widget): unknown
  operators: Record<number, Operator>
}

/**
 * Values of different types are compared as text, and only if one is a string: 5 equals `'5'`, but
 * 1 doesn't equal true.
 */
function isEqual(one: unknown, other: unknown): boolean {
  if (typeof one === typeof other) return one === other
  return (typeof one === 'string' || typeof other === 'string') && String(one) === String(other)
}

/**
 * One passing operand is enough, for the negated tests too. Without operands the result is false,
 * not undefined.
 */
const any =
  (test: (value: unknown, operand: unknown) => boolean): Operator =>
  (value, operands) =>
    operands.some((operand) => test(value, operand))

const EMPTINESS: Record<number, Operator> = { 7: (value) => isEmpty(value), 8: (value) => !isEmpty(value) }
const EQUALITY = { ...EMPTINESS, 3: any(isEqual), 4: any((value, operand) => !isEqual(value, operand)) }

const held = ({ value }: Widget) => value

/**
 * Several choices give a list of names. As an operand, `evaluate` joins it to `甲,乙`; as the tested
 * value, `isEqual` turns it into the same text.
 */
function optionNames(widget: Widget): unknown {
  if (!isChoice(widget) || isEmpty(widget.value)) return widget.value
  const names = chosenOptions(widget).map(({ name }) => name)
  return widget.multiply ? names : (names[0] ?? '')
}

const contains = (value: unknown, operand: unknown) =>
  Array.isArray(value) ? value.includes(operand) : String(value ?? '').includes(String(operand))

/**
 * The 3 here replaces that of `EQUALITY`, so an empty text equals nothing, not even an empty
 * operand.
 */
const TEXT: DataKind = {
  readOperand: optionNames,
  operators: {
    ...EQUALITY,
    1: any(contains),
    2: any((value, operand) => !contains(value, operand)),
    3: any((value, operand) => !isEmpty(value) && isEqual(value, operand)),
    5: any((value, operand) => new RegExp(`^${operand}.*`).test(String(value))),
    6: any((value, operand) => new RegExp(`.*${operand}$`).test(String(value))),
  },
}

/**
 * Compares with the condition's `value` and ignores the operands, so these tests don't go through
 * `any`.
 */
const against =
  (test: (value: number, operand: number) => boolean): Operator =>
  (value, _, condition) =>
    test(Number(value), Number(condition.value))
const decimal = (bound: unknown) => Number.parseFloat(String(bound)) || 0

const NUMBER: DataKind = {
  operators: {
    ...EMPTINESS,
    1: (value, _, { min, max }) => Number(value) >= decimal(min) && Number(value) <= decimal(max),
    2: against((value, operand) => value === operand),
    6: against((value, operand) => value !== operand),
    12: (value, _, { min, max }) => Number(value) < Number(min) || Number(value) > Number(max),
    13: against((value, operand) => value > operand),
    14: against((value, operand) => value >= operand),
    15: against((value, operand) => value < operand),
    16: against((value, operand) => value <= operand),
  },
}

/**
 * An empty date becomes 0, far before today, so it fails the tests by days.
 */
function instant(date: unknown): number {
  if (isEmpty(date)) return 0
  return typeof date === 'number' ? date : readInstant(String(date))
}

/** The value's day lies within these days from today, both included. */
const withinDays =
  (first: number, last: number): Operator =>
  (value) => {
    // The upper bound is the midnight after the last day and is itself excluded: -7 to 0 covers
    // eight days, today among them.
    const now = serverDate()
    return (
      instant(value) >= midnight(now, first).getTime() && instant(value) < midnight(now, last + 1).getTime()
    )
  }

/** By `dateRange`. */
const FIXED_DATE: Record<number, Operator> = {
  1: withinDays(0, 0),
  2: withinDays(-1, -1),
  3: withinDays(1, 1),
  18: (value, _, { startDate, endDate }) =>
    instant(value) >= instant(startDate) && instant(value) <= instant(endDate),
  19: withinDays(-7, 0),
  20: withinDays(-30, 0),
}

const DATE: DataKind = {
  readOperand: held,
  operators: {
    ...EQUALITY,
    13: any((value, operand) => instant(value) < instant(operand)),
    15: any((value, operand) => instant(value) > instant(operand)),
  },
}

const isListed = any((list, operand) => listOf(list).includes(operand))
const isUnlisted = any((list, operand) => !listOf(list).includes(operand))
/**
 * Gives undefined instead of false, so that an unfilled choice leaves its group to the other
 * conditions.
 */
const unlessEmpty =
  (operator: Operator): Operator =>
  (value, ...rest) =>
    isEmpty(value) ? undefined : operator(value, ...rest)

const OPTION_VALUES: DataKind = {
  read: (widget) => chosenOptions(widget).map(({ value }) => value),
  readOperand: optionNames,
  operators: { ...EMPTINESS, 1: unlessEmpty(isListed), 2: unlessEmpty(isUnlisted) },
}

/**
 * Here an empty list is tested like any other: 1 is then false, and 2 is true as soon as there is
 * an operand.
 */
const TICKED: DataKind = {
  read: ({ value }) => listOf(value),
  operators: { ...EMPTINESS, 1: isListed, 2: isUnlisted },
}

const REGION: DataKind = {
  operators: {
    // The whole path must match: `['a', 'b']` is tested as `a,b`, which the operand `a` doesn't
    // equal.
    3: (value, operands) => operands.includes(listOf(value).join(',')),
    4: (value, operands) => !operands.includes(listOf(value).join(',')),
    7: (value) => isEmpty(value),
    // Without a region this is undefined, not false as in `EMPTINESS`.
    8: (value) => listOf(value).length > 0 || undefined,
  },
}

/**
 * Only the first related record is tested, by its id; without one the value is an empty text.
 */
const RELATED: DataKind = { read: (widget) => relatedRecords(widget)[0]?.recordId ?? '', operators: EQUALITY }

/** By `dataType`. */
const KINDS: Record<number, DataKind> = {
  2: TEXT,
  3: TEXT,
  6: NUMBER,
  10: OPTION_VALUES,
  11: { read: optionNames, readOperand: optionNames, operators: EQUALITY },
  14: { operators: EMPTINESS },
  15: DATE,
  24: REGION,
  29: RELATED,
  30: TICKED,
}

function operandsOf(condition: LinkageCondition, { readOperand }: DataKind, allItem: WidgetMap): unknown[] {
  if (!condition.dynamicSource || !readOperand) return listOf(condition.values)
  // A source that the form lacks, or that is empty now, gives no operand. If none is left, the
  // tests built with `any` fail.
  return (condition.dynamicList ?? []).flatMap(({ key }) => {
    const source = allItem[key] && widgetNow(allItem[key], allItem)
    return source && !isEmpty(source.value) ? [readOperand(source)] : []
  })
}

/** Throws when the form lacks the field, or an operand is no regular expression. */
export function evaluate(condition: LinkageCondition, allItem: WidgetMap): Result {
  const { key, dataType, dynamicSource, filterType = 0, dateRange = 0 } = condition
  const widget = allItem[key]
  if (!widget) throw new Error(`The form has no field ${key}`)
  const kind = KINDS[dataType]
  // An unknown `dataType` says nothing, nor does a related record that is to be compared with
  // other fields.
  if (!kind || (kind === RELATED && dynamicSource)) return undefined
  // Dates with fixed bounds go by `dateRange`; the operators of `DATE` serve only when operands
  // come from other fields. A number that the chosen table lacks makes the result undefined.
  const operator = kind === DATE && !dynamicSource ? FIXED_DATE[dateRange] : kind.operators[filterType]
  const operands = operandsOf(condition, kind, allItem).map((one) =>
    Array.isArray(one) ? one.join(',') : one,
  )
  return operator?.((kind.read ?? held)(widgetNow(widget, allItem)), operands, condition)
}
