/*
 * Checks that messages stay with the user they were written for, and that the seeded order
 * messages point to orders in the state they tell of. Both tests go through the endpoints and rely
 * on the messages written when the place opens.
 */
import { expect, test } from 'vitest'
import { openPlace, refusalOf } from '../model/testing'
import { callAs } from '../testing'
import { countUnread } from './message'

test("nobody reads or clears another's messages", () => {
  const place = openPlace()
  const owner = { ...place, userId: 1001 }
  const other = { ...place, userId: 1008 }
  const list = (user: typeof owner) =>
    callAs(user, 'GET /api/notice/station/listByMsgTypeId', { msgTypeId: 2, page: 1, num: 8 })
  // Taken from the owner's list, so the refusal below concerns a message that exists.
  const id = list(owner)?.[0]?.id ?? 0

  expect(list(other)).toEqual([])
  const clearOne = () => callAs(other, 'GET /api/notice/station/clearById', { id, msgTypeId: 2 })
  expect(refusalOf(clearOne)).toBe('消息不存在')
  callAs(other, 'GET /api/notice/station/clearUnRead', {})
  // All six seeded unread messages are still unread, so neither of the other user's calls touched
  // them.
  expect(countUnread(owner)).toBe(6)
})

test.each(['mall', 'dealer', 'admin'])('the messages of %s lead to orders as they are told', (company) => {
  const place = openPlace(company)
  const user = { ...place, userId: place.tenant.companyId + 1 }
  const told = callAs(user, 'GET /api/notice/station/listByMsgTypeId', { msgTypeId: 2, num: 8 })
  const states = told.map(({ toPage = '' }) => {
    // Takes the order's number out of the page address, so the test follows the link as a reader
    // would.
    const order_id = Number(/id=(\d+)/.exec(toPage)?.[1])
    return callAs(user, 'GET /api/order/detail', { order_id }).order_state
  })
  expect(told.map(({ title }) => title)).toEqual(['订单待付款', '订单已发货', '订单已完成'])
  expect(states).toEqual([1, 3, 4])
})
