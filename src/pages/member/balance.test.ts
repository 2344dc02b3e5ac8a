/*
 * Opens the balance page on a refused request and on a real zero, which must read differently: a
 * dash and 0.00.
 */
import { expect, test, vi } from 'vitest'
import { openInShop, textsOf } from '../../../tests/support/shopping'
import Balance from './balance.vue'

test.each([
  ['-', { code: -1, msg: '系统繁忙' }],
  ['0.00', { data: { amt_account: 0 } }],
])('the balance reads %s after the answer %j', async (shown, answer) => {
  const { sentTo } = openInShop(Balance, '/pages/member/balance?shop=1', {
    answers: {
      '/api/user/profile': { data: { info: { user_id: 1, phone: '13800138001' } } },
      '/api/shop/account/balance': answer,
    },
  })
  // Without this wait the text could be read before the balance has been asked for.
  await vi.waitUntil(() => sentTo('/api/shop/account/balance').length)
  await expect.poll(() => textsOf('.account b')).toEqual([shown])
})
