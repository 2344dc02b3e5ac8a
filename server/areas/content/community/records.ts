/*
 * Turns stored notes into the shapes that clients get, and keeps who follows whom. Cards and
 * details share the fields built by common, then add what suits the note's type. Both take their
 * goods from goodsOf, so a card links to the first of the goods its detail lists.
 */
import type { CommunityNote, NoteDetail, NoteGoods } from '@/common/api/content/notes'
import type { Call } from '../../../endpoint'
import { timeText } from '../../../model/clock'
import { toLikes } from '../../../model/likes'
import { NOTE_CATEGORY, type Note, topics } from '../../../model/notes'
import { findPerson } from '../../../people'
import { memory, type Place } from '../../../world'

const fans = memory(() => new Map<number, Set<number>>())

/** The ids of those who follow a user. */
export function followersOf(place: Place, userId: number): Set<number> {
  // A first request stores the new set before returning it. Callers get the live set, so adding to
  // it, as the seeds do, makes someone a follower.
  const found = fans(place).get(userId) ?? new Set()
  fans(place).set(userId, found)
  return found
}

/**
 * Gives a placeholder name to an author who is no longer found, so their notes can still be shown.
 */
export function toWriter(place: Place, userId: number) {
  const info = findPerson(place, userId)?.info
  return { nickName: info?.nickname ?? '已注销用户', avatar: info?.avatar }
}

function goodsOf({ goods = [], media }: Note): NoteGoods[] {
  // Tags without both a goodsId and a shopId, such as the seeded custom ones, are no goods and
  // drop out.
  const tagged = media
    .flatMap(({ tag }) => tag ?? [])
    .flatMap(({ goodsId, shopId, title, url, price }) =>
      goodsId && shopId ? { goodsId, shopId, title, url, price } : [],
    )
  // Keeps one entry per goods, with ids compared as text. A repeated id keeps its first position
  // but takes the later data: goods [A] with tags [B, A2] give [A2, B], where A2 is A as tagged.
  return [...new Map([...goods, ...tagged].map((one) => [String(one.goodsId), one])).values()]
}

const common = (call: Call<unknown>, note: Note) => ({
  id: note.id,
  type: note.type,
  category: NOTE_CATEGORY,
  textBody: note.textBody,
  createUserId: note.authorId,
  ...toWriter(call, note.authorId),
  ...toLikes(call, note),
  status: note.isWaiting ? ('wait' as const) : ('approved' as const),
})

export function toCard(call: Call<unknown>, note: Note): CommunityNote {
  const [first] = note.media
  const [linked] = goodsOf(note)
  const pictures = {
    image: { image: first?.thumbUrl },
    article: { imageUrl: first?.originUrl },
    video: { cover: first?.cover },
  }
  return {
    ...common(call, note),
    bodySnapshot: { ...pictures[note.type], title: note.title },
    goods: linked ? { url: linked.url } : null,
  }
}

export function toDetail(call: Call<unknown>, note: Note): NoteDetail {
  const [first] = note.media
  const topic = topics(call).find(({ id }) => id === note.topicId)
  const contents = {
    image: { image: note.media },
    article: { imageUrl: first?.originUrl, body: note.body },
    video: { cover: first?.cover, url: first?.url },
  }
  // Here deleted is true when the viewer wrote the note, the same condition under which the delete
  // endpoint lets them remove it. The flag concern tells whether the viewer follows the author.
  return {
    ...common(call, note),
    ...contents[note.type],
    momentId: note.id,
    title: note.title,
    goods: goodsOf(note),
    topic: topic ? { id: topic.id, title: topic.title } : null,
    commentEnabled: !note.hasCommentsClosed,
    concern: followersOf(call, note.authorId).has(call.userId),
    deleted: note.authorId === call.userId,
    publishTime: timeText(note.publishedAt),
  }
}
