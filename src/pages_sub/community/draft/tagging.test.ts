/*
 * Pins where tags land on a picture 375 wide and 400 high, and when a dragged one counts as
 * deleted. New goods tags start at (150, 200), half the height, and each step past an occupied
 * place goes 20 right and 20 up.
 */
import { expect, it } from 'vitest'
import type { NoteTag } from '@/common/api/content/notes'
import { toPx } from '@/platform/size'
import { isInDeleteCorner, withCustomTag, withGoodsTags } from './tagging'

const AREA = { width: 375, height: 400 }
const goods = (...ids: number[]) => ids.map((goodsId) => ({ goodsId, shopId: 9, title: '同名商品' }))
const places = (tags: NoteTag[]) => tags.map(({ goodsId, x, y }) => [goodsId, x, y])

it('keeps the tags of goods that stay where they lie, drops neighbours that go, and adds the new ones', () => {
  const moved = withGoodsTags([], goods(1, 2, 3), AREA).map((tag) => ({ ...tag, x: 7, y: 8 }))
  // Without a height the custom tag starts at 120 from the top.
  const tags = withCustomTag(moved, '好看', { width: 375 })
  expect(places(withGoodsTags(tags, goods(3, 4, 5), AREA))).toEqual([
    [3, 7, 8],
    [undefined, 150, 120],
    [4, 150, 200],
    [5, 170, 180],
  ])
})

it('lays no new tag on one that lies there', () => {
  const first = withCustomTag(withGoodsTags([], goods(1), AREA), '好看', AREA)
  // Goods 2 finds (150, 200), (170, 180) and (190, 160) each within 20 across and 26 down of a
  // tag, so it lands on the fourth place.
  const all = withGoodsTags(withCustomTag(first, '好用', AREA), goods(1, 2), AREA)
  expect(places(all)).toEqual([
    [1, 150, 200],
    [undefined, 170, 160],
    [undefined, 190, 140],
    [2, 210, 140],
  ])
})

it('puts none of twenty tags where no finger reaches it', () => {
  const tags = withGoodsTags([], goods(...Array(20).keys()), AREA)
  // Places stop at x 315, which is 60 short of the right edge, and at y 0, so later tags pile up
  // there.
  expect(tags.filter(({ x, y }) => x < 335 && y >= 0)).toHaveLength(20)
})

it.each([
  [336, 29, true],
  [334, 29, false],
  [336, 30, false],
])('a tag whose right end is at %i and top at %i is deleted: %s', (right, y, isDeleted) => {
  expect(isInDeleteCorner({ type: 'custom', title: '好看', x: right - toPx(160), y }, AREA)).toBe(isDeleted)
})
