/*
 * Checks in two tables how taps become a payment and which way is preselected. `toPayWay` builds
 * the ways from `ENTRIES`, whose keys serve as name and payment detail, so that rows can refer to
 * them. The first table runs through `tap`, `toChosenPayment` and `toPayParams`.
 */
import { expect, test } from 'vitest'
import type { PayWayEntry } from '@/common/api/pay'
import type { PayWay } from '../types'
import { preselect, tap, toChosenPayment, toPayParams, toPayWay } from './choice'

const balance = (amtAvailable: number, more?: Partial<PayWayEntry>): Partial<PayWayEntry> => ({
  payment: 'balance',
  paymentProcessType: 'balance',
  isUnion: true,
  amtAvailable,
  ...more,
})
const card = (amount: number, available = true) =>
  balance(amount, { payment: 'storeCard', available, paymentLimitCount: 1 })

/**
 * The order counts, as shares are taken from the end: `last` pays all 6000 itself, which leaves
 * `a` none.
 */
const ENTRIES: Record<string, Partial<PayWayEntry>> = {
  wx: { value: 'wxpay' },
  ali: { value: 'alipay' },
  a: balance(3000),
  b: balance(5000),
  exact: balance(6000),
  rich: balance(9000),
  empty: balance(0),
  owing: balance(-500),
  alone: balance(4000, { isUnion: false }),
  card1: card(1000),
  card2: card(2000),
  barred: card(9000, false),
  last: { value: 'alipayH5' },
}
const ways = Object.entries(ENTRIES).map(([name, entry]) => toPayWay({ name, paymentDetail: name, ...entry }))
const named = (names: string) =>
  names.split(' ').map((name) => ways.find((way) => way.rawName === name) as PayWay)
const TOTAL = 6000

// Taps, what stays ticked, channel, what is sent. In `a b wx`, `a` and `b` already hold 8000, so
// the larger, `b`, makes room for `wx`.
test.each([
  ['a', 'a', 'balance', 'a'],
  ['a b', 'a b', 'balance', 'b 5000, a 1000'],
  ['a b wx', 'a wx', 'wxpay', 'a 3000, wx 3000'],
  ['a wx ali', 'a ali', 'alipay', 'a 3000, ali 3000'],
  ['wx rich', 'rich', 'balance', 'rich'],
  ['rich wx', 'wx', 'wxpay', 'wx'],
  ['a last', 'a last', 'alipayH5', 'last'],
  ['a wx alone', 'alone', 'balance', 'alone'],
  ['alone wx', 'wx', 'wxpay', 'wx'],
  ['wx card1 card2', 'wx card2', 'wxpay', 'card2 2000, wx 4000'],
  ['wx barred empty', 'wx', 'wxpay', 'wx'],
  ['wx owing', 'wx owing', 'wxpay', 'wx'],
  ['a a', '', undefined, undefined],
])('tapping %s leaves %s', (taps, ticked, channel, sent) => {
  const chosen = named(taps).reduce((held: PayWay[], way) => tap(held, way, TOTAL), [])
  expect(chosen.map(({ rawName }) => rawName).join(' ')).toBe(ticked)

  // `chosen` is in the order of tapping, but shares follow that of the list.
  const payment = toChosenPayment(
    ways.filter((way) => chosen.includes(way)),
    TOTAL,
  )
  const params = toPayParams(payment)
  const shares = params.union_pay_params?.map((one) => `${one.payment_detail} ${one.amount}`).join(', ')
  expect([payment.paymentProcessType, shares ?? params.payment_detail]).toEqual([channel, sent])
})

// A balance must exceed the total: `exact`, with just 6000, loses to the first way, which also
// stands in for a channel not on offer.
test.each([
  ['wx exact', undefined, 'wx'],
  ['wx barred rich', undefined, 'rich'],
  ['wx ali rich', 'alipay', 'ali'],
  ['wx rich', 'zhongjin', 'wx'],
])('of %s, asked for %s, it preselects %s', (offered, channel, expected) => {
  expect(preselect(named(offered), TOTAL, channel)?.rawName).toBe(expected)
})
