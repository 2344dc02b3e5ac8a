import { watch } from 'vue'
import { parseKept, sessionStore } from './browserStorage'
import type { PageQuery, Pages } from './pages'
import { release } from './release'
import { chooseOutcome } from './sheets/dialogs'
import { showQuit } from './sheets/quit'

export interface ShowEvent {
  /** The route of the page on top, without a leading slash. */
  path: string
  /** Of the link that has led here; missing when the user merely comes back. */
  query?: PageQuery
  scene?: string
}

/** The app's own process on the phone. */
export interface Runtime {
  readonly version: string
  readonly channel: string
  /** Asks the installed package for its name and version. */
  properties(): Promise<{ name: string; version: string }>
  /** The link by which the app was opened, until it is cleared. */
  launchArguments(): string
  clearLaunchArguments(): void
  /** A link was followed while the app runs: a reload goes on with that, too. */
  addToLaunch(query: PageQuery): void
  /** Drops parameters of the launch, which a reload would bring back. */
  forgetLaunch(names: string[]): void
  /**
   * The app came to the front or left it. The first showing is told too: at once when a page is open by
   * then, else as soon as one is.
   */
  onShow(handler: (event: ShowEvent) => void): void
  onHide(handler: () => void): void
  /** Installs a downloaded package and refuses one older than the installed app. */
  install(path: string): Promise<void>
  restart(): void
  quit(): void
}

/** Where a window keeps the parameters of its launch. The app in a web view of its own shares that storage. */
const launchKey = () => (window.parent === window ? 'velmora-launch' : 'velmora-launch:inside')

function readLaunch(): PageQuery | undefined {
  const kept = parseKept(sessionStore.get(launchKey()))
  if (!kept || typeof kept !== 'object') return undefined
  return Object.fromEntries(Object.entries(kept).filter(([, value]) => typeof value === 'string'))
}

const keepLaunch = (query: PageQuery) => sessionStore.set(launchKey(), JSON.stringify(query))

export function createRuntime(pages: Pages): Runtime {
  const shows = new Set<(event: ShowEvent) => void>()
  const hides = new Set<() => void>()

  const isInFront = () => document.visibilityState !== 'hidden'
  // A launch counts at once, also in a tab behind the one in front: the pages don't wait either.
  let shown = true
  let link = new URLSearchParams(window.location.search).get('link') ?? ''

  /** A reload goes on with the launch that it interrupts, whatever page is on top. */
  const interrupted = window.history.state ? readLaunch() : undefined
  let isLaunching = true

  const showEvent = (): ShowEvent => {
    const top = pages.current()
    const path = top?.route ?? ''
    if (!isLaunching) return { path }
    const query = interrupted ?? { ...top?.query }
    keepLaunch(query)
    return { path, query }
  }

  document.addEventListener('visibilitychange', () => {
    if (shown === isInFront()) return
    shown = isInFront()
    if (shown) for (const handler of shows) handler(showEvent())
    pages.setForeground(shown)
    if (shown) return
    isLaunching = false
    for (const handler of hides) handler()
  })

  return {
    ...release,
    properties: async () => ({
      name: document.querySelector<HTMLMetaElement>('[name=application-name]')?.content ?? 'Velmora',
      version: release.version,
    }),
    launchArguments: () => link,
    clearLaunchArguments() {
      if (!link) return
      link = ''
      window.history.replaceState(window.history.state, '', window.location.pathname + window.location.hash)
    },
    addToLaunch: (query) => keepLaunch({ ...readLaunch(), ...query }),
    forgetLaunch(names) {
      const kept = Object.entries(readLaunch() ?? {}).filter(([name]) => !names.includes(name))
      keepLaunch(Object.fromEntries(kept))
    },
    onShow(handler) {
      shows.add(handler)
      if (!shown) return
      if (pages.current()) handler(showEvent())
      else watch(pages.current, () => handler(showEvent()), { once: true, flush: 'sync' })
    },
    onHide(handler) {
      hides.add(handler)
    },
    async install() {
      const installed = await chooseOutcome('安装应用更新', { 安装成功: true, 安装失败: false })
      if (!installed) throw new Error('The package was not installed')
    },
    restart() {
      window.history.replaceState(null, '', window.location.pathname)
      window.location.reload()
    },
    quit() {
      window.close()
      // A browser closes only the windows that a script has opened.
      showQuit()
    },
  }
}
