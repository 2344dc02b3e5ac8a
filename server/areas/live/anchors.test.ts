/*
 * Calls the live endpoints by route as one of two users, then checks the refusals, the listings
 * and the money that follow. Where a step has no endpoint under test, such as placing or paying an
 * order, the test goes to the model directly with the same place, so both ways act on shared
 * state. The order of calls within a test matters: a coupon is sent before it can be taken, and
 * the earnings are read before and after paying.
 */
import { expect, test } from 'vitest'
import { findLive, findPreview } from '../../model/lives'
import { paymentOf, placeOrder } from '../../model/orders'
import { pay } from '../../model/payments'
import { expectBooksInOrder, openPlace, refusalOf } from '../../model/testing'
import { callAs } from '../../testing'
import { toPreview, toStats } from './records'

const OWNERS_LIVE = { liveId: 1 }

/**
 * Two shallow copies of one place that differ in their userId, so what the owner does, such as
 * sending a coupon, is seen by main.
 */
function open() {
  const place = openPlace('live')
  return { main: { ...place, userId: 6001 }, owner: { ...place, userId: 6004 } }
}

// The last two go as the owner, because playback 101 belongs to another anchor. The rest name live
// 1 or its room and go as main.
test('only its anchor runs a live and sees its figures', () => {
  const { main, owner } = open()
  const attempts = [
    () => callAs(main, 'POST /api/live/mute/mute', { ...OWNERS_LIVE, userIds: [6002] }),
    () => callAs(main, 'GET /api/live/mute/watcher/list', OWNERS_LIVE),
    () => callAs(main, 'POST /api/live/config/update', { ...OWNERS_LIVE, globalMute: true }),
    () => callAs(main, 'POST /api/live/coupon/send', { ...OWNERS_LIVE, couponId: 602 }),
    () => callAs(main, 'POST /api/live/coupon/add', { ...OWNERS_LIVE, couponIds: [605] }),
    () => callAs(main, 'GET /api/live/coupon/anchor_list', OWNERS_LIVE),
    () => callAs(main, 'POST /api/live/addRoomGoodsBatch', { goods: [{ goodsId: 60000, roomId: 60040 }] }),
    () => callAs(owner, 'GET /api/live/statistics/findByPbId/:id', { id: 101 }),
    () => callAs(owner, 'POST /api/live/playback/updateShelf', { id: 101, shelfState: 0 }),
  ]
  expect(attempts.map(refusalOf)).toEqual(attempts.map(() => '只有主播本人可以操作'))
})

test('no goods stands twice on the shelves of a seeded live', () => {
  const { shelf, preShelf } = findLive(open().main, 1)
  expect(new Set([...shelf, ...preShelf]).size).toBe(shelf.length + preShelf.length)
})

test('a coupon is taken once, and only after it was sent', () => {
  const { main, owner } = open()
  const named = { ...OWNERS_LIVE, couponId: 602 }
  // Gives undefined when the coupon was handed over, otherwise the text of the refusal.
  const take = () => refusalOf(() => callAs(main, 'POST /api/live/coupon/fetch', named))
  expect(take()).toBe('主播还没有发放这张券')
  callAs(owner, 'POST /api/live/coupon/send', named)
  // Elements are evaluated from left to right, so the first take succeeds and the second meets the
  // copy it left behind.
  expect([take(), take()]).toEqual([undefined, '您已领取过这张券'])
  expect(callAs(main, 'GET /api/live/coupon/user_list', OWNERS_LIVE)).toContainEqual(
    expect.objectContaining({ coupon_id: 602, state: 0, n_coupon_remain: 99 }),
  )
})

test("a paid ticket opens its preview, and an order from the room counts in the live's figures", () => {
  const { main } = open()
  const preview = findPreview(main, 2)
  const earned = () => toStats(main, findLive(main, 1)).amtTotal ?? 0
  const before = earned()
  // The spec id is the goods id with a 1 appended: goods 60000 would give 600001.
  const lines = [{ specId: (preview.ticket?.goodsId ?? 0) * 10 + 1, count: 1 }]
  const order = placeOrder(main, { buyerId: 6001, lines, delivery: { way: 'none' }, notes: { foreignId: 1 } })
  // Placing the order files an unpaid sale under live 1, by foreignId, and leaves the earnings as
  // they were.
  expect([toPreview(main, preview).shouldOrder, earned()]).toEqual([true, before])
  pay(main, paymentOf(main, order), { channel: 'balance' })
  expect([toPreview(main, preview).shouldOrder, earned()]).toEqual([false, before + 990])
})

test("the tickets of a cancelled preview are paid back, without the other goods of their orders, and aren't sold any more", () => {
  const { main, owner } = open()
  const ticket = (findPreview(main, 2).ticket?.goodsId ?? 0) * 10 + 1
  const order = (...specIds: number[]) =>
    placeOrder(main, {
      buyerId: 6001,
      lines: specIds.map((specId) => ({ specId, count: 1, price: 990 })),
      delivery: { way: 'none' },
    })
  const [paid, mixed, unpaid] = [order(ticket), order(ticket, 600000), order(ticket)]
  for (const one of [paid, mixed]) pay(main, paymentOf(main, one), { channel: 'balance' })
  callAs(owner, 'POST /api/live/preacquaint/cancel/:id', { id: 2 })
  // The mixed order holds two lines of 990 each and gets back 990 for its ticket alone.
  expect([paid, mixed].map(({ refunded }) => refunded)).toEqual([990, 990])
  expect(unpaid.state).toBe('cancelled')
  expect(refusalOf(() => order(ticket))).toBeDefined()
  expectBooksInOrder(main)
})
