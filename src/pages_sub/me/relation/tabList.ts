import { shallowRef, useTemplateRef } from 'vue'
import type { PagerHandle } from '@/components/list/pager'
import { usePage } from '@/platform/pages'

/**
 * A tab's own list, so that no other tab's answer can fill it. Each show of the page brings the rows seen up to
 * date. Its `vPage` is "pager".
 */
export function useTabList<Row>(load: (pager: PagerHandle<Row>) => unknown) {
  const pager = useTemplateRef<PagerHandle<Row>>('pager')
  usePage({
    onShow: () => void (pager.value && load(pager.value)),
    onPullDownRefresh: () => void (pager.value?.obj && pager.value.getData(1)),
    onReachBottom: () => void pager.value?.next(),
  })
  return shallowRef<Row[]>([])
}
