import { writeFileSync } from 'node:fs'
import type { Page } from 'playwright-core'
import { inject } from 'vitest'

export interface Call {
  url: string
  init: { method: string; headers: Record<string, string>; body?: string }
}

/** Notes what a page asks the server from now on. */
export function noteCalls(page: Page): Call[] {
  const calls: Call[] = []
  page.on('response', (answer) => {
    const asked = answer.request()
    if (!new URL(asked.url()).pathname.startsWith('/api/')) return
    const init = { method: asked.method(), headers: asked.headers(), body: asked.postData() ?? undefined }
    calls.push({ url: asked.url(), init })
  })
  return calls
}

/** A script: an element as it is now, and the addresses that have answered. */
export const screenOf = (selector: string) => `({
  screen: document.querySelector('${selector}').outerHTML,
  answered: performance.getEntriesByType('resource').map(({ name }) => name),
})`

export interface Screen {
  screen: string
  answered: string[]
}

/**
 * Writes a page without a framework, the least that the app could be: `draw()` makes the same calls, round by
 * round, and shows the same screen in `#bare`. Returns its address.
 */
export async function writeBare(app: Page, name: string, rounds: Call[][], screen: string, start = '') {
  const style = await app.evaluate<string>(
    `[...document.styleSheets].flatMap(({ cssRules }) => [...cssRules].map(({ cssText }) => cssText)).join('')`,
  )
  const text = (value: unknown) => JSON.stringify(value).replaceAll('</', '<\\/')
  const { folder } = inject('site')
  // Beside the styles, whose addresses are relative.
  const file = `assets/${name}.html`
  writeFileSync(
    `${folder}/${file}`,
    `<!doctype html><meta charset="utf-8"><meta name="viewport" content="width=device-width">
    <style>${style}</style><div id="bare"></div><script type="module">
    const ask = ({ url, init }) => fetch(url, init).then((answer) => answer.json())
    globalThis.draw = async () => {
      for (const calls of ${text(rounds)}) await Promise.all(calls.map(ask))
      document.querySelector('#bare').innerHTML = ${text(screen)}
    }
    ${start}
    </script>`,
  )
  return new URL(file, app.url()).href
}
