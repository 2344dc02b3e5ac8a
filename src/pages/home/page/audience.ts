/*
 * Picks out the items meant for a viewer by category, level and identity.
 */
import type { Id } from '@/common/api'
import type { Audience } from '@/common/api/home/decoration'
import { isGiven, isSameId } from '@/common/method/record'

export interface Viewer {
  categoryId?: Id
  level: number
  identity?: string
}

/** The blocks or buttons that the viewer sees. */
export function getFilter<Item extends Audience>(items: readonly Item[], viewer: Viewer): Item[] {
  return items.filter(({ id, level, identity }) => {
    if (isGiven(id) && isGiven(viewer.categoryId) && !isSameId(id, viewer.categoryId)) return false
    // A level list decides alone: with levels 2 and 3, a viewer of level 1 is refused even if the
    // identity matches.
    if (level?.length) return level.includes(viewer.level)
    return !identity?.length || (!!viewer.identity && identity.includes(viewer.identity))
  })
}
