/*
 * Checks the rules for stars, for the time of a review and for what a follow-up sends.
 */
import { expect, test } from 'vitest'
import { followUpEntry, reviewTime, scoreAfterTap, toSubmission } from './rules'

// Only from a full score does a tap on a lit star lower it: 5 goes to 3, but 3 tapped on 1 goes to
// 0.
test.each([
  [5, 3, 3],
  [3, 3, 0],
  [3, 1, 0],
  [5, 5, 0],
  [0, 4, 4],
])('with %i stars lit, a tap on star %i leaves %i', (score, star, left) => {
  expect(scoreAfterTap(score, star)).toBe(left)
})

test('a review of an earlier year tells only its day', () => {
  expect(reviewTime({ id: 1, createdAt: '2020-03-08 09:05:00' })).toBe('2020-03-08')
})

test('a follow-up names its review, has neither score nor anonymity, and shows what was bought', () => {
  const line = { id: 5, goods_id: 1, spec_id: 2, goods_name: '洁面乳' }
  // The first line is the same goods with another spec, so a match needs both ids.
  const entry = followUpEntry({ id: 9, goodsId: 1, specId: 2, orderId: 3 }, [{ ...line, spec_id: 7 }, line])
  expect(entry.goods.name).toBe('洁面乳')
  expect(toSubmission(entry, true)).toMatchObject({ parentId: 9, score: '', anonymity: null })
})
