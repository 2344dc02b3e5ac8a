/*
 * Mounts the detail page of one application with prepared answers and taps 通过 to see whether the
 * acceptance goes out. The rows differ only in the user's `operate` permission and in whether the
 * application has an amount.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import ApplyDetail from './apply_detail.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test.each([
  ['may be accepted', 1, { amount: 5000 }, '确认已收到'],
  ['is not accepted by who may not move money', 0, { amount: 5000 }, '当前暂无账户操作权限'],
  ['waits for its amount', 1, {}, '--'],
] as const)('an application %s', async (_, operate, fields, told) => {
  const { services, sentTo } = freshServices({
    token: 'token',
    answers: {
      '/api/app/config/template': { data: { app: { purpose: 'dealer' } } },
      '/api/user/profile': { data: { info: { user_id: 1 }, permission: { operate } } },
      '/api/apply/audit/detail': { data: { applyId: 7, competence: true, ...fields } },
      '/api/apply/audit/reviewer/check': { data: '确认已收到' },
    },
  })
  mountComponent(ApplyDetail, services, { url: '/pages_third/account/apply_detail?id=7' })
  await pass()
  await tapText('通过')
  await pass()
  expect(document.body.textContent).toContain(told)
  // The expected count follows from the text: 确认已收到 belongs to the one row that may send the
  // check, while a missing permission or a missing amount must stop it before the request.
  expect(sentTo('/api/apply/audit/reviewer/check')).toHaveLength(told === '确认已收到' ? 1 : 0)
})
