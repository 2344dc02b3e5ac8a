import { getRandom, isSet } from '@/areas/layout/pelto/values'
import type { MenuItem } from '@/common/api/layout'
import { getSum } from '@/common/filters/money'
import { readPath } from '@/common/method'

/** What entries and heads can be bound to, by the names that the tenant's settings use. */
export type CentreData = Record<string, unknown> & {
  /** The answers that entries with an `api` of their own are bound to. */
  pnData: Record<string, unknown>
}

function readValue({ api, pn = '', parent, ...item }: MenuItem, root: string, data: CentreData): unknown {
  if (api) return data.pnData[getRandom({ ...item, api, pn })]
  const start = parent || root
  return readPath(start ? readPath(data, start) : data, pn)
}

/** The text of the value that an entry is bound to. `hidesZero`: nothing unless the value is above zero. */
export function getSBData(item: MenuItem, root: string, data: CentreData, hidesZero = false): string {
  if (!isSet(item.pn)) return ''
  const value = readValue(item, root, data)
  if (hidesZero && !(Number(value) > 0)) return ''
  if (!value && value !== 0) return '-'
  return (item.isMoney ? getSum(Number(value)) : String(value)) + (item.unit ?? '')
}
