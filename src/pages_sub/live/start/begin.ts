import { POST_JSON, QUIET } from '@/common/ajax/options'
import type { ParamsOf } from '@/common/api'
import { useApp } from '@/common/services'
import { usePostOnce } from '@/components/action/postOnce'

/** Begins a live. The server refuses a second one, so after a lost answer it is the one under way. */
export function useLiveBegin() {
  const { $ajax } = useApp()
  const postOnce = usePostOnce()

  async function findOwn() {
    const answer = await $ajax('/api/live/detail', {}, QUIET).promise()
    return { ...answer, data: [answer.data] }
  }
  const place = { list: () => ({ promise: findOwn }), isIt: () => true }
  return (plan: ParamsOf<'POST /api/live/create'>) =>
    postOnce(place, () => $ajax('/api/live/create', plan, POST_JSON))
}
