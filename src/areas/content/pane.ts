import { type Ref, watch } from 'vue'
import { isSameForm } from '@/common/method/record'
import type { PagerHandle } from '@/components/list/pager'
import { type PageQuery, type Pane, usePage } from '@/platform/pages'

/** What a feed exposes, so that it works as a page and in the content hub. */
export interface ContentPane extends Partial<Omit<Pane, '_onLoad'>> {
  /** Without a query it is a refresh. */
  _onLoad(query?: PageQuery): void
}

/** Tabs of one type share a pane: the rows of the one before go as soon as the hub hands over another query. */
export function forgetOtherTab(
  parms: () => unknown,
  pager: Readonly<Ref<Pick<PagerHandle<unknown>, 'empty' | 'loading'> | null>>,
) {
  watch(parms, (now, before) => {
    if (!pager.value || isSameForm(now, before)) return
    pager.value.empty()
    // The hub asks for the new ones a moment later.
    pager.value.loading = true
  })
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
