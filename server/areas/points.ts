/*
 * Keeps a points account for each user by posting flows between it and the company's own points
 * account. Nothing here is credited by a request: the order events do it, a completed order
 * crediting the buyer and a refund after completion taking part of that back. The endpoints only
 * read, taking balances and histories from the account's flows and the statistics of pending and
 * used points from the notes and totals of the orders. The reason texts given when posting matter
 * later, because the origin of a flow is worked out from them.
 */
import { type Area, endpoint, oneOf, optional, paged, paging, Refusal, text } from '../endpoint'
import { companyAccount, type Flow, flowsOf, postMoney, readAccount, userAccount } from '../model/accounts'
import { sum } from '../model/amounts'
import { timeText } from '../model/clock'
import { serialNumber } from '../model/ids'
import { findOrder, isUnderWay, type Order, orderCompleted, orderRefunded, orders } from '../model/orders'
import { ownOrders, type Shopper } from '../model/purchases'
import { findOwnShop } from '../model/shops'
import type { Place } from '../world'

export const pointsName = ({ tenant }: Place) =>
  tenant.config.app?.purpose === 'commission' ? '青禾豆' : '积分'

const accountOf = (userId: number) => userAccount(userId, 'points')

/** A point for each yuan that stays paid, of a buyer's order that came through checkout. */
const earnedBy = ({ kind, notes, total, refunded }: Order) =>
  kind === 'common' && notes.points !== undefined ? Math.floor((total - refunded) / 100) : 0

// The amount is worked out at completion, so refunds made before then have already lowered it.
orderCompleted.listen((place, order) => {
  const [from, to] = [companyAccount('points'), accountOf(order.buyerId)]
  postMoney(place, { from, to, amount: earnedBy(order), reason: '购物奖励', orderId: order.id })
})

orderRefunded.listen((place, order, refund) => {
  // Before completion nothing has been credited, so there is nothing to take back; the smaller
  // paid total counts once the order completes.
  if (order.state !== 'completed') return
  // Relies on order.refunded already including this refund. Taking the difference of two rounded
  // results keeps several partial refunds in step with the total: of 1050 paid, a refund of 60
  // goes from 10 points to 9 and takes back 1, and a second refund of 60 goes from 990 to 930 and
  // takes back 0.
  const amount = earnedBy({ ...order, refunded: order.refunded - refund.amount }) - earnedBy(order)
  const [from, to] = [accountOf(order.buyerId), companyAccount('points')]
  // The buyer may have spent the points by now, hence the overdraft flag on this posting and not
  // on the reward.
  postMoney(place, { from, to, amount, reason: '售后扣回', orderId: order.id, mayOverdraw: true })
})

/** Of some orders: what they have earned, will earn, and have used up. */
function totalsOf(within: readonly Order[]) {
  const completed = within.filter(({ state }) => state === 'completed')
  const underWay = within.filter(isUnderWay)
  // Unpaid orders are left out of pending, yet their points count as used as soon as the order
  // holds them. Points that went back to the buyer, marked by areOffersBack, no longer count.
  return {
    issued: sum(completed, earnedBy),
    pending: sum(
      underWay.filter(({ state }) => state !== 'unpaid'),
      earnedBy,
    ),
    used: sum([...completed, ...underWay], ({ notes }) => (notes.areOffersBack ? 0 : (notes.points ?? 0))),
  }
}

/** Where a flow comes from, by its number on the wire. */
function originOf(place: Place, { orderId, reason }: Flow) {
  // Flows without an order have no origin, so a filter by originType drops them.
  if (!orderId) return undefined
  // The reason text is the key here, so rewording it where the flow is posted changes the number.
  // For a cancelled order the state of the order decides between 3 and 1; any other flow of an
  // order that is not a clawback counts as 0, the reward included.
  if (reason === '订单取消') return findOrder(place, orderId).state === 'failed' ? '3' : '1'
  return reason === '售后扣回' ? '2' : '0'
}

/** Without a direction, all. */
const flowsGoing = (user: Shopper, isIncome?: boolean) =>
  flowsOf(user, accountOf(user.userId)).filter(
    ({ change }) => isIncome === undefined || isIncome === change > 0,
  )

const tipsFor = (name: string) => [
  { question: `怎样获得${name}？`, answer: `每实付1元得1${name}，确认收货后到账。` },
  { question: `${name}怎么用？`, answer: `下单时100${name}抵1元，最多可抵订单金额的20%。` },
  { question: '取消或退款后呢？', answer: `取消订单或全额退款时退回已抵扣的${name}；退款时扣回相应的奖励。` },
]

/**
 * A year such as 2024 or a month such as 2024-05; a full day does not fit the pattern.
 */
const period = optional(text(/^\d{4}(-\d\d)?$/))

export const endpoints: Area = {
  'GET /api/sys/dict/item': endpoint({
    params: { dictCode: oneOf('integral') },
    answer: (call) => ({ itemName: pointsName(call) }),
  }),
  'GET /api/integral/describes': endpoint({ answer: (call) => tipsFor(pointsName(call)) }),
  'GET /api/integral/base/info': endpoint({
    answer(call) {
      const name = pointsName(call)
      return {
        name,
        description: tipsFor(name)
          .map(({ answer }, at) => `${at + 1}. ${answer}`)
          .join('\n'),
      }
    },
  }),
  'GET /api/integral/details': endpoint({
    params: { type: optional(oneOf(0, 2)), ...paging },
    answer(call) {
      const { type } = call.params
      // The test for undefined is spelt out because 0, which asks for income, is falsy; 2 asks for
      // the rest.
      const rows = flowsGoing(call, type === undefined ? undefined : type === 0).map(
        ({ reason, time, change }) => ({
          remark: reason,
          createdAt: timeText(time),
          points: change,
        }),
      )
      return paged(rows, call.params)
    },
  }),
  'GET /api/user/integral/statistics': endpoint({
    answer(call) {
      const { pending, used } = totalsOf(ownOrders(call))
      // The balance comes from the account and the other two figures from the orders, so they need
      // not add up.
      return { available: readAccount(call, accountOf(call.userId)).available, beUsed: pending, used }
    },
  }),
  'GET /api/seller/integral/statistics': endpoint({
    answer(call) {
      const shop = findOwnShop(call)
      if (!shop) throw new Refusal(403, '您还没有店铺')
      const { issued, pending, used } = totalsOf(orders(call).filter(({ shopId }) => shopId === shop.shop_id))
      return { issue: issued, beCredit: pending, used }
    },
  }),
  'GET /api/integral/trans/records': endpoint({
    params: {
      type: optional(oneOf('0', '1')),
      originType: optional(oneOf('0', '1', '2', '3')),
      beginDate: period,
      endDate: period,
      ...paging,
    },
    answer(call) {
      const { type, originType, beginDate = '', endDate = '' } = call.params
      // Compares text, which works as long as timeText puts the year first and then the month. The
      // end is inclusive for its whole period: with 2024-05 the time is cut to seven characters,
      // so every moment in May passes.
      const isInRange = (time: string) => time >= beginDate && time.slice(0, endDate.length) <= endDate
      // Here the type is a string, and '0' is truthy, so && passes undefined on when no type is
      // given and a real boolean otherwise.
      const rows = flowsGoing(call, type && type === '0')
        .filter(
          (flow) => isInRange(timeText(flow.time)) && (!originType || originOf(call, flow) === originType),
        )
        .map(({ id, reason, orderId, time, change, after }) => ({
          transNo: serialNumber(call, id),
          originDesc: reason,
          createDate: timeText(time),
          businessNo: orderId ? findOrder(call, orderId).no : undefined,
          changeScore: change,
          totalScore: after,
        }))
      return paged(rows, call.params)
    },
  }),
}
