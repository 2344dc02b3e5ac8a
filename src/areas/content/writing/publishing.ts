import { ref } from 'vue'
import { POST_JSON } from '@/common/ajax/options'
import type { RequestDeferred } from '@/common/ajax/types'
import { isUnanswered } from '@/common/ajax/unanswered'
import type { Failure } from '@/common/api'
import type { Published } from '@/common/api/content/publishing'
import { isSameId } from '@/common/method/record'
import { pageAddress } from '@/common/method/url'
import { useAction } from '@/components/action/action'
import { type Posting, usePostOnce } from '@/components/action/postOnce'
import type VModal from '@/components/dialog/vModal.vue'
import type VFormError from '@/components/form/vFormError.vue'
import type { Placed } from '@/components/page/placed'
import { platform } from '@/platform'
import { usePage } from '@/platform/pages'
import { tellDone } from '../told'

const AGAINST_RULES = 87014

const NOUNS = { note: '动态', question: '提问', answer: '回答' }

declare module '@/platform/events' {
  interface AppEvents {
    contentPublished: [kind: keyof typeof NOUNS]
  }
}

interface Writing<Row> {
  kind: keyof typeof NOUNS
  /** The first thing that is wrong with the form. */
  findFault(): string | undefined
  send(manner: typeof POST_JSON): RequestDeferred<Published | null>
  /** What the user has made, to know whether it has changed. */
  getDraft(): unknown
  /** Where it stands once it is published. */
  shelf: Pick<Posting<Row>, 'list' | 'isIt'>
  forgetDraft(): void
  /** Asks before it publishes. */
  modal: Placed<typeof VModal>
  error: Placed<typeof VFormError>
}

const resultAddress = ({ id, type, category, status }: Partial<Published>) =>
  pageAddress('/pages_sub/community/success', {
    id,
    t: type,
    ...(category && { c: category }),
    state: status,
  })

/** Publishes a note, a question or an answer. */
export function usePublishing<Row extends Partial<Published>>({
  kind,
  findFault,
  send,
  getDraft,
  shelf,
  forgetDraft,
  modal,
  error,
}: Writing<Row>) {
  const postOnce = usePostOnce()
  /** The draft that an earlier visit has left. */
  let kept = ''
  /** The last one that was to be published, and what stood on the shelf before. */
  let tried = { draft: '', standing: [] as Row[] }
  usePage({
    onLoad() {
      kept = JSON.stringify(getDraft())
    },
  })

  /** Whatever is alike, but was published before, is another one. */
  async function publish() {
    const draft = JSON.stringify(getDraft())
    if (draft !== tried.draft) tried = { draft, standing: await listStanding() }
    const { standing } = tried
    // Its answer may have been lost on that visit.
    const published = draft === kept && standing.find(shelf.isIt)
    const isIt = (row: Row) => shelf.isIt(row) && !standing.some(({ id }) => isSameId(id, row.id))
    return published || postOnce({ list: shelf.list, isIt, tell }, () => send(POST_JSON))
  }

  async function listStanding() {
    try {
      return (await shelf.list().promise()).data ?? []
    } catch (failure) {
      if (!isUnanswered(failure as Failure)) return []
      tell(failure as Failure)
      throw failure
    }
  }

  /** Why the last try failed. */
  const failure = ref('')

  const refuse = (message: string) => error.value?.show(message)

  function tell({ code, msg }: Failure) {
    failure.value = Number(code) === AGAINST_RULES ? '内容不符合社区规则，请重新编辑' : msg || '请稍后重试'
    platform.feedback.toast(failure.value, { duration: 3000 })
  }

  const submit = useAction(async ({ ask, leave }) => {
    const fault = findFault()
    if (fault) return refuse(fault)
    await ask(
      modal.value?.show({
        content: `是否确定发布此${NOUNS[kind]}？`,
        confirmText: '确定',
        cancelText: '取消',
      }),
    )
    failure.value = ''
    const published = await publish()
    forgetDraft()
    platform.events.emit('contentPublished', kind)
    tellDone('发布成功')
    leave({ to: resultAddress(published ?? {}) })
  })

  return { submit, failure, refuse }
}
