import type { Ref } from 'vue'
import type { PagerHandle } from '@/components/list/pager'
import { usePage } from '@/platform/pages'

/** A list from its first page, whose pager alone tells of a failure. */
export const FROM_THE_TOP = { n: 1, canNoToken: true, noAlert: true } as const

/** Begins the list anew at every show and pull-down. */
export function useFreshList(
  pager: Readonly<Ref<Pick<PagerHandle<unknown>, 'next'> | null>>,
  load: () => void,
) {
  usePage({ onShow: load, onPullDownRefresh: load, onReachBottom: () => void pager.value?.next() })
}
