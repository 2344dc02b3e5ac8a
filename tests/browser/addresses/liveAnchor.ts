/*
 * Lists the live pages opened by two numbered users of the live company: starting, choosing goods
 * and coupons, profiles, playback and sharing.
 */
import type { Addresses } from '.'

/**
 * The path and company are filled in here, so each call needs just the user and the pages.
 */
const pages = (user: number, ...addresses: string[]): Addresses =>
  addresses.map((address) => ({ address: `/pages_sub/live/${address}`, company: 'live', user }))

export const addresses: Addresses = [
  ...pages(6001, 'start_play', 'start_play?type=2', 'start_play?type=2&id=4', 'start_play?type=2&id=%'),
  ...pages(6001, 'customize?ids=', 'customize?ids=60000,60001&roomId=60010', 'choose_coupon?ids=601,609'),
  ...pages(6001, 'user?id=6004', 'user', 'me', 'me?auth=1', 'me_brand', 'me_brand?t=1'),
  ...pages(6001, 'playback', 'playback_data?id=101', 'playback_data?id=..'),
  ...pages(
    6001,
    'share?roomId=60040&companyId=6000&pbId=&liveId=1',
    'share?roomId=60010&companyId=6000&pbId=101',
  ),
  ...pages(6004, 'mute_list?liveId=1&roomId=60040', 'customize?ids=&tplId=1'),
]
