/*
 * Shows the entry popup for a canned answer and checks the two traces that closing it leaves: the
 * reported tap and the opt-out sent to the server. `greet` mounts and shows it, then returns
 * readers for both, which are called after the taps.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { type Answer, freshServices } from '../../../tests/support/services'
import ActivityModal from './activityModal.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

async function greet(answer: Answer<'/api/user/popup'>) {
  const { services, sent } = freshServices({
    token: 'token',
    answers: { '/api/user/popup': answer, '/api/user/close_popup': {} },
  })
  Object.assign(services.store, { userInfo: { info: {} } })
  const $report = vi.fn()
  Object.assign(services, { $report, goPage: vi.fn() })
  mountComponent<{ show(): void }>(ActivityModal, services).exposed.show()
  await pass()
  return {
    records: () => $report.mock.calls.map(([, { et, s_val }]) => [et, s_val]),
    optOuts: () => sent.filter(({ path }) => path.endsWith('close_popup')).map(({ params }) => params),
  }
}

const tapMask = () => document.querySelector<HTMLElement>('.entry-popup')?.click()

it.each([
  ['关闭', 'close'],
  ['秒杀夜', 'photo'],
])('ignores the mask of an activity, and opts out once on %s', async (button, et) => {
  const { records, optOuts } = await greet({ data: { type: 'activity', popupId: 7, name: '秒杀夜' } })
  // Were the popup to close here, this tap would leave a record of its own and the buttons below
  // would be gone.
  tapMask()
  await tapText('不再提示')
  await tapText(button)
  expect(records()).toEqual([[et, '不再提示']])
  expect(optOuts()).toEqual([{ popup_id: 7 }])
})

it('joins the coupons of all activities, and closes on the mask', async () => {
  // Both activities hold the same two coupons, yet 2 + 2 = 4 are announced: they are joined
  // without dropping duplicates.
  const two = { couponList: [{ couponId: 1 }, { couponId: 2 }] }
  const { records, optOuts } = await greet({ data: { type: 'coupon', popupId: 8, activityList: [two, two] } })
  // Fake time doesn't load modules, so dynamic imports are awaited first, and `pass` then lets
  // their content appear.
  await vi.dynamicImportSettled()
  await pass()
  expect(document.body.textContent).toContain('4种优惠券已自动到卡券')
  tapMask()
  expect(records()).toEqual([['close', '']])
  expect(optOuts()).toEqual([])
})
