import type { LiveMessage } from '@/common/api/live/socket'
import { type Live, roomIdOf } from '../../../model/lives'
import type { Shopper } from '../../../model/purchases'
import type { Place, World } from '../../../world'

/** A user at the end of one socket. */
export interface Guest extends Shopper {
  /** The live that they have joined. */
  live?: Live
  send(message: LiveMessage): void
}

/** Not in a `memory`, which holds plain data only. */
const connected = new WeakMap<World, Set<Guest>>()

export function guestsOf({ world }: Place): Set<Guest> {
  const guests = connected.get(world) ?? new Set()
  connected.set(world, guests)
  return guests
}

export const guestsIn = (place: Place, live: Live) =>
  [...guestsOf(place)].filter((guest) => guest.live === live)

/** Tells everybody in a live, or only some users. */
export function tellRoom(place: Place, live: Live, message: LiveMessage, userIds?: number[]) {
  for (const guest of guestsIn(place, live))
    if (!userIds || userIds.includes(guest.userId))
      guest.send({ ...message, roomId: roomIdOf(live.anchorId) })
}
