import type { Addresses } from '.'

const ofOwner = (page: string) => ({ address: `/pages_third/active/${page}`, user: 1004 })

export const addresses: Addresses = [
  ...['mt=seckill&cur=1', 'mt=rebate&cur=1', 'mt=constructor'].map((query) =>
    ofOwner(`market_list?${query}`),
  ),
  ...['id=1130&mt=seckill', 'id=1135&mt=group', 'id=1171&mt=present_gap'].map((query) =>
    ofOwner(`market_detail?${query}`),
  ),
  ...['marketing?cur=1', 'marketing_detail?id=604', 'marketing_detail?id=606'].map(ofOwner),
]
