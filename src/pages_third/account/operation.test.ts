/*
 * Binds an account while `bound` plays the shop's state on the server. The list answer is worked
 * out afresh at each request, so a change between opening the dialog and confirming it shows up as
 * soon as the page asks again.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { emit } from '@/platform/pages'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import Operation from './operation.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test.each([
  ['nobody', undefined, 1, '已绑定'],
  ['a colleague, to another account', 1, 0, '内容已更新，请核对后再操作'],
])('an account is bound unless the shop was bound meanwhile: by %s', async (_, boundId, sent, told) => {
  let bound: unknown
  const { services, sentTo, feedback } = freshServices({
    token: 'token',
    answers: {
      '/api/account/list': () => ({
        data: [
          { id: 1, merchantName: '晴川商贸', isSelected: bound === 1 },
          { id: 2, merchantName: '周明', isSelected: bound === 2 },
        ],
      }),
      '/api/bind/account'({ params }) {
        bound = params.id
        return {}
      },
    },
  })
  const { element, page } = mountComponent(Operation, services)
  emit(page, 'onShow')
  await pass()
  await tapText('周明')
  await tapText('绑定账户')
  // Set after the dialog has opened but before it is confirmed: `undefined` leaves the shop
  // unbound, 1 is the colleague's choice of the other account.
  bound = boundId
  await tapText('确认')
  expect(sentTo('/api/bind/account')).toHaveLength(sent)
  expect(vi.mocked(feedback.toast).mock.lastCall?.[0]).toBe(told)
  // Either way the page must show the real state: 周明 after its own binding, 晴川商贸 after the
  // colleague's, for which no request was sent.
  expect(element.textContent).toContain(`当前收款账户${boundId ? '晴川商贸' : '周明'}`)
})
