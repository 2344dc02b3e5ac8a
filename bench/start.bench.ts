import { writeFileSync } from 'node:fs'
import { gzipSync } from 'node:zlib'
import { inject, test } from 'vitest'
import { openPhone } from '../tests/browser/app'
import { frameAfter, median, report, slowPhone } from './measure'

const STARTS = 7
const FLOOR = 'assets/floor.html'

/** The tabs are there, and something above them. */
const homeIsShown = `(() => {
  const home = document.querySelector('[data-route="pages/index"], #floor')
  const tabs = home?.querySelector('#J_menu')
  return !!tabs && !home.querySelector('[aria-busy="true"]') && home.innerText.length > tabs.innerText.length
})()`

/** Milliseconds until an address shows the home page. */
async function timeHome(address: string): Promise<number> {
  const { page, session, context } = await slowPhone()
  await page.addInitScript(`window.shown = ${frameAfter(homeIsShown)}`)
  await page.goto(address, { waitUntil: 'commit' })
  // Asked past Playwright, whose own script would run in the middle of the start.
  const asked = { expression: 'window.shown', awaitPromise: true, returnByValue: true }
  const { result } = await session.send('Runtime.evaluate', asked)
  await context.close()
  return result.value
}

interface Recorded {
  scriptBytes: number
  calls: { url: string; init: { method: string; headers: Record<string, string>; body?: string } }[]
  screen: string
  style: string
}

/** What a start asks until the home page's first blocks are shown, that screen, and the scripts of all its blocks. */
async function recordStart(): Promise<Recorded> {
  const { page, context } = await openPhone()
  const scripts: Promise<Buffer>[] = []
  const calls: Recorded['calls'] = []
  page.on('response', (answer) => {
    const asked = answer.request()
    if (asked.resourceType() === 'script') scripts.push(answer.body())
    if (!new URL(asked.url()).pathname.startsWith('/api/')) return
    const init = { method: asked.method(), headers: asked.headers(), body: asked.postData() ?? undefined }
    calls.push({ url: asked.url(), init })
  })
  await page.addInitScript(`window.shown = ${frameAfter(homeIsShown)}.then(() => ({
    screen: document.querySelector('[data-route="pages/index"]').outerHTML,
    answered: performance.getEntriesByType('resource').map(({ name }) => name),
  }))`)
  await page.goto(inject('site').url, { waitUntil: 'networkidle' })
  const { screen, answered } = await page.evaluate<{ screen: string; answered: string[] }>('window.shown')
  const scriptBytes = (await Promise.all(scripts)).reduce((sum, body) => sum + gzipSync(body).length, 0)
  const style = await page.evaluate<string>(
    `[...document.styleSheets].flatMap(({ cssRules }) => [...cssRules].map(({ cssText }) => cssText)).join('')`,
  )
  await context.close()
  return { scriptBytes, calls: calls.filter(({ url }) => answered.includes(url)), screen, style }
}

/** The least that a start can take: the same calls, the same screen, and nothing else. */
function writeFloor({ calls, screen, style }: Recorded) {
  const [first, ...others] = calls
  const text = (value: unknown) => JSON.stringify(value).replaceAll('</', '<\\/')
  writeFileSync(
    `${inject('site').folder}/${FLOOR}`,
    `<!doctype html><meta charset="utf-8"><meta name="viewport" content="width=device-width">
    <style>${style}</style><div id="floor"></div><script type="module">
    const ask = ({ url, init }) => fetch(url, init).then((answer) => answer.json())
    await ask(${text(first)})
    await Promise.all(${text(others)}.map(ask))
    document.querySelector('#floor').innerHTML = ${text(screen)}
    </script>`,
  )
}

test('the start', async () => {
  const recorded = await recordStart()
  report('scripts of the home page, compressed', recorded.scriptBytes / 1024, 150, ' KB')
  writeFloor(recorded)
  const [app, floor]: [number[], number[]] = [[], []]
  for (let run = 0; run < STARTS; run++) {
    app.push(await timeHome(inject('site').url))
    floor.push(await timeHome(inject('site').url + FLOOR))
  }
  console.log(`     home page after ${median(app).toFixed()} ms, floor ${median(floor).toFixed()} ms`)
  report('home page, against the floor', median(app) / median(floor), 1.5, '')
})
