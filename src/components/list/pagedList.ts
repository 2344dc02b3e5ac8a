import type { Ref } from 'vue'
import { usePage } from '@/platform/pages'
import type { PagerHandle } from './pager'

/**
 * Drives a paged list from its page: each show reloads the rows seen, a pull-down starts at page 1, and the
 * bottom brings more. `load` hands `n` on to the pager's `init`.
 */
export const usePagedList = (
  pager: Readonly<Ref<Pick<PagerHandle<unknown>, 'next'> | null>>,
  load: (n?: number) => unknown,
) =>
  usePage({
    onShow: () => void load(),
    onPullDownRefresh: () => void load(1),
    onReachBottom: () => void pager.value?.next(),
  })
