import { ref } from 'vue'
import type { ContentTab } from '@/common/api/content/shared'
import { useApp } from '@/common/services'
import { platform } from '@/platform'

export const NOTE_SEARCH = '/pages/goods/search?type=community&placeholder=搜索笔记'

const SEARCH_HIDES_AT = 280

/** Hides a feed's search bar once a list that is long enough has been scrolled some way. */
export function useSearchHiding(counts: () => { tabs: number; rows: number }) {
  const { CONFIG } = useApp()
  const hideSearch = ref(false)
  function onScroll({ scrollTop }: { scrollTop: number }) {
    const { tabs, rows } = counts()
    if (tabs > 1 && rows > 4 && !CONFIG.isAndroid) hideSearch.value = scrollTop > SEARCH_HIDES_AT
  }
  return { hideSearch, onScroll }
}

/** Stores the tab that a new note, or a new question, will have at first. */
export function presetTab(key: 'dy_tab' | 'ex_tab', tab?: ContentTab) {
  if (tab?.allowPublish) platform.storage.set(key, { id: tab.id, name: tab.name })
  else platform.storage.remove(key)
}
