/*
 * Fills in a phone number on the mounted form, submits it and asks for a code, once for each of
 * two answers of the send route. The button's text then tells whether the wait between two codes
 * has begun. The clock is fake, so the test can let that minute pass at once.
 */
import { expect, test, vi } from 'vitest'
import { HttpFailure } from '@/platform/http'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import Auth from './auth.vue'

// An answer with code 1 still starts the countdown, while a network failure leaves the button
// ready for another try.
test.each([
  ['at most once a minute', { code: 1, msg: '发送失败' }, '59s'],
  ['as soon as the network is back', new HttpFailure('network'), '获取验证码'],
])('a form without required fields is sent, and its phone gets a code %s', async (_, answer, button) => {
  vi.useFakeTimers()
  const { services, sent } = freshServices({
    token: 't',
    answers: {
      '/api/app/config/template': { data: {} },
      '/api/user/profile': { data: { info: { user_id: 7, vip_auth: -1 } } },
      '/api/vip/get_auth_fields': { data: [{ key: 'phone' }] },
      '/api/vip/auth': { data: { log_id: 5 } },
      '/api/captcha/send': () => answer,
    },
  })
  const { element } = mountComponent(Auth, services, { url: '/pages_sub/account/auth' })
  await pass(100)
  Object.assign(element.querySelector('input') ?? {}, { value: '13900000001' })
  element.querySelector('input')?.dispatchEvent(new Event('input'))
  await tapText('下一步')
  await tapText('获取验证码')
  expect(JSON.stringify(sent.find(({ path }) => path === '/api/captcha/send'))).toContain('13900000001')
  expect(element.textContent).toContain(button)
  // Whichever way it began, a minute later the button offers a code again.
  await pass(60_000)
  expect(element.textContent).toContain('获取验证码')
})
