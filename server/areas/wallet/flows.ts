/*
 * Lists the money that went in and out of accounts within a year or a month. Each endpoint only
 * settles which accounts are meant; listFlows then gathers their flows, narrows them to the
 * period, sorts them, puts them into words through toFlow and cuts the page. A flow is told from
 * the side of one account, so its key travels along with it.
 */
import type { FundFlow } from '@/common/api/wallet'
import {
  type Area,
  type Call,
  endpoint,
  id,
  number,
  oneOf,
  optional,
  paged,
  paging,
  text,
  type Values,
} from '../../endpoint'
import { type AccountKey, type Flow, flowsOf } from '../../model/accounts'
import { dayParts, timeText } from '../../model/clock'
import { orders } from '../../model/orders'
import { type Withdrawal, withdrawalOfFlow } from '../../model/withdrawals'
import { findPerson } from '../../people'
import type { Place } from '../../world'
import { accountKind, accountOfKind } from '../funds/bills'
import { shopsAccount } from './accounts'
import { accountName, namedAccount, ownAccounts, poolAccounts } from './kinds'

const flowRules = {
  ...paging,
  year: number(1900, 9999),
  month: optional(number(1, 12)),
  type: optional(id()),
}

/** The roads of the payroll platforms, whose payouts are booked as income. */
const PAYROLL_ROADS: Withdrawal['withdrawType'][] = [2, 10, 11]

/**
 * A payout over a payroll road gets a type of its own; all others are plain withdrawals.
 */
const kindOf = ({ withdrawType }: Withdrawal) =>
  PAYROLL_ROADS.includes(withdrawType) ? 'incwithdraw' : 'withdraw'

/** Who has sent or got the money by hand. */
function partnerOf(place: Place, { owner }: AccountKey, { change, from, to, orderId }: Flow) {
  // For money that came in the other side is `from`, for money that went out it is `to`.
  const other = (change > 0 ? from : to).owner
  // Orders, moves between accounts of one owner, and owners that are not users have no partner.
  if (orderId || other === owner || !other.startsWith('user:')) return
  // An owner "user:1007" gives the id 1007.
  return findPerson(place, Number(other.slice('user:'.length)))?.info.nickname
}

function toFlow(place: Place, key: AccountKey, flow: Flow): FundFlow {
  const { id, change, after, reason, orderId, time } = flow
  const partner = partnerOf(place, key, flow)
  // A withdrawal takes precedence over an order, both for the type and for the number shown.
  const withdrawal = withdrawalOfFlow(place, flow)
  return {
    id,
    amtTrade: change,
    amtCount: change,
    amtBalance: after,
    tradeType: partner ? `${reason}（${partner}）` : reason,
    tradeTypeStr: withdrawal ? kindOf(withdrawal) : orderId ? 'order' : 'other',
    orderNo: withdrawal?.number ?? orders(place).find((order) => order.id === orderId)?.no,
    accountName: accountName(place, key),
    createdAt: timeText(time),
  }
}

function listFlows(call: Call<Omit<Values<typeof flowRules>, 'type'>>, keys: AccountKey[], word = '') {
  const { year, month } = call.params
  // Without a month the whole year counts.
  const isInPeriod = (date: { year: number; month: number }) =>
    date.year === year && (!month || date.month === month)
  // The id settles the order of flows with the same time, which keeps pages stable. The word is
  // sought after toFlow, as it is compared with the finished text, partner's name included; the
  // empty default lets all through.
  const rows = keys
    .flatMap((key) => flowsOf(call, key).map((flow) => ({ key, flow })))
    .filter(({ flow }) => isInPeriod(dayParts(flow.time)))
    .sort((a, b) => b.flow.time - a.flow.time || b.flow.id - a.flow.id)
    .map(({ key, flow }) => toFlow(call, key, flow))
    .filter(({ tradeType }) => tradeType?.includes(word))
  return paged(rows, call.params)
}

export const endpoints: Area = {
  'GET /api/bank/bill_list': endpoint({
    params: flowRules,
    answer(call) {
      const { type } = call.params
      // Compared with undefined, so that a type of 0 would still name one account instead of
      // listing all.
      return listFlows(call, type === undefined ? ownAccounts(call) : [namedAccount(call, type)])
    },
  }),
  'GET /api/policy/bank/bill_list': endpoint({
    params: { ...flowRules, policyId: optional(id()) },
    answer(call) {
      const { policyId } = call.params
      // The 0 is only a filler: given a pool, namedAccount does not read the number.
      return listFlows(call, policyId ? [namedAccount(call, 0, policyId)] : poolAccounts(call))
    },
  }),
  'GET /api/bank/bill/detail': endpoint({
    params: {
      ...flowRules,
      type: optional(text(/^(\d+|shop|zj|wx)$/)),
      trade_type: optional(text(/^.{1,20}$/)),
      account_type: optional(oneOf('shop')),
    },
    answer(call) {
      const { type = 0, trade_type, account_type } = call.params
      // The words "shop", "zj" and "wx" are no numbers and go to accountOfKind; digits go to
      // shopsAccount or namedAccount, depending on account_type. Without a type, number 0 is
      // looked up.
      const key = Number.isNaN(Number(type))
        ? accountOfKind(call, accountKind.read(type))
        : (account_type ? shopsAccount : namedAccount)(call, Number(type))
      // Where accountOfKind finds no account, the list is empty and nothing is refused.
      return listFlows(call, key ? [key] : [], trade_type)
    },
  }),
}
