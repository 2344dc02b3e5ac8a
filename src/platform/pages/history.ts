/** One page of the stack, as the browser's history keeps it. A page named by an address has no id yet. */
export interface SavedPage {
  id?: number
  url: string
}

export interface PageHistory {
  /** The pages that were open when the window was reloaded, else the one that the address names. */
  read(): SavedPage[]
  push(pages: SavedPage[]): void
  /** Adds an entry above that of the page on top, so that going back can do something else than leave the page. */
  guard(pages: SavedPage[]): void
  /** Steps back to the entry that stands as deep as these pages, and puts them there. */
  replace(pages: SavedPage[]): void
  /** Goes on where the user was going when the added entry held them back for nobody. */
  back(): void
}

const PATIENCE = 300
const MOST_STEPS = 10
/** A little less than the ten seconds of Apple's browsers. */
const FRESH = 9000

/**
 * The way back in Apple's browsers passes over an entry that was added long after the last tap, and over the page
 * below it.
 */
export const passesOver = () => navigator.vendor.startsWith('Apple')

/**
 * Keeps the browser's history in step with the page stack: one history entry a page, each holding the whole
 * stack, so that the back and forward buttons and a reload do what people expect. `onTravel` gets the stack
 * that belongs to the entry where the user went.
 */
export function createPageHistory(onTravel: (pages: SavedPage[]) => void): PageHistory {
  /** Going back ends later, so whatever is written after it waits in this queue. */
  let queue: Promise<void> = Promise.resolve()
  let arrive: (() => void) | undefined

  const saved = (): SavedPage[] | undefined => window.history.state?.pages
  const isGuarded = () => !!window.history.state?.isGuard
  const later = (step: () => void | Promise<void>) => {
    queue = queue.then(step)
  }
  const address = (pages: SavedPage[]) => `#${pages.at(-1)?.url ?? ''}`

  let lastTap = Number.NEGATIVE_INFINITY
  function add(pages: SavedPage[], isGuard: boolean) {
    const isLate = performance.now() - lastTap > FRESH
    window.history.pushState({ pages, isGuard, isLate }, '', address(pages))
  }

  /** What was added too late gets one above it that the way back doesn't pass over. */
  function followTap() {
    lastTap = performance.now()
    later(() => {
      if (window.history.state?.isLate) add(read(), true)
    })
  }
  if (passesOver()) window.addEventListener('click', followTap, true)

  function read() {
    const named = window.location.hash.slice(1)
    return saved() ?? (named ? [{ url: named }] : [])
  }

  /** An entry added above a page that has gone: the one below it would bring that page back. */
  const isOfOther = (pages: SavedPage[]) => isGuarded() && saved()?.at(-1)?.id !== pages.at(-1)?.id

  /** A web page shown inside the app has entries of its own between ours, hence more than one step. */
  async function stepBack(pages: SavedPage[]) {
    for (let step = 0; step < MOST_STEPS; step++) {
      const tooDeep = (saved()?.length ?? 0) - pages.length || Number(isOfOther(pages))
      if (tooDeep <= 0) return
      await new Promise<void>((resolve) => {
        const timer = setTimeout(resolve, PATIENCE)
        arrive = () => {
          clearTimeout(timer)
          resolve()
        }
        window.history.go(-tooDeep)
      })
      arrive = undefined
    }
  }

  window.addEventListener('popstate', () => {
    if (arrive) arrive()
    else onTravel(read())
  })

  return {
    read,
    push: (pages) => later(() => add(pages, false)),
    guard(pages) {
      later(() => {
        if (!isGuarded()) add(pages, true)
      })
    },
    replace(pages) {
      later(() => stepBack(pages))
      later(() => {
        const { isLate } = window.history.state ?? {}
        window.history.replaceState({ pages, isGuard: isGuarded(), isLate }, '', address(pages))
      })
    },
    back: () => later(() => window.history.back()),
  }
}
