import { Refusal } from '../../endpoint'
import { userAccount } from '../../model/accounts'
import { superiorOf } from '../../model/dealers'
import { findOrder, type Order, type OrderDraft, orderPlaced } from '../../model/orders'
import { pools } from '../../model/pools'
import { findShop } from '../../model/shops'
import { findPerson } from '../../people'
import type { Place } from '../../world'
import { hides } from '../account/settings'
import { guidesOf } from '../store/guides'
import { isTillSale } from './notes'

export type Viewer = Place & { userId: number }

/** A dealer orders these from the superior. */
export const isDealersOrder = ({ kind }: Pick<Order, 'kind'>) =>
  ['purchase', 'replenish', 'reserve', 'transfer'].includes(kind)

// Whoever rises gets another superior, who has nothing to do with the earlier orders.
orderPlaced.listen((place, order) => {
  if (isDealersOrder(order)) order.notes.superiorId ??= superiorOf(place, order.buyerId)
})

/** Who confirms and ships it: the buyer's superior, or the owner of its shop. */
export const sellerOf = (place: Place, { notes, shopId }: Order): number =>
  notes.superiorId ?? Number(findShop(place, shopId).user_id)

/** What a member pays is the superior's, in the account that such orders are paid from. None: the shop's. */
export function payeeOf(place: Place, order: Pick<OrderDraft, 'kind' | 'buyerId' | 'poolId' | 'notes'>) {
  const { kind = 'common', buyerId, poolId, notes } = order
  if (!isDealersOrder({ kind })) return undefined
  const superiorId = notes?.superiorId ?? superiorOf(place, buyerId)
  if (!superiorId) return undefined
  const hasFunds = pools(place).some((pool) => pool.id === poolId && pool.hasFunds)
  return hasFunds ? userAccount(superiorId, 'pool', poolId) : userAccount(superiorId)
}

export const isBuyer = (viewer: Viewer, order: Order) => order.buyerId === viewer.userId
export const isSeller = (viewer: Viewer, order: Order) =>
  sellerOf(viewer, order) === viewer.userId ||
  (!!order.notes.cashierId && guidesOf(viewer, order.shopId).some(({ userId }) => userId === viewer.userId))

export const isParty = (viewer: Viewer, order: Order) => isBuyer(viewer, order) || isSeller(viewer, order)

/** A customer has ordered it from the viewer's shop. */
export const isOnlineSale = (viewer: Viewer, order: Order) =>
  isSeller(viewer, order) && !isDealersOrder(order) && !isTillSale(order)

/** Whether the viewer has invited the user, or has invited somebody who did. */
export function isInTeam(viewer: Viewer, userId: number): boolean {
  const inviters = new Set<unknown>([findPerson(viewer, userId)?.info.invitor_user_id])
  for (const inviter of inviters) inviters.add(findPerson(viewer, inviter)?.info.invitor_user_id)
  return userId !== viewer.userId && inviters.has(viewer.userId)
}

/** The buyer keeps from those who have invited them what it is. Whoever sells the order needs to know. */
export const hidesGoods = (viewer: Viewer, order: Order) =>
  !isParty(viewer, order) && isInTeam(viewer, order.buyerId) && hides(viewer, order.buyerId, 'orderInfo')

/** An order that the viewer has bought or sells. Of any other, not even its existence is told. */
export function findOwnOrder(viewer: Viewer, orderId: number): Order {
  const order = findOrder(viewer, orderId)
  if (!isParty(viewer, order)) throw new Refusal(404, '订单不存在')
  return order
}
