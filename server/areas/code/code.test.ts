/*
 * Runs the code endpoints as a dealer's users would call them and checks refusals, stock and order
 * state. Each case opens its own place through `openDealer`, and other users act in it by a
 * changed `userId`. The expected answers for boxes 91 and 93 and piece 97 rest on the hops that
 * are booked when a world opens, so a change to those bookings shows up here.
 */
import { expect, test } from 'vitest'
import { findCode } from '../../model/codes'
import { directsOf } from '../../model/dealers'
import { findOrder, refundOrder } from '../../model/orders'
import { localStock, stockOf } from '../../model/stock'
import { expectBooksInOrder, openPlace, refusalOf } from '../../model/testing'
import { callAs } from '../../testing'

const openDealer = () => ({ ...openPlace('dealer'), userId: 2001 })

// Columns are the scanned value, the codes scanned before it, and the refusal, with undefined for
// a scan that goes through. Pieces 11 and 16 lie in box 1 and 17 doesn't, which is why 17 may
// stand beside that box. Piece 97 was sold and came back, so it can go out again.
test.each([
  ['P200010N9', [], '该防伪码已作废'],
  ['P1N1', [], '防伪码不存在'],
  ['B200010N91', [], '该箱或箱内单品已出货'],
  ['P200010N931', [], '该码已出货'],
  ['P200010N11', ['B200010N1'], '该码所在的箱码已扫描'],
  ['B200010N1', ['P200010N16'], '该箱内已有单品被扫描'],
  ['P200010N17', ['B200010N1'], undefined],
  ['P200010N97', [], undefined],
])('the scan of %s beside %j', (codeValue, held, refusal) => {
  const dealer = openDealer()
  // The endpoint wants serial numbers, not the values on the labels.
  const scannedSnList = held.map((value) => findCode(dealer, value).sn)
  const scan = () =>
    callAs(dealer, 'POST /api/securityCode/scan', { codeValue, scannedSnList, logisticsType: 'out' })
  expect(refusalOf(scan)).toBe(refusal)
})

test('a box goes to an agent with its stock, and a piece of it comes back once, to its sender only', () => {
  const dealer = openDealer()
  // Falls back to user 0, who is nobody's agent, so the case fails at the first booking if no
  // agent is activated.
  const buyerUserId = directsOf(dealer, 2001).findLast(({ agent }) => agent.activated)?.info.user_id ?? 0
  const counts = () => [2001, buyerUserId].map((userId) => stockOf(dealer, localStock(userId), 200010))
  const codes = (...values: string[]) =>
    values.map((value) => ({ codeId: findCode(dealer, value).id, specId: '' }))
  const distribute = (...values: string[]) =>
    callAs(dealer, 'POST /api/securityCode/split/distribution/logistics', {
      codeIds: codes(...values),
      buyerUserId,
    })
  const takeBack = (userId: number) =>
    callAs({ ...dealer, userId }, 'POST /api/securityCode/return/logistics', { codeIds: codes('P200010N11') })
  const [own = 0, theirs = 0] = counts()

  // Both boxes together exceed the stock. The counts after the next booking show that nothing of
  // this refused one stayed.
  expect(refusalOf(() => distribute('B200010N1', 'B200010N2'))).toMatch('库存不足')
  distribute('B200010N1')
  expect(counts()).toEqual([own - 6, theirs + 6])
  // User 2004 neither sent nor received the box.
  expect(refusalOf(() => takeBack(2004))).toBe('该码不是由您发出的')
  takeBack(2001)
  expect(refusalOf(() => takeBack(2001))).toBe('该码尚未出货，无需退货')
  // Six pieces went and one came back, so five are still away; the refused second return changed
  // nothing.
  expect(counts()).toEqual([own - 5, theirs + 5])
  expectBooksInOrder(dealer)
})

test('an order whose codes fall short stays unshipped; what was cancelled needs none, and what is returned can go out again', () => {
  const dealer = openDealer()
  const codeIds = ['P200030N1', 'P200000N1'].map((value) => ({
    codeId: findCode(dealer, value).id,
    specId: '',
  }))
  const parcel = { orderId: 200071, logisticsNo: 'SF1234', logisticsCode: 'SF', codeIds }
  expect(refusalOf(() => callAs(dealer, 'POST /api/logistics/deliver/confirm', parcel))).toMatch(
    '扫码数量不足',
  )
  const detail = () => callAs(dealer, 'GET /api/logistics/order/detail', { orderId: 200071 })
  // The parcel is sent before the codes are bound, so state 2 proves that the failed binding undid
  // the sending as well.
  expect(detail()?.orderState).toBe(2)

  const order = findOrder(dealer, 200071)
  // Leaves one piece of each line: of 3, 2 are returned. A line of 1 would return 0 and is
  // filtered out.
  const returned = order.lines.map(({ id, count }) => ({ lineId: id, count: count - 1 }))
  refundOrder(dealer, order, { amount: 0, returned: returned.filter(({ count }) => count) })
  expect(detail()?.items?.map(({ num }) => num)).toEqual(order.lines.map(() => 1))
  // The same two codes now cover what is left.
  callAs(dealer, 'POST /api/logistics/deliver/confirm', parcel)
  expect(detail()?.orderState).toBe(3)

  const scan = () =>
    callAs(dealer, 'POST /api/securityCode/scan', {
      codeValue: 'P200030N1',
      scannedSnList: [],
      logisticsType: 'out',
    })
  expect(refusalOf(scan)).toBe('该码已出货')
  const line = order.lines.find(({ specId }) => specId === 200030)
  // With the last piece of this spec returned, its code is given back to the seller without a
  // scan.
  refundOrder(dealer, order, { amount: 0, returned: [{ lineId: line?.id ?? 0, count: 1 }] })
  expect(refusalOf(scan)).toBeUndefined()
})

test('the codes of a shipment are freed by its seller only', () => {
  const dealer = openDealer()
  const orderId = 200071
  const { buyerId } = findOrder(dealer, orderId)
  // The second code is a box this time, and the scan below asks for a piece inside it, so freeing
  // must reach the pieces of a box.
  const codeIds = ['P200030N1', 'B200000N1'].map((value) => ({
    codeId: findCode(dealer, value).id,
    specId: '',
  }))
  callAs(dealer, 'POST /api/logistics/deliver/confirm', {
    orderId,
    logisticsNo: 'SF1234',
    logisticsCode: 'SF',
    codeIds,
  })
  const free = (userId: number) => () =>
    callAs({ ...dealer, userId }, 'POST /api/antifake/unbindlogistics', { orderId })
  const scan = (userId: number) => () =>
    callAs({ ...dealer, userId }, 'POST /api/securityCode/scan', {
      codeValue: 'P200000N11',
      scannedSnList: [],
      logisticsType: 'out',
    })
  // The calls run from left to right: the buyer's attempt has to leave the code bound for the scan
  // that follows it.
  expect([refusalOf(free(buyerId)), refusalOf(scan(2001))]).toEqual(['订单已发货，不能解绑', '该码已出货'])
  expect([refusalOf(free(2001)), refusalOf(scan(2001))]).toEqual([undefined, undefined])
})

test("an order's receiver is told to its seller only, and a code's hops to the channel only", () => {
  const dealer = openDealer()
  const { buyerId } = findOrder(dealer, 200071)
  const askedBy = (userId: number) => () =>
    callAs({ ...dealer, userId }, 'GET /api/logistics/order/detail', { orderId: 200071 })
  expect(refusalOf(askedBy(2001))).toBeUndefined()
  expect(refusalOf(askedBy(buyerId))).toBe('没有权限')

  const tracedBy = (userId: number) =>
    callAs({ ...dealer, userId }, 'GET /api/securityCode/delivery/record/detail', { codeValue: 'B200010N91' })
  // The sender sees the hop with the buyer's name, while user 2002, who had no part in it, gets
  // null and no refusal.
  expect(tracedBy(2001)?.circulation).toMatchObject([{ receiver: '周女士' }])
  expect(tracedBy(2002)).toBeNull()
})
