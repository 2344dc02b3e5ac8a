import { nextTick, ref, shallowReactive } from 'vue'
import type { PageEntry, PageQuery, Pane } from '@/platform/pages'

/** A pane that has been selected at least once. Its component may still be on its way. */
export interface OpenPane {
  readonly url: string
  /** Handed to its load. */
  readonly query: PageQuery
  pane?: Pane
}

/** The panes that are open, and which of them is on screen. */
export function createOpenPanes(page: PageEntry) {
  const nowTab = ref('')
  const scrollTop = ref(0)
  const panes = shallowReactive<OpenPane[]>([])

  const getOpen = () => panes.find(({ url }) => url === nowTab.value)
  const getNowRef = () => getOpen()?.pane
  const scrollTo = (top: number) => page.scroller?.scrollTo({ top, behavior: 'instant' })

  function showPane({ pane, query }: OpenPane) {
    if (!pane) return
    if (!pane.__hasLoad) {
      pane.__hasLoad = true
      pane._onLoad({ ...query })
      pane._onReady()
    }
    pane._onShow()
  }

  return {
    nowTab,
    scrollTop,
    panes,
    scrollTo,
    /** `getQuery` is asked only for a pane that wasn't open. */
    async select(url: string, getQuery: () => PageQuery) {
      const before = nowTab.value
      nowTab.value = url
      const open = getOpen()
      if (!open) panes.push({ url, query: getQuery() })
      await nextTick()
      if (nowTab.value !== url) return
      // The first tab is at its top; scrolling would only lay the page out once more.
      if (before && before !== url) scrollTo(open?.pane?.__scrollTop ?? 0)
      if (open?.pane) showPane(open)
    },
    /** A pane's component has come. */
    adopt(open: OpenPane, pane: Pane) {
      open.pane = pane
      if (open.url === nowTab.value) showPane(open)
    },
    refresh() {
      const pane = getNowRef()
      if (pane?._onPullDownRefresh) pane._onPullDownRefresh()
      else page.state.refreshing = false
    },
    reachBottom: () => getNowRef()?._onReachBottom?.(),
    scroll(event: { scrollTop: number }) {
      scrollTop.value = event.scrollTop
      const pane = getNowRef()
      pane?._onPageScroll?.(event)
      if (pane) pane.__scrollTop = event.scrollTop
    },
  }
}
