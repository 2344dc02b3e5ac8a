import {
  callWithErrorHandling,
  ErrorCodes,
  getCurrentInstance,
  type InjectionKey,
  inject,
  onMounted,
  onUnmounted,
  provide,
} from 'vue'
import type { PageQuery } from './address'
import { emit, isHeard, type PageEntry } from './stack'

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

/** The pane that a component stands in, for those inside of an embedded page. */
interface PaneParts {
  readonly listeners: Set<PageHooks>
  /** The query of its load, once it is loaded. */
  query?: PageQuery
}
const PANE: InjectionKey<PaneParts | null> = Symbol('pane')

/** A component can't inject what it has provided itself, yet each of its composables may listen. */
const ownPanes = new WeakMap<object, PaneParts>()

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
  const own = findOwnPane()
  const pane = inject(PANE, null)
  if (own) {
    const component = getCurrentInstance()
    // As with a page, a load that throws is a set-up that has failed.
    const onLoad = (query: PageQuery) =>
      callWithErrorHandling(() => hooks.onLoad?.(query), component, ErrorCodes.SETUP_FUNCTION)
    const listener = { ...hooks, onLoad }
    own.listeners.add(listener)
    onUnmounted(() => {
      own.listeners.delete(listener)
      hooks.onUnload?.()
    })
  } else if (pane) {
    listen(pane.listeners, hooks, () => (pane.query ? { query: pane.query, shown: true } : undefined))
  } else {
    listen(entry.listeners, hooks, () => ({ query: entry.query, shown: entry.state.shown }))
  }
  return { isPage: !own && !pane, entry }
}

/** The pane that this very component is, when a host embeds it. */
function findOwnPane(): PaneParts | undefined {
  const component = getCurrentInstance()
  const adopt = inject(PANE_HOST, null)
  if (!component || !adopt) return undefined
  const known = ownPanes.get(component)
  if (known) return known
  const parts: PaneParts = { listeners: new Set() }
  ownPanes.set(component, parts)
  // Whatever stands inside the pane is no pane of its own.
  provide(PANE_HOST, null)
  provide(PANE, parts)
  onMounted(() => adopt(toPane(parts)))
  return parts
}

/** Tells a component what its page has been through already, then whatever comes. */
function listen(
  listeners: Set<PageHooks>,
  hooks: PageHooks,
  loaded: () => { query: PageQuery; shown: boolean } | undefined,
) {
  onMounted(() => {
    const now = loaded()
    if (now) hooks.onLoad?.(now.query)
    // Not before: a page that leads on while it loads was never shown, so it isn't hidden either.
    listeners.add(hooks)
    if (!now) return
    if (loaded()?.shown) hooks.onShow?.()
    hooks.onReady?.()
  })
  onUnmounted(() => {
    // A page that closes has told its listeners already.
    if (listeners.delete(hooks)) hooks.onUnload?.()
  })
}

function toPane(parts: PaneParts): Pane {
  /** The call of a hook that the host needs only when somebody listens to it. */
  function optional<K extends keyof PageHooks>(hook: K) {
    return isHeard(parts, hook)
      ? (...args: Parameters<NonNullable<PageHooks[K]>>) => emit(parts, hook, ...args)
      : undefined
  }
  return {
    _onLoad(query) {
      emit(parts, 'onLoad', query)
      parts.query = query
    },
    _onReady: () => emit(parts, 'onReady'),
    _onShow: () => emit(parts, 'onShow'),
    get _onPullDownRefresh() {
      return optional('onPullDownRefresh')
    },
    get _onReachBottom() {
      return optional('onReachBottom')
    },
    get _onPageScroll() {
      return optional('onPageScroll')
    },
    get _onShareAppMessage() {
      return optional('onShareAppMessage')
    },
  }
}
