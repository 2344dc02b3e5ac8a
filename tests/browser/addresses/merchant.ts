/*
 * Lists the merchant account pages, from choosing a type and opening an account to signing and
 * payment.
 */
import type { Addresses } from '.'

/**
 * Groups pages by company, so `at('admin', 'operation')` gives one visit there. The union type
 * rejects a misspelt company.
 */
const at = (company: 'agent' | 'admin' | 'dealer', ...pages: string[]) =>
  pages.map((page) => ({ address: `/pages_third/account/${page}`, company }))

export const addresses: Addresses = [
  ...at('agent', 'operation', 'type', 'bank_list', 'detail?id=3861'),
  ...at('agent', 'open?typeId=0', 'open?typeId=1', 'open?typeId=2'),
  ...at('agent', 'result', 'result?status=2&typeId=1&remark=%E4'),
  ...at('agent', 'sign/sign?typeId=2&merchantId=M0000003861&merchantName=%E6%99%B4%E5%B7%9D'),
  ...at('agent', 'payment/feature', 'payment/list?payWay=10', 'payment/open?payWay=10', 'payment/wx_auth'),
  ...at('admin', 'operation'),
  ...at('dealer', 'apply_list', 'apply_list?whose=next', 'apply_detail?id=2871'),
]
