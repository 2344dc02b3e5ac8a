import { POST_JSON } from '@/common/ajax/options'
import type { Flag, Id } from '@/common/api'
import { isSameId } from '@/common/method/record'
import { useApp } from '@/common/services'
import { useEvents } from '@/components/time/events'
import { platform } from '@/platform'

declare module '@/platform/events' {
  interface AppEvents {
    /** The user follows the anchor, or does no longer. */
    anchorFollowed: [userId: Id, isFollowing: boolean]
  }
}

/** What tells of an anchor whether the user follows them. */
interface Followed {
  userId?: Id
  isSubscribe?: Flag
  fansCount?: number
}

/**
 * Gives the function that follows a record's anchor, or ends that. The records that the view holds follow
 * whatever is done to their anchors, here or on another page.
 */
export function useFollows(held: () => readonly Followed[]) {
  const { $ajax } = useApp()

  useEvents().on('anchorFollowed', (userId, isFollowing) => {
    for (const record of held()) {
      if (!isSameId(record.userId, userId) || !!record.isSubscribe === isFollowing) continue
      record.isSubscribe = isFollowing
      record.fansCount = Math.max(0, (record.fansCount ?? 0) + (isFollowing ? 1 : -1))
    }
  })

  return ({ userId = '', isSubscribe }: Followed) =>
    $ajax('/api/live/subscribe', { userId, action: isSubscribe ? 0 : 1 }, POST_JSON)
      .done(() => platform.events.emit('anchorFollowed', userId, !isSubscribe))
      .promise()
}
