/*
 * Opens the live room by liveId, by pbId, with malformed ids and as a test.
 */
import type { Addresses } from '.'

export const addresses: Addresses = [
  'roomId=60040&companyId=6000&liveId=1',
  'roomId=60040&companyId=6000&pbId=103',
  'roomId=%&pbId=..',
  'test=1',
].map((query) => ({ address: `/pages_sub/live/index?${query}`, company: 'live' }))
