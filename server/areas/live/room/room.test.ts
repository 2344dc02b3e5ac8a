/*
 * Tests the rules of a live room through the socket handlers and the endpoints together: pushing,
 * muting, tickets, private figures and credit for sharers. Each test opens a place of its own and
 * leans on the seeded live 1, its shelves and its people.
 */
import { expect, test } from 'vitest'
import type { LiveMessage } from '@/common/api/live/socket'
import { endLive, findLive, findPreview } from '../../../model/lives'
import { openPlace, refusalOf } from '../../../model/testing'
import { callAs } from '../../../testing'
import type { Place } from '../../../world'
import { welcome } from './visit'

/**
 * The seeds make 6004 the anchor of live 1 and mute 6007 in it.
 */
const [ANCHOR, VIEWER, MUTED] = [6004, 6002, 6007]
const roomId = 60040

function join(place: Place, userId: number) {
  const heard: LiveMessage[] = []
  const { hear } = welcome({ ...place, userId, send: (message) => heard.push(message) })
  hear({ eventType: userId === ANCHOR ? 1 : 2, roomId })
  // Forgets what was heard while joining, so that tests see only what follows. Setting the length
  // empties the same array that is returned below.
  heard.length = 0
  return { heard, send: (message: LiveMessage) => hear({ roomId, ...message }) }
}

test('only the anchor pushes, and a muted user is not heard', () => {
  const place = openPlace('live')
  // The viewer joins last, so the arrivals of the others aren't among what they have heard.
  const [anchor, muted, viewer] = [join(place, ANCHOR), join(place, MUTED), join(place, VIEWER)]
  const goodsId = findLive(place, 1).preShelf[0]
  // None of these three may reach the room: a push by a viewer, an event with no deed, and a line
  // from a muted user.
  viewer.send({ eventType: 13, goodsId })
  viewer.send({ eventType: 5 })
  muted.send({ eventType: 4, content: '在吗' })
  expect(viewer.heard).toEqual([])
  anchor.send({ eventType: 13, goodsId })
  expect(viewer.heard).toMatchObject([{ eventType: 13, goodsId, roomId }])
  expect(findLive(place, 1).shelf[0]).toBe(goodsId)
})

test('a paid live lets nobody in without a ticket', () => {
  const place = openPlace('live')
  // Live 1 began from preview 7. An empty ticket already makes it paid, and it has to be there
  // before anyone joins, as joining checks it.
  findPreview(place, 7).ticket = {}
  const [anchor, viewer] = [join(place, ANCHOR), join(place, VIEWER)]
  anchor.send({ eventType: 4, content: '开课' })
  expect(viewer.heard).toEqual([])
  for (const call of ['GET /api/live/detail', 'GET /api/live/detail/simple'] as const)
    expect(refusalOf(() => callAs({ ...place, userId: VIEWER }, call, { roomId }))).toBe('请先购买门票')
  const { playback } = endLive(place, findLive(place, 1))
  // Shelving the playback rules out the refusal for unshelved ones, which would come first.
  playback.isShelved = true
  const watch = () =>
    callAs({ ...place, userId: VIEWER }, 'GET /api/live/playback/detail', { id: playback.id })
  expect(refusalOf(watch)).toBe('购票后才能观看回放')
})

test("a live's takings and an unshelved playback are its anchor's alone", () => {
  const viewer = { ...openPlace('live'), userId: VIEWER }
  expect(refusalOf(() => callAs(viewer, 'GET /api/live/statistics/liveData', { liveId: 1 }))).toBe(
    '只有主播本人可以操作',
  )
  // Playback 102 is the second of the seeded past lives, which is left unshelved.
  expect(refusalOf(() => callAs(viewer, 'GET /api/live/playback/detail', { id: 102 }))).toBe('回放已下架')
})

test('a sharer is credited once for each viewer, and never for themselves', () => {
  const place = openPlace('live')
  const visit = { type: 'live_share', times: 0, shop_id: 6001, live_id: 1, invite_code: 'YX6001' }
  // The viewer counts once for two visits, the muted user once, and 6001 not at all for their own
  // link: 2. The seeds credit nobody with digit 1, so the count starts from nothing.
  for (const userId of [VIEWER, VIEWER, MUTED, 6001])
    callAs({ ...place, userId }, 'POST /api/radar/action', visit)
  expect(findLive(place, 1).brought.get(6001)).toBe(2)
})
