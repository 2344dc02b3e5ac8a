import { computed } from 'vue'
import type VAuth from '@/areas/account/vAuth.vue'
import { useLike } from '@/areas/content/likes'
import { useSharer } from '@/areas/content/sharer'
import { tellDone } from '@/areas/content/told'
import { isSameId } from '@/common/method/record'
import { useApp } from '@/common/services'
import { useAction } from '@/components/action/action'
import { useLoad } from '@/components/page/load'
import type { Placed } from '@/components/page/placed'
import { useEvents } from '@/components/time/events'
import { platform } from '@/platform'
import { useHostPage } from '@/platform/pages'
import { useComments } from './comments'
import { linkOf } from './link'

export const REMOVAL_WARNING = '删除笔记后不可恢复，确认删除？'

export const leaveForFeed = () => platform.pages.redirectTo('/pages/community/index')

interface NotePage {
  kind: 'picture' | 'video'
  auth: Placed<typeof VAuth>
  /** Resolves with whether the user wants to. */
  confirmRemoval(): Promise<boolean | undefined> | undefined
}

/** What the two pages of a note share: the note, its comments, and what is done to the note itself. */
export function useNote({ kind, auth, confirmRemoval }: NotePage) {
  const { $ajax } = useApp()
  const opened = linkOf(useHostPage().query)
  const isVideo = kind === 'video'

  const manner = { canNoToken: true, noAlert: true, loading: isVideo && '加载中……' } as const
  const note = useLoad(() => $ajax('/api/moment/note/detail', opened, manner), { pull: false })
  useSharer()

  /** A video's page goes by the loaded note, the picture page by its address. */
  const link = computed(() => {
    if (!isVideo || !note.data) return opened
    const { momentId, type, category } = note.data
    return { id: momentId ?? opened.id, type, category }
  })
  const comments = useComments({ noteId: () => link.value.id, auth, isInline: !isVideo })

  const like = useLike(
    () => auth.value,
    () => (note.data ? [note.data] : []),
  )

  const remove = useAction(async ({ ask, leave }) => {
    if (!(await ask(confirmRemoval()))) return
    const { id } = link.value
    await $ajax('/api/moment/note/delete', { id }, { type: 'post' })
      .done(() => platform.events.emit('noteDeleted', id))
      .promise()
    tellDone()
    leave()
  })

  // The same note may be open on a page below. The page that deletes it leaves by itself.
  useEvents().on('noteDeleted', (id) => {
    if (!remove.busy && isSameId(id, link.value.id)) note.data = undefined
  })

  return {
    note,
    link,
    comments,
    remove,
    likeNote: () => note.data && like(note.data, 'moment', link.value.id),
  }
}
