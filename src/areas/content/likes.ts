import { reactive } from 'vue'
import type { Id } from '@/common/api'
import type { LikedKind, Likes } from '@/common/api/content/shared'
import type { Deferred } from '@/common/deferred'
import { isSameId } from '@/common/method/record'
import { useApp } from '@/common/services'
import { useAction } from '@/components/action/action'
import { useEvents } from '@/components/time/events'
import { platform } from '@/platform'

declare module '@/platform/events' {
  interface AppEvents {
    /** The user likes the note, or does no longer. */
    noteLiked: [id: Id, isLiked: boolean]
  }
}

/** What is needed of `vAuth`. */
export type Login = () => { getLogin(force: boolean, skipsInvitation: boolean): Deferred<unknown> } | null

type Liked = Likes & { id: number }

/** Gives the user's own like to a record that lacks it, or takes it back. */
function setLike(record: Likes, isLiked: boolean) {
  if (!!record.liked === isLiked) return
  const likedCount = Math.max(0, (Number(record.likedCount) || 0) + (isLiked ? 1 : -1))
  Object.assign(reactive(record), { liked: isLiked, likedCount })
}

/**
 * Likes a record or takes the like back. The record itself changes, at once: keep it reactive. So do the `notes`
 * that the view holds when one of them is liked elsewhere.
 */
export function useLike(auth: Login, notes: () => readonly Liked[] = () => []) {
  const { $ajax } = useApp()

  useEvents().on('noteLiked', (id, isLiked) => {
    for (const note of notes()) if (isSameId(note.id, id)) setLike(note, isLiked)
  })

  return useAction<[record: Liked, kind: LikedKind, sentId?: Id]>(
    async ({ ask }, record, relateType, relateId = record.id) => {
      await ask(auth()?.getLogin(true, true))
      const isLiked = !!record.liked
      function show(isNowLiked: boolean) {
        setLike(record, isNowLiked)
        if (relateType === 'moment') platform.events.emit('noteLiked', relateId, isNowLiked)
      }
      show(!isLiked)
      const like = { relateId, relateType, action: isLiked ? 1 : 0 } as const
      await $ajax('/api/moment/liked', like, { type: 'post' })
        .fail(() => show(isLiked))
        .promise()
    },
    { key: ({ id }, kind) => `${kind} ${id}` },
  )
}
