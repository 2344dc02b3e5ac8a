/*
 * Fills a newly opened place with topics, thirty notes and followers. Topics go in first, because
 * seedNote looks them up by position. Each note is then derived from its index alone: the index
 * picks goods, author, words, type, likes and comments from short lists that are cycled through.
 * The same tenant data therefore gives the same notes, which tests can rely on.
 */
import type { NoteGoods, NoteMedia, NoteType } from '@/common/api/content/notes'
import { CLIP, LIVE_CLIP, photoOf, thumbnail } from '../../../media'
import { ago, HOUR } from '../../../model/clock'
import type { Goods } from '../../../model/goods'
import { type NoteDraft, publishNote, topics } from '../../../model/notes'
import { worldOpened } from '../../../model/signal'
import type { Place } from '../../../world'
import { seedComments } from './comments'
import { followersOf } from './records'

/**
 * Ids run from 901 to 930 and follow the index, not the order of publishing.
 */
const FIRST_NOTE = 901
const NOTE_COUNT = 30

const TOPICS = [
  '好物分享',
  '开箱日记',
  '回购清单',
  '送礼指南',
  '我的宝藏小店',
  '新手避坑',
  '周末宅家',
  '平价替代',
]

/** What people write of a goods: the words after its name, and the text. */
const WORDS = [
  [
    '，回购第三次了',
    '本来只想试试，现在全家都离不开它。\n用了三个月，品质一直很稳定。\n已经推荐给两位同事啦～',
  ],
  [
    '开箱，比想象的还好',
    '包装很用心，第二天就到了。拆开的一瞬间真的有被惊喜到，细节处理得很好，这个价位很难找到对手。',
  ],
  ['怎么挑？看这一篇就够', '三个小窍门，新手也不踩坑'],
  ['，送朋友被夸了', '体面又实用，她马上来问链接'],
  ['一个月真实感受', '优点缺点都说说，供大家参考'],
  ['，趁活动囤了两份', '算下来比平时便宜不少'],
  ['，我的每日小确幸', '忙了一天，回家看到它心情就好了'],
] as const

/**
 * Eight types against seven texts and seven authors, so the pairings shift from one round to the
 * next.
 */
const TYPES: NoteType[] = ['image', 'video', 'article', 'image', 'image', 'image', 'video', 'image']
const SHAPES = ['tall', 'square', 'wide', 'tall', 'square'] as const
const LIKES = [12_860, 326, 89, 0, 1204, 7, 0, 53]
/** Places among the company's people. The main user writes the fourth note, which is under review. */
const AUTHORS = [3, 5, 8, 0, 0, 6, 4]

/**
 * Divides the price of the first spec by 100 and writes it as text: 1290 becomes '12.9'.
 */
const toNoteGoods = ({ id, shopId, name, pictures, specs }: Goods): NoteGoods => ({
  goodsId: id,
  shopId,
  title: name,
  url: pictures[0],
  price: String((specs[0]?.price ?? 0) / 100),
})

function contentsOf(type: NoteType, goods: Goods, other: Goods, index: number): Partial<NoteDraft> {
  // The shape depends on the index only, so all pictures of one note share it, while the view
  // moves on to another photo.
  const address = (view: number) =>
    photoOf(goods.pictures[0] ?? '', SHAPES[index % SHAPES.length] ?? 'square', index + view)
  const picture = (view: number, tag?: NoteMedia['tag']) => ({
    originUrl: address(view),
    thumbUrl: thumbnail(address(view)),
    tag,
  })
  // Odd indexes get the live clip and two goods, even ones the plain clip and no goods. Index 1 is
  // of the first sort, index 6 of the second.
  if (type === 'video')
    return {
      media: [{ cover: address(0), url: index % 2 ? LIVE_CLIP : CLIP }],
      goods: index % 2 ? [goods, other].map(toNoteGoods) : [],
    }
  if (type === 'article')
    return {
      media: [picture(0)],
      body:
        `<h3>一看用料</h3><p>${goods.summary}好的用料经得起细看，到手先检查一遍。</p><img src="${goods.detailPictures[0]}">` +
        '<h3>二看口碑</h3><p>多翻翻追评，用过一段时间的人最有发言权。</p><h3>三看售后</h3><p>七天无理由是底线。</p>',
    }
  // Index 5, for example, is a single picture without tags. Other picture notes get three, the
  // first two with tagged goods.
  if (index % 3 === 2) return { media: [picture(0)] }
  return {
    media: [
      picture(0, [
        { type: 'goods', ...toNoteGoods(goods), x: 30, y: 190 },
        { type: 'custom', title: '闭眼入', x: 190, y: 60 },
      ]),
      picture(1, [{ type: 'goods', ...toNoteGoods(other), x: 40, y: 110 }]),
      picture(2),
    ],
  }
}

function seedNote(place: Place, index: number) {
  const { goods, people } = place.tenant
  // Takes two neighbouring goods, wrapping round at the end: index 0 uses positions 2 and 3, index
  // 1 uses 5 and 6.
  const [about, other] = [2, 3].map((step) => goods[(index * 3 + step) % goods.length])
  const authorId = people[AUTHORS[index % AUTHORS.length] ?? 0]?.info.user_id
  const [words, textBody] = WORDS[index % WORDS.length] ?? []
  const type = TYPES[index % TYPES.length]
  // A tenant with no goods, or with too few people for the chosen author, gets fewer notes instead
  // of an error.
  if (!about || !other || !authorId || !type) return
  // The contents are spread last so that their media replaces the empty list. Remainders 0, 6, 7
  // and 8 of index % 9 all lead to the first topic, which gets 13 of the 30 notes if none is
  // skipped, while the last two topics get none.
  const draft: NoteDraft = {
    authorId,
    type,
    textBody,
    title: `${about.name.split(' ')[0]}${words}`,
    tabId: 2 + (index % 3),
    topicId: topics(place)[index % 9 > 5 ? 0 : index % 9]?.id,
    isWaiting: index === 3,
    hasCommentsClosed: index === 5,
    media: [],
    ...contentsOf(type, about, other, index),
  }
  const note = publishNote(place, draft, FIRST_NOTE + index)
  note.earlierLikes = LIKES[index % LIKES.length] ?? 0
  // Notes that are waiting or closed to comments get none, so the 3 meant for index 5 is not used
  // there.
  if (!draft.isWaiting && !draft.hasCommentsClosed)
    seedComments(place, note, [12, 7, 1, 0, 0, 3][index % 6] ?? 0)
  if (index % 5 === 4) for (const { info } of people.slice(0, 4)) note.likers.add(info.user_id)
}

worldOpened.listen((place) => {
  topics(place).push(...TOPICS.map((title, at) => ({ id: 801 + at, title })))
  // Runs from the oldest to the newest: index 29 is set 204 hours back, index 0 one hour.
  for (let index = NOTE_COUNT - 1; index >= 0; index--)
    ago(place, (1 + index * 7) * HOUR, () => seedNote(place, index))
  const userIds = place.tenant.people.map(({ info }) => info.user_id)
  // Each person is followed by the next four in the list. The first therefore has up to four
  // followers and follows nobody, and the last has no followers.
  for (const [at, userId] of userIds.entries())
    for (const fan of userIds.slice(at + 1, at + 5)) followersOf(place, userId).add(fan)
})
