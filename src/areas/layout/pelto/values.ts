import type { PeltoBinding, PeltoFormat } from '@/common/api/layout'
import { displayFilters, getSum, getYuan } from '@/common/filters'

export const isSet = (value: unknown) => value !== undefined && value !== null

/** A value as it is drawn: an empty one counts as zero, a missing one as nothing. */
export function toText(value: unknown, { isMoney, unit, fix, filter }: PeltoFormat = {}): string {
  if (!isSet(value)) return ''
  const plain = Number(value) === 0 ? '0' : String(value)
  // A filter reads the amount as a number.
  const toMoney = filter ? getYuan : getSum
  const text = (isMoney ? toMoney(plain) : plain) + (unit ?? '')
  const fixed = fix ? fix.replace('%fix%', () => text) : text
  const show = filter && displayFilters[filter]
  return show ? String(show(fixed) ?? '') : fixed
}

/** The name under which a record's value is kept. */
export function getRandom({ api, pn, pnChu, show }: PeltoBinding): string {
  const parts = [api, '_', pn, ...(pnChu ?? []), typeof show === 'string' ? show : '']
  return parts.join('').replace(/[[\].?=&]/g, '_')
}
