import { expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { mountSetup } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import { usePaymentUnderWay } from './underWay'

it('tells its page how a payment ended, also when others have asked, as soon as the page is in sight', async () => {
  const { services } = freshServices({
    token: 't',
    answers: { '/api/order/pay/state': { data: { pay_state: 3 } } },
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
  expect(ended.mock.calls).toEqual([['paid']])
})
