interface Saved {
  /** The addresses of all open pages, the bottom one first. */
  pages: string[]
}

export interface PageHistory {
  /** The pages that were open when the window was reloaded, else the one that the address names. */
  read(): string[]
  push(urls: string[]): void
  replace(urls: string[]): void
  back(steps: number): void
  /** Goes back to the first page and puts the given ones in its place. */
  restart(steps: number, urls: string[]): void
}

interface Listener {
  onBack(depth: number): void
  onForward(urls: string[]): void
}

/**
 * Keeps the browser's history in step with the page stack: one history entry a page, each holding the
 * addresses of the whole stack, so that the back button and a reload do what people expect.
 */
export function createPageHistory(listener: Listener): PageHistory {
  let depth = 0
  /** Going back in the browser ends later; whatever comes after it waits in this queue. */
  let travelling: Promise<void> = Promise.resolve()
  let arrive: (() => void) | undefined

  const address = (urls: string[]) => `#${urls.at(-1) ?? ''}`

  function later(step: () => void | Promise<void>) {
    travelling = travelling.then(step)
  }

  function travel(steps: number): Promise<void> {
    if (steps <= 0) return Promise.resolve()
    return new Promise((resolve) => {
      arrive = resolve
      window.history.go(-steps)
    })
  }

  window.addEventListener('popstate', (event) => {
    if (arrive) {
      const done = arrive
      arrive = undefined
      done()
      return
    }
    const saved = event.state as Saved | null
    // An address typed by hand, or a link from outside: the app starts anew with it.
    if (!saved?.pages) {
      window.location.reload()
      return
    }
    const from = depth
    depth = saved.pages.length
    if (depth < from) listener.onBack(depth)
    else listener.onForward(saved.pages.slice(from))
  })

  return {
    read() {
      const saved = window.history.state as Saved | null
      if (saved?.pages?.length) return [...saved.pages]
      const named = window.location.hash.slice(1)
      return named ? [named] : []
    },
    push(urls) {
      depth = urls.length
      later(() => window.history.pushState({ pages: urls } satisfies Saved, '', address(urls)))
    },
    replace(urls) {
      depth = urls.length
      later(() => window.history.replaceState({ pages: urls } satisfies Saved, '', address(urls)))
    },
    back(steps) {
      depth -= steps
      later(() => travel(steps))
    },
    restart(steps, urls) {
      depth = urls.length
      later(() => travel(steps))
      later(() => window.history.replaceState({ pages: urls } satisfies Saved, '', address(urls)))
    },
  }
}
