import type { OrderRecord } from '@/common/api/order'

/** How an order leaves. Without a number, the seller brings it. */
export interface Transport {
  logistics_type: 'express' | 'offlineDelivery'
  number?: string
  code?: string
}

const SHIPPED = 3

export const isCancelled = ({ order_state }: OrderRecord) => Number(order_state ?? SHIPPED) <= 0

/** Nothing of it is left to send: it may leave in several parcels. */
export const hasLeft = ({ order_state, deliverable }: OrderRecord) =>
  Number(order_state) >= SHIPPED && !deliverable

/** Whether the order has left in this parcel, and not in a colleague's. */
export function hasLeftBy({ order_state, logistics }: OrderRecord, { number }: Pick<Transport, 'number'>) {
  if (!(Number(order_state) >= SHIPPED)) return false
  const numbers = [logistics, ...(logistics?.list ?? [])].flatMap((parcel) => parcel?.no || [])
  return number ? numbers.includes(number) : !numbers.length
}
