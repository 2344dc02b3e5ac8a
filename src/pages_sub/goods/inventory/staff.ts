import { useApp } from '@/common/services'
import { usePage } from '@/platform/pages'
import type { FilterOption } from './filters'

const PAGE_SIZE = 20

/** Hands over the first page of staff. What it returns asks for a further one while there are more. */
export function useStaffPages(add: (options: FilterOption[]) => void) {
  const { $ajax } = useApp()
  let page = 1
  let hasMore = true
  let isLoading = false

  function load() {
    if (isLoading) return
    isLoading = true
    $ajax('/api/worker/guide/list', { page, num: PAGE_SIZE }, { loading: true })
      .done((answer) => {
        add((answer.data ?? []).map(({ name, userId }) => ({ label: name ?? '', value: userId })))
        hasMore = page * PAGE_SIZE < (answer.page?.total ?? 0)
        page++
      })
      .finally(() => {
        isLoading = false
      })
  }

  usePage({ onShow: () => page === 1 && load() })
  return () => hasMore && load()
}
