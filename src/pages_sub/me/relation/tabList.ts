import { onMounted, shallowRef, useTemplateRef } from 'vue'
import type { PagerHandle } from '@/components/list/pager'
import { usePage } from '@/platform/pages'

/** A tab's own list, loaded as the tab appears, so that no other tab's answer can fill it. Its `vPage` is "pager". */
export function useTabList<Row>(begin: (pager: PagerHandle<Row>) => unknown) {
  const pager = useTemplateRef<PagerHandle<Row>>('pager')
  onMounted(() => pager.value && begin(pager.value))
  usePage({ onReachBottom: () => pager.value?.next() })
  return shallowRef<Row[]>([])
}
