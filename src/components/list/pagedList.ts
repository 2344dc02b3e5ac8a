import type { Ref } from 'vue'
import { useApp } from '@/common/services'
import { NOT_YET, useLostAnswers } from '@/components/page/lostAnswers'
import { usePage } from '@/platform/pages'
import type { PagerHandle } from './pager'

interface PagedListOptions {
  /** Each show reloads the rows seen (the default), or only one after which the server may have others. */
  on?: 'show' | 'change'
}

/**
 * Drives a paged list from its page: a show reloads the rows seen, a pull-down starts at page 1, and the
 * bottom brings more. `load` hands `n` on to the pager's `init`.
 */
export function usePagedList(
  pager: Readonly<Ref<Pick<PagerHandle<unknown>, 'askedAt' | 'merror' | 'next'> | null>>,
  load: (n?: number) => unknown,
  { on = 'show' }: PagedListOptions = {},
) {
  const { changes } = useApp()
  let mark: number | undefined

  function ask(n?: number) {
    mark = changes.mark()
    load(n)
  }

  async function show() {
    if (on === 'show' || mark === undefined || pager.value?.merror || (await changes.since(mark))) ask()
  }

  useLostAnswers(ask, () => pager.value?.askedAt() ?? NOT_YET)
  return usePage({
    onShow: () => void show(),
    onPullDownRefresh: () => ask(1),
    onReachBottom: () => void pager.value?.next(),
  })
}
