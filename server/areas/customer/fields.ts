/*
 * Describes the fields of a customer and moves their values in and out. `withValues` joins the
 * descriptions with one customer's values for display; `fill` checks new values against the same
 * descriptions and stores them. Nickname, alias and phone live on the customer itself, the others
 * in its `details` under their key.
 */
import type { CustomerField } from '@/common/api/customer'
import { Refusal } from '../../endpoint'
import type { Customer } from '../../model/customers'
import { masked } from '../team/memberRows'

type Field = Omit<CustomerField, 'value'> & { keyFlag: string }

const field = (title: string, keyFlag: string, more?: Partial<Field>): Field => ({
  title,
  keyFlag,
  format: 'text',
  required: 0,
  editable: 1,
  operationDimension: 'customer',
  ...more,
})

export const BASE_FIELDS = [
  field('昵称', 'nickname', { required: 1, editable: 0 }),
  field('备注名', 'alias'),
  field('手机号', 'phone', { required: 1 }),
  field('性别', 'gender', { format: 'radio', initValue: ['男', '女', '保密'] }),
  field('生日', 'birthday', { format: 'date' }),
  field('邮箱', 'email'),
]

export const OTHER_FIELDS = [
  field('年龄', 'age'),
  field('省', 'province', { format: 'region' }),
  field('市', 'city', { format: 'region' }),
  field('区', 'county', { format: 'region' }),
  field('职业', 'job'),
  field('名片', 'card', { format: 'image' }),
]

/**
 * The position here gives a field its number, so a new field put in the middle renumbers those
 * after it.
 */
export const FIELDS = [...BASE_FIELDS, ...OTHER_FIELDS]

const isOwnKey = (key: string) => key === 'nickname' || key === 'alias' || key === 'phone'

export function withValues(fields: Field[], customer: Customer): CustomerField[] {
  // The company keeps its own customers' numbers to itself.
  const shown = customer.belongType === 2 ? { ...customer, phone: masked(customer.phone) ?? '' } : customer
  // The number is found by identity: '备注名' gets 2 and '年龄' 7. Rows must therefore be the very
  // objects in `FIELDS`, as a copy would get 0.
  return fields.map((row) => ({
    ...row,
    id: FIELDS.indexOf(row) + 1,
    value: isOwnKey(row.keyFlag) ? shown[row.keyFlag] : (shown.details[row.keyFlag] ?? ''),
  }))
}

/** Writes values by their keys, all or none. */
export function fill(customer: Customer, values: Map<string, string>) {
  // The checks run through all fields before the first write, which is what makes it all or none.
  for (const { title, keyFlag, required, initValue } of FIELDS) {
    // Undefined means the field wasn't sent and stays as it is; only an empty text counts as
    // clearing it.
    const value = values.get(keyFlag)
    if (required && value === '') throw new Refusal(400, `${title}不能为空`)
    if (!value) continue
    const isKnown = keyFlag === 'phone' ? /^1\d{10}$/.test(value) : (initValue?.includes(value) ?? true)
    if (!isKnown || value.length > 200) throw new Refusal(400, `${title}格式不正确`)
  }
  // Writes each key in the map, so callers pass only keys found in `FIELDS`.
  for (const [key, value] of values)
    if (isOwnKey(key)) customer[key] = value
    else customer.details[key] = value
}
