import { isUnanswered } from '@/common/ajax/unanswered'
import type { Failure } from '@/common/api'
import { timeFilter } from '@/common/filters/time'
import { STILL_OPEN } from '@/common/payments'
import { useApp } from '@/common/services'
import { LOGIN_NEEDED } from '@/components/page/load'
import { platform } from '@/platform'
import type { Steps } from './action'

export interface Sending {
  /**
   * What must not be done twice: "transfer:3", by whatever tells two honest ones apart. A number that the page
   * itself lowers, as to what is left in stock, does not.
   */
  subject: string
  /** In the user's words: "转账 ¥500". */
  note: string
  /** Fen, for the page that tells of it. */
  amount?: number
}

export interface Look {
  /** Where the user sees whether it was done: "流水明细". */
  place: string
  /** Where nothing is to be looked at: "向上级确认". */
  how?: string
  /** Absent: it is on this page. */
  open?(): unknown
  /** Loads again what the page shows of it, such as a balance. */
  reload?(): unknown
}

/**
 * Sends what nobody can ask after, such as a transfer. When the answer is lost, it may have been done: the user
 * is told so and where to look, and can try again only after that, also at the next visit.
 */
export function useSendOnce({ how = '查看', place, open, reload }: Look) {
  const { payments, token } = useApp()

  async function tell(note: string) {
    const content = `没有收到“${note}”的结果，可能已经成功。请先${how}${place}，避免重复操作`
    const buttons = open
      ? { confirmText: '去查看', cancelText: '知道了' }
      : { confirmText: '知道了', cancelText: '' }
    if (await platform.feedback.modal({ content, ...buttons })) open?.()
  }

  async function clear({ ask }: Pick<Steps, 'ask'>, subject: string) {
    const before = payments.find(subject)
    if (!before) return
    const state = await payments.ask(subject)
    if (state === 'unpaid') return
    // The server tells nobody else, and shows them nothing to look at.
    if (!token.token) return Promise.reject(LOGIN_NEEDED)
    await reload?.()
    const { note = '支付', isTold } = before
    if (state === 'paid' || isTold) {
      platform.feedback.toast(state === 'paid' ? `“${note}”已成功` : STILL_OPEN)
      return Promise.reject()
    }
    // Without it, nobody would look for last night's in another year's flows.
    const sentAt = timeFilter(before.since, 'yyyy-MM-dd HH:mm')
    const content = `上一次“${note}”没有收到结果（${sentAt}发出）。请先${how}${place}：没有成功，或这次是另外一笔，再继续`
    const hasLooked = await ask(
      platform.feedback.modal({
        content,
        confirmText: '已核对，继续',
        cancelText: open ? '去查看' : '取消',
      }),
    )
    if (hasLooked === false) open?.()
    // Behind the question its page may have heard, and told, how it ended.
    if (!hasLooked || !payments.find(subject)) return Promise.reject()
    payments.end(subject)
  }

  async function sendOnce<T>(
    steps: Pick<Steps, 'ask'>,
    sending: Sending,
    send: () => { promise(): Promise<T> },
  ): Promise<T> {
    await clear(steps, sending.subject)
    payments.begin(sending)
    try {
      const answer = await send().promise()
      payments.end(sending.subject)
      return answer
    } catch (failure) {
      if (!isUnanswered(failure as Failure)) payments.end(sending.subject)
      else {
        await reload?.()
        await steps.ask(tell(sending.note))
      }
      throw failure
    }
  }
  return Object.assign(sendOnce, {
    /** Whoever has looked may go on. For asking before the user chooses and types; sending asks anyway. */
    clear,
  })
}
