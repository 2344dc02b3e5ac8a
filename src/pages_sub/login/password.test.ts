/*
 * Covers the page that sets, changes or recovers the login or payment password. The first tests
 * call `readMode` and `passwordRules` directly; the later ones mount the page by its address and
 * look at the requests it sends. The main difference they pin down is how a code is asked for:
 * signed and with a phone when a login password was forgotten, by token alone for a payment
 * password.
 */
import { describe, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { md5 } from '@/common/md5'
import { validate } from '@/common/method'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import PasswordPage from './password.vue'
import { passwordRules, readMode } from './passwordModes'

// A `t` other than '1' or '2' counts as a change, and without `login` the payment password is
// meant.
it.each([
  [{ login: '1', t: '1' }, '设置登录密码'],
  [{ login: '1', t: '2' }, '找回登录密码'],
  [{ login: '1', t: 'abc' }, '修改登录密码'],
  [{ t: '2' }, '找回支付密码'],
  [{}, '修改支付密码'],
])('names what it does: %j', (query, title) => {
  expect(readMode(query).title).toBe(title)
})

describe('the form', () => {
  const form = { phone: '13800138001', captcha: '123456', payPassword: '', rePayPassword: '' }
  const hongkong = { countryName: '中国香港', isoCode: '852', countryCode: 'HK' }
  const findLogin = { login: '1', t: '2' }

  // A login password takes 6 to 20 letters or digits, so five letters are too few and a space is
  // refused. A payment password is six digits.
  it.each([
    [{ login: '1' }, 'abcde', '密码格式不对，请重新输入'],
    [{ login: '1' }, 'abc 12', '密码格式不对，请重新输入'],
    [{ login: '1' }, 'abc123', undefined],
    [{}, '12345', '密码格式不对，请重新输入'],
    [{}, '123456', undefined],
  ])('judges a password: %j %s', async (query, password, message) => {
    const filled = { ...form, payPassword: password, rePayPassword: password }
    const checked = validate(filled, passwordRules(readMode(query), filled, null))
    // The catch turns a rejection into its message, so one expectation serves both outcomes: a
    // message for a refusal, undefined for a pass.
    await expect(checked.catch((reason) => reason)).resolves.toBe(message)
  })

  // '5123' is refused with no country chosen but passes with 中国香港. In the third row the phone may
  // be empty, since only recovering a login password has a rule for it.
  it.each([
    [findLogin, { phone: '5123' }, null, '手机号码不正确'],
    [findLogin, { phone: '5123' }, hongkong, undefined],
    [{}, { phone: '' }, null, undefined],
    [{}, { rePayPassword: '654321' }, null, '两次输入密码不一致，请重新输入'],
  ])('judges the rest: %j %j', async (query, change, country, message) => {
    const filled = { ...form, payPassword: '123456', rePayPassword: '123456', ...change }
    const checked = validate(filled, passwordRules(readMode(query), filled, country))
    await expect(checked.catch((reason) => reason)).resolves.toBe(message)
  })
})

function open(url: string) {
  const fresh = freshServices({
    token: 'mine',
    answers: {
      '/api/user/profile': { data: { info: { user_id: 1, phone: '13800138001' } } },
      '/api/captcha/send': {},
      '/api/password/set': {},
    },
  })
  // Both forms start with this country chosen, yet only the recovery sends its code along.
  fresh.services.store.loginCodeItem = { countryName: '中国香港', isoCode: '852', countryCode: 'HK' }
  const { element } = mountComponent(PasswordPage, fresh.services, { url })
  return {
    ...fresh,
    element,
    askCode: () => element.querySelector<HTMLElement>('.field .btn')?.click(),
    // Fills the inputs in page order and empties those without a text, then submits the form.
    save(...texts: string[]) {
      element.querySelectorAll('input').forEach((input, index) => {
        input.value = texts[index] ?? ''
        input.dispatchEvent(new Event('input'))
      })
      element.querySelector('form')?.dispatchEvent(new Event('submit'))
    },
    called: (path: string) => fresh.sent.filter((request) => request.path === path),
  }
}

it('recovers a login password without a login, by a signed code', async () => {
  const { element, askCode, save, called } = open('/pages_sub/login/password?login=1&t=2&phone=51234567')
  askCode()
  // The second tap comes before the answer and the third, below, during the countdown. Neither may
  // send another message.
  askCode()
  await vi.waitFor(() => expect(element.querySelector('.field .btn')?.textContent).toContain('60s'))
  askCode()
  expect(called('/api/captcha/send')).toHaveLength(1)
  const [asked] = called('/api/captcha/send')
  expect(asked?.params).toEqual({ module: 'account_password_set', phone: '51234567', countryCode: '852' })
  expect(asked?.headers).toHaveProperty('sign')
  // A token is stored, but the request must not carry it: whoever recovers a login password is not
  // signed in.
  expect(asked?.headers).not.toHaveProperty('X-User-Token')

  save('51234567', '123456', 'velmora2', 'velmora2')
  await vi.waitFor(() => expect(element.textContent).toContain('登录密码设置成功'))
  // The password leaves the page as its md5, and the repeated entry is not sent.
  expect(called('/api/password/set').map(({ params }) => params)).toEqual([
    { type: 'account', password: md5('velmora2'), way: 'captcha', captcha: '123456', phone: '51234567' },
  ])
})

it('sets a payment password with the token alone', async () => {
  const { element, askCode, called } = open('/pages_sub/login/password?t=2')
  // The phone shown comes from the profile. The request for a code then names no phone, as the
  // token tells whose it is.
  await vi.waitFor(() => expect(element.textContent).toContain('13800138001'))
  askCode()
  await vi.waitFor(() => expect(called('/api/captcha/send')).toHaveLength(1))
  const [asked] = called('/api/captcha/send')
  expect(asked?.params).toEqual({ module: 'set_payment_password' })
  expect(asked?.headers).toHaveProperty('X-User-Token', 'mine')
  expect(asked?.headers).not.toHaveProperty('sign')
})

// Both the new password and its repetition carry the attribute for a login. A payment password has
// digits only, so neither field does.
it.each([
  ['a login', 'login=1', 2],
  ['payments', 't=2', 0],
])(
  'an iPhone learns what a new password for %s may hold, if that may have letters',
  async (_, query, fields) => {
    const { element } = open(`/pages_sub/login/password?${query}`)
    await nextTick()
    expect(element.querySelectorAll('[passwordrules]')).toHaveLength(fields)
  },
)
