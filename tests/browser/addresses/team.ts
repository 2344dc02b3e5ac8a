/*
 * Builds the visits to team, performance, ranking, income and balance pages in three groups: for
 * the company 'dealer', for 'commission', and a last one that names no company.
 */
import type { Addresses } from '.'

/**
 * Passed straight to map, which also hands over the index; only the name is taken.
 */
const page = (name: string) => `/pages_sub/warehouse/${name}`

export const addresses: Addresses = [
  ...[
    '/pages/warehouse/team',
    ...['team_list?t=next', 'team_list?t=wo', 'team_list?t=next&user_id=2011'].map(page),
    ...['team_detail?id=2011', 'performance', 'ranking_list'].map(page),
  ].map((address) => ({ address, company: 'dealer' as const })),
  ...[
    ...['/pages/member/team', '/pages/member/team?id=4201', '/pages_third/member/team_detail?id=4201'],
    ...['/pages/member/balance', '/pages_sub/member/income'],
  ].map((address) => ({ address, company: 'commission' as const })),
  ...['team?t=2', 'team?t=9', 'team?level=1', 'balance?shop=1'].map((name) => ({
    address: `/pages/member/${name}`,
  })),
]
