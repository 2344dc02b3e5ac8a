/*
 * Builds a dealer's stock log from two sources: shifts between members, and stock postings that
 * belong to orders. shiftLogs and orderLogs bring both into one shape; the endpoint then filters
 * them by direction, kind and time, sorts them newest first and pages them. The entries are not
 * stored but worked out again on each request.
 */
import type { AgentStockLog, StockChange } from '@/common/api/warehouse'
import { type Area, endpoint, id, oneOf, optional, paged, paging, text } from '../../endpoint'
import { groupBy } from '../../groupBy'
import { timeText } from '../../model/clock'
import { findSpec } from '../../model/goods'
import { findOrder } from '../../model/orders'
import { cloudsOf } from '../../model/pools'
import { findShop } from '../../model/shops'
import { type StockEntry, stockLog } from '../../model/stock'
import { findPerson } from '../../people'
import type { Place } from '../../world'
import { afterSales } from '../afterSale/requests'
import { sellerOf } from '../order/roles'
import { checkOwnShop, type User } from './holdings'
import { shifts } from './shifts'

/** By the reason of an order's posting. */
const CHANGES: Record<string, StockChange> = {
  订单出库: 'agent_out',
  移仓给成员: 'move_out',
  订单入库: 'move_in',
  退货入库: 'after_sale_in',
}

/** Without an id, the company. */
function partyOf(place: Place, change: StockChange, userId?: number): AgentStockLog['ext'] {
  const { agent, info } = findPerson(place, userId) ?? {}
  // The agent's name goes before the nickname, and the shop's name stands in when no person was
  // found or neither is set.
  const name = agent?.name ?? info?.nickname ?? findShop(place).name
  return change === 'move_out'
    ? { moveReceiverName: name, moveReceiverAvatar: info?.avatar, moveReceiverLevelName: agent?.level_name }
    : { moveSenderName: name, moveSenderAvatar: info?.avatar, moveSenderLevelName: agent?.level_name }
}

function toItemList(place: Place, moved: Pick<StockEntry, 'specId' | 'change'>[]) {
  const known = moved.map(({ specId, change }) => ({ ...findSpec(place, specId), change }))
  return [...groupBy(known, ({ goods }) => goods)].map(([goods, specs]) => ({
    logId: goods.id,
    goodsName: goods.name,
    goodsImageUrl: goods.pictures[0],
    details: specs.map(({ spec, change }) => ({ id: spec.id, specName: spec.name, cnt: change })),
  }))
}

/**
 * Shifts are appended as they happen, so reversing puts the newest first. The endpoint's sort is
 * stable and keeps that order for shifts of the same second.
 */
const shiftLogs = (user: User) =>
  shifts(user)
    .filter(({ senderId, receiverId }) => [senderId, receiverId].includes(user.userId))
    .toReversed()
    .map(({ senderId, receiverId, items, time }): AgentStockLog => {
      // The same shift reads differently for its two sides: 6 pieces are -6 with the receiver
      // named for the sender, and 6 with the sender named for the receiver.
      const isOut = senderId === user.userId
      const changeType = isOut ? 'move_out' : 'move_in'
      return {
        changeType,
        tOperate: timeText(time),
        ext: partyOf(user, changeType, isOut ? receiverId : senderId),
        itemList: toItemList(
          user,
          items.map(({ specId, count }) => ({ specId, change: isOut ? -count : count })),
        ),
      }
    })

function orderLogs(user: User) {
  const entries = cloudsOf(user).flatMap((cloud) => stockLog(user, cloud))
  // Postings of one order with the same reason become one entry, even when they are spread over
  // several clouds.
  const groups = groupBy(entries, ({ orderId, reason }) => `${orderId}:${reason}`)
  return [...groups.values()].flatMap((moved): AgentStockLog[] => {
    // The first posting speaks for the whole group in time and direction.
    const { orderId, reason = '', time = 0, change = 0 } = moved[0] ?? {}
    const changeType = CHANGES[reason]
    // Drops postings without an order and reasons missing from CHANGES, among them the '移仓' of a
    // shift, which shiftLogs already tells. The sign must fit as well: a kind ending in 'in' needs
    // a change above zero, so -3 for '订单出库' stays and 3 does not.
    if (!orderId || !changeType || change > 0 !== changeType.endsWith('in')) return []
    const order = findOrder(user, orderId)
    if (order.state === 'cancelled' || order.state === 'expired') return []
    // A return points to the order's latest after-sale request; if there is none, the order itself
    // serves as the key.
    const sale = changeType === 'after_sale_in' && afterSales(user).findLast((one) => one.orderId === orderId)
    const key = sale || order
    // A pick-up names the recipient of the address. For stock moved in the other party is the
    // seller, for stock moved out or returned it is the buyer.
    const ext =
      changeType === 'agent_out'
        ? { agentAddrName: order.delivery.address?.name }
        : partyOf(user, changeType, changeType === 'move_in' ? sellerOf(user, order) : order.buyerId)
    const told = { changeForeignKey: key.id, foreignKeyInfo: key.no, orderId, orderNo: order.no }
    return [{ changeType, ...told, tOperate: timeText(time), ext, itemList: toItemList(user, moved) }]
  })
}

/**
 * The fixed width lets times be compared as plain strings.
 */
const time = optional(text(/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/))

export const endpoints: Area = {
  'GET /api/agent/stock/log/list': endpoint({
    params: {
      ...paging,
      shopId: optional(id()),
      type: oneOf('out', 'in'),
      startTime: time,
      endTime: time,
      changeType: optional(text()),
    },
    answer(call) {
      // The defaults make each filter pass when nothing was asked: changeType falls back to the
      // direction itself, '' sorts before every time, and '9' after any year up to 8999.
      const { shopId, type, changeType: wanted = type, startTime = '', endTime = '9' } = call.params
      checkOwnShop(call, shopId)
      const logs = [...shiftLogs(call), ...orderLogs(call)]
        .filter(({ changeType }) => changeType?.endsWith(type) && changeType.endsWith(wanted))
        .filter(({ tOperate = '' }) => tOperate >= startTime && tOperate <= endTime)
        .sort((a, b) => String(b.tOperate).localeCompare(String(a.tOperate)))
      return paged(logs, call.params)
    },
  }),
}
