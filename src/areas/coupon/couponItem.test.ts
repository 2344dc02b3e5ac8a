/*
 * Mounts a coupon row against prepared server answers and clicks it as a user would. The cases
 * cover taking a coupon, being refused one, and choosing one for an order; they look at the
 * button, the toasts, the requests and the emitted events.
 */
import { expect, it, vi } from 'vitest'
import type { Coupon } from '@/common/api/coupon'
import { mountComponent } from '../../../tests/support/mount'
import { type FreshOptions, freshServices } from '../../../tests/support/services'
import CouponItem from './couponItem.vue'

const profile = { info: { user_id: 1, phone: '13800138001', invitor_user_id: 2, vip_auth: 1 } }

/**
 * A test's own answers are merged over the profile, so naming one path does not lose the other.
 * `button` queries afresh at each call and so finds the element as it is after a redraw.
 */
function showCoupon(item: Coupon, type: string, options: FreshOptions = {}) {
  const { services, feedback, sent } = freshServices({
    token: 'signed-in',
    ...options,
    answers: { '/api/user/profile': { data: profile }, ...options.answers },
  })
  const onChoose = vi.fn()
  const onOnGetCoupon = vi.fn()
  const props = { item, type, onChoose, onOnGetCoupon }
  const { element } = mountComponent(CouponItem, services, { props })
  const button = () => element.querySelector<HTMLButtonElement>('.coupon-button')
  return { element, button, feedback, sent, onChoose, onOnGetCoupon }
}

it('takes the coupon and shows what is left to do, without touching the list', async () => {
  const item = { coupon_id: 7, state: 9, can_take: true }
  const { button, feedback, sent, onOnGetCoupon } = showCoupon(item, 'getcenter', {
    answers: { '/api/coupon/take': { data: { coupon_id: 7, state: 10, can_take: false } } },
  })
  button()?.click()
  // Checked right after the click, without waiting: the event goes out before the answer is in.
  expect(onOnGetCoupon).toHaveBeenCalledWith(expect.objectContaining({ action: 'click', i_val: 7 }))
  await vi.waitFor(() => expect(button()?.textContent?.trim()).toBe('已领取'))
  // The numeric id 7 is sent as the string "7".
  expect(sent.find(({ path }) => path === '/api/coupon/take')?.params).toEqual({ couponId: '7' })
  expect(feedback.toast).toHaveBeenCalledWith('领取成功', { icon: 'success' })
  // The row shows the new state by itself; the object that the list passed in still holds state 9.
  expect(item.state).toBe(9)
})

it('keeps the offer when the server refuses', async () => {
  const { button, feedback } = showCoupon({ coupon_id: 7, state: 9 }, 'getcenter', {
    answers: { '/api/coupon/take': { code: 1, msg: '已达到领取上限' } },
  })
  button()?.click()
  await vi.waitFor(() => expect(feedback.toast).toHaveBeenCalledWith('已达到领取上限'))
  expect(button()?.textContent).toContain('立即领取')
})

// The click lands on the foot of the row in both cases, and an unavailable coupon must emit
// nothing.
it.each([true, false])('is chosen only when it fits the order: %s', (available) => {
  const item = { coupon_id: 7, state: 0, available, remark: '每笔限用1张' }
  const { element, onChoose } = showCoupon(item, 'choose')
  element.querySelector<HTMLElement>('.coupon-foot')?.click()
  expect(onChoose.mock.calls).toEqual(available ? [[item]] : [])
})
