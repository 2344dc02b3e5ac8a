/*
 * Checks the pure functions behind a live's plan: the proposed time, the first fault found, the
 * merging of goods and picks, and the cutting of a push address. Clock and lists are handed in, so
 * nothing is mounted or requested.
 */
import { expect, test } from 'vitest'
import { findFault, mergeGoods, nextWholeHour, type Plan, splitPushUrl, withEntries } from './plan'

// In the first case the hour after 23 is 24, which has to carry into day, month and year.
test.each([
  ['2025-12-31T23:20', '2026-01-01 00:00'],
  ['2025-03-08T09:05', '2025-03-08 10:00'],
])('at %s a preview is proposed for %s', (now, time) =>
  expect(nextWholeHour(new Date(`${now}+08:00`))).toBe(time),
)

const plan: Plan = {
  roomTitle: '上新',
  roomPic: 'a.png',
  roomDesc: '',
  time: '2025-03-08 10:00',
  goods: [],
  couponIds: [],
}

test.each<[Partial<Plan>, boolean, string | undefined]>([
  [{ roomTitle: '', roomPic: '' }, false, '直播间名称不为空'],
  [{ roomPic: '' }, true, '直播间图片不为空'],
  [{}, false, '直播商品不为空'],
  [{}, true, undefined],
  [{ time: '2025-03-08 09:05' }, true, '请选择当前之后的时间'],
])('%j as a preview (%s): %s', (change, isPreview, fault) => {
  // The clock stands at 09:05:30, which is cut to 09:05. A preview set for that same minute
  // already counts as too late.
  expect(findFault({ ...plan, ...change }, isPreview, new Date('2025-03-08T09:05:30+08:00'))).toBe(fault)
})

test('a goods enters once, however its id is written', () => {
  expect(mergeGoods([{ goodsId: 2 }], [{ goodsId: 1 }, { goodsId: '2' }])).toEqual([
    { goodsId: 2 },
    { goodsId: 1 },
  ])
})

test('two people who choose goods and coupons for the same preview both find theirs in it', () => {
  const choose = (goodsIds: number[], couponIds: Plan['couponIds']): Plan => ({
    ...plan,
    goods: goodsIds.map((goodsId) => ({ goodsId })),
    couponIds,
  })
  const before = choose([1, 2, 3], [601, 602])
  const theirs = choose([2, 3, 4], [601, 602, 604])
  // Goods 3 was taken out here and 5 added, while the others took out 1 and added 4. So 2 and 4
  // stay of theirs, and 5 goes to the end. Coupon '602' matches 602, which keeps the form it has
  // in their list.
  expect(withEntries(theirs, choose([1, 2, 5], ['602', '606']), before)).toEqual(
    choose([2, 4, 5], [602, 604, '606']),
  )
  // What was sent may stand there already, though no answer has come.
  expect(withEntries(theirs, theirs, before)).toEqual(theirs)
})

test.each([
  ['rtmp://host/live/key?a=1', 'rtmp://host/live/', 'key?a=1'],
  ['key', '', 'key'],
])('%s is cut at its last stroke', (address, server, key) =>
  expect(splitPushUrl(address)).toEqual({ server, key }),
)
