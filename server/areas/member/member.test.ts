/*
 * Plays the rules of membership and commission through on a newly opened place per test. Orders
 * are bought and paid for by one helper, then completed, cancelled or refunded, while the test
 * moves the clock itself. Results are read back from the flows in the users' accounts, from the
 * person's info or through the endpoints. The steps within a test build on each other, since they
 * all change the same place.
 */
import { expect, test } from 'vitest'
import { flowsOf, userAccount } from '../../model/accounts'
import { sum } from '../../model/amounts'
import { DAY } from '../../model/clock'
import { CREDIT_WAIT, earningOf, profitOf } from '../../model/earnings'
import { findGoods } from '../../model/goods'
import { joinTeam } from '../../model/members'
import {
  cancelOrder,
  completeOrder,
  type OrderNotes,
  paymentOf,
  placeOrder,
  refundOrder,
} from '../../model/orders'
import { pay, settlePart } from '../../model/payments'
import { expectBooksInOrder, openPlace, passTime, refusalOf } from '../../model/testing'
import { findPerson } from '../../people'
import { callAs } from '../../testing'
import type { Place } from '../../world'

/**
 * Leaves the order paid but not completed, so that a test can still decide between completing and
 * cancelling it. It takes two of the first specification, and settles the payment at once where a
 * part is left to settle.
 */
function buy(place: Place, buyerId: number, goodsId: number, notes?: OrderNotes) {
  const specId = findGoods(place, goodsId).specs[0]?.id ?? 0
  const order = placeOrder(place, {
    buyerId,
    lines: [{ specId, count: 2 }],
    delivery: { way: 'none' },
    notes,
  })
  const payment = paymentOf(place, order)
  const part = pay(place, payment, { channel: 'wxpay' })
  if (part) settlePart(place, payment, part, 'paid')
  return order
}

/**
 * Adds up the signed changes that one order made to one account of the user, so a credit that was
 * later taken back shows as the smaller remainder.
 */
const booked = (place: Place, userId: number, orderId: number, type: 'common' | 'pending') =>
  sum(
    flowsOf(place, userAccount(userId, type)).filter((flow) => flow.orderId === orderId),
    ({ change }) => change,
  )

test('two inviters earn from an order a week after its end, and give back their part of a refund', () => {
  const place = openPlace()
  const order = buy(place, 1216, 10_000)
  const profit = profitOf(place, order)
  // A function rather than a value, because the flows have to be read again after each step in
  // time.
  const earned = () => [1210, 1201, 1001].map((userId) => booked(place, userId, order.id, 'common'))
  completeOrder(place, order)
  // Stops one day short of the wait. The further day below completes it exactly, which pins down
  // both sides of the limit.
  passTime(place, CREDIT_WAIT - DAY)
  expect(earned()).toEqual([0, 0, 0])
  passTime(place, DAY)
  // The nearest inviter gets the whole profit, the next one 30% of it rounded, and the third
  // nothing: a profit of 1000 would give 1000, 300 and 0.
  expect(earned()).toEqual([profit, Math.round(profit * 0.3), 0])
  // Half the total goes back after the earnings were credited, so half of the first inviter's
  // credit has to be taken back too.
  refundOrder(place, order, { amount: order.total / 2 })
  expect(earned()[0]).toBe(profit / 2)
  expectBooksInOrder(place)
})

test('a commission waits for the next month, and a cancelled order brings none', () => {
  const place = openPlace('commission')
  const cancelled = buy(place, 4201, 40_000)
  cancelOrder(place, cancelled)
  // Adding a userId to the place makes it stand for the inviter, whose view of the earning is
  // asked for.
  expect(earningOf({ ...place, userId: 4001 }, cancelled)).toMatchObject({ amount: 0, state: 'void' })

  const order = buy(place, 4201, 40_000)
  const held = () => (['pending', 'common'] as const).map((type) => booked(place, 4001, order.id, type))
  completeOrder(place, order)
  passTime(place, CREDIT_WAIT)
  expect(held()).toEqual([profitOf(place, order), 0])
  // No month is longer than 31 days, so this step crosses the start of a month whatever the date
  // is, and the amount moves from the pending account to the common one.
  passTime(place, 31 * DAY)
  expect(held()).toEqual([0, profitOf(place, order)])
})

test('a membership ends with the last package that stands for it, and no later earning brings it back', () => {
  const place = openPlace()
  const [first, second] = [buy(place, 1008, 10_117), buy(place, 1008, 10_117)]
  const [member, friend] = [findPerson(place, 1008), findPerson(place, 1005)]
  if (!member || !friend) throw new Error('The people are missing')
  // The friend joins below the member before buying, so that the purchase earns something for the
  // member.
  joinTeam(place, friend, member.info)
  const sold = buy(place, 1005, 10_000)
  completeOrder(place, sold)
  // Cancels in turn and notes the level after each: still 1 while the second package stands, then
  // 0.
  const levels = [first, second].map((order) => {
    cancelOrder(place, order)
    return member.info.vip_level
  })
  passTime(place, CREDIT_WAIT)
  // Proves that the earning did arrive. Without this, the unchanged level below would say nothing
  // about earnings.
  expect(booked(place, 1008, sold.id, 'common')).toBeGreaterThan(0)
  expect([...levels, member.info.vip_level]).toEqual([1, 0, 0])
})

test('who has bought enough becomes a member without a package', () => {
  const place = openPlace('commission')
  const user = { ...place, userId: 4008 }
  const progress = () => callAs(user, 'GET /api/user/profile', {}).progress
  const upgrade = () => callAs(user, 'POST /api/vip/progress/confirm', { id: progress()?.id ?? 0 })
  expect(refusalOf(upgrade)).toBe('未满足升级条件')
  const bought = []
  // Buys until the progress leaves state 1, so the test needs no knowledge of the amount required.
  while (progress()?.state === 1) bought.push(buy(place, 4008, 40_000))
  upgrade()
  expect([findPerson(place, 4008)?.info.vip_level, progress()]).toEqual([1, undefined])
  // Taking back just the last purchase is enough to fall below the requirement again, which ends
  // the membership and brings the progress back.
  for (const order of bought.slice(-1)) cancelOrder(place, order)
  expect([findPerson(place, 4008)?.info.vip_level, progress()?.state]).toEqual([0, 1])
})

// Each row holds a label, the buyer, the goods, the notes and the expected level. The person
// looked at is 1008 in every row, also when 1001 pays, and the same number is expected for the
// right to invite.
test.each([
  ['a gift package', 1008, 10_117, undefined, 1],
  ['a gift package bought for her', 1001, 10_117, { belongUserId: 1008 }, 1],
  ['other goods bought for her', 1001, 10_000, { belongUserId: 1008 }, 0],
  ['other goods', 1008, 10_000, undefined, 0],
])('what %s makes of one who is no member', (_, buyerId, goodsId, notes, level) => {
  const place = openPlace()
  buy(place, buyerId, goodsId, notes)
  expect(findPerson(place, 1008)?.info).toMatchObject({ vip_level: level, can_invite: level })
})

test('a certification is confirmed only by its owner, and only after the code', () => {
  const user = { ...openPlace(), userId: 1006 }
  const phone = '13800138006'
  const fields = Object.entries({ name: '赵敏', phone }).map(([key, value]) => ({ key, value }))
  const log_id = callAs(user, 'POST /api/vip/auth', { fields })?.log_id ?? 0
  // Tries the same record as a chosen user and gives the refusal's text, or undefined when it went
  // through.
  const confirm = (userId: number) =>
    refusalOf(() => callAs({ ...user, userId }, 'POST /api/vip/auth_confirm', { log_id }))
  expect(confirm(1006)).toBe('请先验证手机号码')
  callAs(user, 'POST /api/vip/auth_check', { phone, code: '888888', log_id })
  // The stranger tries after the code was checked, so the refusal can only come from the
  // ownership. The owner goes second, as a success might change the record.
  expect([confirm(1008), confirm(1006)]).toEqual(['认证记录不存在', undefined])
})
