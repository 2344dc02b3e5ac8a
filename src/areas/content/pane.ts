import type { Ref } from 'vue'
import { type PageQuery, type Pane, usePage } from '@/platform/pages'

/** What a feed exposes, so that it works as a page and in the content hub. */
export interface ContentPane extends Partial<Omit<Pane, '_onLoad'>> {
  /** Without a query it is a refresh. */
  _onLoad(query?: PageQuery): void
}

/** Drives the feed that makes up a page from that page's hooks. */
export function usePanePage(pane: Readonly<Ref<ContentPane | null>>) {
  usePage({
    onLoad: (query) => pane.value?._onLoad(query),
    onShow: () => pane.value?._onShow?.(),
    onPullDownRefresh: () => pane.value?._onPullDownRefresh?.(),
    onReachBottom: () => pane.value?._onReachBottom?.(),
    onPageScroll: (event) => pane.value?._onPageScroll?.(event),
    onShareAppMessage: (event) => pane.value?._onShareAppMessage?.(event),
  })
}
