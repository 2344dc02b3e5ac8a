// @vitest-environment node
import { expect, test } from 'vitest'
import { flowsOf, shopAccount } from '../../model/accounts'
import { sum } from '../../model/amounts'
import { completeOrder, findOrder, refundOrder } from '../../model/orders'
import { openPlace } from '../../model/testing'
import { callAs } from '../../testing'

test('a pending bill arrives less its refund, and settled bills agree with the flows', () => {
  const owner = { ...openPlace(), userId: 1004 }
  const bills = (settleState: number) =>
    callAs(owner, 'GET /api/shop/account/bills', { accountType: 'shop', settleState, num: 1000 }).bills
  const balance = () => callAs(owner, 'GET /api/shop/account/balance', {})
  const { amt_account = 0, amt_not_arrived = 0 } = balance()
  expect(sum(bills(0), ({ amount }) => amount)).toBe(amt_not_arrived)

  const { orderId, amount = 0 } = bills(0).find(({ orderState }) => orderState === 3) ?? {}
  const order = findOrder(owner, Number(orderId))
  refundOrder(owner, order, { amount: 101 })
  completeOrder(owner, order)
  expect(balance()).toMatchObject({
    amt_account: amt_account + amount - 101,
    amt_not_arrived: amt_not_arrived - amount,
  })
  for (const bill of bills(1)) {
    const flows = flowsOf(owner, shopAccount(1002)).filter((flow) => flow.orderId === bill.orderId)
    expect(sum(flows, ({ change }) => change)).toBe(bill.amount)
  }
})
