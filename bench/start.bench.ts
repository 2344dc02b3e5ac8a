import { gzipSync } from 'node:zlib'
import { inject, test } from 'vitest'
import { openPhone } from '../tests/browser/app'
import { noteCalls, type Screen, screenOf, writeBare } from './bare'
import { compare, frameAfter, HOME, homeIsShown, median, report, slowPhone, timeVisit } from './measure'

const STARTS = 9

/** Milliseconds until an address shows the home page. */
async function timeHome(address: string): Promise<number> {
  const { page, session, context } = await slowPhone()
  const time = await timeVisit(page, session, address, homeIsShown)
  await context.close()
  return time
}

/** Weighs the scripts of the home page with all its blocks, and writes the bare page with its first ones. */
async function recordStart() {
  const { page, context } = await openPhone()
  const scripts: Promise<Buffer>[] = []
  page.on('response', (answer) => {
    if (answer.request().resourceType() === 'script') scripts.push(answer.body())
  })
  const calls = noteCalls(page)
  // Whoever saves data gets no code ahead of the next page, which isn't the home page's.
  await page.addInitScript(
    `Object.defineProperty(navigator, 'connection', { value: Object.assign(new EventTarget(), { saveData: true }) })`,
  )
  await page.addInitScript(`window.shown = ${frameAfter(homeIsShown)}.then(() => ${screenOf(HOME)})`)
  await page.goto(inject('site').url, { waitUntil: 'networkidle' })
  const { screen, answered } = await page.evaluate<Screen>('window.shown')
  const [first, ...others] = calls.filter(({ url }) => answered.includes(url))
  const address = await writeBare(page, 'start', [first ? [first] : [], others], screen, 'draw()')
  const bytes = (await Promise.all(scripts)).reduce((sum, body) => sum + gzipSync(body).length, 0)
  await context.close()
  return { address, bytes }
}

test('the start', async () => {
  const bare = await recordStart()
  report('the scripts of the home page, compressed', bare.bytes / 1024, 150, { unit: 'KB' })
  const [app, least]: [number[], number[]] = [[], []]
  for (let run = 0; run < STARTS; run++) {
    app.push(await timeHome(inject('site').url))
    least.push(await timeHome(bare.address))
  }
  compare('the start, against a bare page', median(app), median(least), 1.25)
})
