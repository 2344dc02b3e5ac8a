/*
 * Turns the page's query into a mode and the mode into the rules for its form. `readMode` comes
 * first, as its result decides the password's format and whether a phone is checked at all.
 */
import { phoneRules } from '@/areas/account/phoneCountry'
import type { CountryCodeItem } from '@/common/api/account'
import type { ValidationRule } from '@/common/method'
import type { PageQuery } from '@/platform/pages'

/**
 * The place in this list is the `type` that `readMode` returns.
 */
const ACTIONS = ['修改', '设置', '找回']

/** Which of the two passwords the page works on, and why it was opened. */
export function readMode({ login, t }: PageQuery) {
  // Any text that is not empty counts, even '0'.
  const isLogin = Boolean(login)
  const type = t === '1' || t === '2' ? Number(t) : 0
  const kind = isLogin ? '登录' : '支付'
  return {
    isLogin,
    type,
    kind,
    title: `${ACTIONS[type]}${kind}密码`,
    /** The user has forgotten the login password, so nobody is signed in. */
    isFindLogin: isLogin && type === 2,
  }
}

type PasswordMode = ReturnType<typeof readMode>

interface PasswordForm {
  phone: string
  captcha: string
  payPassword: string
  rePayPassword: string
}

/**
 * The repetition is compared with `form.payPassword` at the time of checking, so `form` has to be
 * the object being filled, not an earlier copy. `country` goes into the phone rules when they are
 * built; another country needs new rules.
 */
export function passwordRules(
  { isLogin, isFindLogin }: PasswordMode,
  form: PasswordForm,
  country: CountryCodeItem | null,
): Record<string, ValidationRule[]> {
  const format = isLogin ? /^[a-zA-Z\d]{6,20}$/ : /^\d{6}$/
  return {
    ...(isFindLogin && { phone: phoneRules(country) }),
    captcha: [{ required: true, msg: '请输入验证码' }],
    payPassword: [
      { required: true, msg: '请输入新密码' },
      { validator: (text: string) => format.test(text), msg: '密码格式不对，请重新输入' },
    ],
    rePayPassword: [
      { required: true, msg: '请输入确认密码' },
      { validator: (text: string) => text === form.payPassword, msg: '两次输入密码不一致，请重新输入' },
    ],
  }
}
