/*
 * Checks where the code on a poster leads, by asking for the poster as user 1004 and taking apart
 * the address inside its code. Each row gives a request and the page expected in `url`, with null
 * for a poster that opens the shop and nothing above it.
 */
import { expect, test, vi } from 'vitest'
import type { ParamsOf } from '@/common/api'
import { openPlace } from '../model/testing'
import { callAs } from '../testing'

// The stub hands back the address itself in place of a picture, so the test can parse it.
vi.mock('../qrCode', () => ({ qrCode: (_: unknown, address: string) => address }))

type Asked = ParamsOf<'GET /api/poster/list'>

test.each<[string, Asked, string | null]>([
  ['a shop', { type: 0, shop_id: 1002 }, null],
  [
    'a resale',
    { type: 2, shop_id: 1002, goods_id: 10001, market_id: 7, action: 'resale' },
    '/pages/goods/detail?goods_id=10001&shop_id=1002&market_id=7&action=resale',
  ],
  [
    'a group',
    { type: 2, shop_id: 1002, goods_id: 10001, group_id: 5 },
    '/pages/goods/detail?goods_id=10001&shop_id=1002&group_id=5',
  ],
  ['a preview', { type: 4, company_id: 1000, notice_id: 2 }, '/pages_sub/live/notice?id=2&companyId=1000'],
  [
    'a live',
    { type: 4, company_id: 1000, room_id: 10040, live_id: 1 },
    '/pages_sub/live/index?roomId=10040&companyId=1000&liveId=1',
  ],
])("the code of a poster for %s leads there, to the sharer's credit", (_, asked, page) => {
  const sharer = { ...openPlace(), userId: 1004 }
  // The address is a bare path, and URL needs a base to parse one; the host plays no part in the
  // comparison.
  const { searchParams } = new URL(callAs(sharer, 'GET /api/poster/list', asked)?.qrcode ?? '', 'http://app')
  expect([searchParams.get('url'), searchParams.get('invite_code')]).toEqual([page, 'YX1004'])
})
