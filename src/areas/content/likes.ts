import type { Id } from '@/common/api'
import type { LikedKind, Likes } from '@/common/api/content/shared'
import type { Deferred } from '@/common/deferred'
import { useApp } from '@/common/services'
import { useAction } from '@/components/action/action'

/** What is needed of `vAuth`. */
export type Login = () => { getLogin(force: boolean, skipsInvitation: boolean): Deferred<unknown> } | null

/** The likes of a record once the user's own has been given, or taken back. */
export function likesAfter({ liked, likedCount }: Likes, isLiked: boolean): Likes {
  if (!!liked === isLiked) return { liked, likedCount }
  return { liked: isLiked, likedCount: Math.max(0, (Number(likedCount) || 0) + (isLiked ? 1 : -1)) }
}

/** Likes a record or takes the like back, and changes the record itself: keep it reactive. */
export function useLike(auth: Login) {
  const { $ajax } = useApp()
  return useAction<[record: Likes & { id: number }, kind: LikedKind, sentId?: Id]>(
    async ({ ask }, record, relateType, relateId) => {
      await ask(auth()?.getLogin(true, true))
      const isLiked = !!record.liked
      const like = { relateId: relateId ?? record.id, relateType, action: isLiked ? 1 : 0 } as const
      await $ajax('/api/moment/liked', like, { type: 'post' }).promise()
      Object.assign(record, likesAfter(record, !isLiked))
    },
    { key: ({ id }, kind) => `${kind} ${id}` },
  )
}
