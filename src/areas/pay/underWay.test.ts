/*
 * Checks which ends of payments `usePaymentUnderWay` passes on to its page. Each test begins two
 * payments in fresh services, mounts the composable for one or both subjects, and lets the faked
 * order answers decide how the asking turns out.
 */
import { expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { mountSetup } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import { ASK_AGAIN_MS, usePaymentUnderWay } from './underWay'

it('tells its page how a payment ended, also when others have asked, as soon as the page is in sight', async () => {
  const { services } = freshServices({
    token: 't',
    answers: { '/api/order/pay/state': {}, '/api/order/detail': { data: { pay_state: 3 } } },
  })
  const { payments } = services
  for (const order of [7, 8]) payments.begin({ subject: `order:${order}`, name: { order } })
  const ended = vi.fn()
  const { page } = mountSetup(services, () => usePaymentUnderWay(() => 'order:7', ended))
  page.state.shown = false
  await payments.askAll()
  await nextTick()
  expect(ended).not.toHaveBeenCalled()
  page.state.shown = true
  await nextTick()
  // Order 8 has ended as well, but the page named only `order:7`, so a single call arrives.
  expect(ended.mock.calls.map(([state]) => state)).toEqual(['paid'])
})

it('asks after each of several, as a later one may end first', async () => {
  vi.useFakeTimers()
  const { services } = freshServices({
    token: 't',
    answers: {
      '/api/order/pay/state': {},
      '/api/order/detail': ({ params }) => ({ data: { pay_state: params.order_id === '7' ? 2 : 3 } }),
    },
  })
  const orders = [7, 8].map((order) => ({ subject: `order:${order}`, name: { order } }))
  for (const payment of orders) services.payments.begin(payment)
  const ended = vi.fn()
  mountSetup(services, () => usePaymentUnderWay(() => orders.map(({ subject }) => subject), ended))
  // One interval asks after both: order 7 answers 2 and stays open, order 8 answers 3 and ends.
  // Asking only after the first would leave 8 unnoticed.
  await vi.advanceTimersByTimeAsync(ASK_AGAIN_MS)
  expect(ended.mock.calls.map(([state]) => state)).toEqual(['paid'])
  expect(orders.map(({ subject }) => !!services.payments.find(subject))).toEqual([true, false])
  vi.useRealTimers()
})
