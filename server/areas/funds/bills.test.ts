// @vitest-environment node
import { expect, test } from 'vitest'
import { flowsOf, shopAccount } from '../../model/accounts'
import { sum } from '../../model/amounts'
import { completeOrder, findOrder, refundOrder } from '../../model/orders'
import { expectBooksInOrder, openPlace } from '../../model/testing'
import { callAs } from '../../testing'

test('a pending bill arrives less its refund, and settled bills agree with the flows', () => {
  // This user's shop account is that of shop 1002, whose flows are read at the end.
  const owner = { ...openPlace(), userId: 1004 }
  // The large page size keeps the bills together, as a sum over one short page would not match the
  // balance.
  const bills = (settleState: number) =>
    callAs(owner, 'GET /api/shop/account/bills', { accountType: 'shop', settleState, num: 1000 }).bills
  const balance = () => callAs(owner, 'GET /api/shop/account/balance', {})
  const { amt_account = 0, amt_not_arrived = 0 } = balance()
  expect(sum(bills(0), ({ amount }) => amount)).toBe(amt_not_arrived)

  expect(bills(0).some(({ recordType }) => recordType === 'store_card')).toBe(true)

  // Card bills carry orderState 3 too, but their orderId is that of a card movement, which
  // findOrder could not use.
  const { orderId, amount = 0 } =
    bills(0).find((bill) => bill.orderState === 3 && bill.recordType !== 'store_card') ?? {}
  const order = findOrder(owner, Number(orderId))
  // The refund comes before completion, so the account gains the bill less 101 while the pending
  // sum loses the whole bill.
  refundOrder(owner, order, { amount: 101 })
  completeOrder(owner, order)
  expect(balance()).toMatchObject({
    amt_account: amt_account + amount - 101,
    amt_not_arrived: amt_not_arrived - amount,
  })
  // The changes that an order made to the account must add up to its settled bill.
  for (const bill of bills(1)) {
    const flows = flowsOf(owner, shopAccount(1002)).filter((flow) => flow.orderId === bill.orderId)
    expect(sum(flows, ({ change }) => change)).toBe(bill.amount)
  }
})

test('each kind of account is withdrawn from by itself', () => {
  const owner = { ...openPlace('admin'), userId: 5004 }
  const kinds = (['shop', 'zj', 'wx'] as const).map((kind) => ({
    ...callAs(owner, 'GET /api/bank/accountinfo/get', { type: 'shop', account_type: kind }),
    shown: callAs(owner, 'GET /api/shop/account/balance', { accountType: kind }).amt_withdraw,
  }))
  expect(kinds).toMatchObject([{ type: 0 }, { type: 11, withdraw_type: 7 }, { withdraw_type: 0 }])
  for (const { amt_withdraw = 0, shown } of kinds) expect(amt_withdraw).toBe(shown)
  // Without this, the comparison above would also hold if every kind showed 0.
  expect(kinds[1]?.shown).toBeGreaterThan(0)
  expectBooksInOrder(owner)
})
