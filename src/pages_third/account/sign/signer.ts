import type { SigningParams } from '@/common/api/merchant'
import { findFault } from '../merchant/draft'
import { tested } from '../merchant/forms'

export const SIGNERS = [
  { value: 'legal', name: '企业法人' },
  { value: 'agent', name: '经办人' },
] as const

export const MERCHANT_ROWS = [
  { key: 'merchantId', name: '商户号' },
  { key: 'merchantName', name: '商户全称' },
] as const

export const AGENT_ROWS = [
  { key: 'agentName', name: '经办人' },
  {
    key: 'agentIdNumber',
    name: '经办人身份证',
    ...tested('请输入经办人身份证', 'testIdCard', '经办人身份证不正确'),
  },
  {
    key: 'agentPhoneNumber',
    name: '经办人手机号',
    ...tested('请输入经办人手机号', 'testPhone', '手机号码不正确'),
  },
] as const

/** What was typed for an agent stays in the form, but goes out only if an agent signs. */
export function signingBody(form: SigningParams): SigningParams {
  const { merchantId, merchantName, signedType } = form
  return signedType === 'agent'
    ? { ...form }
    : { merchantId, merchantName, ...(signedType && { signedType }) }
}

export function checkSigner(form: SigningParams) {
  const rows = [...MERCHANT_ROWS, ...(form.signedType === 'agent' ? AGENT_ROWS : [])]
  return findFault(
    rows.map((row) => ({ ...row, key: [row.key] })),
    form,
  )
}

/** The phone to which the code went, as "138-0013-8001"; empty for a link that names none. */
export function phoneOf(link: string): string {
  if (!link.includes('phone=') || !link.includes('&code')) return ''
  const phone = link.slice(link.indexOf('=') + 1, link.lastIndexOf('&code'))
  return [phone.slice(0, 3), phone.slice(3, 7), phone.slice(7)].filter(Boolean).join('-')
}
