import type { Ref } from 'vue'
import type { Failure } from '@/common/api'
import { useApp } from '@/common/services'
import { NOT_YET, useLostAnswers } from '@/components/page/lostAnswers'
import { usePage } from '@/platform/pages'
import type { PagerHandle } from './pager'

interface PreparedList {
  /** What the list needs before it can be asked for. Done again once something on the server may have changed. */
  prepare(): Promise<unknown>
  /** Runs at every show from then on. */
  load(): void
}

/** Drives a paged list from its page: a failure to prepare it shows in the pager, with a retry. */
export function usePreparedList(
  pager: Readonly<Ref<Pick<PagerHandle<unknown>, 'askedAt' | 'fail' | 'next'> | null>>,
  { prepare, load }: PreparedList,
) {
  const { changes } = useApp()
  /** When the preparation that holds was begun. */
  let mark: number | undefined
  let isPreparing = false

  async function show() {
    if (isPreparing) return
    isPreparing = true
    try {
      if (mark === undefined || (await changes.since(mark))) {
        const begun = changes.mark()
        await prepare()
        mark = begun
      }
    } catch (failure) {
      return pager.value?.fail(show, (failure as Failure | undefined)?.msg)
    } finally {
      isPreparing = false
    }
    load()
  }

  useLostAnswers(show, () => pager.value?.askedAt() ?? NOT_YET)
  usePage({ onShow: show, onReachBottom: () => void pager.value?.next() })

  /** Does what a tap asks of the list; while that isn't ready, prepares it in its place. */
  return (act: () => void) => void (mark === undefined ? show() : act())
}
