import type { LikedKind } from '@/common/api/content/shared'
import type { Place } from '../world'

export interface Likeable {
  /** The likes that it had when the world began. */
  earlierLikes: number
  /** User ids. */
  likers: Set<number>
}

export const withLikes = (): Likeable => ({ earlierLikes: 0, likers: new Set() })

export const likeCountOf = ({ earlierLikes, likers }: Likeable) => earlierLikes + likers.size

export const toLikes = ({ userId }: { userId: number }, record: Likeable) => ({
  liked: record.likers.has(userId),
  likedCount: likeCountOf(record),
})

/** Each area enters, at the top of its file, how its kind is found. It refuses what can't be liked. */
export const likeables: { [Kind in LikedKind]?: (place: Place, id: number) => Likeable } = {}
