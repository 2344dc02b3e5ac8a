/*
 * Mounts the detail pages of an application and of an invited consumer against canned answers. It
 * checks which buttons are offered, what the dialog asks before an applicant is passed, and what
 * is sent in the end. Timers are faked, so the tests await `pass` after mounting and tapping
 * before they look at the page.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import AuditDetail from './audit_detail.vue'
import ConsumerDetail from './invite_consumer_detail.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/**
 * Labels are joined by commas in page order, so "拒绝,通过" stands for two buttons and an empty string
 * for none.
 */
const buttons = (element: Element) =>
  [...element.querySelectorAll('.bottom-bar button')].map(({ textContent }) => textContent?.trim()).join()

/**
 * The cases below change one or two things in this application. As it stands it can be paid for:
 * its state is 0, its threshold is above zero and it has no auditors.
 */
const opened = { apply_id: 7, type: 1, state: 0, condition: { threshold_goods: 5 } }
const auditors = [{ name: '周导师', state: 1 }]

test.each([
  ['open', opened, '去支付'],
  ['open', { ...opened, state: 1 }, ''],
  ['open', { ...opened, condition: { threshold_goods: 0 } }, ''],
  ['open', { ...opened, auditors }, ''],
  ['to_handle', { ...opened, auditors, me: null }, '拒绝,通过'],
  ['handled', { ...opened, auditors }, ''],
])('of those of "%s", %j offers "%s"', async (whose, data, offered) => {
  const { services } = freshServices({ token: 'token', answers: { '/api/agent/apply_detail': { data } } })
  const url = `/pages_sub/agent/audit_detail?id=7&whose=${whose}`
  const { element } = mountComponent(AuditDetail, services, { url })
  await pass()
  expect(buttons(element)).toBe(offered)
})

// The right to operate the account matters only when passing moves money: in the last row it is 0
// too, yet the plain question is asked.
test.each([
  [true, 0, '当前暂无账户操作权限'],
  [true, 1, '通过后将自动从账户划扣给下级'],
  [false, 0, '是否确认通过该成员的审核？'],
])(
  'with a transfer %j and the right %j, who passes an applicant reads "%s"',
  async (auto_acct_transfer, operate, told) => {
    const { services } = freshServices({
      token: 'token',
      answers: {
        '/api/app/config/template': { data: { app: { purpose: 'dealer' } } },
        '/api/user/profile': { data: { info: { user_id: 1 }, permission: { operate } } },
        '/api/agent/apply_detail': { data: { ...opened, auditors, me: { auto_acct_transfer } } },
      },
    })
    // Loaded before mounting, so that the store already knows the company's purpose when the page
    // is set up.
    await services.store.getHomeConfig()
    mountComponent(AuditDetail, services, { url: '/pages_sub/agent/audit_detail?id=7' })
    await pass()
    await tapText('通过')
    await pass()
    expect(document.body.textContent).toContain(told)
  },
)

// The warning takes three things together: an application of type 1, a condition with a threshold,
// and no app to pay with. Each later row takes one of them away.
test.each([
  ['joins by a first purchase', opened, false, true],
  ['rises by one', { ...opened, type: 2 }, false, false],
  ['joins without one', { ...opened, condition: null }, false, false],
  ['can pay for it', opened, true, false],
])('who passes an applicant who %s learns whether they can pay', async (_, data, hasApp, isWarned) => {
  const { services, device } = freshServices({
    token: 'token',
    answers: { '/api/agent/apply_detail': { data: { ...data, auditors } } },
  })
  device.hasApp.mockReturnValue(hasApp)
  mountComponent(AuditDetail, services, { url: '/pages_sub/agent/audit_detail?id=7' })
  await pass()
  await tapText('通过')
  await pass()
  const told = document.querySelector('.modal-text')?.textContent
  // The plain question is there in every row; the warning is added to it and doesn't replace it.
  expect(told).toContain('是否确认通过该成员的审核？')
  expect(told?.includes('如尚未进货，请拒绝申请')).toBe(isWarned)
})

test('a consumer whose detail tells no state is confirmed once', async () => {
  const { services, sentTo } = freshServices({
    token: 'token',
    answers: {
      '/api/invite/consumer/apply_detail': { data: { userId: 3, orderId: 9, nickname: '小满' } },
      '/api/invite/consumer/apply_review': {},
    },
  })
  const url = '/pages_sub/agent/invite_consumer_detail?uid=3&oid=9'
  const { element } = mountComponent(ConsumerDetail, services, { url })
  await pass()
  await tapText('通过')
  await tapText('确认')
  await pass()
  // Matching against an array of one also checks its length, so a second request would fail here.
  expect(sentTo('/api/invite/consumer/apply_review')).toMatchObject([{ state: 1 }])
  // The canned detail still has no state after the review, so the page has to show the outcome
  // from what it has just done.
  expect([buttons(element), element.textContent]).toEqual(['', expect.stringContaining('已通过')])
})
