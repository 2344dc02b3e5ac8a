/*
 * Takes a crowd funding past its end twice, with its target met exactly and missed by one fen, to
 * see what becomes of an order paid in full and one that only helped.
 */
import { expect, test } from 'vitest'
import { findActivity } from './activities'
import { DAY } from './clock'
import { crowdProgress } from './crowds'
import { paymentOf, placeOrder } from './orders'
import { pay, settlePart } from './payments'
import { expectBooksInOrder, openPlace, passTime } from './testing'

test.each([
  ['just reached', 0, ['toShip', 'failed']],
  ['just missed', 1, ['failed', 'failed']],
])('at the end of a crowd funding that has %s its target, nobody waits any longer', (_, missing, states) => {
  const place = openPlace()
  const crowd = findActivity(place, 'crowd', 1141)
  const support = (supportType: 'all' | 'part') => {
    const order = placeOrder(place, {
      kind: 'crowd',
      buyerId: 1001,
      delivery: { way: 'express' },
      lines: [{ specId: 101_410, count: 1, price: supportType === 'part' ? 100 : undefined }],
      notes: { crowd: { id: crowd.id, supportType } },
    })
    const payment = paymentOf(place, order)
    const part = pay(place, payment, { channel: 'wxpay' })
    if (part) settlePart(place, payment, part, 'paid')
    return order
  }
  const supports = [support('all'), support('part')]
  // Set only after both payments, because the raised sum counts them: with 0 missing the target
  // equals that sum, which is enough, and with 1 it stays just out of reach.
  Object.assign(crowd, { target: crowdProgress(place, crowd).raised + missing })
  const stateOfEach = () => supports.map(({ state }) => state)
  expect(stateOfEach()).toEqual(['waiting', 'waiting'])
  passTime(place, 30 * DAY)
  // Failed orders still count as raised, so paying them back doesn't change this result.
  expect(crowdProgress(place, crowd).isReached).toBe(!missing)
  expect(stateOfEach()).toEqual(states)
  expect(supports.map(({ refunded, total }) => refunded === total)).toEqual(
    states.map((state) => state === 'failed'),
  )
  expectBooksInOrder(place)
})
