/*
 * Tests the bill page for a stored-value bill, whose id may also be that of some order. The tapped
 * bill is put into `openedBill` before the page is mounted, or left out as after a restart. The
 * page must show that bill or a placeholder, never the order's figures.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { pass } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import BillInfo from './bill_info.vue'
import { openedBill } from './bills'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/**
 * The amount of 30,000 has to appear as 300.00.
 */
const bill = {
  orderId: 7,
  orderNo: 'C7',
  payment: 'storeCard',
  recordType: 'store_card',
  merchantName: '畅享卡',
  orderState: 3,
  amount: 30_000,
  date: '2026-03-05 10:00:00',
}

test.each([
  ['a stored-value bill', bill, '300.00', 0],
  ['another bill, after a restart', undefined, '--', 1],
])('%s is no order that happens to have its id', async (_, held, amount, asked) => {
  // An order with the same id 7 but another number and amount; its 9900 would show up as a 99 on
  // the page.
  const { services, sentTo } = freshServices({
    token: 'token',
    answers: { '/api/order/detail': { data: { order_id: 7, order_no: 'G7', amt_total: 9900 } } },
  })
  openedBill(services).value = held
  const url = '/pages_third/funds/bill_info?orderId=7&payment=storeCard&orderNo=C7'
  const { element } = mountComponent(BillInfo, services, { url })
  await pass()
  expect(element.textContent).toContain('C7')
  expect(element.textContent).toContain(amount)
  expect(element.textContent).not.toContain('99')
  // With the bill at hand nothing is asked. Without it the server is asked once, yet the order in
  // its answer must not be shown.
  expect(sentTo('/api/order/detail')).toHaveLength(asked)
})

test('a stored-value bill is still shown once the phone has dropped the page', async () => {
  const { services } = freshServices({ token: 'token' })
  const open = async () => {
    const url = '/pages_third/funds/bill_info?orderId=7&payment=storeCard&orderNo=C7'
    const { element } = mountComponent(BillInfo, services, { url })
    await pass()
    return element.textContent
  }
  openedBill(services).value = bill
  const before = await open()
  // Empties what is held in memory while the services stay the same, so the second mount has to
  // get the bill from what the first one left behind.
  openedBill(services).value = undefined
  expect(await open()).toBe(before)
})
