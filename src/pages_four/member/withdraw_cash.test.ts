import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import WithdrawCash from './withdraw_cash.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test.each([
  ['', undefined],
  ['?shop=1', 'shop'],
])('with the query "%s", every call is about the account %s', async (query, account) => {
  const { services, sent } = freshServices({
    token: 'token',
    answers: {
      '/api/bank/accountinfo/get': {
        data: { withdraw_type: 1, type: 0, is_cashout: 1, amt_withdraw: 5000, withdraw_amt_type: 1 },
      },
      '/api/bank/card/list/V2': { data: [{ id: 1, username: '林晓晴', bankCardNo: '1111' }] },
      '/api/bank/precashout': { data: {} },
      '/api/bank/cashout': {},
    },
  })
  mountComponent(WithdrawCash, services, { url: `/pages_four/member/withdraw_cash${query}` })
  await pass()
  for (const text of ['确认', '确定']) await tapText(text)
  expect(sent.map(({ path, params }) => [path, params.account_type ?? params.type])).toEqual([
    ['/api/bank/accountinfo/get', account],
    ['/api/bank/card/list/V2', undefined],
    ['/api/bank/precashout', account],
    ['/api/bank/cashout', account],
  ])
})
