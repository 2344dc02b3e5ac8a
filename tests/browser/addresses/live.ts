import type { Addresses } from '.'

const inLiveCompany = [
  '/pages_sub/live/live_list',
  ...['2', '4', '6', '%'].map((id) => `/pages_sub/live/notice?id=${id}`),
  '/pages_sub/live/pre_list?mine=1',
]

export const addresses: Addresses = [
  ...inLiveCompany.map((address) => ({ address, company: 'live' as const })),
  { address: '/pages_sub/live/live_list', user: 'none' },
  { address: '/pages_sub/live/notice?id=1', user: 'none' },
  '/pages_sub/live/pre_list',
  '/pages_plugins/live/mini_list',
  '/pages_plugins/live/mini?id=1',
  '/pages_third/kuai/list',
  '/pages_third/kuai/index?id=1',
  '/pages_third/kuai/index?id=5&invite_code=',
]
