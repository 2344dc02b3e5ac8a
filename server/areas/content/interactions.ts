/*
 * Records likes, collections and shares of materials and articles. The endpoints find the content
 * first and then change the sets and counts kept in marks, from which the material answers read
 * them back. When a place opens, the first person gets some marks in advance.
 */
import type { Interaction } from '@/common/api/content/materials'
import { type Area, type Call, endpoint, id, oneOf, optional, Refusal } from '../../endpoint'
import { worldOpened } from '../../model/signal'
import type { Place } from '../../world'
import { articles } from './collegeSeeds'
import { countOnce, markersOf } from './marks'
import { materials } from './materialSeeds'

const interaction = { content_id: id(), interaction_type: oneOf('like', 'collect') }

/** What the main user has marked before, so that their home page has a row of each shape. */
const MARKED = { collect: [9009, 9010, 9011, 9014, 9503, 9510], like: [9010, 9012, 9508] }

// Writes to the sets directly, without checkContent, so the ids in MARKED have to be kept in line
// with the seeded contents by hand. An empty list of people simply adds nothing.
worldOpened.listen((place) => {
  for (const { info } of place.tenant.people.slice(0, 1))
    for (const kind of ['collect', 'like'] as const)
      for (const contentId of MARKED[kind]) markersOf(place, contentId, kind).add(info.user_id)
})

/**
 * One id is looked up among both materials and articles, so the two must not overlap.
 */
function checkContent(place: Place, contentId: number) {
  const isKnown =
    materials(place).some(({ material }) => material.moment_id === contentId) ||
    articles(place).some((article) => article.id === contentId)
  if (!isKnown) throw new Refusal(404, '内容不存在')
}

/**
 * Checks before asking for the set, because markersOf would create and keep one for any id.
 */
function markers(call: Call<Interaction & { content_id: number }>) {
  checkContent(call, call.params.content_id)
  return markersOf(call, call.params.content_id, call.params.interaction_type)
}

export const endpoints: Area = {
  'POST /api/moment2/content/interaction/create': endpoint({
    params: interaction,
    // Liking twice changes nothing, as a set holds each user once. The void keeps the set itself
    // out of the answer.
    answer: (call) => void markers(call).add(call.userId),
  }),
  'POST /api/moment2/content/interaction/cancel': endpoint({
    params: interaction,
    // Cancelling a mark that was never made is no error.
    answer: (call) => void markers(call).delete(call.userId),
  }),
  'POST /api/moment/share/create': endpoint({
    login: 'optional',
    params: { moment_id: id(), content_type: optional(oneOf('node')) },
    answer(call) {
      // No screen tells how often a note was shared.
      if (call.params.content_type) return
      // Only shares without a content_type get here; toMaterial adds them to the seeded number.
      checkContent(call, call.params.moment_id)
      countOnce(call, call.params.moment_id, 'share')
    },
  }),
}
