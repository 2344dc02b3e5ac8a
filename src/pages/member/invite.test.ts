/*
 * Mounts the invite page on faked answers and plays a user who leaves it and comes back. open
 * hands out the info behind the profile and a leave function, which hides the page, runs what
 * happens meanwhile and shows it again. The tests then check whether the list follows the new
 * login or certification.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { emit } from '@/platform/pages'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import Invite from './invite.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function open(token?: string) {
  // Each profile request answers with a copy of this object. A test can therefore change the next
  // answer here without altering a profile that has already been fetched.
  const info = {
    user_id: 1,
    phone: '13800138000',
    can_invite: 1,
    invitor_user_id: 2,
    vip_auth: token ? 0 : 1,
  }
  const fresh = freshServices({
    token,
    answers: {
      '/api/app/config/template': { data: { app: { purpose: 'social_mall' } } },
      '/api/user/profile': () => ({ data: { info: { ...info } } }),
      '/api/shop/info': { data: { shop: { shop_id: 1 } } },
      '/api/home/conf': { data: { shop: { shop_id: 1 } } },
      '/api/goods/list': { data: [] },
      '/api/vip/team/overview': { data: { overview: {} } },
      '/api/vip/team/members': { data: [{ name: '林晓晴' }] },
    },
  })
  const mounted = mountComponent(Invite, fresh.services, { url: '/pages/member/invite' })
  async function leave(meanwhile: () => unknown) {
    // The flag is set before the event, so that handlers of onHide and onShow find the state that
    // goes with it.
    mounted.page.state.shown = false
    emit(mounted.page, 'onHide')
    await meanwhile()
    mounted.page.state.shown = true
    emit(mounted.page, 'onShow')
    await pass()
  }
  return { ...fresh, ...mounted, info, leave }
}

test('whoever logs in on the way finds the people that they have invited', async () => {
  const { element, services, leave } = open()
  await pass()
  expect(element.textContent).not.toContain('林晓晴')
  await leave(() => services.token.set('token'))
  expect(element.textContent).toContain('林晓晴')
})

test.each([
  [1, '林晓晴'],
  [0, '暂无邀请记录'],
])('who comes back from the certification with %i reads "%s"', async (vip_auth, told) => {
  const { element, services, leave, info } = open('token')
  await pass()
  await tapText('去认证')
  await leave(() => {
    info.vip_auth = vip_auth
    // With 1 the profile is fetched again before the page returns. With 0 the && stops there, and
    // the store keeps what it had.
    return vip_auth && services.store.getProfile(true)
  })
  expect(element.textContent).toContain(told)
})
