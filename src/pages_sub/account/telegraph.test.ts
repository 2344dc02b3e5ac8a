/*
 * Mounts the telegraph page on fake timers, with a signing state from the faked server as the
 * starting point. The tests follow the reading time before signing, the search for a contract
 * whose creation gave no clear result, and the way on to a withdrawal.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { HttpFailure } from '@/platform/http'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { type Answers, freshServices } from '../../../tests/support/services'
import Telegraph from './telegraph.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/**
 * The result is a function that counts the requests whose path has the given ending, with pages
 * and feedback attached. Entries in more replace the default state answer.
 */
async function open(state: number, more: Answers, query = '') {
  const answers: Answers = { '/api/user/electric_sign/state': { data: { state } }, ...more }
  const { services, sent, pages, feedback } = freshServices({ token: 'token', answers })
  mountComponent(Telegraph, services, { url: `/pages_sub/account/telegraph${query}` })
  await pass()
  return Object.assign((end: string) => sent.filter(({ path }) => path.endsWith(end)).length, {
    pages,
    feedback,
  })
}

test('a contract is read for six seconds before it can be signed', async () => {
  const count = await open(5, { '/api/user/electric_sign/sign_contract': { data: { state: 7 } } })
  // At 5.5 seconds the button still asks for reading; one second later the six are over.
  await pass(5500)
  await tapText('请阅读合同')
  expect(count('sign_contract')).toBe(0)
  await pass(1000)
  await tapText('确认签署')
  expect(count('sign_contract')).toBe(1)
})

test.each([
  ['has timed out at a gateway', { code: 1, msg: '网络超时' }, 6, '没有收到生成结果'],
  ['got no answer', new HttpFailure('network'), 6, '没有收到生成结果'],
  ['is refused', { code: 1, msg: '合同模板未配置' }, 1, '合同模板未配置'],
])('a creation that %s is looked for, and its user told', async (_, answer, looks, told) => {
  const count = await open(4, { '/api/user/electric_sign/create_contract': answer })
  await tapText('生成合同')
  await pass(20_000)
  // The 1 is the look made on opening. An unclear result adds six more, a plain refusal one.
  expect(count('/state')).toBe(1 + looks)
  expect(count.feedback.toast.mock.lastCall?.[0]).toContain(told)
})

test.each([
  [7, '去提现', '/pages_four/member/withdraw_cash?shop=1'],
  [0, '去申请', '/pages_four/member/bind_card?t=10&shop=1'],
])("from the state %i, a shop's withdrawal stays the shop's", async (state, button, page) => {
  const { pages } = await open(state, {}, '?shop=1')
  await tapText(button)
  await pass()
  expect(vi.mocked(pages.redirectTo).mock.calls.flat()).toContain(page)
})
