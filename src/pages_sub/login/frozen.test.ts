/*
 * Follows a blocked shop and a blocked user to the notice page and out again. In both tests the
 * server's answer decides where the relaunch leads: to the notice while the state is 2, and on to
 * the shop or the index page after that.
 */
import { expect, it, vi } from 'vitest'
import { emit } from '@/platform/pages'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import Frozen from './frozen.vue'

/**
 * Shop 8 belongs to the company whose shop is 3; that number becomes `sid` in the notice.
 */
const blocked = { shop_id: 8, user_id: 5, user_state: 2, company: { shop_id: 3 } }

it('leads from a blocked shop to the head shop', async () => {
  const { services, pages } = freshServices({
    answers: {
      '/api/shop/info': ({ params }) => ({
        data: { shop: params.shop_id === '3' ? { shop_id: 3 } : blocked },
      }),
    },
  })
  services.store.homeConfig = { app: { purpose: 'agent' } }
  // A rejection is let pass here, since only the relaunch it comes with is checked.
  await services.store.getShop().catch(() => {})
  const notice = '/pages_sub/login/frozen?type=freeze&isShop=1&sid=3'
  expect(pages.reLaunch).toHaveBeenCalledExactlyOnceWith(notice)
  const { element } = mountComponent(Frozen, services, { url: notice })
  await vi.waitFor(() => expect(element.textContent).toContain('您查看的店铺暂时被冻结'))
  element.querySelector('button')?.click()
  await vi.waitFor(() => expect(pages.reLaunch).toHaveBeenLastCalledWith('/pages/index?name=home&shop_id=3'))
  expect(services.store.shop?.shop_id).toBe(3)
})

it('lets a user in again once the server does', async () => {
  // The answer reads this at each request, so setting it to 1 later lets the next refresh succeed.
  let user_state = 2
  const { services, pages } = freshServices({
    token: 'mine',
    answers: { '/api/user/profile': () => ({ data: { info: { user_id: 1, user_state } } }) },
  })
  const { page } = mountComponent(Frozen, services, { url: '/pages_sub/login/frozen?type=freeze' })
  emit(page, 'onPullDownRefresh')
  // Waits until the first refresh has led back to the notice; changing the state sooner could let
  // that refresh see the new one.
  await vi.waitFor(() =>
    expect(pages.reLaunch).toHaveBeenLastCalledWith('/pages_sub/login/frozen?type=freeze'),
  )
  user_state = 1
  emit(page, 'onPullDownRefresh')
  await vi.waitFor(() => expect(pages.reLaunch).toHaveBeenLastCalledWith('/pages/index'))
})
