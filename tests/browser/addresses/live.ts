/*
 * Lists the live pages in two parts, those around the rooms and the room itself, and exports them
 * as one list. Most belong to the live company, where the user id decides who is looking; bare
 * strings are left to the mall's main user.
 */
import type { Addresses } from '.'

/**
 * These carry no user of their own, just the company that is added below.
 */
const inLiveCompany = [
  '/pages_sub/live/live_list',
  ...['2', '4', '6', '%'].map((id) => `/pages_sub/live/notice?id=${id}`),
  '/pages_sub/live/pre_list?mine=1',
]

/**
 * Takes the user once and any number of pages after it, so `pages(6001, 'me', 'user')` gives two
 * visits by 6001.
 */
const pages = (user: number, ...addresses: string[]): Addresses =>
  addresses.map((address) => ({ address: `/pages_sub/live/${address}`, company: 'live', user }))

const aroundRooms: Addresses = [
  ...inLiveCompany.map((address) => ({ address, company: 'live' as const })),
  { address: '/pages_sub/live/live_list', user: 'none' },
  { address: '/pages_sub/live/notice?id=1', user: 'none' },
  '/pages_sub/live/pre_list',
  '/pages_plugins/live/mini_list',
  '/pages_plugins/live/mini?id=1',
  '/pages_third/kuai/list',
  '/pages_third/kuai/index?id=1',
  '/pages_third/kuai/index?id=5&invite_code=',
  ...pages(6001, 'start_play', 'start_play?type=2', 'start_play?type=2&id=4', 'start_play?type=2&id=%'),
  ...pages(6001, 'customize?ids=', 'customize?ids=60000,60001&roomId=60010', 'choose_coupon?ids=601,609'),
  ...pages(6001, 'user?id=6004', 'user', 'me', 'me?auth=1', 'me_brand', 'me_brand?t=1'),
  ...pages(6001, 'playback', 'playback_data?id=101', 'playback_data?id=..'),
  ...pages(
    6001,
    'share?roomId=60040&companyId=6000&pbId=&liveId=1',
    'share?roomId=60010&companyId=6000&pbId=101',
  ),
  ...pages(6004, 'mute_list?liveId=1&roomId=60040', 'customize?ids=&tplId=600201'),
]

/**
 * One room is opened once by its liveId and once by a pbId; the others have malformed or missing
 * ids.
 */
const rooms: Addresses = [
  'roomId=60040&companyId=6000&liveId=1',
  'roomId=60040&companyId=6000&pbId=103',
  'roomId=%&pbId=..',
  'test=1',
].map((query) => ({ address: `/pages_sub/live/index?${query}`, company: 'live' }))

/**
 * The join is what the index reads, since it imports nothing but `addresses`.
 */
export const addresses = [...aroundRooms, ...rooms]
