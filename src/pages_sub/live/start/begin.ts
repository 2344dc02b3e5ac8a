import { POST_JSON, QUIET } from '@/common/ajax/options'
import { isUnanswered } from '@/common/ajax/unanswered'
import type { Failure, ParamsOf } from '@/common/api'
import type { LiveRoom } from '@/common/api/live/records'
import { isSameText } from '@/common/method/text'
import { useApp } from '@/common/services'
import { usePostOnce } from '@/components/action/postOnce'
import { platform } from '@/platform'

/** Begins a live. The server refuses a second one, so after a lost answer it is the one under way. */
export function useLiveBegin() {
  const { $ajax } = useApp()
  /** Refused while there is none. */
  const findOwn = () =>
    $ajax('/api/live/detail', {}, QUIET)
      .promise()
      .catch((failure: Failure) => (isUnanswered(failure) ? Promise.reject(failure) : { data: null }))
  const postOnce = usePostOnce({
    isKept: true,
    list: () => ({ promise: findOwn }),
    isIt: (live: LiveRoom, sent: { roomTitle?: string }) => isSameText(live.roomTitle, sent.roomTitle),
  })
  return (plan: ParamsOf<'POST /api/live/create'>) => {
    if (!plan.openObs && !platform.views.sendsLive) {
      platform.feedback.toast('网页中无法用摄像头直播，请用Obs推流')
      return Promise.reject()
    }
    return postOnce(plan, (sent) => $ajax('/api/live/create', sent, POST_JSON))
  }
}
