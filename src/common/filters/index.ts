import * as count from './count'
import * as goods from './goods'
import * as market from './market'
import * as money from './money'
import * as order from './order'
import * as time from './time'

export * from './count'
export * from './goods'
export * from './market'
export * from './money'
export * from './order'
export * from './time'

// biome-ignore lint/suspicious/noExplicitAny: each filter takes values of its own
export type DisplayFilter = (value: any, ...options: any[]) => unknown

/**
 * The filters by the names that server-defined layouts give them. It has no prototype, so a name finds a
 * filter or nothing.
 */
export const displayFilters: Readonly<Record<string, DisplayFilter | undefined>> = Object.assign(
  Object.create(null),
  count,
  goods,
  market,
  money,
  order,
  time,
)
