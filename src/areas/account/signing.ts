import type { Failure } from '@/common/api'

export const SIGNING_PAGE = '/pages_sub/account/employed_certification'

/** The server refuses because the user has not signed the e-contract. */
export const isNotSigned = (code: Failure['code']) => Number(code) === -30

export const signingQuestion = (msg = '') => ({
  content: `${msg}\n点击去签约>>>`,
  confirmText: '签约',
  cancelText: '暂不',
})
