/*
 * Checks how the picked outcome and the server's answer together decide a payment. The dialog is
 * mocked to pick "paid", and a stubbed fetch records the addresses it is called with.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { playMiniProgram, playPayment } from './providers'

vi.mock('./dialogs', () => ({ chooseOutcome: async () => 'paid' }))

function answerWith(ok: boolean) {
  const fetch = vi.fn(async (_page: string) => ({ ok }))
  vi.stubGlobal('fetch', fetch)
  return () => fetch.mock.calls.map(([page]) => page)
}

afterEach(() => vi.unstubAllGlobals())

// "paid" stands only if the server answers ok. The last address has a host, so it misses the
// pattern, is not fetched and ends as "failed".
test.for([
  ['/dev/provider/7', true, 'paid', 1],
  ['/dev/provider/7', false, 'failed', 1],
  ['https://pay.example/dev/provider/7', true, 'failed', 0],
] as const)('a payment that names %s, taken there: %s, ends as %s', async ([page, ok, outcome, calls]) => {
  const told = answerWith(ok)
  const orderInfo = String(new URLSearchParams({ notify_url: page }))
  expect(await playPayment({ provider: 'alipay', orderInfo })).toBe(outcome)
  expect(told()).toHaveLength(calls)
})

test('the mini program pays the order that it is opened for', async () => {
  const told = answerWith(true)
  await playMiniProgram('/pages/index')
  await playMiniProgram(
    `/pages/cart/apppay?obj=${encodeURIComponent('{"order_id":12,"goods_name":"a?b&c"}')}`,
  )
  // The first path has no "obj" and tells the server nothing. In the second, the encoding keeps
  // the "?" and "&" of the name from cutting the record short.
  expect(told()).toEqual(['/dev/provider/order/12'])
})
