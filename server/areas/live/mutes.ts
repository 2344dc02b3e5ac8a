/*
 * Shows an anchor who is watching their live and lets them mute single viewers or the whole room.
 * The two are kept apart, as a set of muted users and a flag on the live. Each change is announced
 * through muteChanged after it is made.
 */
import type { LiveWatcher } from '@/common/api/live/records'
import {
  type Area,
  type Call,
  endpoint,
  flag,
  id,
  listOf,
  oneOf,
  optional,
  paged,
  paging,
  Refusal,
  text,
  type Values,
} from '../../endpoint'
import { muteChanged, owned, roomIdOf } from '../../model/lives'
import { askedLive, inLive } from './asked'
import { toFace } from './records'

const ofUsers = { ...inLive, userIds: listOf(id()) }

/**
 * The change is the name of the set method to call, which lets muting and unmuting share the
 * checks and the message.
 */
function setMuted(call: Call<Values<typeof ofUsers>>, change: 'add' | 'delete') {
  const live = owned(call, askedLive(call))
  const { userIds } = call.params
  // Checked for the whole list first: if one user has left the room, nobody's state changes.
  if (!userIds.every((userId) => live.watchers.has(userId))) throw new Refusal(404, '该用户不在直播间')
  for (const userId of userIds) live.muted[change](userId)
  muteChanged.tell(call, live, userIds)
}

export const endpoints: Area = {
  'GET /api/live/mute/watcher/list': endpoint({
    params: {
      ...paging,
      ...inLive,
      muteState: optional(oneOf('muted', 'unmuted')),
      nickname: optional(text()),
      userId: optional(id()),
    },
    answer(call) {
      const { watchers, muted, anchorId } = owned(call, askedLive(call))
      const { muteState, nickname = '', userId } = call.params
      const toWatcher = (watcher: number): LiveWatcher => ({
        ...toFace(call, watcher),
        roomId: roomIdOf(anchorId),
        muteState: muted.has(watcher) ? 'muted' : 'unmuted',
      })
      // The id is compared before rows are built, the nickname and mute state after, as they are
      // read from the row. A row without a nickname is dropped.
      const rows = [...watchers]
        .filter((watcher) => !userId || watcher === userId)
        .map(toWatcher)
        .filter((row) => (!muteState || row.muteState === muteState) && row.nickname?.includes(nickname))
      return paged(rows, call.params)
    },
  }),
  'POST /api/live/mute/mute': endpoint({ params: ofUsers, answer: (call) => setMuted(call, 'add') }),
  'POST /api/live/mute/unmute': endpoint({ params: ofUsers, answer: (call) => setMuted(call, 'delete') }),
  'GET /api/live/config/info': endpoint({
    params: inLive,
    // Needs no ownership, so viewers can read it too.
    answer: (call) => ({ globalMute: askedLive(call).isAllMuted }),
  }),
  'POST /api/live/config/update': endpoint({
    params: { ...inLive, globalMute: flag() },
    answer(call) {
      const live = owned(call, askedLive(call))
      // The set of muted users stays as it is, so lifting the room's mute doesn't free those muted
      // one by one.
      live.isAllMuted = call.params.globalMute
      muteChanged.tell(call, live)
    },
  }),
}
