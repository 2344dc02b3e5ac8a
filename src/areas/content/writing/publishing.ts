/*
 * Takes a text from the filled-in form to its result page. The returned `submit` looks for a
 * fault, takes the draft, asks the user, posts, and only then clears the stored draft, emits the
 * event and leaves. The caller supplies what differs between the kinds, while `failure` keeps the
 * message of the last failed try.
 */
import { ref } from 'vue'
import { POST_JSON } from '@/common/ajax/options'
import type { RequestDeferred } from '@/common/ajax/types'
import type { Failure } from '@/common/api'
import type { Published } from '@/common/api/content/publishing'
import { pageAddress } from '@/common/method/url'
import { useApp } from '@/common/services'
import { useAction } from '@/components/action/action'
import { type Shelf, usePostOnce } from '@/components/action/postOnce'
import type VModal from '@/components/dialog/vModal.vue'
import type VFormError from '@/components/form/vFormError.vue'
import type { Placed } from '@/components/page/placed'
import { platform } from '@/platform'
import { tellDone } from '../told'

/**
 * The failure code for which `tell` shows its own text instead of the server's message.
 */
const AGAINST_RULES = 87014

const NOUNS = { note: '动态', question: '提问', answer: '回答' }

declare module '@/platform/events' {
  interface AppEvents {
    contentPublished: [kind: keyof typeof NOUNS]
  }
}

interface Writing<Draft, Row> {
  kind: keyof typeof NOUNS
  /** The first thing that is wrong with the form. */
  findFault(): string | undefined
  /** What the user has made. */
  getDraft(): Draft
  send(draft: Draft, manner: typeof POST_JSON): RequestDeferred<Published | null>
  /** Where it stands once it is published. */
  shelf: Pick<Shelf<Draft, Row>, 'list' | 'isIt' | 'keptAs' | 'isKept'>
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
export function usePublishing<Draft, Row extends Partial<Published>>({
  kind,
  findFault,
  getDraft,
  send,
  shelf,
  forgetDraft,
  modal,
  error,
}: Writing<Draft, Row>) {
  const { goPage } = useApp()
  // `tell` can be passed before its place in the text because function declarations are hoisted.
  const postOnce = usePostOnce({ ...shelf, open: (published) => goPage(resultAddress(published)), tell })

  /** Why the last try failed. */
  const failure = ref('')

  const refuse = (message: string) => error.value?.show(message)

  // The code goes through `Number`, so "87014" matches as well as 87014. A failure without a
  // message gets the general request to try later.
  function tell({ code, msg }: Failure) {
    failure.value = Number(code) === AGAINST_RULES ? '内容不符合社区规则，请重新编辑' : msg || '请稍后重试'
    platform.feedback.toast(failure.value, { duration: 3000 })
  }

  const submit = useAction(async ({ ask, mask, leave }) => {
    const fault = findFault()
    if (fault) return refuse(fault)
    const draft = getDraft()
    await ask(
      modal.value?.show({
        content: `是否确定发布此${NOUNS[kind]}？`,
        confirmText: '确定',
        cancelText: '取消',
      }),
    )
    // A rejected question ends the action above this line, so the previous failure text then
    // stays.
    failure.value = ''
    mask()
    const published = await postOnce(draft, (sent) => send(sent, POST_JSON))
    // Reached only when the post has resolved. If it rejects, the stored draft stays and no event
    // is emitted.
    forgetDraft()
    platform.events.emit('contentPublished', kind)
    tellDone('发布成功')
    // The answer may be null; the address is then built without an id, type, category or status.
    leave({ to: resultAddress(published ?? {}) })
  })

  return { submit, failure, refuse }
}
