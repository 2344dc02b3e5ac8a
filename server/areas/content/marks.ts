import type { Interaction } from '@/common/api/content/materials'
import { memory, type Place } from '../../world'

// What users have done with materials and articles, which share one range of ids.

type Kind = Interaction['interaction_type']

const marks = memory(() => new Map<string, Set<number>>())
const counts = memory(() => new Map<string, number>())

/** The users who like or have collected a content. */
export function markersOf(place: Place, contentId: number, kind: Kind): Set<number> {
  const key = `${kind} ${contentId}`
  const users = marks(place).get(key) ?? new Set()
  marks(place).set(key, users)
  return users
}

export const timesOf = (place: Place, contentId: number, deed: 'read' | 'share') =>
  counts(place).get(`${deed} ${contentId}`) ?? 0

export function countOnce(place: Place, contentId: number, deed: 'read' | 'share') {
  counts(place).set(`${deed} ${contentId}`, timesOf(place, contentId, deed) + 1)
}
