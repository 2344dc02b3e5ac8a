import type { MineConfig } from '@/common/api/home'
import type { OrderLineBase, OrderRecord } from '@/common/api/order'

export const isPos = ({ order_type, order_source = 0 }: OrderRecord) =>
  order_type === 'common' && [4, 5].includes(order_source)

/** It came from another system: its buyer can only look at it. */
export const isReadOnly = ({ order_source = 0 }: OrderRecord) => [2, 6].includes(order_source)

export const isUnderWay = ({ order_state = 0 }: OrderRecord) => [1, 2, 3].includes(order_state)

/** A team or a crowd funding may still fail: nothing is made ready before. */
export const awaitsOthers = ({ order_state, order_type }: OrderRecord) =>
  order_state === 1 && ['crowd', 'group', 'over_group'].some((type) => type === order_type)

export const isOwing = ({ order_state, pay_state = 0 }: OrderRecord) =>
  order_state !== -2 && [1, 2].includes(pay_state)

/** The seconds that were left to pay it when the answer came; 0 unless it waits for that. */
export const secondsToPay = ({ order_state, pay_state, pay_expire = 0 }: OrderRecord) =>
  order_state === 1 && pay_state === 1 ? Math.max(pay_expire, 0) : 0

/** What is left of a line after a part of it was cancelled. */
export const piecesToShip = ({ num = 0, order_partial_cancel_num: cancelled = 0 }: Partial<OrderLineBase>) =>
  Math.max(num - cancelled, 0)

export const showShipRecord = ({ order_type, order_state = 0 }: OrderRecord, mine: MineConfig) =>
  order_type !== 'reserve' && order_state > 2 && !!mine.order?.multiDelivery
