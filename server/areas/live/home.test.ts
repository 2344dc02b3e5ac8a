/*
 * Runs tables of users and ids against cancelling a preview and sharing an outside live; the last
 * column is the expected refusal, with undefined for a call that succeeds.
 */
import { expect, test } from 'vitest'
import { openPlace, refusalOf } from '../../model/testing'
import { callAs } from '../../testing'

const as = (userId: number) => ({ ...openPlace('live'), userId })

test.each([
  [6001, 4, undefined],
  [6002, 4, '只有主播本人可以操作'],
  [6004, 7, '直播已开始，不能取消'],
])('user %i cancels preview %i: %s', (userId, id, refusal) => {
  const user = as(userId)
  expect(refusalOf(() => callAs(user, 'POST /api/live/preacquaint/cancel/:id', { id }))).toBe(refusal)
  // A refused cancellation must leave the preview listed, and a successful one takes it out.
  expect(callAs(user, 'GET /api/live/preacquaint/list', {}).some((one) => one.id === id)).toBe(!!refusal)
})

test.each([
  [1, undefined],
  [4, '直播未上架'],
  [5, '直播已下架'],
  [99, '直播不存在'],
])('a link to outside live %i: %s', (id, refusal) => {
  expect(refusalOf(() => callAs(as(6001), 'GET /api/kwai/shareLink/get', { id }, { host: 'a' }))).toBe(
    refusal,
  )
})
