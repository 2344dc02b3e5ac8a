import { type InjectionKey, inject, onMounted, onUnmounted, provide } from 'vue'
import type { PageQuery } from './address'
import type { PageEntry } from './stack'

export interface ShareInfo {
  title?: string
  imageUrl?: string
  path?: string
}

export interface ShareEvent {
  /** "button" when the user tapped a share button of the page, "menu" from the phone's own menu. */
  from: 'button' | 'menu'
  target?: unknown
}

/** What a page can listen to. All of them run after the page is drawn for the first time. */
export interface PageHooks {
  onLoad?(query: PageQuery): void
  /** Every time the page comes to the top, also when the app returns to the front. */
  onShow?(): void
  onReady?(): void
  onHide?(): void
  onUnload?(): void
  onPullDownRefresh?(): void
  onReachBottom?(): void
  onPageScroll?(event: { scrollTop: number }): void
  onNavigationBarButtonTap?(event: { index: number }): void
  onShareAppMessage?(event: ShareEvent): ShareInfo | undefined
}

/** A page embedded in another page, as its host drives it. */
export interface Pane {
  _onLoad(query: PageQuery): void
  _onReady(): void
  _onShow(): void
  _onPullDownRefresh?(): void
  _onReachBottom?(): void
  _onPageScroll?(event: { scrollTop: number }): void
  _onShareAppMessage?(event: ShareEvent): ShareInfo | undefined
  /** Kept by the host. */
  __hasLoad?: boolean
  __scrollTop?: number
}

export interface PageHandle {
  /** False while the page is embedded as a pane. */
  readonly isPage: boolean
  /** The page in the stack: the pane's host when the page is embedded. */
  readonly entry: PageEntry
}

export const PAGE: InjectionKey<PageEntry> = Symbol('page')
const PANE_HOST: InjectionKey<((pane: Pane) => void) | null> = Symbol('pane host')

/** The page that a component stands in. */
export function useHostPage(): PageEntry {
  const entry = inject(PAGE)
  if (!entry) throw new Error('This component stands in no page')
  return entry
}

/** Lets the next page component below become a pane of this component. */
export function usePaneHost(adopt: (pane: Pane) => void) {
  provide(PANE_HOST, adopt)
}

/**
 * Gives a component the hooks of its page. The same page works embedded: its host then calls the hooks
 * through the pane. A component inside a page may listen too.
 */
export function usePage(hooks: PageHooks = {}): PageHandle {
  const entry = useHostPage()
  const adopt = inject(PANE_HOST, null)
  if (adopt) {
    // Whatever stands inside the pane is no pane of its own.
    provide(PANE_HOST, null)
    onMounted(() => adopt(toPane(hooks)))
    onUnmounted(() => hooks.onUnload?.())
    return { isPage: false, entry }
  }
  onMounted(() => {
    hooks.onLoad?.(entry.query)
    if (entry.state.shown) hooks.onShow?.()
    hooks.onReady?.()
    entry.listeners.add(hooks)
  })
  onUnmounted(() => {
    entry.listeners.delete(hooks)
    hooks.onUnload?.()
  })
  return { isPage: true, entry }
}

function toPane(hooks: PageHooks): Pane {
  return {
    _onLoad: (query) => hooks.onLoad?.(query),
    _onReady: () => hooks.onReady?.(),
    _onShow: () => hooks.onShow?.(),
    _onPullDownRefresh: hooks.onPullDownRefresh,
    _onReachBottom: hooks.onReachBottom,
    _onPageScroll: hooks.onPageScroll,
    _onShareAppMessage: hooks.onShareAppMessage,
  }
}
