/*
 * Gathers the content a user has marked and reshapes it into the cards of a home page. Two people
 * are involved: `userId` decides which items are chosen, while `viewer` is the one for whom
 * `toMaterial` and `toEntry` prepare them.
 */
import type { CourseCard, MaterialCard } from '@/common/api/content/home'
import type { Interaction } from '@/common/api/content/materials'
import type { Shopper } from '../../model/purchases'
import { toEntry } from './college'
import { articles } from './collegeSeeds'
import { markersOf } from './marks'
import { materials } from './materialSeeds'
import { toMaterial } from './materials'

/** The materials and articles that a user likes or has collected, as their home page lists them. */
export function markedCards(viewer: Shopper, userId: number, kind: Interaction['interaction_type']) {
  // Materials and articles are looked up in the same marks by id alone, so their ids must not
  // overlap.
  const isMarked = (contentId: number) => markersOf(viewer, contentId, kind).has(userId)
  // Cards keep the order of `materials`, not the order in which they were marked.
  const brand_moment = materials(viewer)
    .filter(({ material }) => isMarked(material.moment_id))
    .map(({ material }): MaterialCard => {
      const { moment_id, type, content, image, video, announcer, ...more } = toMaterial(viewer, material)
      return {
        momentId: moment_id,
        type,
        content: content ?? '',
        image,
        video,
        nickName: announcer?.nickname,
        avatar: announcer?.avatar,
        showCss: more.show_css,
        tPublish: more.t_publish,
        nShared: more.n_shared,
      }
    })
  const college = articles(viewer)
    .filter(({ id }) => isMarked(id))
    .map((article): CourseCard => {
      const { id, picture, title, summary } = article
      // Only the formatted time and the watch count come from the entry; the rest is the article's
      // own.
      const { created_at, watch_num } = toEntry(viewer, article)
      return { id, cover: picture, title, subTitle: summary, createdAt: created_at, watchNum: watch_num }
    })
  return { brand_moment, college }
}
