import { type Component, markRaw, shallowReactive, shallowRef } from 'vue'
import { type PageQuery, parseAddress } from './address'
import { createPageHistory } from './history'
import type { PageHooks } from './hooks'

export interface NavigationButton {
  text: string
  /** CSS lengths, as the page registry writes them. */
  fontSize?: string
  width?: string
}

export interface WindowSettings {
  title?: string
  pullDownRefresh?: boolean
  /** The page draws its own navigation bar. */
  customNavigation?: boolean
  /** How far below the top the pull-down mark stands, in pixels: clear of a bar that the page draws. */
  pullDownOffset?: number
  backgroundColor?: string
  navigationBarColor?: string
  navigationBarTextStyle?: 'black' | 'white'
  buttons?: readonly NavigationButton[]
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
  readonly url: string
  readonly route: string
  readonly query: PageQuery
  readonly load: PageRoute['load']
  /** Starts as the registered settings; the page changes its own copy. */
  readonly window: WindowSettings
  readonly state: {
    /** A page restored below the top one is built only when the user comes back to it. */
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

export interface PageStackSettings {
  routes: readonly PageRoute[]
  /** Opened when the address names no page. */
  entry: string
  /** Where "back" leads from a page that has nothing below it. */
  home: string
  window?: WindowSettings
}

export type PageMotion = 'push' | 'pop' | 'none'

export interface Pages {
  /** The open pages, the bottom one first. */
  readonly entries: readonly PageEntry[]
  readonly motion: PageMotion
  /** Makes a page known that the phone itself brings along. */
  register(route: PageRoute): void
  start(settings: PageStackSettings): void
  current(): PageEntry | undefined
  navigateTo(url: string): void
  redirectTo(url: string): void
  reLaunch(url: string): void
  navigateBack(delta?: number): void
  /** These act on the page on top. */
  setTitle(title: string): void
  setWindow(settings: WindowSettings): void
  startPullDownRefresh(): void
  stopPullDownRefresh(): void
  scrollTo(top: number, smooth?: boolean): void
  /** Called by the app when it comes to the front or leaves it. */
  setForeground(on: boolean): void
}

/** Calls one hook of every part of the page, or pane, that listens. */
export function emit<K extends keyof PageHooks>(
  entry: Pick<PageEntry, 'listeners'> | undefined,
  hook: K,
  ...args: Parameters<NonNullable<PageHooks[K]>>
): ReturnType<NonNullable<PageHooks[K]>> | undefined {
  let result: unknown
  for (const listener of entry?.listeners ?? []) {
    const handler = listener[hook] as ((...args: unknown[]) => unknown) | undefined
    result = handler?.(...args) ?? result
  }
  return result as ReturnType<NonNullable<PageHooks[K]>> | undefined
}

export function createPages(): Pages {
  const entries = shallowReactive<PageEntry[]>([])
  const motion = shallowRef<PageMotion>('none')
  const routes = new Map<string, PageRoute>()
  let settings: PageStackSettings | undefined
  let lastId = 0
  let foreground = true

  const history = createPageHistory({
    onBack(depth) {
      motion.value = 'pop'
      entries.splice(depth)
      settle()
    },
    onForward(urls) {
      motion.value = 'push'
      for (const url of urls) open(url, false)
      settle()
    },
  })

  function open(url: string, awake = true): PageEntry | undefined {
    const address = parseAddress(url)
    const route = routes.get(address.route)
    if (!route) {
      console.warn(`No page is registered under "${address.route}"`)
      return undefined
    }
    const entry: PageEntry = {
      id: ++lastId,
      url,
      ...address,
      load: route.load,
      window: shallowReactive({ ...settings?.window, ...route.window }),
      state: shallowReactive({ awake, shown: false, refreshing: false }),
      listeners: markRaw(new Set<PageHooks>()),
      overlay: markRaw(document.createElement('div')),
      scroller: null,
    }
    entries.push(entry)
    return entry
  }

  /** Wakes the page on top and tells the pages who is hidden and who is shown. */
  function settle() {
    const top = entries.at(-1)
    if (top) top.state.awake = true
    for (const entry of [...entries]) {
      const shown = foreground && entry === top
      if (shown === entry.state.shown) continue
      entry.state.shown = shown
      emit(entry, shown ? 'onShow' : 'onHide')
    }
  }

  const urls = () => entries.map((entry) => entry.url)

  const pages: Pages = {
    entries,
    get motion() {
      return motion.value
    },
    register: (route) => void routes.set(route.route, route),
    start(given) {
      settings = given
      for (const route of given.routes) pages.register(route)
      const saved = history.read().filter((url) => routes.has(parseAddress(url).route))
      if (!saved.length) saved.push(given.entry)
      for (const url of saved) open(url, false)
      history.replace(urls())
      settle()
    },
    current: () => entries.at(-1),
    navigateTo(url) {
      motion.value = 'push'
      if (!open(url)) return
      history.push(urls())
      settle()
    },
    redirectTo(url) {
      motion.value = 'none'
      const replaced = entries.length - 1
      if (!open(url)) return
      entries.splice(replaced, 1)
      history.replace(urls())
      settle()
    },
    reLaunch(url) {
      motion.value = 'none'
      const depth = entries.length
      if (!open(url)) return
      entries.splice(0, depth)
      history.restart(depth - 1, urls())
      settle()
    },
    navigateBack(delta = 1) {
      if (entries.length < 2) {
        if (settings) pages.reLaunch(settings.home)
        return
      }
      motion.value = 'pop'
      const depth = Math.max(1, entries.length - Math.max(1, delta))
      history.back(entries.length - depth)
      entries.splice(depth)
      settle()
    },
    setTitle(title) {
      pages.setWindow({ title })
    },
    setWindow(change) {
      const top = entries.at(-1)
      if (top) Object.assign(top.window, change)
    },
    startPullDownRefresh() {
      const top = entries.at(-1)
      if (!top || top.state.refreshing) return
      top.state.refreshing = true
      emit(top, 'onPullDownRefresh')
    },
    stopPullDownRefresh() {
      const top = entries.at(-1)
      if (top) top.state.refreshing = false
    },
    scrollTo(top, smooth = false) {
      entries.at(-1)?.scroller?.scrollTo({ top, behavior: smooth ? 'smooth' : 'instant' })
    },
    setForeground(on) {
      foreground = on
      settle()
    },
  }
  return pages
}
