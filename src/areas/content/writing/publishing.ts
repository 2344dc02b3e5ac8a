import { ref } from 'vue'
import { POST_JSON, QUIET } from '@/common/ajax/options'
import type { RequestDeferred } from '@/common/ajax/types'
import type { Published } from '@/common/api/content/publishing'
import { pageAddress } from '@/common/method/url'
import { useAction } from '@/components/action/action'
import type VModal from '@/components/dialog/vModal.vue'
import type VFormError from '@/components/form/vFormError.vue'
import type { Placed } from '@/components/page/placed'
import { platform } from '@/platform'
import { tellDone } from '../told'

const AGAINST_RULES = 87014
const QUIET_POST = { ...POST_JSON, ...QUIET }

const NOUNS = { note: '动态', question: '提问', answer: '回答' }

declare module '@/platform/events' {
  interface AppEvents {
    contentPublished: [kind: keyof typeof NOUNS]
  }
}

interface Writing {
  kind: keyof typeof NOUNS
  /** The first thing that is wrong with the form. */
  findFault(): string | undefined
  send(manner: typeof QUIET_POST): RequestDeferred<Published | null>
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
export function usePublishing({ kind, findFault, send, forgetDraft, modal, error }: Writing) {
  /** Why the last try failed. */
  const failure = ref('')

  const refuse = (message: string) => error.value?.show(message)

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
    const { data } = await send(QUIET_POST)
      .fail((reason) => {
        const isRefused = Number(reason?.code) === AGAINST_RULES
        failure.value = isRefused ? '内容不符合社区规则，请重新编辑' : reason?.msg || '请稍后重试'
        platform.feedback.toast(failure.value, { duration: 3000 })
      })
      .promise()
    forgetDraft()
    platform.events.emit('contentPublished', kind)
    tellDone('发布成功')
    leave({ to: resultAddress(data ?? {}) })
  })

  return { submit, failure, refuse }
}
