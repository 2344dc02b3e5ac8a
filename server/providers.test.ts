// @vitest-environment node
import { expect, test } from 'vitest'
import type { Channel } from '@/common/api/pay'
import { orders, paymentOf, placeOrder } from './model/orders'
import { askProvider, type PaymentPart, pay, unpaidRest } from './model/payments'
import { expectBooksInOrder, openPlace, passTime } from './model/testing'
import { checkPayPassword } from './passwords'
import { answerProvider, findSigning, providerPage, signingPage } from './providers'
import type { Place } from './world'

/**
 * Without an outcome no form is passed, so the page is only looked at. With one, the form is
 * posted as its button would send it, together with the texted code.
 */
const visit = ({ world }: Place, page: string, outcome?: string, code = '') =>
  answerProvider(
    world,
    new URL(page, 'http://server'),
    outcome ? new URLSearchParams({ outcome, code }) : undefined,
  )

/**
 * Places an order in a fresh place and leaves its payment waiting at the provider. The page's
 * address carries the id of the part, not that of the order.
 */
function startPaying(channel: Channel) {
  const place = openPlace('agent')
  const lines = [{ specId: 300_000, count: 1 }]
  const order = placeOrder(place, { buyerId: 3001, lines, delivery: { way: 'none' } })
  const part = pay(place, paymentOf(place, order), { channel }) as PaymentPart
  return { place, order, part, page: providerPage(part) }
}

test.for([
  ['paid', 'toShip'],
  ['failed', 'unpaid'],
  ['cancelled', 'unpaid'],
])("a provider's page ends a payment once: %s", ([outcome, state]) => {
  const { place, order, part, page } = startPaying('alipayH5')
  expect(visit(place, page).content).toContain('¥22.00')
  // Every object inherits `constructor`, so a plain lookup would take it for a choice. Only the
  // errand's own choices count, and the part still waits after this refusal.
  expect(visit(place, page, 'constructor').status).toBe(400)
  expect(visit(place, page, outcome).status).toBe(200)
  // A part that has ended is no longer listed as an errand, so the page is gone before the outcome
  // is even looked at.
  expect(visit(place, page, 'paid').status).toBe(404)
  expect([part.state, order.state]).toEqual([outcome, state])
})

test('a late notice waits at the provider, and the server learns of the payment before only by asking', () => {
  const { place, order, page } = startPaying('wxpay')
  const ask = () => askProvider(place, paymentOf(place, order)).state
  // This also changes the choices of the page: `onRequest` and `arrives` are taken only once a
  // notice is held back.
  visit(place, page, 'late')
  expect([ask(), order.state]).toEqual(['open', 'unpaid'])
  visit(place, page, 'onRequest')
  // This must be checked before the next `ask()`, because asking is what brings the payment into
  // the order.
  expect(order.state).toBe('unpaid')
  expect([ask(), order.state]).toEqual(['paid', 'toShip'])

  const notified = startPaying('alipay')
  for (const outcome of ['late', 'arrives']) visit(notified.place, notified.page, outcome)
  expect(notified.order.state).toBe('toShip')
})

test("the mini program pays by the order's id, and nobody pays what has expired or waits for staff", () => {
  const mini = startPaying('wxpay')
  visit(mini.place, `/dev/provider/order/${mini.order.id}`, 'paid')
  expect(mini.order.state).toBe('toShip')
  const late = startPaying('wxpay')
  // Only the clock is moved, by an hour. It is left to the visit to catch up with it before it
  // looks for the errand.
  late.place.world.clockShift += 3_600_000
  expect(visit(late.place, late.page, 'paid').status).toBe(404)
  // This channel isn't ended by the payer, so its part never becomes an errand and its page is not
  // found, though the payment is still open.
  const offline = startPaying('offline')
  passTime(offline.place, 1000)
  expect(visit(offline.place, offline.page, 'paid').status).toBe(404)
})

test('of the orders of one checkout, the mini program pays the one for which it is opened', () => {
  const place = openPlace('commission')
  const lines = [{ specId: 401_600, count: 1 }]
  const draft = { buyerId: 4001, lines, delivery: { way: 'none' } } as const
  // Two drafts in one call give two orders that share one payment.
  const order = placeOrder(place, draft, draft)
  const other = orders(place).at(-1) ?? order
  pay(place, paymentOf(place, order), { channel: 'balance', amount: 1000 }, { channel: 'wxpay' })
  visit(place, `/dev/provider/order/${order.id}`, 'paid')
  expect([order.state, other.state]).toEqual(['toShip', 'unpaid'])
  // Paying one order alone splits the payment. The 1000 from the balance were meant for both equal
  // orders, so 500 stay with the other one.
  expect(unpaidRest(paymentOf(place, other))).toBe(other.total - 500)
  expectBooksInOrder(place)
})

test('a contract that was declined can be signed on a new page', () => {
  const place = openPlace()
  // Asking again gives the same page while the contract waits. After it was declined a new signing
  // with a new id is made, and `findSigning` finds that newest one.
  const ask = () => signingPage(place, 1001, '服务协议')
  visit(place, ask(), 'declined')
  expect(findSigning(place, 1001, '服务协议')?.state).toBe('declined')
  visit(place, ask(), 'signed')
  expect(findSigning(place, 1001, '服务协议')?.state).toBe('signed')
})

test('a contract whose code was texted is signed with that code only', () => {
  const place = openPlace()
  const page = signingPage(place, 1001, '服务协议', '13800138001')
  // The code in the address is reduced to its digits before it is written into the input, so the
  // quote and the tag behind it don't reach the page.
  expect(visit(place, `${page}?code=888888"><b>`).content).toContain('value="888888" ')
  // The codes are tried in this order on one page. A wrong code is refused before the state
  // changes, so the contract still waits when the right one comes.
  expect(['', '000000', '888888'].map((code) => visit(place, page, 'signed', code).status)).toEqual([
    409, 409, 200,
  ])
})

test('the pay password must be set, given and right', () => {
  // Gives back a function, since `expect` must make the call itself to catch what it throws.
  const check = (userId: number, digest?: string) => () =>
    checkPayPassword({ ...openPlace(), userId }, digest)
  expect(check(1001, 'e10adc3949ba59abbe56e057f20f883e')).not.toThrow()
  for (const refused of [check(1001, '123456'), check(1001), check(1008)]) expect(refused).toThrow()
})
