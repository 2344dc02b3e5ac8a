/*
 * Keeps the comments on community notes and the replies to them. One list per world holds all
 * comments, each with its replies inside, so a reply is reached through its comment. New remarks
 * pass through `write`, which checks the note and the wording, and the endpoint then puts them in
 * front. Reading goes through `toComment` and `toReply`, and then `cut` takes the wanted stretch.
 */
import { type Area, type Call, endpoint, id, number, optional, Paged, Refusal, text } from '../../../endpoint'
import { MINUTE, now, timeText } from '../../../model/clock'
import { nextId } from '../../../model/ids'
import { type Likeable, likeables, toLikes, withLikes } from '../../../model/likes'
import { checkWording, findNote, type Note } from '../../../model/notes'
import { memory, type Place } from '../../../world'
import { toWriter } from './records'

/**
 * What comments and replies have in common; being `Likeable`, both can be liked.
 */
interface Remark extends Likeable {
  id: number
  userId: number
  content: string
  createdAt: number
}

interface Reply extends Remark {
  commentId: number
  /**
   * Absent when the reply is to the comment as such and not to a particular person.
   */
  toUserId?: number
}

/** Comments and replies are kept the newest first. */
interface Comment extends Remark {
  noteId: number
  replies: Reply[]
}

/**
 * How many replies come along with a comment; the rest are fetched from the reply list, and
 * `replyCount` tells whether there are more.
 */
const FIRST_REPLIES = 2

const COMMENTS = [
  ...['被种草了，已经下单！', '请问发货快吗？', '同款，确实好用', '拍得真好看，求教程', '性价比怎么样呀'],
  ...[
    '给妈妈也买了一份，她很喜欢，说比她之前在商场买的好多了',
    '蹲一个后续',
    '先收藏，等活动',
    '写得好详细，谢谢分享',
  ],
  ...['我也回购了', '适合送人吗？', '来晚了，还有货吗'],
]
const REPLIES = [
  '眼光不错～',
  '我也想知道',
  '第二天就到了',
  '放心入',
  '谢谢，这就去看看',
  '同问',
  '已经用上啦',
  '+1',
]

const comments = memory((): Comment[] => [])

const remark = (place: Place, userId: number, content: string, remarkId: number): Remark => ({
  id: remarkId,
  userId,
  content,
  createdAt: now(place),
  ...withLikes(),
})

/** The first `count` of the usual comments, some with replies. */
export function seedComments(place: Place, note: Note, count: number) {
  const { people } = place.tenant
  // All values follow from the position. The comment at 0 comes 40 minutes after the note with 5
  // earlier likes, the one at 1 after 37 minutes with 0. The twelfth still comes 7 minutes after
  // the note, so going down the list means going back in time.
  const seeded = (content: string, at: number, remarkId: number) => ({
    ...remark(place, people[(at * 2 + 4) % people.length]?.info.user_id ?? 0, content, remarkId),
    createdAt: note.publishedAt + (40 - at * 3) * MINUTE,
    earlierLikes: (at * 7 + 5) % 12,
  })
  // A `count` above the twelve texts gives just twelve. Since positions stay below 100, ids of
  // different notes do not collide: note 12 has comments from 1200 on.
  for (const [at, content] of COMMENTS.slice(0, count).entries()) {
    const comment = seeded(content, at, note.id * 100 + at)
    // The first four comments get 8, 1, 0 and 2 replies, later ones none. Ids append one digit, so
    // comment 1200 has replies from 12000 to 12007, which leaves room for ten at most. Every
    // second reply is addressed to the comment's writer.
    const replies = REPLIES.slice(0, [8, 1, 0, 2][at] ?? 0).map((words, step) => ({
      ...seeded(words, at + step + 1, comment.id * 10 + step),
      createdAt: comment.createdAt + (10 - step) * MINUTE,
      commentId: comment.id,
      toUserId: step % 2 ? comment.userId : undefined,
    }))
    // Added at the end because the texts already run from newest to oldest.
    comments(place).push({ ...comment, noteId: note.id, replies })
  }
}

function findIn<T extends Remark>(list: T[], remarkId: number): T {
  const found = list.find(({ id }) => id === remarkId)
  if (!found) throw new Refusal(404, '评论不存在')
  return found
}

// These two registrations happen when the module is loaded; they let the like code find a comment
// or reply by its id.
likeables.comment = (place, commentId) => findIn(comments(place), commentId)
likeables.reply = (place, replyId) =>
  findIn(
    comments(place).flatMap(({ replies }) => replies),
    replyId,
  )

const toRemark = (call: Call<unknown>, one: Remark) => ({
  id: one.id,
  userId: one.userId,
  content: one.content,
  createdAt: timeText(one.createdAt),
  ...toWriter(call, one.userId),
  ...toLikes(call, one),
})

const toReply = (call: Call<unknown>, reply: Reply) => ({
  ...toRemark(call, reply),
  commentId: reply.commentId,
  toUserId: reply.toUserId,
  toNickName: reply.toUserId ? toWriter(call, reply.toUserId).nickName : undefined,
})

/**
 * Shows the newest replies, as the list begins with them.
 */
const toComment = (call: Call<unknown>, comment: Comment) => ({
  ...toRemark(call, comment),
  reply: comment.replies.slice(0, FIRST_REPLIES).map((reply) => toReply(call, reply)),
  replyCount: comment.replies.length,
})

const stretch = { id: id(), startIndex: number(0), pageSize: number(1, 1000) }
/**
 * Line breaks are allowed and count towards the 500 characters.
 */
const content = text(/^[\s\S]{1,500}$/)

/**
 * `startIndex` counts items, not pages: 40 with a `pageSize` of 20 gives items 40 to 59. Past the
 * end the list is empty, but the total is still right.
 */
const cut = <T>(list: T[], { startIndex, pageSize }: { startIndex: number; pageSize: number }) =>
  new Paged(list.slice(startIndex, startIndex + pageSize), list.length)

/**
 * Makes the remark without storing it; the caller adds `noteId` or `commentId` and does that. A
 * refusal here therefore leaves the list unchanged.
 */
function write(call: Call<{ content: string }>, noteId: number): Remark {
  const { isWaiting, hasCommentsClosed } = findNote(call, noteId)
  if (isWaiting || hasCommentsClosed) throw new Refusal(1, '这篇笔记暂不能评论')
  checkWording(call.params.content)
  return remark(call, call.userId, call.params.content, nextId(call))
}

export const endpoints: Area = {
  'GET /api/comment/list': endpoint({
    login: 'optional',
    params: stretch,
    answer(call) {
      const note = findNote(call, call.params.id)
      const all = comments(call).filter(({ noteId }) => noteId === note.id)
      return cut(
        all.map((comment) => toComment(call, comment)),
        call.params,
      )
    },
  }),
  'GET /api/comment/reply/list': endpoint({
    login: 'optional',
    params: stretch,
    answer(call) {
      // The `id` is that of the comment here, whereas the comment list takes that of the note.
      const { replies } = findIn(comments(call), call.params.id)
      return cut(
        replies.map((reply) => toReply(call, reply)),
        call.params,
      )
    },
  }),
  'POST /api/comment/save': endpoint({
    params: { id: id(), content },
    answer(call) {
      const noteId = call.params.id
      comments(call).unshift({ ...write(call, noteId), noteId, replies: [] })
    },
  }),
  'POST /api/comment/reply/save': endpoint({
    params: { id: id(), content, replyUserId: optional(id()) },
    answer(call) {
      const comment = findIn(comments(call), call.params.id)
      const toUserId = call.params.replyUserId
      // A reply can address only the comment's writer or someone who has already replied to it.
      if (toUserId && ![comment, ...comment.replies].some(({ userId }) => userId === toUserId))
        throw new Refusal(404, '回复的用户不存在')
      // The note is checked again through the comment, so closing a note's comments stops replies
      // as well.
      comment.replies.unshift({ ...write(call, comment.noteId), commentId: comment.id, toUserId })
    },
  }),
}
