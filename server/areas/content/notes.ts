/*
 * Serves community notes from memory: a listing of the notes and a switch for liking one. Six
 * notes are built from the goods and people at hand, and each is kept beside a set of the user ids
 * that like it. Both endpoints work on the same kept pairs, so a like shows in the next listing.
 * The seeded count stays as it is, and the size of the set is added when notes are read.
 */
import type { CommunityNote } from '@/common/api/content/notes'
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
  text,
} from '../../endpoint'
import { memory } from '../../world'

/** What people write of a goods: the words after its name, and the first line. */
const WORDS = [
  ['，回购第三次了', '本来只想试试，现在全家都离不开它'],
  ['开箱，比想象的还好', '包装很用心，第二天就到了'],
  ['怎么挑？看这一篇就够', '三个小窍门，新手也不踩坑'],
  ['，送朋友被夸了', '体面又实用，她马上来问链接'],
  ['一个月真实感受', '优点缺点都说说，供大家参考'],
  ['，趁活动囤了两份', '算下来比平时便宜不少'],
] as const

const TYPES = ['image', 'video', 'article'] as const

/** Each note with the users who have liked it since the world began. The fourth is under review. */
const notes = memory(({ goods, people, companyId }) =>
  WORDS.map(([title, textBody], index) => {
    // The remainder keeps the pick inside the list. With 10 goods, the six notes are about
    // positions 2, 5, 8, 1, 4 and 7.
    const about = goods[(index * 3 + 2) % goods.length]
    // Position 3 writes both the first and the last note. Where there is no such person, the
    // author's fields stay undefined.
    const author = people[[3, 5, 0, 4, 6, 3][index] ?? 0]?.info
    const picture = about?.detailPictures[index % 2]
    const note: CommunityNote = {
      id: companyId * 10 + 900 + index,
      type: TYPES[index % TYPES.length],
      category: 'recommendZone',
      bodySnapshot: {
        image: picture,
        imageUrl: picture,
        cover: picture,
        title: about?.name.split(' ')[0] + title,
      },
      textBody,
      goods: index % 2 ? null : { url: about?.pictures[0] },
      createUserId: author?.user_id,
      nickName: author?.nickname,
      avatar: author?.avatar,
      likedCount: [12_860, 326, 89, 0, 1204, 7][index],
      status: index === 3 ? 'wait' : 'approved',
    }
    // A set counts a user once, however often the same like is sent.
    return { note, likers: new Set<number>() }
  }),
)

/**
 * The spread makes a copy, so the sum does not flow back into the stored note: the first shows
 * 12860, and 12862 after two likes.
 */
export const notesFor = (call: Call<unknown>) =>
  notes(call).map(({ note, likers }) => ({
    ...note,
    liked: likers.has(call.userId),
    likedCount: (note.likedCount ?? 0) + likers.size,
  }))

export const endpoints: Area = {
  'GET /api/moment/home/random': endpoint({
    login: 'optional',
    params: { ...paging, showArticle: optional(flag()), contentIds: optional(text(/^\d+(,\d+)*$/)) },
    answer(call) {
      const { showArticle, contentIds } = call.params
      // Ids are compared as text, and a missing list lets all through.
      const wanted = notesFor(call).filter(
        ({ id, type }) =>
          (showArticle || type !== 'article') && (contentIds?.split(',').includes(String(id)) ?? true),
      )
      return paged(wanted, call.params)
    },
  }),
  'POST /api/moment/liked': endpoint({
    params: { relateId: id(), relateType: oneOf('moment'), action: oneOf(0, 1) },
    answer(call) {
      const found = notes(call).find(({ note }) => note.id === call.params.relateId)
      if (!found) throw new Refusal(404, '笔记不存在')
      if (found.note.status === 'wait') throw new Refusal(1, '笔记正在审核中')
      // Here `action` tells how things stand: 1 means already liked, so the like is withdrawn.
      if (call.params.action) found.likers.delete(call.userId)
      else found.likers.add(call.userId)
    },
  }),
}
