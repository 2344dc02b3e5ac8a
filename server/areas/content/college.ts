/*
 * Serves the college: its tags, articles and lessons, their details, and the comments on them. An
 * article passes up to three gates, which are the viewer's level, the opening time and, for a
 * lesson on sale, a purchase. `toEntry` makes the part that lists and details share, and
 * `toDetail` adds the gates on top of it. Comments live in one list per world, and reads, likes
 * and shares come from the marks.
 */
import type { CollegeDetail, CollegeEntry, ContentComment } from '@/common/api/content/college'
import { type Area, endpoint, flag, id, oneOf, optional, paged, paging, Refusal, text } from '../../endpoint'
import { LIVE_CLIP, TUNE } from '../../media'
import { now, timeText } from '../../model/clock'
import { isPaid } from '../../model/orders'
import { levelOf, ownOrders, type Shopper } from '../../model/purchases'
import { me } from '../../people'
import { memory, type Place } from '../../world'
import { contentIdsOf } from '../order/detail'
import { type Article, articles, COLLEGE_TAGS } from './collegeSeeds'
import { countOnce, markersOf, timesOf } from './marks'

const MEDIA = { video: LIVE_CLIP, audio: TUNE, article: undefined }
const MEDIA_SECONDS = 20

/** Newest first. The first article has some from the start. */
const comments = memory(({ people }) =>
  ['照着做了一遍，第三天就出单了！', '讲得很实在，已经转给团队的伙伴。', '期待下一篇。'].map(
    (text_body, at): { contentId: number; comment: ContentComment } => {
      // Where the world has too few people, the comment simply goes without a name and avatar.
      const { avatar, nickname } = people[at + 3]?.info ?? {}
      // The age is fixed text, so it does not grow as time passes.
      const comment = { avatar, commenter_name: nickname, time_format: `${at + 1}小时前`, text_body }
      return { contentId: 9501, comment }
    },
  ),
)

const commentsOn = (place: Place, articleId: number) =>
  comments(place).flatMap(({ contentId, comment }) => (contentId === articleId ? comment : []))

function findArticle(place: Place, articleId: number): Article {
  const found = articles(place).find((article) => article.id === articleId)
  if (!found) throw new Refusal(404, '内容不存在')
  return found
}

/**
 * An article without a level asks for 0.
 */
const hasLevel = (viewer: Shopper, { level = 0 }: Article) => levelOf(viewer).level >= level

/**
 * One order must meet every condition by itself: paid, not refunded, and with a line of virtual
 * type 2 that names this article. A refund therefore takes the lesson away again, unless another
 * order covers it.
 */
const hasBought = (viewer: Shopper, article: Article) =>
  ownOrders(viewer).some(
    (order) =>
      isPaid(viewer, order) &&
      !order.refunded &&
      order.lines.some(({ notes }) => notes.virtualType === 2 && notes.contentIds?.includes(article.id)),
  )

/**
 * Counts start from the seeded reads, and one in thirty of those passes for a like: 12,860 reads
 * give 428 likes before those of real users are added. The last three characters of the time are
 * cut off.
 */
export function toEntry(viewer: Shopper, article: Article) {
  const likers = markersOf(viewer, article.id, 'like')
  return {
    article: { url: article.link ?? '', pic_thumb: article.picture, title: article.title },
    content: article.summary,
    created_at: timeText(article.createdTime).slice(0, -3),
    watch_num: article.reads + timesOf(viewer, article.id, 'read'),
    like_num: Math.floor(article.reads / 30) + likers.size,
    is_liked: likers.has(viewer.userId),
    is_collected: markersOf(viewer, article.id, 'collect').has(viewer.userId),
  } satisfies CollegeEntry
}

/**
 * The level is checked first, and a viewer below it gets the title and an error, nothing else.
 * After that, time and purchase are judged apart: a buyer of a lesson that is not open yet has
 * `detailReadable` true but no `url`.
 */
function toDetail(viewer: Shopper, article: Article): CollegeDetail {
  const { title, format = 'article', opensAt = -1, trialSeconds = 0, soldAs } = article
  if (!hasLevel(viewer, article)) return { title, error: { code: 'Con010002', desc: '等级不足' } }
  const { watch_num, like_num, is_liked, is_collected } = toEntry(viewer, article)
  // Without an opening time the default of -1 lies in the past, so the article is open.
  const isLock = opensAt > now(viewer)
  const isOwned = !soldAs || hasBought(viewer, article)
  // A trial length is enough to get the media without buying, but not before the opening time. For
  // a written article `MEDIA` holds undefined, so there is no `url` and the duration is 0.
  const url = !isLock && (isOwned || trialSeconds) ? MEDIA[format] : undefined
  // What is sold of a video or an audio is its media, of an article its text.
  const isWithheld = isLock || (!isOwned && format === 'article')
  // An unbought video keeps its full description here; an unbought text, or anything still locked,
  // shrinks to its summary.
  const body = isWithheld ? `<p>${article.summary}</p><p>解锁后可阅读全文。</p>` : article.body
  return {
    title,
    body,
    picThumb: article.picture,
    createdAt: timeText(article.createdTime),
    formatType: format,
    url,
    duration: url ? MEDIA_SECONDS : 0,
    unLockTime: opensAt,
    isLock,
    detailReadable: isOwned,
    contentTrialTime: trialSeconds,
    error: isOwned ? null : { code: 'Con010003', desc: '本节为付费内容，购买课程后即可学习' },
    nread: watch_num,
    nlike: like_num,
    isLiked: is_liked,
    isCollected: is_collected,
    nshare: timesOf(viewer, article.id, 'share'),
    ncomment: commentsOn(viewer, article.id).length,
  }
}

export const endpoints: Area = {
  'GET /api/moment2/content/tag/list': endpoint({
    login: 'optional',
    params: { ...paging, content_type: oneOf('college'), is_hide: optional(flag()) },
    answer({ params }) {
      // Hidden tags are left out unless `is_hide` is set, and the `isHidden` mark itself is not
      // sent.
      const tags = COLLEGE_TAGS.flatMap(({ isHidden, ...tag }) => (isHidden && !params.is_hide ? [] : tag))
      return paged(tags, params)
    },
  }),
  'GET /api/moment/college/list': endpoint({
    login: 'optional',
    params: { ...paging, tab_id: optional(id()) },
    answer(call) {
      const { tab_id } = call.params
      // The tag must match exactly. Articles above the viewer's level stay in the list, with
      // `readable` false.
      const rows = articles(call)
        .filter(({ tagId }) => !tab_id || tagId === tab_id)
        .map((article) => ({ ...toEntry(call, article), id: article.id, readable: hasLevel(call, article) }))
      return paged(rows, call.params)
    },
  }),
  'GET /api/moment/college/detail': endpoint({
    login: 'optional',
    params: { id: id() },
    answer: (call) => toDetail(call, findArticle(call, call.params.id)),
  }),
  'POST /api/moment/college/read': endpoint({
    login: 'optional',
    params: { moment_id: id() },
    // Going through `findArticle` refuses an unknown id before anything is counted.
    answer: (call) => countOnce(call, findArticle(call, call.params.moment_id).id, 'read'),
  }),
  'GET /api/moment2/content/goods_list_by_content': endpoint({
    login: 'optional',
    params: { content_id: id() },
    answer(call) {
      const { soldAs } = findArticle(call, call.params.content_id)
      // Only lessons carry `soldAs`, so a written article answers with an empty list.
      return soldAs ? [{ goodsId: soldAs.id, goodsName: soldAs.name, picture: soldAs.pictures[0] }] : []
    },
  }),
  'GET /api/moment2/content/content_list_by_order': endpoint({
    params: { order_id: id() },
    answer(call) {
      const contents = contentIdsOf(call, call.params.order_id, 2).map((content_id) => {
        const article = findArticle(call, content_id)
        return {
          ...toEntry(call, article),
          content_id,
          format_type: article.format,
          un_lock_time: article.opensAt ?? -1,
        }
      })
      // The type is 2 for several contents, and 1 for a single one or none.
      return { related_content_type: contents.length > 1 ? 2 : 1, contents }
    },
  }),
  'GET /api/moment2/content/config/info': endpoint({
    login: 'optional',
    params: { content_type: oneOf('college') },
    answer: ({ tenant }) => ({ enableComment: tenant.config.app?.purpose !== 'dealer' }),
  }),
  'GET /api/moment2/content/comment/list': endpoint({
    login: 'optional',
    params: { ...paging, content_id: id() },
    // An unknown id gives an empty page here, not a refusal.
    answer: (call) => paged(commentsOn(call, call.params.content_id), call.params),
  }),
  'POST /api/moment2/content/comment/create': endpoint({
    params: { content_id: id(), text_body: text(), commenter_nickname: optional(text()) },
    answer(call) {
      const { content_id, text_body } = call.params
      // Whoever may not read an article may not comment on it either.
      if (!hasLevel(call, findArticle(call, content_id))) throw new Refusal(403, '等级不足')
      if (text_body.length > 500) throw new Refusal(400, '评论不能超过500字')
      // Name and avatar come from the caller's profile; `commenter_nickname` is not used.
      const { avatar, nickname } = me(call).info
      const comment = { avatar, commenter_name: nickname, time_format: '刚刚', text_body }
      // Put in front, because the list is kept newest first.
      comments(call).unshift({ contentId: content_id, comment })
    },
  }),
}
