import type { FieldData, LayerPathItem, QueryCondition, QueryFieldsFilter } from '@/common/api/form'
import { Refusal } from '../../endpoint'
import type { Form } from './forms/parts'
import { findField, isEmpty, partsOf } from './store'

const BETWEEN = 7
const CONTAINS = 11

/** How the kept value of each data type contains what is sought. Any other is searched as a text. */
const containing: Record<string, (value: unknown, sought: unknown) => boolean> = {
  NUMBER: (value, sought) => Number(value) === Number(sought),
  OPTION: (value, sought) => partsOf(sought).some((one) => partsOf(value).includes(one)),
  AREA: (value, sought) => String(value) === String(sought),
  ASSOCIATION_FORM: (value, sought) =>
    String(sought)
      .split(',')
      .some((id) => partsOf(value).includes(id)),
  LAYER_RELATION: (value, sought) =>
    String(sought)
      .split(/[,-]/)
      .every((name) => partsOf<LayerPathItem>(value).some(({ label }) => label === name)),
}

export const containsText = (value: unknown, sought: unknown) =>
  String(value ?? '')
    .toLowerCase()
    .includes(String(sought).trim().toLowerCase())

/** An end without its time or its seconds stands for the whole day or minute. */
function isBetween(value: string, range: string) {
  const [start = '', end = ''] = range.split(',')
  return value >= start && value.slice(0, end.length) <= end
}

function toTest(form: Form, { fieldKey, dataType, filterType, values: sought }: QueryCondition) {
  const { type = '' } = findField(form, fieldKey)
  if (dataType !== type || isEmpty(sought) || ![BETWEEN, CONTAINS].includes(filterType))
    throw new Refusal(400, '筛选条件不正确')
  return ({ [fieldKey]: value }: FieldData) => {
    if (isEmpty(value)) return false
    if (filterType === BETWEEN) return isBetween(String(value), String(sought))
    return (containing[type] ?? containsText)(value, sought)
  }
}

/** Tells whether a record's kept values pass a filter. */
export function toFilter(form: Form, filter: QueryFieldsFilter | undefined) {
  const tests = (filter?.queryConditions ?? []).map((condition) => toTest(form, condition))
  const joined = filter?.spliceType === 1 || !tests.length ? 'every' : 'some'
  return (values: FieldData) => tests[joined]((test) => test(values))
}
