import { findLive } from '../../../model/lives'
import type { Shopper } from '../../../model/purchases'
import { people } from '../../../people'

/** A viewer has come to a live, or to its playback, by somebody else's link. */
export function creditSharer(viewer: Shopper, liveId: number, inviteCode: string, isPlayback: boolean) {
  const live = findLive(viewer, liveId)
  const brought = (isPlayback ? live.playback : live)?.brought
  const sharerId = people(viewer).find(({ info }) => info.invite_code === inviteCode)?.info.user_id
  if (sharerId && sharerId !== viewer.userId) brought?.set(sharerId, (brought.get(sharerId) ?? 0) + 1)
}
