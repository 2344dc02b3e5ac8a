import { type Ref, shallowRef } from 'vue'
import type { PagerHandle } from '@/components/list/pager'
import { usePage } from '@/platform/pages'

/**
 * A tab's own list, so that no other tab's answer can fill it. Each show of the page brings the rows seen up to
 * date.
 */
export function useTabList<Row>(
  pager: Readonly<Ref<PagerHandle<Row> | null>>,
  load: (pager: PagerHandle<Row>) => unknown,
) {
  usePage({
    onShow: () => void (pager.value && load(pager.value)),
    onPullDownRefresh: () => void (pager.value?.obj && pager.value.getData(1)),
    onReachBottom: () => void pager.value?.next(),
  })
  return shallowRef<Row[]>([])
}
