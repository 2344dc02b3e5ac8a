/*
 * Answers the pages about one user: who they are, how many cards each kind holds, and the cards
 * themselves. The count and the card list both go through cardsOf, so the privacy of a collection
 * is checked in one place for both. Notes are filtered here, while liked or collected materials
 * and courses come from markedCards.
 */
import type { CardKind, ContentCard, HomeShelf } from '@/common/api/content/home'
import {
  type Area,
  type Call,
  endpoint,
  flag,
  id,
  oneOf,
  optional,
  paged,
  paging,
  Refusal,
} from '../../../endpoint'
import { sum } from '../../../model/amounts'
import { likeCountOf } from '../../../model/likes'
import { isVisibleTo, notes } from '../../../model/notes'
import { findPerson, people } from '../../../people'
import { markedCards } from '../cards'
import { followersOf, toCard, toWriter } from './records'

type Visit = Call<{ userId: number; type: HomeShelf; showArticle?: boolean }>

const shelf = { userId: id(), type: oneOf('all', 'collect', 'like') }

function noteCardsOf(call: Visit) {
  // The count endpoint declares no showArticle, so articles are counted there; this default makes
  // the card list agree when it too is sent without one.
  const { userId, type, showArticle = true } = call.params
  return notes(call)
    .filter((note) => isVisibleTo(call.userId, note) && (showArticle || note.type !== 'article'))
    .filter(
      ({ authorId, likers }) =>
        ({ all: authorId === userId, like: likers.has(userId), collect: false })[type],
    )
    .map((note) => toCard(call, note))
}

/**
 * Builds all three kinds even when the caller wants one. The refusal comes first, so nobody else's
 * collection is gathered. Under 'collect' the node list is empty, as notes can only be written or
 * liked here.
 */
function cardsOf(call: Visit): Record<CardKind, ContentCard[]> {
  const { userId, type } = call.params
  if (type === 'collect' && userId !== call.userId) throw new Refusal(403, '收藏仅自己可见')
  return {
    node: noteCardsOf(call),
    ...(type === 'all' ? { brand_moment: [], college: [] } : markedCards(call, userId, type)),
  }
}

export const endpoints: Area = {
  'GET /api/moment/home/info': endpoint({
    login: 'optional',
    params: { userId: id() },
    answer(call) {
      const { userId } = call.params
      // Must come before toWriter, which would answer for an unknown user with a placeholder name.
      if (!findPerson(call, userId)) throw new Refusal(404, '用户不存在')
      // Followers are stored by the user followed, so fansCount is the size of one set, while
      // concernCount has to look through the followers of every person for this user.
      const fans = followersOf(call, userId)
      return {
        ...toWriter(call, userId),
        isCurUser: userId === call.userId,
        isConcern: fans.has(call.userId),
        fansCount: fans.size,
        concernCount: people(call).filter(({ info }) => followersOf(call, info.user_id).has(userId)).length,
        likedCount: sum(
          notes(call).filter(({ authorId }) => authorId === userId),
          likeCountOf,
        ),
      }
    },
  }),
  'GET /api/moment/home/count': endpoint({
    params: shelf,
    answer(call) {
      const { node, brand_moment, college } = cardsOf(call)
      return { node: node.length, brand_moment: brand_moment.length, college: college.length }
    },
  }),
  'GET /api/moment/home/moment': endpoint({
    login: 'optional',
    params: {
      ...paging,
      ...shelf,
      showArticle: optional(flag()),
      category: oneOf('node', 'brand_moment', 'college'),
    },
    answer: (call) => paged(cardsOf(call)[call.params.category], call.params),
  }),
}
