import { findLive } from '../../../model/lives'
import type { Shopper } from '../../../model/purchases'
import { people } from '../../../people'
import { memory } from '../../../world'

/** The app tells of a visit with each load of the room, but a viewer is brought only once. */
const counted = memory(() => new Set<string>())

/** A viewer has come to a live, or to its playback, by somebody else's link. */
export function creditSharer(viewer: Shopper, liveId: number, inviteCode: string, isPlayback: boolean) {
  const live = findLive(viewer, liveId)
  const brought = (isPlayback ? live.playback : live)?.brought
  const sharerId = people(viewer).find(({ info }) => info.invite_code === inviteCode)?.info.user_id
  const visit = [liveId, isPlayback, viewer.userId].join()
  if (!brought || !sharerId || sharerId === viewer.userId || counted(viewer).has(visit)) return
  counted(viewer).add(visit)
  brought.set(sharerId, (brought.get(sharerId) ?? 0) + 1)
}
