import { reactive } from 'vue'
import { isObsChosen } from '@/areas/live/obs'
import type { Id } from '@/common/api'
import type { LiveRoom, LiveStats } from '@/common/api/live/records'
import { decode } from '@/common/method'
import { platform } from '@/platform'
import type { PageQuery } from '@/platform/pages'

/** What the parts of a room share. */
export interface RoomState {
  /** True: the anchor; false: a viewer of the live; null: a viewer of a playback, or not known yet. */
  currentAnchor: boolean | null
  roomId: Id
  companyId: Id
  liveId: Id
  pbId: string
  res: LiveRoom | null
  /** An outside encoder sends the picture, not this phone. */
  isObs: boolean
  currentMute: boolean
  globalMute: boolean
  /** The summary, once the anchor has ended the live. */
  overPage: LiveStats | null
}

export function createRoomState(query: PageQuery): RoomState {
  const read = (name: string) => decode(query[name] ?? '')
  return reactive<RoomState>({
    currentAnchor: null,
    roomId: read('roomId'),
    companyId: read('companyId'),
    liveId: read('liveId'),
    pbId: read('pbId'),
    res: null,
    isObs: isObsChosen() || !platform.views.sendsLive,
    currentMute: false,
    globalMute: false,
    overPage: null,
  })
}

/** The user is the anchor, and hasn't ended the live. */
export const isHosting = (room: RoomState) => room.currentAnchor === true && !room.overPage
