/*
 * Tests money transfers against faked services: what happens when the login changes during the
 * request, when the page is left during the balance lookup, and when no answer comes. The first
 * test calls sendTransfer directly. The others run useTransfer inside a mounted setup, through
 * useAction, since the cancelling and the send-once guard work through its steps.
 */
import { expect, test, vi } from 'vitest'
import { useAction } from '@/components/action/action'
import { HttpFailure } from '@/platform/http'
import { mountSetup } from '../../../../tests/support/mount'
import { freshServices } from '../../../../tests/support/services'
import type { AccountAction } from './actions'
import { sendTransfer, useTransfer } from './transfer'

test.each([
  ['/api/bank/transfer', undefined],
  ['/api/policy/bank/transfer', 3],
])('%s never moves the money of a user who has logged in meanwhile', async (path, policyId) => {
  const answers = {
    [path]: () => {
      // The token changes before the answer arrives. A resend would show as a second entry, 'new',
      // in the list of sent headers.
      services.token.set('new')
      return { code: -23 }
    },
  }
  const { services, sent } = freshServices({ token: 'old', answers })
  const transfer = { type: 0, amount: 100, policyId, toUserId: 7, payPassword: 'digest' }
  const sending = sendTransfer(services.$ajax, { rule: 'transfer' } as AccountAction, transfer).promise()
  await expect(sending).rejects.toMatchObject({ msg: '登录状态已变化，请重新操作' })
  expect(sent.map(({ headers }) => headers['X-User-Token'])).toEqual(['old'])
})

test("whoever goes back while a member's balance is looked up moves no money, and is asked for no password", async () => {
  // Holds the resolver of the pending balance request, so the test can answer after the page has
  // gone.
  let tellBalance = (_: object) => {}
  const { services, sentTo } = freshServices({
    token: 'token',
    answers: {
      '/api/bank/account_info': () => new Promise((resolve) => (tellBalance = resolve)),
    },
  })
  const askPassword = vi.fn(async () => 'digest')
  const { made: move, unmount } = mountSetup(services, () => {
    const send = useTransfer({ rule: 'rechargeToSub', name: '上账' } as AccountAction, 7, () => {})
    return useAction((steps) => send(steps, { type: 3, amount: 500, toUserId: 7 }, askPassword))
  })
  const moving = move()
  // Leaving before the lookup is out would not test an answer that comes too late.
  await vi.waitUntil(() => sentTo('/api/bank/account_info').length)
  unmount()
  tellBalance({ data: { amtTotal: 0 } })
  expect([await moving, askPassword.mock.calls]).toEqual([false, []])
})

// The last column is where the user is sent to look: the member's account for a credit or strike,
// the user's own flows for a transfer.
test.each([
  ['rechargeToSub', 3, '/api/policy/bank/recharge_to_sub', '/pages_sub/account/index?name=policy&uid=7'],
  ['rechargeToSub', undefined, '/api/policy/bank/recharge_to_sub', '/pages_sub/account/index?type=3&uid=7'],
  [
    'strikeABalanceSub',
    undefined,
    '/api/policy/bank/strike_a_balance_sub',
    '/pages_sub/account/index?type=3&uid=7',
  ],
  ['transfer', 3, '/api/policy/bank/transfer', '/pages_sub/account/flow_detail?type=3&policy_id=3'],
] as const)(
  '%s in the pool %s without an answer is sent again only after a look at the account that it moves',
  async (rule, policyId, path, page) => {
    // Only the transfer fails. The lookups give 120000 fen, hence ¥1200 in the note, while 500 fen
    // read as ¥5. A transfer of the user's own asks for no balance.
    const answers = {
      [path]: new HttpFailure('timeout'),
      '/api/bank/account_info': { data: { type: 3, amtTotal: 120_000 } },
      '/api/policy/bank/account_info': { data: { type: 10, amtTotal: 120_000 } },
    }
    const { services, sentTo, feedback, pages } = freshServices({ token: 'token', answers })
    const { made: move } = mountSetup(services, () => {
      const send = useTransfer({ rule, name: '上账' } as AccountAction, 7, () => {})
      return useAction((steps) =>
        send(steps, { type: 3, amount: 500, policyId, toUserId: 7 }, async () => 'digest'),
      )
    })
    feedback.modal.mockResolvedValue(false)
    await move()
    expect(feedback.modal.mock.lastCall?.[0].content).toContain(
      rule === 'transfer' ? '没有收到“上账 ¥5”的结果' : '没有收到“上账 ¥5，此前余额 ¥1200”的结果',
    )
    await move()
    // Two moves have made one request and opened the page once. Only the third, with the modal
    // confirmed, sends again.
    expect([sentTo(path).length, pages.navigateTo.mock.calls]).toEqual([1, [[page]]])
    feedback.modal.mockResolvedValueOnce(true)
    await move()
    expect(sentTo(path)).toHaveLength(2)
  },
)
