/*
 * Loads a note's comments and their replies in growing stretches, and posts what the user writes
 * as a comment or a reply. `choose` sets the target of the text; `pubNote` takes a snapshot of
 * text and target, asks for the login, saves through `postOnce` and then reloads. Requests
 * overlap, so a longer list is put in place only if the one it was built on is still there. Text
 * and target are kept across a reload of the page.
 */
import { computed, reactive, ref } from 'vue'
import type VAuth from '@/areas/account/vAuth.vue'
import { useLike } from '@/areas/content/likes'
import { tellDone } from '@/areas/content/told'
import { POST_UNMASKED } from '@/common/ajax/options'
import type { Id } from '@/common/api'
import type { NoteComment, NoteReply } from '@/common/api/content/comments'
import { isSameId } from '@/common/method/record'
import { typedSince } from '@/common/method/text'
import { useApp } from '@/common/services'
import { useAction } from '@/components/action/action'
import { usePostOnce } from '@/components/action/postOnce'
import { useKept } from '@/components/page/kept'
import { useLoad } from '@/components/page/load'
import type { Placed } from '@/components/page/placed'
import { platform } from '@/platform'
import { withMore } from './stretch'

export type Comments = ReturnType<typeof useComments>
export type Remark = NoteComment | NoteReply

/** As many as others may add while one waits for an answer. */
const NEWEST = 20

/**
 * A reply carries the id of the comment it belongs to, and a comment has just its own, so both
 * lead to the comment whose replies are to be loaded.
 */
const commentIdOf = (remark: Remark) => ('commentId' in remark && remark.commentId) || remark.id

/** The comments of a note, and what the user writes. `isInline`: they stand on the page, not in a sheet. */
export function useComments({
  noteId,
  auth,
  isInline,
}: {
  noteId(): Id
  auth: Placed<typeof VAuth>
  isInline: boolean
}) {
  const { $ajax, store } = useApp()
  const manner = { canNoToken: true, noAlert: true, loading: isInline } as const

  const list = ref<NoteComment[]>([])
  const total = ref(0)
  const text = ref('')
  /** What the text replies to. */
  const target = ref<Remark>()

  const find = (commentId?: number) => list.value.find(({ id }) => id === commentId)
  const askComments = (startIndex: number, pageSize: number) =>
    $ajax('/api/comment/list', { id: noteId(), startIndex, pageSize }, manner)
  const askReplies = (id: number, startIndex: number, pageSize: number) =>
    $ajax('/api/comment/reply/list', { id, startIndex, pageSize }, manner).promise()

  // One row more than is held leaves room for a comment just posted: with 6 on show, 7 are asked
  // for. The very first load therefore asks for a single one.
  const first = useLoad(({ wait }) => wait(askComments(0, list.value.length + 1)), {
    pull: false,
    // On the page an empty answer leaves the old rows standing, while the sheet is emptied by it.
    // The total is replaced in both cases.
    done({ data, page }) {
      if (data?.length || !isInline) list.value = data ?? []
      total.value = page?.total ?? 0
    },
  })

  const more = useAction(async () => {
    const held = list.value
    const longer = await withMore(held, (...stretch) => askComments(...stretch).promise())
    // A reload has put another list in place during the wait; rows built on the old one would undo
    // it.
    if (list.value !== held) return
    list.value = longer.rows
    total.value = longer.total
  })

  const moreReplies = useAction(
    async (_, comment: NoteComment) => {
      const held = comment.reply
      const { rows } = await withMore(held ?? [], (...stretch) => askReplies(comment.id, ...stretch))
      // The same guard as for the comments, here for one comment's replies. The key is the
      // comment's id, as several comments can be extended.
      if (comment.reply === held) comment.reply = rows
    },
    { key: ({ id }) => id },
  )

  /** The comments come back with only their first replies, so those of the one answered follow them. */
  async function reloadWith(commentId?: number) {
    // Counted before the reload, which replaces the rows and their replies.
    const shown = find(commentId)?.reply?.length ?? 0
    await first.reload()
    if (!commentId || !find(commentId)) return
    // One more than was on show, to include the new reply: 3 become 4. If this request fails, the
    // replies that came with the reload stay.
    const answer = await askReplies(commentId, 0, shown + 1).catch(() => undefined)
    // Looked up again, since the list may have been replaced while the replies were on their way.
    const comment = find(commentId)
    if (answer?.data && comment) comment.reply = answer.data
  }

  /** The comment that was last chosen for a reply, until its replies are loaded again. */
  let answered: number | undefined

  function choose(remark?: Remark) {
    target.value = remark
    // Clearing the target leaves this id as it is, so a later reload still brings back the replies
    // of that comment.
    if (remark) answered = commentIdOf(remark)
  }

  const { held } = useKept('comment', () => ({ text: text.value, target: target.value }))
  if (held) {
    text.value = held.text
    // Through `choose`, so that the id of the answered comment, which is not kept itself, is set
    // again too.
    choose(held.target)
  }

  /** What a reply answers is known by its ids, also after a reload. */
  const postOnce = usePostOnce({
    // Replies are asked for as a promise already, so they are wrapped to offer the same
    // `promise()` as the comments' request.
    list: ({ to }: { content: string; to?: { id: number; userId?: Id } }) =>
      to ? { promise: () => askReplies(to.id, 0, NEWEST) } : askComments(0, NEWEST),
    // Content alone would also match the same words from somebody else, so the author has to be
    // the user as well.
    isIt: ({ content, userId }: Remark, sent) =>
      content === sent.content && isSameId(userId, store.userInfo?.info.user_id),
    open: () => reloadWith(answered),
    isKept: true,
  })
  const save = (typed: string, target?: Remark) =>
    postOnce(
      { content: typed, to: target && { id: commentIdOf(target), userId: target.userId } },
      ({ content, to }) =>
        to
          ? $ajax('/api/comment/reply/save', { id: to.id, content, replyUserId: to.userId }, POST_UNMASKED)
          : $ajax('/api/comment/save', { id: noteId(), content }, POST_UNMASKED),
    )

  function refuseEmpty(typed: string) {
    if (typed.trim()) return
    platform.feedback.toast('请先输入评论哦~', { duration: 1000 })
    // The rejection ends `pubNote` at its `await`, before anything is sent.
    return Promise.reject()
  }

  const pubNote = useAction(async ({ ask }) => {
    // Read before the first wait, because the user can type or choose another remark during the
    // login and the save.
    const [typed, to, commentId] = [text.value, target.value, answered]
    // On the page an empty line is refused before the login is asked for; in the sheet the login
    // comes first and the check below follows.
    if (isInline) await refuseEmpty(typed)
    await ask(auth.value?.getUserInfo(null, true))
    await refuseEmpty(typed)
    await save(typed.trim(), to)
    tellDone()
    // The user may be writing the next one.
    text.value = typedSince(text.value, typed)
    // Not awaited, so posting counts as done without waiting for the lists. The id is the one from
    // the snapshot, even if another remark has been chosen since.
    reloadWith(commentId)
    // A next text, or another target chosen meanwhile, must not lose what it replies to.
    if (text.value || target.value !== to) return
    target.value = undefined
    answered = undefined
  })

  return reactive({
    list,
    total,
    text,
    first,
    more,
    moreReplies,
    choose,
    pubNote,
    hasMore: computed(() => total.value > 1 && list.value.length < total.value),
    /** None while the text is a new comment. */
    replyTitle: computed(() => target.value && `回复评论给：${target.value.nickName ?? ''}`),
    like: useLike(() => auth.value),
  })
}
