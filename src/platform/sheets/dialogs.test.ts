/*
 * Checks that customers, for whom nothing is simulated, are told that paying and mini programs
 * don't work here, and that no request is sent.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { freshServices } from '../../../tests/support/services'
import { playMiniProgram, playPayment } from './providers'

vi.mock(import('../release'), async (original) => ({ ...(await original()), hasStandIns: false }))

// Each row names how the call ends once the notice is closed: a payment must report "cancelled",
// never success.
test.for([
  ['Alipay', () => playPayment({ provider: 'alipay', orderInfo: 'notify_url=/dev/provider/7' }), 'cancelled'],
  ['a mini program', () => playMiniProgram('/pages/cart/apppay?obj={"order_id":12}'), undefined],
] as const)('customers pay nothing by %s, which no browser opens', async ([, pay, end]) => {
  freshServices()
  const fetch = vi.fn()
  vi.stubGlobal('fetch', fetch)
  onTestFinished(() => void vi.unstubAllGlobals())
  const ended = pay()
  // A layer that is still leaving may belong to the row before.
  const dialog = await vi.waitUntil(() => document.querySelector('.phone-layer:not(.leaving) .phone-modal'))
  expect(dialog.textContent).toBe('网页中无法使用此功能知道了')
  dialog.querySelector('button')?.click()
  expect(await ended).toBe(end)
  expect(fetch).not.toHaveBeenCalled()
})
