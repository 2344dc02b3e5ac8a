import { expect } from 'vitest'
import { Refusal } from '../endpoint'
import { tenants } from '../tenants'
import { createWorld, type Place } from '../world'
import { allAccounts, ESCROW, flowsOf, readAccount } from './accounts'
import { sum } from './amounts'
import { catchUp } from './opening'
import { orders } from './orders'
import { type Payment, type PaymentPart, paidParts, payments, waitingPart } from './payments'

/** A company in a world of its own, for a test. */
export function openPlace(company = 'mall'): Place {
  const tenant = tenants.find(({ code }) => code === `velmora-${company}`)
  if (!tenant) throw new Error(`No company ${company}`)
  const place = { world: createWorld(), tenant }
  catchUp(place)
  return place
}

export function passTime(place: Place, ms: number) {
  place.world.clockShift += ms
  catchUp(place)
}

/** The newest attempt at paying that still waits, as `settlePart` and `delayNotice` take it. */
export function lastAttempt(place: Place): [Payment, PaymentPart] {
  const payment = payments(place).findLast(waitingPart)
  const part = payment && waitingPart(payment)
  if (!payment || !part) throw new Error('No payment waits')
  return [payment, part]
}

/** No fen has appeared or gone, and the escrow holds just what was paid and has not gone on or back. */
export function expectBooksInOrder(place: Place) {
  const available = (key = ESCROW) => readAccount(place, key).available
  const accounts = allAccounts(place)
  for (const key of accounts) expect(sum(flowsOf(place, key), ({ change }) => change)).toBe(available(key))
  expect(sum(accounts, available)).toBe(0)

  const inEscrow = payments(place).map((payment) => {
    const paid = sum(paidParts(payment), ({ amount, refunded }) => amount - refunded)
    if (payment.state !== 'paid') return paid
    const own = orders(place).filter(({ paymentId }) => paymentId === payment.id)
    return sum(own, ({ state, total, refunded }) => (state === 'completed' ? 0 : total - refunded))
  })
  expect(available()).toBe(sum(inEscrow, (amount) => amount))
}

/** For `toThrow`: the refusal with this message. */
export const refusal = (msg: string) => expect.objectContaining({ msg })

/** The message with which something is refused, if it is. */
export function refusalOf(act: () => unknown): string | undefined {
  try {
    act()
  } catch (error) {
    if (error instanceof Refusal) return error.msg
    throw error
  }
}
