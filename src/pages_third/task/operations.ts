/*
 * Supplies what the task pages do with tasks: load them through a pager, switch their state, and
 * open, copy or share their material. Each part is set up with the component and gives back
 * functions for its taps. Server changes and sharing run as actions, whose steps wait for one
 * another.
 */
import type { Ref } from 'vue'
import { useChatMode } from '@/areas/customer/chatMode'
import { isOpen, taskAddress } from '@/areas/task/rules'
import { POST_JSON } from '@/common/ajax/options'
import type { Failure } from '@/common/api'
import type { MotTask, TaskQuery } from '@/common/api/task'
import { isGiven } from '@/common/method/record'
import { pageAddress } from '@/common/method/url'
import { useApp } from '@/common/services'
import { isLoginMissing } from '@/common/store/login'
import { useAction } from '@/components/action/action'
import type VModal from '@/components/dialog/vModal.vue'
import type { PagerHandle } from '@/components/list/pager'
import type { Placed } from '@/components/page/placed'
import { copyText } from '@/components/text/copyText'
import { platform } from '@/platform'
import { usePage } from '@/platform/pages'
import { linkOf, shareCardOf } from './material'

/** Gives the function that loads the tasks of a query: the first page of others, or those seen once more. */
export function useTaskList(pager: Readonly<Ref<PagerHandle<MotTask> | null>>, tasks: Ref<MotTask[]>) {
  const { suffix, canNoToken, renewLogin } = useChatMode()
  // The pager is looked up at the moment of the event, since the ref may still be null during
  // setup.
  usePage({ onReachBottom: () => void pager.value?.next() })

  return (parm: TaskQuery, n?: 1) => {
    // With n = 1 the old tasks go before the new query is sent; without it they stay on screen
    // while they are loaded again.
    if (n) tasks.value = []
    const url = `/api/mot/tasks${suffix}` as const
    pager.value?.init({
      url,
      parm,
      n,
      pagenum: 5,
      type: 'post',
      isJson: true,
      canNoToken,
      fail: renewLogin,
    })
  }
}

/** Marks an open task as completed, or a completed one as open. */
export function useStateToggle(modal: Placed<typeof VModal>, reload: () => Promise<unknown>) {
  const { $ajax } = useApp()
  return useAction(
    async ({ ask }, task: MotTask) => {
      // The state sent is the opposite of the present one: -1 completes an open task, 0 opens it
      // again.
      const [state, word] = isOpen(task) ? ([-1, '已完成'] as const) : ([0, '未完成'] as const)
      await ask(
        modal.value?.show({ content: `标记任务为${word}？`, cancelText: '取消', confirmText: '确定' }),
      )
      await $ajax('/api/mot/task/update', { id: task.id, state }, POST_JSON).promise()
      platform.feedback.toast('操作成功', { icon: 'success' })
      // Waiting here keeps the action going until the list shows the new state.
      await reload()
    },
    { key: ({ id }) => id },
  )
}

/** What the taps on a task and its material do. */
export function useTaskTaps() {
  const services = useApp()
  const { $ajax, goPage, trust, store, wechat } = services
  return {
    openTask: (task: MotTask) => goPage(taskAddress(task)),
    openLink: (task: MotTask) => goPage(trust(linkOf(task)?.url)),
    openCustomer({ customerInfo }: MotTask) {
      const id = customerInfo?.id
      // A task without a customer id opens nothing.
      if (isGiven(id)) goPage(pageAddress('/pages_sub/me/relation/customer', { id }))
    },
    copyRecommended({ taskId, extendedInfo }: MotTask) {
      const options = { type: 'post', isJson: true, noAlert: true } as const
      // The count isn't waited for and its failure raises no alert, so it can't delay or spoil the
      // copying.
      void $ajax('/api/mot/task/event/incr', { eventType: 'textCopy', taskId }, options)
      return copyText(extendedInfo?.content ?? '')
    },
    share: useAction(async ({ ask }, task: MotTask) => {
      // The card names its inviter, whom not every build knows from its start.
      const profile = store.getProfile().catch((failure?: Failure) => {
        // Only a missing login stops the sharing. After another failure the card is made with
        // whatever the store already knows.
        if (isLoginMissing(services, failure)) throw failure
      })
      // Has to come before the card is built, which reads the invite code from the store.
      await ask(profile, { busy: true })
      const card = shareCardOf(store, task)
      // A task without a link has no card, and the action ends quietly.
      if (card) await ask(wechat.shareCard(card))
    }),
  }
}
