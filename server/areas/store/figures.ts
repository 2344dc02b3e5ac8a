/*
 * Computes a store's sales figures from its orders at the time of the call: totals beside those of
 * the preceding period, a daily history, and rankings of members and goods. salesOf files the
 * shop's orders under the day on which each counts, and daysOf or rankedDays turns the query into
 * a list of such days. The index tables then reduce the chosen orders or order lines to numbers,
 * through measure and rank. The endpoints that give figures first pass findWorkplaceFor, which
 * refuses outsiders and clerks without the right.
 */
import type { Days, RankingQuery } from '@/common/api/store/figures'
import { type Area, endpoint, id, oneOf, optional, paged, paging, Refusal, text } from '../../endpoint'
import { groupBy } from '../../groupBy'
import { sum } from '../../model/amounts'
import { DAY, dayText, readTime } from '../../model/clock'
import { isPaid, type Order, type OrderItem, orders, paymentOf, takings } from '../../model/orders'
import { findPerson } from '../../people'
import type { Place } from '../../world'
import { isDealersOrder } from '../order/roles'
import { findWorkplace, findWorkplaceFor } from './guides'

const LONGEST_PERIOD = 366

interface Index<Row> {
  name: string
  of(rows: Row[]): number
}

/**
 * Returned pieces are taken off, so a line of 3 with 1 returned counts as 2.
 */
const pieces = (lines: readonly OrderItem[]) => sum(lines, ({ count, returned }) => count - returned)
/**
 * With no sales the divisor becomes 1, as dividing by 0 would not give a usable number.
 */
const average = (sales: Order[]) => Math.round(takings(sales) / (sales.length || 1))

/**
 * The order of the entries matters: the first is marked as top in business/index, and the first
 * four are the ones index/type offers for the history. vipNum counts distinct buyers and skips
 * sales without one, so two sales to one member and one to nobody give 1.
 */
const BUSINESS: Record<string, Index<Order>> = {
  saleAmt: { name: '销售额', of: takings },
  orderNum: { name: '订单数', of: (sales) => sales.length },
  avgAmt: { name: '客单价', of: average },
  goodsNum: { name: '销售件数', of: (sales) => sum(sales, ({ lines }) => pieces(lines)) },
  vipNum: { name: '成交会员', of: (sales) => new Set(sales.flatMap(({ buyerId }) => buyerId || [])).size },
  posAmt: { name: '收银台销售额', of: (sales) => takings(sales.filter(({ notes }) => notes.cashierId)) },
  refundAmt: { name: '退款金额', of: (sales) => sum(sales, ({ refunded }) => refunded) },
}

const MEMBERS: Record<string, Index<Order>> = {
  consumeAmt: { name: '消费金额', of: takings },
  consumeNum: { name: '消费次数', of: (sales) => sales.length },
  avgAmt: { name: '客单价', of: average },
}

/**
 * The amount is the line price times the pieces kept: 3 at 500 with 1 returned give 1000. The
 * first entry is also the ranking's default.
 */
const GOODS: Record<string, Index<OrderItem>> = {
  saleAmt: { name: '销售额', of: (lines) => sum(lines, (line) => line.price * pieces([line])) },
  saleNum: { name: '销量', of: pieces },
}

const typesOf = (indices: Record<string, { name: string }>) =>
  Object.entries(indices).map(([value, { name }]) => ({ name, value, label: name }))

/**
 * The results follow the order of the table, which lets business/index pair two periods by
 * position.
 */
const measure = <Row>(indices: Record<string, Index<Row>>, rows: Row[]) =>
  Object.entries(indices).map(([indexType, { name, of }]) => ({ indexType, label: name, value: of(rows) }))

/** A sale counts on the day on which it is paid; one on credit, when its goods go out. */
function saleDay(place: Place, order: Order): string | undefined {
  // An order without a day matches no requested day and so drops out of the figures. This check
  // precedes the one for credit, so a cancelled order on credit does not count either.
  if (isDealersOrder(order) || ['cancelled', 'expired', 'failed'].includes(order.state)) return
  if (order.isOnCredit) return dayText(order.placedTime)
  if (isPaid(place, order)) return dayText(paymentOf(place, order).paidTime ?? order.placedTime)
}

/** Gives the store's sales of some days. */
function salesOf(place: Place, shopId: number) {
  // The orders are grouped once, and the returned function can then be asked for several periods
  // or single days. Sales come back in the order of the days passed in.
  const own = orders(place).filter((order) => order.shopId === shopId)
  const byDay = groupBy(own, (order) => saleDay(place, order))
  return (days: string[]) => days.flatMap((day) => byDay.get(day) ?? [])
}

/**
 * The shift moves the whole run by days: from the 10th, a length of 3 and a shift of -3 give the
 * 7th to the 9th.
 */
const daysFrom = (first: string, length: number, shift = 0) =>
  Array.from({ length }, (_, at) => dayText(readTime(first) + (at + shift) * DAY))

function daysOf({ beginDate, endDate }: Days): string[] {
  // Both ends belong to the period, so the 10th to the 12th is 2 + 1 = 3 days.
  const length = (readTime(endDate) - readTime(beginDate)) / DAY + 1
  // Written as a negation so that NaN is refused along with an end before the beginning; length <=
  // 0 would let NaN pass.
  if (!(length > 0)) throw new Refusal(400, '日期不正确')
  if (length > LONGEST_PERIOD) throw new Refusal(400, '最多查询一年的数据')
  return daysFrom(beginDate, length)
}

function rankedDays({ beginDate = '', endDate = '', yearMonth }: RankingQuery): string[] {
  if (!yearMonth) return daysOf({ beginDate, endDate })
  // Takes 31 days from the first and drops those that spill into the next month, so a 30-day month
  // keeps 30. A given month takes precedence over beginDate and endDate.
  return daysFrom(`${yearMonth}-01`, 31).filter((day) => day.startsWith(yearMonth))
}

/** The groups with their values of the chosen index, the greatest first. */
function rank<Key, Row>(groups: Map<Key, Row[]>, indices: Record<string, Index<Row>>, indexType?: string) {
  // Without a chosen index the first of the table decides the order.
  const index = indices[indexType ?? ''] ?? Object.values(indices)[0]
  return [...groups]
    .map(([key, rows]) => ({ key, rows, value: index?.of(rows) ?? 0 }))
    .sort((a, b) => b.value - a.value)
}

const day = text(/^\d{4}-\d\d-\d\d$/)
const period = { beginDate: day, endDate: day }
const ranking = (indices: object) => ({
  ...paging,
  beginDate: optional(day),
  endDate: optional(day),
  yearMonth: optional(text(/^\d{4}-(0[1-9]|1[0-2])$/)),
  indexType: optional(oneOf(...Object.keys(indices))),
})

export const endpoints: Area = {
  'GET /api/shop/data/index/type': endpoint({
    answer(call) {
      // Called for its refusal alone; the workplace itself is not needed.
      findWorkplace(call)
      return { history: typesOf(BUSINESS).slice(0, 4), vip: typesOf(MEMBERS), goods: typesOf(GOODS) }
    },
  }),
  'GET /api/shop/data/business/index': endpoint({
    params: period,
    answer(call) {
      const salesOn = salesOf(call, findWorkplaceFor(call, 'business').shopId)
      const days = daysOf(call.params)
      // The period before has the same length and ends on the day before beginDate.
      const before = measure(BUSINESS, salesOn(daysFrom(call.params.beginDate, days.length, -days.length)))
      return measure(BUSINESS, salesOn(days)).map((index, at) => ({
        ...index,
        lastValue: before[at]?.value,
        top: at === 0,
      }))
    },
  }),
  'GET /api/shop/data/business/history': endpoint({
    params: period,
    answer(call) {
      const salesOn = salesOf(call, findWorkplaceFor(call, 'business').shopId)
      // Each day of the period gets an entry, also one without sales.
      return daysOf(call.params).map((date) => {
        const values = measure(BUSINESS, salesOn([date])).map(
          ({ indexType, value }) => [indexType, value] as const,
        )
        return { date, ...Object.fromEntries(values) }
      })
    },
  }),
  'GET /api/shop/data/vip': endpoint({
    params: { ...ranking(MEMBERS), guideId: optional(id()) },
    answer(call) {
      const { guideId, indexType } = call.params
      const { shopId, guides } = findWorkplaceFor(call, 'members')
      // Searched among this store's guides, the manager included. Without a guideId nothing is
      // found, and isServed then accepts each sale.
      const guide = guides.find(({ userId }) => userId === guideId)
      if (guideId && !guide) throw new Refusal(404, '导购不存在')
      // A guide has served a sale by taking the payment or by being named in its notes.
      const isServed = ({ notes }: Order) =>
        !guide || notes.cashierId === guide.userId || notes.guides?.includes(guide.userId)
      // Sales without a buyer are left out, as they belong to no member.
      const sales = salesOf(
        call,
        shopId,
      )(rankedDays(call.params)).filter((sale) => sale.buyerId && isServed(sale))
      const members = rank(
        groupBy(sales, ({ buyerId }) => buyerId),
        MEMBERS,
        indexType,
      ).map(({ key, rows }) => {
        const info = findPerson(call, key)?.info
        return { name: info?.nickname, avatar: info?.avatar, indices: measure(MEMBERS, rows) }
      })
      return paged(members, call.params)
    },
  }),
  'GET /api/shop/data/goods': endpoint({
    params: ranking(GOODS),
    answer(call) {
      const salesOn = salesOf(call, findWorkplaceFor(call, 'goods').shopId)
      const sold = salesOn(rankedDays(call.params)).flatMap(({ lines }) => lines)
      const ranked = rank(
        groupBy(sold, ({ goodsId }) => goodsId),
        GOODS,
        call.params.indexType,
      )
      // The last row comes from the latest day on which the goods sold, so goods that were renamed
      // appear under the newer name.
      return paged(
        ranked.map(({ rows, value }) => ({ name: rows.at(-1)?.goodsName, value })),
        call.params,
      )
    },
  }),
}
