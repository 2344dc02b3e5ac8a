/*
 * Reports what a user earns from the orders of their team: progress towards monthly sales targets,
 * settlements by period, and awards by month and depth. Each answer selects earnings by period,
 * month or depth, sums them with totalsOf and shapes the result; nothing is paid or stored. Sums
 * are in fen. The settlement passes them on like that, while the other endpoints convert to yuan.
 */
import { type Area, type Call, endpoint, oneOf, optional, paged, paging, text } from '../../endpoint'
import { dayText, now } from '../../model/clock'
import { type Earning, earningsIn, earningsOf, totalsOf } from '../../model/earnings'
import { levelName } from '../../model/members'
import { findPerson } from '../../people'
import { contactFor } from '../team/members'

/** A month's sales, in fen, that earn the market subsidy. The company pays it outside the app. */
const TARGETS = [100_000, 500_000, 2_000_000]
/**
 * One percent of the sales: 100,000 fen bring 1,000 fen.
 */
const SUBSIDY = 0.01

/**
 * The tabs and the member list both read the depth from here. A new team also needs its name in
 * the oneOf of the member list, or the param its tab hands out would not be accepted.
 */
const TEAMS = [
  { team: 'direct', name: '直属成员', depth: 1 },
  { team: 'indirect', name: '间接成员', depth: 2 },
] as const

/**
 * Gives text with two decimals and thousands separators, so 123456 fen become 1,234.56. Not for
 * further arithmetic.
 */
const inYuan = (fen: number) => (fen / 100).toLocaleString('en', { minimumFractionDigits: 2 })
const atDepth = (earnings: Earning[], wanted: number) => earnings.filter(({ depth }) => depth === wanted)
const monthsSales = (call: Call<unknown>) => totalsOf(earningsIn(call, call.userId, 'month')).amt_total
/**
 * Relies on TARGETS rising. The comparison is strict, so sales of exactly 100,000 already aim at
 * 500,000, and from 2,000,000 on there is no next target.
 */
const nextTarget = (sales: number) => TARGETS.find((target) => target > sales)

const month = optional(text(/^\d{4}(0[1-9]|1[0-2])$/))
/**
 * Cuts a day such as 2024-05-17 down to 202405, the form in which the time parameter names a
 * month.
 */
const monthOf = (time: number) => dayText(time).slice(0, 7).replace('-', '')
const monthsEarnings = (call: Call<{ time?: string }>) =>
  earningsOf(call, call.userId).filter(
    ({ time }) => monthOf(time) === (call.params.time ?? monthOf(now(call))),
  )

export const endpoints: Area = {
  'GET /api/vip/examine/notice': endpoint({
    answer(call) {
      const sales = monthsSales(call)
      const target = nextTarget(sales)
      const aim = target ? `达到${inYuan(target)}元即可升入下一档市场补贴` : '已达最高目标'
      return { notice: `本月考核：团队销售额已完成${inYuan(sales)}元，${aim}` }
    },
  }),
  'GET /api/vip/benefit/progress/marketBonus': endpoint({
    answer(call) {
      const sales = monthsSales(call)
      // Past the last target the highest one stands in, which makes upperLimit true and diff zero.
      // Before that the target always exceeds the sales: 600,000 gives a target of 2,000,000 and a
      // diff of 14,000.00 yuan.
      const target = nextTarget(sales) ?? Math.max(...TARGETS)
      return {
        upperLimit: sales >= target,
        target: inYuan(target),
        diff: inYuan(Math.max(target - sales, 0)),
      }
    },
  }),
  'GET /api/vip/award/settlement': endpoint({
    params: { type: oneOf('today', 'week', 'month', 'all') },
    answer(call) {
      const earnings = earningsIn(call, call.userId, call.params.type)
      const { profit, amt_total } = totalsOf(earnings)
      // Depends on the current month's sales even when another period is asked for. It turns 2 as
      // soon as the lowest target is reached, so at exactly 100,000.
      const status = monthsSales(call) >= Math.min(...TARGETS) ? 2 : 1
      // Listed only for the month, where amt_total is the month's sales; for the other periods the
      // amount is worked out but not sent.
      const subsidy = {
        award_name: '市场补贴',
        amt_award: Math.round(amt_total * SUBSIDY),
        status,
      }
      return {
        details: [
          { award_name: '直推奖', amt_award: totalsOf(atDepth(earnings, 1)).profit, status: 0 },
          { award_name: '间推奖', amt_award: totalsOf(atDepth(earnings, 2)).profit, status: 0 },
          ...(call.params.type === 'month' ? [subsidy] : []),
        ],
        summaries: [
          { name: '推广收益合计', value: profit, status: 0 },
          { name: '团队销售额', value: amt_total, status },
        ],
        tips: '订单完成7天后入账；市场补贴按月考核，达标后由公司另行发放',
      }
    },
  }),
  'GET /api/agent/award': endpoint({
    params: { time: month },
    answer(call) {
      const earnings = monthsEarnings(call)
      const award = '合伙人管理奖'
      // A month without earnings answers with the title alone, without fields or tabs.
      if (!earnings.length) return { award }
      const { profit, count, amt_total } = totalsOf(earnings)
      // The totals here are plain numbers in yuan, unlike the formatted texts of the first two
      // fields.
      const tabs = TEAMS.map(({ team, name, depth }) => ({
        name,
        param: `team=${team}`,
        total: totalsOf(atDepth(earnings, depth)).profit / 100,
      }))
      return {
        award,
        notice: '奖励按订单付款时间统计，退款的部分不计入',
        fields: [
          { name: '本月奖励(元)', value: inYuan(profit), tips: '直属成员与间接成员的订单带来的奖励之和' },
          { name: '团队业绩(元)', value: inYuan(amt_total), tips: '两级成员当月的实付金额' },
          { name: '订单数', value: count },
          ...tabs.map(({ name, total }) => ({ name: `${name}奖励`, value: total })),
        ],
        text: '订单完成7天后入账',
        tabs,
      }
    },
  }),
  'GET /api/agent/award/sub': endpoint({
    params: { ...paging, time: month, team: optional(oneOf('direct', 'indirect')) },
    answer(call) {
      // Without a team nothing is found, and the empty object lets the depth fall back to 1, the
      // direct members.
      const { depth = 1 } = TEAMS.find(({ team }) => team === call.params.team) ?? {}
      const earnings = atDepth(monthsEarnings(call), depth)
      // One row for each buyer, in the order of their first earning in the month, however many
      // orders they placed.
      const rows = [...new Set(earnings.map(({ buyerId }) => buyerId))].map((userId) => {
        const person = findPerson(call, userId)
        // The empty object keeps the destructuring from failing when the buyer isn't found; avatar
        // and nickname are then undefined.
        const { avatar, nickname, vip_level } = person?.info ?? {}
        const { phone } = contactFor(call, person)
        const { profit, amt_total } = totalsOf(earnings.filter(({ buyerId }) => buyerId === userId))
        const amounts = { amt_award: inYuan(profit), recent_sales: inYuan(amt_total) }
        return { avatar, nickname, level_name: levelName(vip_level), phone, ...amounts }
      })
      return paged(rows, call.params)
    },
  }),
}
