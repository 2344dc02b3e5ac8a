import { type Component, markRaw, shallowReactive, shallowRef } from 'vue'
import { isComposingKey } from '../composing'
import { type PageQuery, parseAddress } from './address'
import { createPageHistory, type SavedPage } from './history'
import type { PageHooks } from './hooks'

export interface NavigationButton {
  text: string
  /** CSS lengths, as the page registry writes them. */
  fontSize?: string
  width?: string
}

export interface WindowSettings {
  title?: string
  /** What a browser's own menu calls the page when it is forwarded, if not by its title. */
  browserTitle?: string
  /** What a screen reader calls the page while it shows no title. */
  label?: string
  pullDownRefresh?: boolean
  /** The page draws its own navigation bar. */
  customNavigation?: boolean
  /** How far below the top the pull-down mark stands, in pixels: clear of a bar that the page draws. */
  pullDownOffset?: number
  backgroundColor?: string
  navigationBarColor?: string
  navigationBarTextStyle?: 'black' | 'white'
  buttons?: readonly NavigationButton[]
  /** No way home in the navigation bar of a page that has nothing below it. */
  hideHomeButton?: boolean
}

export interface PageRoute {
  /** The path without a leading slash. */
  route: string
  window: WindowSettings
  /** The system's back action on this page leaves the app. */
  quitOnBack?: boolean
  /** The page is drawn by a native view where the phone has one. */
  nativeView?: boolean
  load: () => Promise<{ default: Component }>
}

/** One open page. The same route can be open several times, each with its own entry. */
export interface PageEntry {
  readonly id: number
  readonly route: string
  /** Both are changed through `setAddress`. */
  url: string
  query: PageQuery
  readonly load: PageRoute['load']
  /** Starts as the registered settings; the page changes its own copy. */
  readonly window: WindowSettings
  readonly state: {
    /** A page that was restored or renewed below the top one is built only when the user comes back to it. */
    awake: boolean
    /** On top of the stack, with the app in front. */
    shown: boolean
    refreshing: boolean
  }
  readonly listeners: Set<PageHooks>
  /** Overlays of the page are put here, so that they cover its navigation bar too. */
  readonly overlay: HTMLElement
  scroller: HTMLElement | null
}

interface PageStackSettings {
  routes: readonly PageRoute[]
  /** Opened when the address names no page. */
  entry: string
  /** Where "back" leads from a page that has nothing below it. */
  home: string
  window?: WindowSettings
}

type PageMotion = 'push' | 'pop' | 'none'

export interface Pages {
  /** The open pages, the bottom one first. */
  readonly entries: readonly PageEntry[]
  readonly motion: PageMotion
  /** Makes a page known that the phone itself brings along. */
  register(route: PageRoute): void
  start(settings: PageStackSettings): void
  current(): PageEntry | undefined
  /** These three tell whether there is such a page. */
  navigateTo(url: string): boolean
  redirectTo(url: string): boolean
  reLaunch(url: string): boolean
  navigateBack(delta?: number): void
  /** Forgets what the covered pages hold: each is built anew when the user comes back to it. */
  renew(): void
  /** Changes what the page is opened with when it is built anew, as after a reload. */
  setAddress(url: string, page: PageEntry): void
  /**
   * Lets the phone's back action do something else than leave the page, such as close what lies over it.
   * The last handler given is the one asked; one that belongs to a page, only while that page is on top.
   * Returns the function that takes it away.
   */
  onBackPress(handler: () => void, page?: PageEntry): () => void
  /**
   * Lets the phone's back action, once nothing lies over the page, and the button in its title bar do something
   * else than close it. Returns the function that takes this away.
   */
  hold(page: PageEntry, handler: () => void): () => void
  /** What the button in the title bar does. */
  close(): void
  /** These act on the page on top, unless another is named. */
  setTitle(title: string, page?: PageEntry): void
  /** What the page at an address is called before it is opened. */
  titleOf(url: string): string | undefined
  setWindow(settings: WindowSettings, page?: PageEntry): void
  scrollTo(top: number, smooth?: boolean, page?: PageEntry): void
  startPullDownRefresh(): void
  /** Ends the refresh of every page: the one that asked may be covered by now. */
  stopPullDownRefresh(): void
  /** Called by the app when it comes to the front or leaves it. */
  setForeground(on: boolean): void
}

/** Whether any part of the page listens to a hook. */
export const isHeard = (page: { listeners: Set<PageHooks> }, hook: keyof PageHooks) =>
  [...page.listeners].some((listener) => listener[hook])

/** Calls one hook of every part of the page that listens. The last answer counts. */
export function emit<K extends keyof PageHooks>(
  page: { listeners: Set<PageHooks> } | undefined,
  hook: K,
  ...args: Parameters<NonNullable<PageHooks[K]>>
): ReturnType<NonNullable<PageHooks[K]>> | undefined {
  let result: unknown
  for (const listener of [...(page?.listeners ?? [])]) {
    const handler = listener[hook] as ((...args: unknown[]) => unknown) | undefined
    try {
      result = handler?.(...args) ?? result
    } catch (error) {
      // A fault in one page must not stop the navigation half-way.
      console.error(error)
    }
  }
  return result as ReturnType<NonNullable<PageHooks[K]>> | undefined
}

export function createPages(): Pages {
  const entries = shallowReactive<PageEntry[]>([])
  const motion = shallowRef<PageMotion>('none')
  const routes = new Map<string, PageRoute>()
  const backHandlers: { handler: () => void; page?: PageEntry }[] = []
  const holds = new WeakMap<PageEntry, () => void>()
  let settings: PageStackSettings | undefined
  /** Ids differ between two starts too, as the browser's history keeps them. */
  let lastId = Date.now()
  let foreground = true

  const saved = (): SavedPage[] => entries.map(({ id, url }) => ({ id, url }))

  const newestHandler = () => backHandlers.findLast(({ page }) => !page || page === entries.at(-1))?.handler

  function backHandler() {
    const top = entries.at(-1)
    if (top && routes.get(top.route)?.quitOnBack) return undefined
    return newestHandler() ?? (top && holds.get(top))
  }

  /** An entry above the first page, where going back does something else than leave the app. */
  function guardFirst() {
    if (entries.length === 1 && backHandler()) history.guard(saved())
  }

  // Escape closes what lies on top, and never a page.
  window.addEventListener('keydown', (event) => {
    if (event.key === 'Escape' && !isComposingKey(event) && !event.repeat) newestHandler()?.()
  })

  // At a desk, most of the window lies beside the app's column.
  window.addEventListener(
    'wheel',
    ({ target, ctrlKey, deltaY }) => {
      if (target !== document.body || ctrlKey || newestHandler()) return
      entries.at(-1)?.scroller?.scrollBy({ top: deltaY })
    },
    { passive: true },
  )

  const history = createPageHistory((pages) => {
    if (isTyped(pages)) {
      window.location.reload()
      return
    }
    const position = entries.findIndex(({ id }) => id === pages.at(-1)?.id)
    const handler = backHandler()
    if (position >= 0 && handler) {
      history.stay()
      // Afterwards: what it draws takes time, and a quick second touch would leave the page.
      queueMicrotask(handler)
    } else {
      const isHeldBack = position >= 0 && position === entries.length - 1
      restore(pages, position >= 0 ? 'pop' : 'push')
      if (isHeldBack) history.back()
    }
  })

  /** An address typed by hand opens the app anew, as a link does on a phone. */
  const isTyped = ([first]: SavedPage[]) =>
    !!first && first.id === undefined && routes.has(parseAddress(first.url).route)

  function create({ url, id = ++lastId }: SavedPage): PageEntry | undefined {
    const address = parseAddress(url)
    const route = routes.get(address.route)
    if (!route) {
      console.warn(`No page is registered under "${address.route}"`)
      return undefined
    }
    return {
      id,
      url,
      ...address,
      load: route.load,
      window: shallowReactive({ ...settings?.window, ...route.window }),
      state: shallowReactive({ awake: false, shown: false, refreshing: false }),
      listeners: markRaw(new Set<PageHooks>()),
      overlay: markRaw(document.createElement('div')),
      scroller: null,
    }
  }

  /** Keeps the lower pages, closes those above and opens others in their place. */
  function change(kept: number, opened: PageEntry[], how: PageMotion, write = history.replace) {
    motion.value = how
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
    const closed = entries.splice(kept, entries.length, ...opened)
    // Before the hooks run, as they may lead on to yet another page.
    write(saved())
    guardFirst()
    for (const entry of closed.reverse()) {
      entry.state.shown = false
      emit(entry, 'onUnload')
      entry.listeners.clear()
    }
    settle()
  }

  /** Wakes the page on top and tells the pages who is hidden and who is shown. */
  function settle() {
    const top = entries.at(-1)
    if (top) top.state.awake = true
    for (const entry of [...entries]) {
      // Looked up each time, as a hook may have led on.
      const shown = foreground && entry === entries.at(-1)
      if (shown === entry.state.shown) continue
      entry.state.shown = shown
      emit(entry, shown ? 'onShow' : 'onHide')
    }
  }

  /** Brings back a stack that the browser kept. Pages that are still open stay as they are. */
  function restore(pages: SavedPage[], how: PageMotion) {
    let kept = 0
    while (entries[kept] && entries[kept]?.id === pages[kept]?.id) kept++
    const opened = pages.slice(kept).map(create)
    const known = opened.filter((entry) => entry !== undefined)
    // An address that leads nowhere changes nothing.
    if (kept + known.length) change(kept, known, how)
    else history.replace(saved())
  }

  const pages: Pages = {
    entries,
    get motion() {
      return motion.value
    },
    register: (route) => void routes.set(route.route, route),
    start(given) {
      settings = given
      for (const route of given.routes) pages.register(route)
      restore(history.read(), 'none')
      if (!entries.length) restore([{ url: given.entry }], 'none')
    },
    current: () => entries.at(-1),
    navigateTo(url) {
      const entry = create({ url })
      if (entry) change(entries.length, [entry], 'push', history.push)
      return !!entry
    },
    redirectTo(url) {
      const entry = create({ url })
      if (entry) change(Math.max(0, entries.length - 1), [entry], 'none')
      return !!entry
    },
    reLaunch(url) {
      const entry = create({ url })
      if (entry) change(0, [entry], 'none')
      return !!entry
    },
    navigateBack(delta = 1) {
      if (entries.length < 2) {
        if (settings) pages.reLaunch(settings.home)
        return
      }
      change(Math.max(1, entries.length - Math.max(1, delta)), [], 'pop')
    },
    renew() {
      for (const entry of entries.slice(0, -1)) entry.state.awake = false
    },
    setAddress(url, page) {
      page.url = url
      page.query = parseAddress(url).query
      history.replace(saved())
    },
    onBackPress(handler, page) {
      const given = { handler, page }
      backHandlers.push(given)
      guardFirst()
      return () => {
        const position = backHandlers.indexOf(given)
        if (position >= 0) backHandlers.splice(position, 1)
      }
    },
    hold(page, handler) {
      holds.set(page, handler)
      guardFirst()
      return () => {
        if (holds.get(page) === handler) holds.delete(page)
      }
    },
    close() {
      const top = entries.at(-1)
      const handler = top && holds.get(top)
      if (handler) handler()
      else pages.navigateBack()
    },
    setTitle: (title, page) => pages.setWindow({ title }, page),
    titleOf(url) {
      const window = routes.get(parseAddress(url).route)?.window
      return window?.title || window?.label
    },
    setWindow(change, page = entries.at(-1)) {
      if (page) Object.assign(page.window, change)
    },
    scrollTo(top, smooth = false, page = entries.at(-1)) {
      page?.scroller?.scrollTo({ top, behavior: smooth ? 'smooth' : 'instant' })
    },
    startPullDownRefresh() {
      const top = entries.at(-1)
      if (!top || top.state.refreshing || !isHeard(top, 'onPullDownRefresh')) return
      top.state.refreshing = true
      emit(top, 'onPullDownRefresh')
    },
    stopPullDownRefresh() {
      for (const entry of entries) entry.state.refreshing = false
    },
    setForeground(on) {
      foreground = on
      settle()
    },
  }
  return pages
}
