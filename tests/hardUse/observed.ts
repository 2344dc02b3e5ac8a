import type { Request } from 'playwright-core'
import type { App } from '../browser/phone'
import { topPage } from './taps'

export const shownLines = `(${topPage}?.innerText ?? '').split('\\n').map((line) => line.trim()).filter(Boolean)`

/** Some pages enter a company anew at each start, and get another login. */
const ISSUED = /^[0-9a-f]{32}$/

interface Observed {
  /** The address and what stands there. */
  shown: string[]
  /** What was read of the server for it: who asked, and for what, by path. */
  asked: Map<string, string[]>
}

/** Does a step, and tells where it leads. */
export async function observe({ page }: App, step: () => Promise<unknown>): Promise<Observed> {
  const asked: Observed['asked'] = new Map()
  function note(request: Request) {
    const { pathname, searchParams } = new URL(request.url())
    const isRead = request.method() === 'GET' || pathname.endsWith('/preview')
    if (!isRead || !pathname.startsWith('/api/')) return
    // An empty text says no more than none, and a claim's lines, once proposed, are named.
    const given =
      request.postData()?.replace(/,"(\w+":""|itemList":\[[^\]]*\])/g, '') ?? [...searchParams].join('&')
    const headers = request.headers()
    const asker = ['x-user-token', 'x-platform', 'x-policy'].map((name) =>
      (headers[name] ?? '').replace(ISSUED, 'issued'),
    )
    asked.set(pathname, [...(asked.get(pathname) ?? []), [given, ...asker].join(' ')])
  }
  page.on('request', note)
  await step()
  page.off('request', note)
  // A dialog goes with a reload.
  await page.evaluate(
    `for (const { style } of document.querySelectorAll('[aria-modal=true]')) style.visibility = 'hidden'`,
  )
  return { shown: await page.evaluate<string[]>(`[location.hash, ...${shownLines}]`), asked }
}

/** What was shown at first and isn't now, and what is asked for in another way. */
export const changed = (before: Observed, after: Observed) => [
  ...before.shown.filter((line) => !after.shown.includes(line)),
  ...[...before.asked].flatMap(([path, calls]) => {
    const others = after.asked.get(path)
    return others ? calls.filter((call) => !others.includes(call)).map((call) => path + call) : []
  }),
]
