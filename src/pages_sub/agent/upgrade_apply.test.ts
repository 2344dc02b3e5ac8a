/*
 * Mounts the upgrade page for a dealer who is already activated, and checks where it leads: to a
 * purchase when they couldn't pay here, to a notice at the top level, or home once an upgrade has
 * passed. The outcome is read from the recorded redirects, toasts and requests.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { emit } from '@/platform/pages'
import { pass } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import Upgrade from './upgrade_apply.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

// The levels that the server lists decide: one to rise to leads to the purchase page without a
// toast, an empty list gives the toast without a redirect.
test.each([
  ['is led away', [{ level: 3 }], [['/pages_sub/warehouse/purchase_number?id=']], []],
  ['at the top learns that', [], [], [['当前已是最高级别']]],
])("who couldn't pay for a higher level %s before they apply", async (_, levels, pages, toasts) => {
  const { services, ...phone } = freshServices({
    token: 'token',
    answers: {
      '/api/app/config/template': { data: { app: { purpose: 'dealer' } } },
      '/api/user/profile': { data: { info: { user_id: 1 } } },
      '/api/agent/detail': { data: { activated: 1 } },
      '/api/agent/get_upgrade_strategy': { data: { strategy: 1 } },
      '/api/agent/level/list': { data: levels },
    },
  })
  phone.device.hasApp.mockReturnValue(false)
  mountComponent(Upgrade, services, { url: '/pages_sub/agent/upgrade_apply' })
  await pass()
  expect(phone.pages.redirectTo.mock.calls).toEqual(pages)
  expect(phone.feedback.toast.mock.calls).toEqual(toasts)
})

test('who comes back to an upgrade that was passed meanwhile is led on, and asks no more', async () => {
  // The answers below are functions that read this object at each request, so changing `state`
  // later acts as the server's decision. The detail is sent as a copy, so the page can't notice
  // the change without asking again.
  const audit = { apply_id: 9, state: 0 }
  const { services, sentTo, pages } = freshServices({
    token: 'token',
    answers: {
      '/api/app/config/template': { data: { app: { purpose: 'dealer' } } },
      '/api/user/profile': { data: { info: { user_id: 1 } } },
      '/api/agent/detail': { data: { activated: 1 } },
      // Once it has passed, the server names it no more.
      '/api/agent/get_upgrade_strategy': () => ({ data: audit.state ? {} : { apply_id: 9 } }),
      '/api/agent/apply_detail': () => ({ data: { ...audit } }),
    },
  })
  const { element, page } = mountComponent(Upgrade, services, { url: '/pages_sub/agent/upgrade_apply' })
  await pass()
  expect(element.textContent).toContain('请等待审核')
  audit.state = 1
  // The first show finds the upgrade passed and leads home. The second must neither lead there
  // again nor ask.
  for (const _show of [1, 2]) {
    emit(page, 'onShow')
    await pass()
  }
  expect(pages.reLaunch.mock.calls).toEqual([['/pages/index']])
  // One request comes from mounting and one from the first show.
  expect(sentTo('/api/agent/apply_detail')).toHaveLength(2)
})
