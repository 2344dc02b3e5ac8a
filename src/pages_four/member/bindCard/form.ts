/*
 * Holds the fields, the checks and the stored draft of the form that binds a bank card. codeRules
 * does not ask for valid_code, whereas submitRules requires it. saveForm and savedForm both go
 * through valuesOf, so a draft consists of name, identity number and card number only.
 */
import { CARD_NUMBER_RULES } from '@/areas/withdraw/cardCode'
import type { Id } from '@/common/api'
import type { BankCard } from '@/common/api/withdraw/cards'
import { CARD_FORM_KEY } from '@/common/store/person'
import { platform } from '@/platform'

export const emptyForm = () => ({
  username: '',
  id_card: '',
  bank_name: '',
  bank_card_no: '',
  phone: '',
  valid_code: '',
  validDate: '',
  cvn: '',
})

export type BindForm = ReturnType<typeof emptyForm>

const needed = (msg: string, required = true) => ({ required, msg })

/**
 * The expiry date and the CVV are required for a credit card only.
 */
export const codeRules = (isCredit: boolean) => ({
  username: [needed('请填写真实姓名')],
  id_card: [needed('请填写身份证号码'), { regexp: 'testIdCard', msg: '请填写正确的身份证号码' }],
  bank_card_no: CARD_NUMBER_RULES,
  phone: [needed('请填写手机号码'), { regexp: 'testPhone', msg: '请填写正确的手机号码' }],
  validDate: [needed('请填写有效期', isCredit)],
  cvn: [needed('请填写CVV', isCredit)],
})

export const submitRules = (needsBank: boolean) => ({
  username: [needed('请填写真实姓名')],
  id_card: [needed('请填写身份证号码')],
  bank_card_no: CARD_NUMBER_RULES,
  phone: [needed('请填写手机号码')],
  valid_code: [needed('请填写验证码')],
  bank_name: [needed('请填写开户行', needsBank)],
})

/**
 * A field added here is also written to storage by saveForm, and becomes part of cardOf.
 */
const valuesOf = (card: Omit<BankCard, 'id'>) => ({
  username: card.username ?? '',
  id_card: card.id_card ?? '',
  bank_card_no: card.bank_card_no ?? '',
})

export const cardOf = (card: Omit<BankCard, 'id'> = {}) => ({
  ...valuesOf(card),
  bank_name: card.bank_name ?? '',
})

/**
 * Hides the second character of the name, so 'Anna' becomes 'A*na'.
 */
export function masked({ username = '', bank_card_no, bank_name }: BankCard) {
  // Below nine digits the first four and the last four would overlap or leave nothing between
  // them, so the digits stay as they are. 6222021234 becomes 6222****1234.
  const digits = String(bank_card_no ?? '').replace(/\D/g, '')
  return {
    username: [...(username ?? '')].map((letter, at) => (at === 1 ? '*' : letter)).join(''),
    bank_card_no: digits.length < 9 ? digits : `${digits.slice(0, 4)}****${digits.slice(-4)}`,
    bank_name,
  }
}

/**
 * The user's id is stored with the values, because savedForm compares it before it hands them out.
 */
export function saveForm(userId: Id, form: BindForm) {
  platform.credentials.set(CARD_FORM_KEY, JSON.stringify({ userId, ...valuesOf(form) }))
}

/** Only for the user who typed it. */
export function savedForm(userId?: Id) {
  const saved = JSON.parse(platform.credentials.get(CARD_FORM_KEY) ?? '{}')
  // The comparison is strict and JSON keeps the type of the id, so a draft saved under 1 is not
  // found with '1'. Without a userId the fields come back empty.
  return valuesOf(userId && saved.userId === userId ? saved : {})
}
