import { type Call, id, optional, Refusal } from '../../endpoint'
import { anchorIdOf, findLive, hasEnded, type Live, runningLiveOf } from '../../model/lives'

export const inLive = { liveId: optional(id()), roomId: optional(id()) }

/** The running live that a call names, by its id or by its room. */
export function askedLive(call: Call<{ liveId?: number; roomId?: number }>): Live {
  const { liveId, roomId = 0 } = call.params
  const live = liveId ? findLive(call, liveId) : runningLiveOf(call, anchorIdOf(roomId))
  if (!live || hasEnded(live)) throw new Refusal(1, '直播已结束')
  return live
}
