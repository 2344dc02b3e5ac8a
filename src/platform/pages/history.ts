/** One page of the stack, as the browser's history keeps it. A page named by an address has no id yet. */
export interface SavedPage {
  id?: number
  url: string
}

/** What an entry of the browser's history keeps. */
interface EntryState {
  pages: SavedPage[]
  /** Added above another entry of the same page. */
  isGuard: boolean
  /** Added so long after the last tap that Apple's browsers pass over it. */
  isLate: boolean
  place: number
}

export interface PageHistory {
  /** The pages that were open when the window was reloaded, else the one that the address names. */
  read(): SavedPage[]
  push(pages: SavedPage[]): void
  /** Adds an entry above the first page, so that going back can do something else than leave the app. */
  guard(pages: SavedPage[]): void
  /** Takes the user back to the entry where these pages were last put. */
  stay(): void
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
 * Keeps the browser's history in step with the page stack: one history entry a page, each holding the whole
 * stack, so that the back and forward buttons and a reload do what people expect. `onTravel` gets the stack
 * that belongs to the entry where the user went.
 */
export function createPageHistory(onTravel: (pages: SavedPage[]) => void): PageHistory {
  /** Going back ends later, so whatever is written after it waits in this queue. */
  let queue: Promise<void> = Promise.resolve()
  let arrive: (() => void) | undefined

  /** That of the current entry. Safari's `history.state` can be out of date once a web page has closed. */
  let state: Partial<EntryState> = window.history.state ?? {}
  const saved = () => state.pages
  const isGuarded = () => !!state.isGuard
  const later = (step: () => void | Promise<void>) => {
    queue = queue.then(step)
  }
  const address = (pages: SavedPage[]) => `#${pages.at(-1)?.url ?? ''}`

  /** Where the current entry stands among the browser's. One that was typed has no number yet, and is the last. */
  const placeNow = () => state.place ?? window.history.length
  /** Where that of the open pages stands. */
  let place = placeNow()
  /** That of the last entry which the user has left by going back since their last tap. */
  let left = 0
  let lastTap = Number.NEGATIVE_INFINITY

  /**
   * The way back in Apple's browsers passes over an entry that was added long after the last tap, and over the page
   * below it.
   */
  const passesOverLate = navigator.vendor.startsWith('Apple')

  /**
   * Once the user has gone back, Chromium passes over all entries of an app that adds one before the next tap. So
   * what comes until then takes the entry that the user has left. In Apple's browsers only what is late has to: the
   * entry that was left may be late itself.
   */
  async function add(pages: SavedPage[], isGuard: boolean) {
    const next = placeNow() + 1
    const isLate = performance.now() - lastTap > FRESH
    if (next <= left && (isLate || !passesOverLate)) await travel(1)
    const isTaken = placeNow() === next
    place = next
    state = { pages, isGuard, isLate: isTaken ? state.isLate : isLate, place }
    if (isTaken) window.history.replaceState(state, '', address(pages))
    else window.history.pushState(state, '', address(pages))
  }

  const travel = (steps: number) =>
    new Promise<void>((resolve) => {
      const end = () => {
        clearTimeout(timer)
        arrive = undefined
        resolve()
      }
      const timer = setTimeout(end, PATIENCE)
      arrive = end
      window.history.go(steps)
    })

  /** What was added too late gets one above it that the way back doesn't pass over. */
  function followTap() {
    lastTap = performance.now()
    left = 0
    later(() => {
      if (passesOverLate && state.isLate) return add(read(), true)
    })
  }
  window.addEventListener('click', followTap, true)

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
      await travel(-tooDeep)
    }
  }

  window.addEventListener('popstate', (event) => {
    state = event.state ?? {}
    if (arrive) arrive()
    // On a slow phone, the way back to the open pages may end after the wait for it.
    else if (state.place !== place) {
      left = Math.max(left, place)
      onTravel(read())
    }
  })

  return {
    read,
    push: (pages) => later(() => add(pages, false)),
    guard(pages) {
      later(() => {
        if (!isGuarded()) return add(pages, true)
      })
    },
    stay() {
      later(async () => {
        // More than once, if the user goes back again meanwhile.
        for (let turn = 0; turn < MOST_STEPS && placeNow() !== place; turn++) await travel(place - placeNow())
      })
    },
    replace(pages) {
      later(() => stepBack(pages))
      later(() => {
        place = placeNow()
        state = { pages, isGuard: isGuarded(), isLate: state.isLate, place }
        window.history.replaceState(state, '', address(pages))
      })
    },
    back: () => later(() => window.history.back()),
  }
}
