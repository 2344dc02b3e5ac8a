/*
 * Measures how long two addresses of the app take to show their content over an emulated phone
 * network, and compares the median with that of a bare page. Each case makes its own certificate,
 * server and browser. writeBarePage loads the address once to record its answered requests and its
 * screen, and has to finish before the loop, which visits the page it wrote. The loop then times
 * both pages, each visit on a new phone.
 */
import { execFile } from 'node:child_process'
import { createHash, X509Certificate } from 'node:crypto'
import { mkdtemp, readFile, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { inject, test } from 'vitest'
import { createPhone, launch } from '../tests/browser/phone'
import { serve } from '../tests/browser/site'
import { noteCalls, type Screen, screenOf, writeBare } from './bare'
import {
  compare,
  frameAfter,
  GOODS,
  goodsIsShown,
  HOME,
  homeIsShown,
  median,
  slowDown,
  timeVisit,
} from './measure'

const VISITS = 9
/** Milliseconds from a question to the first of its answer, and bytes a second. */
const NETWORK = { offline: false, latency: 150, downloadThroughput: 1_250_000, uploadThroughput: 1_250_000 }

/** No browser speaks HTTP/2 without a certificate. */
async function makeCertificate() {
  const folder = await mkdtemp(join(tmpdir(), 'velmora-'))
  const [key, cert] = [join(folder, 'key.pem'), join(folder, 'cert.pem')]
  const kind = [
    '-x509',
    '-newkey',
    'ec',
    '-pkeyopt',
    'ec_paramgen_curve:prime256v1',
    '-nodes',
    '-subj',
    '/CN=bench',
  ]
  await promisify(execFile)('openssl', ['req', ...kind, '-keyout', key, '-out', cert])
  const files = { key: await readFile(key, 'utf8'), cert: await readFile(cert, 'utf8') }
  await rm(folder, { recursive: true })
  // The browser flag takes the base64 SHA-256 of the public key in its DER form (SPKI), not of the
  // whole certificate, so the key is exported by itself before it is hashed.
  const publicKey = new X509Certificate(files.cert).publicKey.export({ type: 'spki', format: 'der' })
  return { files, digest: createHash('sha256').update(publicKey).digest('base64') }
}

test.for([
  ['a goods by a link', '#/pages/goods/detail?goods_id=10001', GOODS, goodsIsShown],
  ['the home page', '', HOME, homeIsShown],
] as const)("%s on a phone's network", async ([name, address, screen, isShown]) => {
  const { files, digest } = await makeCertificate()
  const server = await serve(inject('site').folder, files)
  const site = { ...inject('site'), url: server.resolvedUrls?.local[0] ?? '' }
  const browser = await launch(site, `--ignore-certificate-errors-spki-list=${digest}`)

  /** A phone that has never been here. Its server has, and won't begin its world while the time runs. */
  async function comeNew() {
    const phone = await createPhone(browser, site)
    await phone.logIn('none')
    await phone.page.evaluate(
      `fetch('/api/app/config/template', { headers: { 'x-platform': platformCode } })`,
    )
    await phone.page.goto('about:blank')
    return phone
  }

  /** Milliseconds until an address shows its content. */
  async function visitAnew(url: string) {
    const { page, context } = await comeNew()
    const session = await slowDown(page)
    await session.send('Network.enable')
    // The limits come only after comeNew has finished, so logging in and the warming request
    // aren't held up by them. At 1,250,000 bytes a second, 125 KB take 100 ms on top of the
    // latency.
    await session.send('Network.emulateNetworkConditions', NETWORK)
    const time = await timeVisit(page, session, url, isShown)
    await context.close()
    return time
  }

  async function writeBarePage() {
    const { page, context } = await comeNew()
    const calls = noteCalls(page)
    // Installed before the visit, this runs ahead of the page's own scripts. It leaves a promise
    // in window.shown, which the evaluate below waits for.
    await page.addInitScript(`window.shown = ${frameAfter(isShown)}.then(() => ${screenOf(screen)})`)
    await page.goto(site.url + address)
    const shown = await page.evaluate<Screen>('window.shown')
    // Drops calls that weren't answered by the time the screen was shown. The first one left forms
    // a group of its own: a, b, c become [[a], [b, c]], and no calls become [[], []].
    const [first, ...others] = calls.filter(({ url }) => shown.answered.includes(url))
    const bare = await writeBare(page, 'network', [first ? [first] : [], others], shown.screen, 'draw()')
    await context.close()
    return bare
  }

  const bare = await writeBarePage()
  const [app, least]: [number[], number[]] = [[], []]
  for (let visit = 0; visit < VISITS; visit++) {
    // App and bare page take turns, so a machine that slows down during the run weighs on both
    // medians.
    app.push(await visitAnew(site.url + address))
    least.push(await visitAnew(bare))
  }
  await browser.close()
  await server.close()
  compare(`${name} on a phone's network, against a bare page`, median(app), median(least), 1.4)
})
