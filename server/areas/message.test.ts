import { expect, test } from 'vitest'
import { openPlace, refusalOf } from '../model/testing'
import { callAs } from '../testing'
import { countUnread } from './message'

test("nobody reads or clears another's messages", () => {
  const place = openPlace()
  const owner = { ...place, userId: 1001 }
  const other = { ...place, userId: 1008 }
  const list = (user: typeof owner) =>
    callAs(user, 'GET /api/notice/station/listByMsgTypeId', { msgTypeId: 2, page: 1, num: 8 })
  const id = list(owner)?.[0]?.id ?? 0

  expect(list(other)).toEqual([])
  const clearOne = () => callAs(other, 'GET /api/notice/station/clearById', { id, msgTypeId: 2 })
  expect(refusalOf(clearOne)).toBe('消息不存在')
  callAs(other, 'GET /api/notice/station/clearUnRead', {})
  expect(countUnread(owner)).toBe(6)
})
