import type { CountryCodeItem } from '@/common/api/account'
import type { ValidationRule } from '@/common/method'

/** Without a chosen country a phone belongs to the mainland. */
export const diallingCode = (country: CountryCodeItem | null) => `+${country?.isoCode ?? '86'}`

/** The most digits that a phone of the country has. */
export const phoneDigits = (country: CountryCodeItem | null) => (diallingCode(country) === '+86' ? 11 : 15)

/** What a phone must be before a code is sent to it. Only the server knows the numbers of other countries. */
export function phoneRules(country: CountryCodeItem | null): ValidationRule[] {
  const required = { required: true, msg: '请输入手机号码' }
  return country?.countryCode ? [required] : [required, { regexp: 'testPhone', msg: '手机号码不正确' }]
}
