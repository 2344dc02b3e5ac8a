/*
 * Presents the stock log of the user's room as changes, each made up of the entries that were
 * booked together. Entries with a slip are gathered by its id; the others are grouped by reason,
 * order and time. Nothing is stored: changesOf rebuilds the list for each request, and the list,
 * statistic and detail endpoints all read from it.
 */
import type { ChangeType } from '@/common/api/inventory'
import { type Area, endpoint, id, optional, paged, paging, Refusal, text, type Values } from '../../endpoint'
import { timeText } from '../../model/clock'
import { findGoods } from '../../model/goods'
import type { Shopper } from '../../model/purchases'
import { type StockEntry, stockLog } from '../../model/stock'
import type { Place } from '../../world'
import { byGoods, figuresOf, nameOf, roomOf, type Slip, slips } from './slips'

/** The entries of the stock's log that were made in one go. */
interface Change {
  /**
   * This is the slip's id, or else that of the group's first entry, so a change keeps its id from
   * one request to the next.
   */
  id: number
  time: number
  type: ChangeType
  entries: StockEntry[]
  operatorId?: number
  orderId?: number
  remark?: string
}

const BY_ORDER: Record<string, ChangeType> = { 订单出库: 'deliver', 订单入库: 'order_in' }
const BY_SCAN: Record<string, ChangeType> = {
  扫码销售出库: 'scan_sale_out',
  自用扫码出库: 'scan_self_out',
  扫码退货入库: 'scan_return_in',
  扫码分销出库: 'scan_distribution_out',
}
/** Entries of one reason that lie as close as this were made by one request. */
const ONE_GO_MS = 500

/**
 * In this format text order is time order, which lets the filter compare strings.
 */
const time = optional(text(/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/))
const filter = {
  goodsId: optional(id()),
  operatorId: optional(id()),
  changeType: optional(text()),
  startTime: time,
  endTime: time,
}

function fromSlip(
  { id, time, kind, operatorId, remark }: Slip,
  isTarget: boolean,
  log: StockEntry[],
): Change {
  // A transfer is one slip for two rooms, so its type depends on the side that is looking.
  const type = kind !== 'transfer' ? kind : isTarget ? 'transfer_in' : 'transfer_out'
  return { id, time, type, operatorId, remark, entries: log.filter(({ slipId }) => slipId === id) }
}

/** What orders, scans and all else have booked. The entries come with the oldest first. */
function withoutSlip(log: StockEntry[], keeperId: number): Change[] {
  const changes: Change[] = []
  for (const entry of log.filter(({ slipId }) => !slipId)) {
    const { id, time, orderId, change } = entry
    // A scan is booked for both sides, but only one of them has scanned.
    const isOthers = BY_SCAN[entry.reason] && !entry.reason.endsWith(change > 0 ? '入库' : '出库')
    const reason = isOthers ? '' : entry.reason
    const type = BY_ORDER[reason] ?? BY_SCAN[reason] ?? (change > 0 ? 'in' : 'out')
    const last = changes.at(-1)
    // Time is measured from the group's first entry, not from the previous one. With entries at 0,
    // 300 and 600 ms, the third starts a new change. Only the latest change is compared, so the
    // entries must come in order.
    if (
      last?.type === type &&
      last.remark === reason &&
      last.orderId === orderId &&
      time - last.time < ONE_GO_MS
    )
      last.entries.push(entry)
    else {
      // Only the user's own scans have a known operator. Other changes here have none, so a filter
      // by operator leaves them out.
      const operatorId = BY_SCAN[reason] && keeperId
      changes.push({ id, time, type, orderId, operatorId, remark: reason, entries: [entry] })
    }
  }
  return changes
}

/** The newest first. */
function changesOf(call: Shopper): Change[] {
  const { holder } = roomOf(call)
  // The oldest go first, as the grouping by time needs and as bySpec needs to end on the latest
  // stock.
  const log = stockLog(call, holder).reverse()
  // A transfer counts for the room that sent it and for the one that receives it. Since the log is
  // this holder's, each side sees its own entries only.
  const booked = slips(call)
    .filter(({ room, target }) => room.holder === holder || target?.holder === holder)
    .map((slip) => fromSlip(slip, slip.room.holder !== holder, log))
  // The id settles the order of changes made at the same time, so that pages stay stable.
  return [...booked, ...withoutSlip(log, call.userId)].sort((a, b) => b.time - a.time || b.id - a.id)
}

function filtered(call: Shopper & { params: Values<typeof filter> }): Change[] {
  const { goodsId, operatorId, changeType, startTime, endTime } = call.params
  const all = changesOf(call).filter((change) =>
    [
      !operatorId || change.operatorId === operatorId,
      !changeType || change.type === changeType,
      !startTime || timeText(change.time) >= startTime,
      !endTime || timeText(change.time) <= endTime,
    ].every(Boolean),
  )
  // A goods filter also narrows the entries within each change, so figures cover that goods alone,
  // and changes left with no entries disappear. The detail endpoints don't pass through here and
  // show a change whole.
  if (!goodsId) return all
  const specIds = findGoods(call, goodsId).specs.map(({ id }) => id)
  return all
    .map((change) => ({
      ...change,
      entries: change.entries.filter(({ specId }) => specIds.includes(specId)),
    }))
    .filter(({ entries }) => entries.length)
}

function findChange(call: Shopper, logId: number) {
  // The search covers only the changes of the user's own room, so an id from elsewhere is refused
  // as not found.
  const found = changesOf(call).find(({ id }) => id === logId)
  if (!found) throw new Refusal(404, '库存记录不存在')
  return found
}

const toLog = (place: Place, { id, time, type, entries, operatorId, orderId }: Change) => ({
  logId: id,
  changeType: type,
  orderId,
  countId: type === 'count' ? id : undefined,
  operatorName: nameOf(place, operatorId),
  tOperate: timeText(time),
  ...figuresOf(entries.map(({ change }) => change)),
})

/** One line a spec, with what the last of its entries left. */
function bySpec(entries: StockEntry[]) {
  const lines = new Map<number, { specId: number; change: number; after: number }>()
  // Changes add up while the stock left is overwritten. Entries of +5 leaving 15 and then -2
  // leaving 13 become one line with change 3 and after 13.
  for (const { specId, change, after } of entries)
    lines.set(specId, { specId, change: (lines.get(specId)?.change ?? 0) + change, after })
  return [...lines.values()]
}

export const endpoints: Area = {
  'GET /api/stock/change_log/list': endpoint({
    params: { ...paging, ...filter },
    answer: (call) =>
      paged(
        filtered(call).map((change) => toLog(call, change)),
        call.params,
      ),
  }),
  'GET /api/stock/change_log/statistic': endpoint({
    params: filter,
    answer(call) {
      // Entries are summed across all matching changes, without paging, so the totals hold for the
      // whole filter.
      const entries = filtered(call).flatMap((change) => change.entries)
      const { cntInc, cntDec } = figuresOf(entries.map(({ change }) => change))
      return { increaseNum: cntInc, decreaseNum: cntDec }
    },
  }),
  'GET /api/stock/change_log/detail': endpoint({
    params: { logId: id() },
    answer(call) {
      const found = findChange(call, call.params.logId)
      return { ...toLog(call, found), remark: found.remark }
    },
  }),
  'GET /api/stock/change_log/item/list': endpoint({
    params: { ...paging, logId: id() },
    answer(call) {
      const { entries } = findChange(call, call.params.logId)
      // Entries are merged by spec before being grouped by goods, so paging counts goods, not
      // specs or single entries.
      const rows = byGoods(call, bySpec(entries)).map(({ head, lines }) => ({
        ...head,
        details: lines.map(({ name, change, after }) => ({
          specName: name,
          changeNum: change,
          afterNum: after,
        })),
      }))
      return paged(rows, call.params)
    },
  }),
}
