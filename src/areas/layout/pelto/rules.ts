import type { PeltoRule } from '@/common/api/layout'
import { readPath } from '@/common/method'
import { type Bound, type PeltoData, readSource } from './data'
import { isSet, toText } from './values'

/** The server writes yes and no as numbers in some places and as booleans in others. */
const spell = (value: unknown) =>
  typeof value === 'boolean' ? [String(value), String(Number(value))] : [String(value)]

/** Whether a value is the expected one or one of a list. Numbers, texts and booleans compare by value. */
export function isExpected(value: unknown, expected: unknown): boolean {
  const texts = isSet(value) ? spell(value) : []
  return [expected].flat().some((one) => one === value || spell(one).some((text) => texts.includes(text)))
}

function passes(record: Bound & { show: string }, data: PeltoData): boolean {
  const { show, showVal, showValue } = record
  const value = readPath(readSource(record, data), show)
  const expected = showValue ?? showVal
  if (!isSet(expected)) return Boolean(value)
  return isExpected(isSet(showVal) ? toText(value) : value, expected)
}

/** The button to the other view of an agent shop is for its owner. */
function canSwitch(goShop: string, { companyType, shop, onGoshop }: PeltoData): boolean {
  if (companyType !== 'agent' || !shop?.my_shop) return false
  return (goShop === 'seller') !== (onGoshop === 'seller')
}

export function canShow(record: Bound & PeltoRule, data: PeltoData): boolean {
  const { show, level, goShop, identity } = record
  if (typeof show === 'string') return passes({ ...record, show }, data)
  if (isSet(show)) return isExpected(show, data.clickIndex)
  if (level) return level.includes(data.level)
  if (goShop) return canSwitch(goShop, data)
  const role = data.userInfo?.identity
  return !identity || !role || identity.includes(role)
}
