/*
 * Answers the HTTP requests about a live room, its playback and its statistics. The finders turn a
 * room, live or playback id into a live, or throw a Refusal that can carry the id of a preview or
 * playback to go to instead. What they return goes to the builders in records, or is changed in
 * place by the endpoints for likes, chat and stopping.
 */
import type { LiveChatLine } from '@/common/api/live/records'
import { type Area, endpoint, id, optional, Refusal, text } from '../../../endpoint'
import {
  anchorIdOf,
  type EndedLive,
  endedLives,
  endLive,
  findByPlayback,
  findLive,
  hasEnded,
  type Live,
  owned,
  previews,
  runningLiveOf,
  waitingPreviews,
} from '../../../model/lives'
import type { Shopper } from '../../../model/purchases'
import { hasTicket } from '../orders'
import { toRoom, toRoomRow, toSharers, toStats } from '../records'
import { CHAT_LINE, keepLine } from './chat'

const asked = { roomId: optional(id()), liveId: optional(id()) }

/**
 * A playback off the shelf remains open to its own anchor.
 */
const isOpenTo = ({ userId }: Shopper, live: EndedLive) => live.playback.isShelved || live.anchorId === userId

/** The preview of a paid live for which the user has no ticket. */
export const findUnpaid = (viewer: Shopper, live: Live) =>
  previews(viewer).find((preview) => preview.liveId === live.id && !hasTicket(viewer, preview))

/** A room that is off air leads to its next preview, or else to its last playback. */
function findInRoom(viewer: Shopper, anchorId: number): Live {
  // The order matters: a running live hides a waiting preview, and a preview hides older
  // playbacks. The ended live returned at the end isn't refused here; findOnAir does that.
  const running = runningLiveOf(viewer, anchorId)
  if (running) return running
  const preview = waitingPreviews(viewer).find((one) => one.anchorId === anchorId)
  if (preview) throw new Refusal(3, '直播还未开始', { preacquaintId: preview.id })
  const last = endedLives(viewer).find((live) => live.anchorId === anchorId)
  if (!last) throw new Refusal(404, '直播间不存在')
  return last
}

function findOwn(anchor: Shopper): Live {
  const live = runningLiveOf(anchor, anchor.userId)
  if (!live) throw new Refusal(1, '您没有正在进行的直播')
  return live
}

/**
 * A liveId wins over a roomId, and with neither the caller is taken to be an anchor asking for
 * their own live.
 */
function findOnAir(viewer: Shopper, { roomId, liveId }: { roomId?: number; liveId?: number }): Live {
  const live = liveId
    ? findLive(viewer, liveId)
    : roomId
      ? findInRoom(viewer, anchorIdOf(roomId))
      : findOwn(viewer)
  // The playback's id is given only to someone who may open it; others get null.
  if (hasEnded(live))
    throw new Refusal(2, '直播已结束', isOpenTo(viewer, live) ? { pdId: live.playback.id } : null)
  // This comes after the check for an ended live, so a user without a ticket hears that the live
  // is over, and findPlayback has to check the ticket again.
  const unpaid = findUnpaid(viewer, live)
  if (unpaid) throw new Refusal(3, '请先购买门票', { preacquaintId: unpaid.id })
  return live
}

export function findPlayback(viewer: Shopper, pbId: number): EndedLive {
  const live = findByPlayback(viewer, pbId)
  if (!isOpenTo(viewer, live)) throw new Refusal(1, '回放已下架')
  if (findUnpaid(viewer, live)) throw new Refusal(1, '购票后才能观看回放')
  return live
}

export const endpoints: Area = {
  'GET /api/live/detail': endpoint({
    login: 'optional',
    params: asked,
    answer: (call) => toRoom(call, findOnAir(call, call.params)),
  }),
  'GET /api/live/detail/simple': endpoint({
    login: 'optional',
    params: asked,
    answer: (call) => toRoomRow(call, findOnAir(call, call.params)),
  }),
  'GET /api/live/playback/detail': endpoint({
    login: 'optional',
    params: { id: id() },
    answer(call) {
      const room = toRoom(call, findPlayback(call, call.params.id))
      if (!room.videoUrl) throw new Refusal(1, '回放正在生成，请稍后再试')
      return room
    },
  }),
  'POST /api/live/playback/sendMsg': endpoint({
    params: { content: text(CHAT_LINE), liveId: id(), playbackId: id() },
    answer(call): LiveChatLine {
      const { content, liveId, playbackId } = call.params
      const live = findPlayback(call, playbackId)
      // Both ids come from the caller, so they must belong to the same live.
      if (live.id !== liveId) throw new Refusal(404, '回放不存在')
      // The line joins the playback's chat, not the live's; toRoom shows the two together.
      return keepLine(call, live.playback, content)
    },
  }),
  'GET /api/live/playback/liked/:pbId': endpoint({
    params: { pbId: id() },
    answer(call) {
      findPlayback(call, call.params.pbId).playback.likes++
    },
  }),
  'POST /api/live/stop': endpoint({
    answer(call) {
      // findOwn refuses when nothing is running, so endLive is reached only with the caller's own
      // running live.
      endLive(call, findOwn(call))
    },
  }),
  'GET /api/live/statistics/liveData': endpoint({
    params: { liveId: id() },
    // Takings are for the live's anchor only, while the list of sharers below has no such check.
    answer: (call) => toStats(call, owned(call, findLive(call, call.params.liveId))),
  }),
  'GET /api/live/statistics/liveFissions': endpoint({
    params: { liveId: id() },
    answer: (call) => toSharers(call, findLive(call, call.params.liveId)),
  }),
}
