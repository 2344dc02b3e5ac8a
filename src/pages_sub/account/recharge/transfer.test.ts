import { expect, test } from 'vitest'
import { freshServices } from '../../../../tests/support/services'
import type { AccountAction } from './actions'
import { sendTransfer } from './transfer'

test.each([
  ['/api/bank/transfer', undefined],
  ['/api/policy/bank/transfer', 3],
])('%s never moves the money of a user who has logged in meanwhile', async (path, policyId) => {
  const answers = {
    [path]: () => {
      services.token.set('new')
      return { code: -23 }
    },
  }
  const { services, sent } = freshServices({ token: 'old', answers })
  const transfer = { type: 0, amount: 100, policyId, toUserId: 7, payPassword: 'digest' }
  const sending = sendTransfer(services.$ajax, { rule: 'transfer' } as AccountAction, transfer).promise()
  await expect(sending).rejects.toMatchObject({ msg: '登录已更新，请重试' })
  expect(sent.map(({ headers }) => headers['X-User-Token'])).toEqual(['old'])
})
