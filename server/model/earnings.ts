import { memory, type Place } from '../world'
import { companyAccount, postMoney, userAccount } from './accounts'
import { sum } from './amounts'
import { beginningOf, DAY, now } from './clock'
import { findSpec, profitAt } from './goods'
import { hasProgramme, invitersOf, MEMBER_LEVELS, salesBefore, setLevel } from './members'
import { findOrder, type Order, orderCancelled, orderPaid, orderRefunded, standingCount } from './orders'
import { timePassed } from './signal'

/** The part of an order's profit that the buyer's inviter gets, and the inviter's inviter. */
const SHARES = [1, 0.3]
/** An earning is credited this long after its order is completed. */
export const CREDIT_WAIT = 7 * DAY

/** What a member gets from one order of the team. Amounts are in fen, less what was refunded. */
export interface Earning {
  readonly userId: number
  readonly orderId: number
  readonly buyerId: number
  /** 1: the member has invited the buyer. */
  readonly depth: number
  /** When the order was paid. */
  readonly time: number
  /** Before any refund. */
  readonly full: number
  amount: number
  sales: number
  /** "credited": it waits in the account "pending" for the next month. "settled": it is in the common one. */
  state: 'expected' | 'credited' | 'settled' | 'void'
  creditedTime?: number
}

const kept = memory((): Earning[] => [])

/** The newest first. */
export const earningsOf = (place: Place, userId: number): Readonly<Earning>[] =>
  kept(place)
    .filter((earning) => earning.userId === userId && earning.state !== 'void')
    .sort((one, other) => other.time - one.time)

export const earningOf = (viewer: Place & { userId: number }, order: Order): Readonly<Earning> | undefined =>
  kept(viewer).find(({ userId, orderId }) => userId === viewer.userId && orderId === order.id)

export const totalsOf = (earnings: readonly Earning[]) => ({
  profit: sum(earnings, ({ amount }) => amount),
  count: earnings.length,
  amt_total: sum(earnings, ({ sales }) => sales),
})

export const profitOf = (place: Place, { lines }: Order) =>
  sum(lines, (line) => {
    const { spec } = findSpec(place, line.specId)
    return (line.notes.activityId ? profitAt(spec, line.price) : spec.profit) * standingCount(line)
  })

/** Else an earning is settled as it is credited. */
export const settlesMonthly = ({ tenant }: Place) => tenant.config.app?.purpose === 'commission'

/** The figure that levels are measured by, in whole yuan. */
export function performanceOf(place: Place, userId: number) {
  const credited = earningsOf(place, userId).filter(({ state }) => state !== 'expected')
  return (salesBefore(place).get(userId) ?? 0) + Math.floor(totalsOf(credited).amt_total / 100)
}

export type Period = 'today' | 'week' | 'month' | 'all'

export const startOf = (place: Place, period: Period) =>
  period === 'all' ? 0 : beginningOf(period === 'today' ? 'day' : period, now(place))

export const earningsIn = (place: Place, userId: number, period: Period) =>
  earningsOf(place, userId).filter(({ time }) => time >= startOf(place, period))

const accountOf = ({ userId, state }: Earning) =>
  userAccount(userId, state === 'credited' ? 'pending' : 'common')

orderPaid.listen((place, order) => {
  if (!hasProgramme(place)) return
  const { id: orderId, buyerId, total: sales } = order
  invitersOf(place, buyerId).forEach(({ info }, index) => {
    const full = Math.min(Math.round(profitOf(place, order) * (SHARES[index] ?? 0)), sales)
    if (!full || !info.can_invite || info.user_id === place.tenant.companyId) return
    const about = { userId: info.user_id, orderId, buyerId, depth: index + 1, time: now(place) }
    kept(place).push({ ...about, full, amount: full, sales, state: 'expected' })
  })
})

/** What goes back to the buyer takes its part of the earnings along. */
function followRefund(place: Place, { id: orderId, total, refunded }: Order) {
  for (const earning of kept(place).filter((one) => one.orderId === orderId && one.state !== 'void')) {
    const sales = total - refunded
    const amount = Math.round((earning.full * sales) / total)
    const back = { amount: earning.amount - amount, reason: '收益扣回', orderId, mayOverdraw: true }
    if (earning.state !== 'expected')
      postMoney(place, { from: accountOf(earning), to: companyAccount(), ...back })
    Object.assign(earning, { amount, sales, state: sales ? earning.state : 'void' })
  }
}
orderRefunded.listen(followRefund)
orderCancelled.listen(followRefund)

function credit(place: Place, earning: Earning) {
  const { userId, buyerId, amount, orderId } = earning
  earning.state = settlesMonthly(place) ? 'credited' : 'settled'
  earning.creditedTime = now(place)
  postMoney(place, { from: companyAccount(), to: accountOf(earning), amount, reason: '推广收益', orderId })
  const member = invitersOf(place, buyerId).find(({ info }) => info.user_id === userId)
  const { level = 0 } =
    MEMBER_LEVELS.findLast(({ expected }) => expected <= performanceOf(place, userId)) ?? {}
  // Whose membership has ended still gets the money, and no new level.
  if (member?.info.vip_level && level > member.info.vip_level) setLevel(place, member, level)
}

function settle(place: Place, earning: Earning) {
  const { amount, orderId } = earning
  const from = accountOf(earning)
  earning.state = 'settled'
  postMoney(place, { from, to: accountOf(earning), amount, reason: '收益结算', orderId, mayOverdraw: true })
}

/** Credits and settles what has become due. */
export function bookEarnings(place: Place) {
  for (const earning of kept(place)) {
    const { state, orderId, creditedTime = 0 } = earning
    if (state === 'credited' && creditedTime < startOf(place, 'month')) settle(place, earning)
    if (state !== 'expected') continue
    const { completed } = findOrder(place, orderId).times
    if (completed && completed + CREDIT_WAIT <= now(place)) credit(place, earning)
  }
}
timePassed.listen(bookEarnings)
