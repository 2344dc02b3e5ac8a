/*
 * Floods a live room with chat, likes and entries from a second connection while a phone taps the
 * like button about once a second. Taps are held against plain rows, and the most chat lines and
 * hearts ever present at once against fixed limits. The video has to play and the crowd has to
 * enter before the flood begins.
 */
import { test } from 'vitest'
import { WebSocket } from 'ws'
import { compare, median, report, slowPhone, timeRows, timeStep } from './measure'

const PER_SECOND = 50
const SECONDS = 40
const roomId = 60040

/** Of five messages two are chat, two likes, and one an entry. */
const messageAt = (at: number) => ({
  roomId,
  eventType: [4, 10, 4, 10, 2][at % 5],
  content: `第 ${at} 条留言，主播看看我`,
})

test(`a room that gets ${PER_SECOND} messages a second`, async () => {
  const { page, open, context } = await slowPhone()
  const rows = await timeRows(page)
  await open(`/pages_sub/live/index?roomId=${roomId}`, { company: 'live', user: 'main' })
  await page.waitForFunction(
    `(document.querySelector('.room-play')?.click(), document.querySelector('video')?.currentTime > 0)`,
  )

  // The crowd's socket is opened outside the browser, so the page's cookies have to be handed
  // over.
  const cookie = (await context.cookies()).map(({ name, value }) => `${name}=${value}`).join('; ')
  const address = `ws://${new URL(page.url()).host}/ws?token=dev-login-6002&appCode=velmora-live`
  const crowd = new WebSocket(address, { headers: { cookie } })
  await new Promise((resolve) => crowd.once('open', resolve))
  crowd.send(JSON.stringify({ roomId, eventType: 2 }))
  const start = Date.now()
  let sent = 0
  const flood = setInterval(() => {
    // Sends whatever is due by the clock, not one message a tick: a timer that comes 100 ms late
    // sends five at once to catch up.
    while (sent < ((Date.now() - start) / 1000) * PER_SECOND) crowd.send(JSON.stringify(messageAt(sent++)))
  }, 1000 / PER_SECOND)

  await page.evaluate(`{
    globalThis.most = { line: 0, heart: 0 }
    const note = (name) => (most[name] = Math.max(most[name], document.getElementsByClassName(name).length))
    setInterval(() => Object.keys(most).forEach(note), 50)
  }`)
  // From outside, so that the wait for a busy page counts too.
  const times: number[] = []
  while (Date.now() - start < SECONDS * 1000) {
    await page.waitForTimeout(1000)
    // The figure within the page would miss the time a tap waits to be run, so the test's own
    // clock is used and the returned one ignored.
    const tapped = performance.now()
    await timeStep(page, `document.querySelector('.like').click()`, `document.querySelector('.bouncing')`)
    times.push(performance.now() - tapped)
  }
  clearInterval(flood)
  // Multiples of five are chat. After 2003 messages this waits for number 1995, which shows that
  // the page has caught up with the flood.
  await page.getByText(`第 ${(Math.floor(sent / 5) - 1) * 5} 条`).waitFor()
  crowd.close()

  const most = await page.evaluate<{ line: number; heart: number }>('most')
  // Of 30 sorted times this is the one at index 27.
  const slow = times.toSorted((a, b) => a - b)[Math.floor(times.length * 0.9)] ?? 0
  const room = `a live room at ${PER_SECOND} messages a second`
  compare(`${room}: a tap`, median(times), rows, 1)
  compare(`${room}: nine taps in ten`, slow, rows, 1)
  report(`${room}: chat lines drawn`, most.line, 81, { unit: 'lines' })
  report(`${room}: hearts drawn`, most.heart, 70, { unit: 'hearts' })
  await context.close()
})
