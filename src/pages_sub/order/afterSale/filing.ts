import { POST_JSON } from '@/common/ajax/options'
import { isUnanswered } from '@/common/ajax/unanswered'
import type { Failure, Id } from '@/common/api'
import type { AfterSaleBody, AfterSaleRecord } from '@/common/api/afterSale'
import { isSameId } from '@/common/method/record'
import { useApp } from '@/common/services'
import type { Steps } from '@/components/action/action'
import { usePostOnce } from '@/components/action/postOnce'
import { useSendOnce } from '@/components/action/sendOnce'
import { platform } from '@/platform'

/**
 * Files an application. Of two that are alike, both would be paid: one without an answer is looked for among those
 * of its order, and where that can't tell, the user has to look, also at the next visit.
 */
export function useFiling(reload: () => unknown) {
  const { $ajax, goPage, payments } = useApp()
  const postOnce = usePostOnce()
  const sendOnce = useSendOnce({ place: '售后列表', open: () => goPage('/pages/me/apply_list'), reload })
  /** Those that stood there before the first try. */
  let known: Id[] | undefined
  /** Looks for the last one, which got no answer. */
  let findLost: (() => Promise<boolean>) | undefined

  async function file(steps: Pick<Steps, 'ask'>, note: string, body: AfterSaleBody) {
    const { orderId, afterSaleId, launchType } = body
    // All of the user's: before another try, other goods of the order may be chosen.
    const list = () => $ajax('/api/after-sale/list', { page: 1, num: 100 }, { loading: true })
    known ??= ((await list().promise()).data ?? []).map(({ id }) => id)

    const isIt = ({ id, state, ...filed }: AfterSaleRecord) =>
      launchType === 'again'
        ? isSameId(id, afterSaleId) && state === 'reviewing'
        : isSameId(filed.orderId, orderId) && !known?.some((before) => isSameId(before, id))
    /** Without an answer, there is more to be told than that. */
    const tell = (failure: Failure) => {
      if (!isUnanswered(failure)) platform.feedback.toast(failure.msg)
    }
    const post = () => postOnce({ list, isIt, tell }, () => $ajax('/api/after-sale/create', body, POST_JSON))
    const subject = `afterSale:${orderId}`
    findLost = async () => {
      const { data } = await list().promise()
      const isFiled = !!data?.some(isIt)
      if (isFiled) payments.end(subject)
      return isFiled
    }
    await sendOnce(steps, { subject, note }, () => ({ promise: post }))
  }

  return Object.assign(file, {
    /** Whether an earlier try has come through: then nothing may be left to choose. */
    hasFiled: async () => !!(await findLost?.().catch(() => false)),
  })
}
