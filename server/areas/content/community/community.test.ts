/*
 * Opens one seeded place as two users and checks that 1008 can neither list, read nor delete a
 * note 1001 is waiting to have approved, nor count 1001's collection.
 */
import { expect, test } from 'vitest'
import { openPlace, refusalOf } from '../../../model/testing'
import { callAs } from '../../../testing'

/**
 * Seeding gives this id to the note at index 3: 901 + 3.
 */
const UNDER_REVIEW = 904

test("a note under review, a note's removal and a collection are their owner's alone", () => {
  const place = openPlace()
  const [owner, other] = [
    { ...place, userId: 1001 },
    { ...place, userId: 1008 },
  ]
  const isListed = (user: typeof owner) =>
    callAs(user, 'GET /api/moment/note/list', {})?.some(({ id }) => id === UNDER_REVIEW)

  expect([isListed(owner), isListed(other)]).toEqual([true, false])
  // Handed over as functions, so that refusalOf can make each call itself.
  expect(
    [
      () => callAs(other, 'GET /api/moment/note/detail', { id: UNDER_REVIEW }),
      () => callAs(other, 'POST /api/moment/note/delete', { id: UNDER_REVIEW }),
      () => callAs(other, 'GET /api/moment/home/count', { userId: 1001, type: 'collect' }),
    ].map(refusalOf),
  ).toEqual(['笔记不存在', '只能删除自己的笔记', '收藏仅自己可见'])
})
