/*
 * Drives group and over-group orders through placing, paying and the passing of time, and checks
 * the team states, order states and refunds that follow. Each test opens a place of its own, so
 * what one does to a team is not seen by another. Placing an order only names a team or opens an
 * empty one; the buyer becomes a member when the payment is settled. The tests therefore place and
 * pay in a chosen order, since that decides who leads, who fills a team and who comes too late.
 */
import { expect, test } from 'vitest'
import { callAs } from '../testing'
import type { Place } from '../world'
import { flowsOf, userAccount } from './accounts'
import { DAY, HOUR } from './clock'
import { findTeam, teamOfOrder } from './groups'
import { type Order, paymentOf, placeOrder } from './orders'
import { pay, settlePart } from './payments'
import { expectBooksInOrder, openPlace, passTime } from './testing'

/**
 * An `ogId` of 0 counts as none, so placing the order opens a new team and writes its id back into
 * the notes.
 */
function order(place: Place, buyerId: number, ogId: number, kind: 'group' | 'over_group' = 'group') {
  const isGroup = kind === 'group'
  return placeOrder(place, {
    kind,
    buyerId,
    delivery: { way: 'none' },
    lines: [{ specId: isGroup ? 101_350 : 101_380, count: 1 }],
    notes: isGroup ? { group: { groupId: 1135, ogId } } : { overGroup: { marketId: 1138, ogId } },
  })
}

function paid(place: Place, placed: Order) {
  const payment = paymentOf(place, placed)
  const part = pay(place, payment, { channel: 'wxpay' })
  // A wxpay part waits for its outcome; settling it as paid is what gives the buyer a place in the
  // team.
  if (part) settlePart(place, payment, part, 'paid')
  return placed
}

const listed = (place: Place) =>
  callAs({ ...place, userId: 0 }, 'GET /api/group_buying/opening_list', { goodsId: 10_135, marketId: 1135 })

test('a team is listed once its leader has paid, and its last member sends all orders on', () => {
  const place = openPlace()
  const leader = order(place, 1001, 0)
  const og_id = teamOfOrder(place, leader)?.id ?? 0
  // The team already exists here but has no members, and `openTeams` leaves such teams out.
  expect(listed(place)).not.toContainEqual(expect.objectContaining({ og_id }))
  paid(place, leader)
  expect(listed(place)).toContainEqual(expect.objectContaining({ og_id, n_remain: 2, nike_name: '林晓晴' }))
  expect(() => order(place, 1001, og_id)).toThrow(expect.objectContaining({ msg: '您已参加该团' }))

  const second = paid(place, order(place, 1004, og_id))
  // Two of three places are taken; the third payment brings `placesLeft` to 0, and `formTeam` then
  // confirms the three orders together.
  expect(leader.state).toBe('waiting')
  const third = paid(place, order(place, 1008, og_id))
  expect([leader.state, second.state, third.state]).toEqual(['toShip', 'toShip', 'toShip'])
  expect(() => order(place, 1005, og_id)).toThrow(expect.objectContaining({ msg: '该团已满员' }))
})

test('who pays for a place that has gone leads a new team, and is refunded when that runs out', () => {
  const place = openPlace()
  // Placing holds no place, so this order passes while one is still free. 1001 then pays first and
  // fills the team, and the later payment opens a new one.
  const late = order(place, 1004, 11_351)
  paid(place, order(place, 1001, 11_351))
  paid(place, late)
  expect(findTeam(place, 11_351).members).toHaveLength(3)
  expect(teamOfOrder(place, late)?.members).toHaveLength(1)

  passTime(place, DAY + HOUR)
  // The group order has no over-group note, so `joinAgain` answers false and the order is
  // cancelled as failed.
  expect(teamOfOrder(place, late)?.state).toBe('expired')
  expect(late).toMatchObject({ state: 'failed', refunded: late.total })
  expectBooksInOrder(place)
})

test('a full over-group refunds those who are not drawn', () => {
  const place = openPlace()
  // `formTeam` draws the even indexes. 1001 lands on an odd one and 1004, who fills the team, on
  // the next.
  const lost = paid(place, order(place, 1001, 11_382, 'over_group'))
  const won = paid(place, order(place, 1004, 11_382, 'over_group'))
  expect(lost).toMatchObject({ state: 'failed', refunded: lost.total, notes: { wasNotDrawn: true } })
  expect(won).toMatchObject({ state: 'waiting', refunded: 0, notes: { resale: { isOffered: false } } })
  // The wxpay payment left no entry in the buyer's account, so the refund is the one flow found
  // for this order.
  const back = flowsOf(place, userAccount(1001)).filter(({ orderId }) => orderId === lost.id)
  expect(back).toMatchObject([{ change: lost.total }])
  expectBooksInOrder(place)
})

test('who goes on trying sees the team in which the money now is', () => {
  const place = openPlace()
  const lost = order(place, 1001, 11_382, 'over_group')
  // `joinAgain` stops at exactly 0, so a negative count never runs out: -2 becomes -3 and the
  // order leads a new team.
  Object.assign(lost.notes.overGroup ?? {}, { joinsLeft: -2 })
  paid(place, lost)
  paid(place, order(place, 1004, 11_382, 'over_group'))
  const asked = { marketId: 1138, groupId: 11_382 }
  const left = (more: { auto?: 1 }) =>
    callAs({ ...place, userId: 1001 }, 'GET /api/over_group/info', { ...asked, ...more })?.group
  // Without `auto` the answer is the full team that was asked for; with it, the new team that is
  // still forming.
  expect([left({}), left({ auto: 1 })]).toMatchObject([{ state: 1 }, { state: 0 }])
})
