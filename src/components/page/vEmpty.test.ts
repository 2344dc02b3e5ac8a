/*
 * Mounts the empty state against fresh services whose store names one picture, for `order`, and
 * checks the button and the image that get rendered.
 */
import { expect, it } from 'vitest'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import VEmpty from './vEmpty.vue'

function openEmpty(props: Record<string, unknown>) {
  const phone = freshServices({ config: { isOnline: true } })
  phone.services.store.homeConfig = { mine: { defaultIcon: { order: '/tenant/order.png' } } }
  const { element } = mountComponent(VEmpty, phone.services, { props })
  return {
    ...phone,
    element,
    labels: [...element.querySelectorAll('button')].map((button) => button.textContent?.trim()),
  }
}

it('leads a visitor to the login, whatever button the page gave', () => {
  // The page's own label gives way: one button is left, and it opens the login with `back=1`.
  const { element, labels, pages } = openEmpty({ msg: '请先登录', btn: '重新加载' })
  expect(labels).toEqual(['登录'])
  element.querySelector('button')?.click()
  expect(pages.navigateTo).toHaveBeenCalledWith('/pages/login/index?back=1')
})

it("draws the tenant's own picture for the kinds that it names", () => {
  expect(openEmpty({ type: 'order' }).element.querySelector('img')?.getAttribute('src')).toBe(
    '/tenant/order.png',
  )
  // The configuration holds no entry for `coupon`, so no image element may appear at all.
  expect(openEmpty({ type: 'coupon' }).element.querySelector('img')).toBeNull()
})
