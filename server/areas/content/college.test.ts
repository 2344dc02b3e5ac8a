/*
 * Checks who may open college content and how collected items are counted. Each test opens its own
 * place and calls the endpoints as various users, so marks made in one do not reach another.
 */
import { expect, it } from 'vitest'
import { openPlace, refusalOf } from '../../model/testing'
import { callAs } from '../../testing'

const [TRIAL, PAID, WRITTEN, LATER] = [101130, 101131, 101133, 101134]

it('gives a paid lesson to its buyer alone, and none before its time', () => {
  const place = openPlace()
  // Gives a pair: whether there is media to play, and whether the user owns the lesson.
  const plays = (userId: number, id: number) => {
    const { url, detailReadable } = callAs({ ...place, userId }, 'GET /api/moment/college/detail', { id })
    return [!!url, detailReadable]
  }
  // A stranger gets media for the trial lesson only, and owns none.
  expect([TRIAL, PAID, LATER].map((id) => plays(0, id))).toEqual([
    [true, false],
    [false, false],
    [false, false],
  ])
  // The buyer owns the later lesson too, but it has no media before it opens.
  expect([TRIAL, PAID, LATER].map((id) => plays(1001, id))).toEqual([
    [true, true],
    [true, true],
    [false, true],
  ])
})

it("keeps a paid text, and the lessons of a buyer's order, from others", () => {
  const place = openPlace()
  const reads = (userId: number) =>
    callAs({ ...place, userId }, 'GET /api/moment/college/detail', { id: WRITTEN }).body?.includes('<h3>')
  // The full text has `<h3>` headings; the short form shown to others has none.
  expect([1001, 1004].map(reads)).toEqual([true, false])
  const path = 'GET /api/moment2/content/content_list_by_order'
  expect(refusalOf(() => callAs({ ...place, userId: 1002 }, path, { order_id: 100025 }))).toBe('订单不存在')
})

it('lists what a user has collected on their home page', () => {
  const user = { ...openPlace(), userId: 1008 }
  const collect = (content_id: number) =>
    callAs(user, 'POST /api/moment2/content/interaction/create', { content_id, interaction_type: 'collect' })
  // 9001 is collected twice and must count once.
  for (const id of [9001, 9001, 9501]) collect(id)
  expect(refusalOf(() => collect(1))).toBe('内容不存在')
  expect(callAs(user, 'GET /api/moment/home/count', { userId: 1008, type: 'collect' })).toMatchObject({
    brand_moment: 1,
    college: 1,
  })
})
