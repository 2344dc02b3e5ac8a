import type { Addresses } from '.'

/** The library of scripts, and the other tools of the enterprise chat. */
const pages = [
  'reply/index',
  'groupManagement/index',
  ...['delWarning', 'course', 'business_detail?id=1'].map((page) => `wechat_work/${page}`),
]

export const addresses: Addresses = pages.map((page) => ({
  address: `/pages_third/${page}`,
  company: 'admin',
}))
