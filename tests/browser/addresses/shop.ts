/*
 * Addresses of the market list, market detail and marketing pages, each to be opened as user 3004
 * of the company 'agent'; ofOwner puts the shared prefix and the visitor around every page name.
 */
import type { Addresses } from '.'

const ofOwner = (page: string) => ({
  address: `/pages_third/active/${page}`,
  company: 'agent' as const,
  user: 3004,
})

export const addresses: Addresses = [
  ...['mt=seckill&cur=1', 'mt=rebate&cur=1', 'mt=constructor'].map((query) =>
    ofOwner(`market_list?${query}`),
  ),
  ...['id=3130&mt=seckill', 'id=3135&mt=group', 'id=3171&mt=present_gap'].map((query) =>
    ofOwner(`market_detail?${query}`),
  ),
  ...['marketing?cur=1', 'marketing_detail?id=604', 'marketing_detail?id=606'].map(ofOwner),
]
