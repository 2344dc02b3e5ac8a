import { test } from 'vitest'
import { windows } from '@/start/windows'
import { groupBy } from '../../server/groupBy'
import { type Visit, visitsOf } from '../browser/addresses'
import { type App, openPhone } from '../browser/app'
import { COMPANIES } from '../browser/phone'
import { findFlaws, START_UP, settle, visit } from '../browser/visit'
import { disturbEntries, hasEntries } from './entries'
import { garble, noteAskedKeys, takeAskedKeys, watched } from './garbled'
import { answerWithNulls } from './nulls'
import { changed, observe, shownLines } from './observed'
import { closeDialogs, confirm, listTargets, settleAct, tap } from './taps'

/** What a phone finds is told once it has seen them all, and its memory grows with every page. */
const VISITS_A_PHONE = 5

/** What is left of a time, and how many watch a live. */
const TICKING = /\d:\d\d:\d\d$|\d秒|人观看$/

/** Leads the running app to a page, as the browser's history does: far cheaper than starting it anew. */
const goTo = (url: string) => `{
  const state = { pages: [{ id: -Math.random(), url: ${JSON.stringify(url)} }] }
  history.replaceState(state, '', ${JSON.stringify(`#${url}`)})
  dispatchEvent(new PopStateEvent('popstate', { state }))
}`

const isLoginAbove = `location.hash.startsWith('#/pages/login/index') && history.state.pages.length > 1`

async function flawsAfter(app: App, step: () => Promise<unknown>, label: string) {
  const unrest = await settle(app.page, step)
  const flaws = await findFlaws(app, /undefined|null|NaN|Invalid Date|native code|\[object Object]/)
  return [...(unrest ? [unrest] : []), ...flaws].map((flaw) => `${label}: ${flaw}`)
}

const open = (app: App, address: string) => flawsAfter(app, () => app.page.evaluate(goTo(address)), address)

/** Starts the app on a page that asks for nothing of its own. */
const start = (app: App, given: Visit) => visit(app, { ...given, address: '/pages/me/account' }, 'data')

/** Opens the page anew, with nothing left of an earlier tap. */
async function renew(app: App, address: string) {
  await app.page.evaluate(closeDialogs)
  return open(app, address)
}

interface Trial {
  /** Whether one address stands for its route. */
  isByRoute?: boolean
  prepare?(app: App): Promise<unknown>
  examine(app: App, given: Visit): Promise<string[]>
}

const TRIALS: Record<string, Trial> = {
  /** Every field that may be missing is null. */
  nulls: {
    prepare: ({ page }) => answerWithNulls(page, 'all'),
    examine: (app, { address }) => open(app, address),
  },
  /** The company is set up as ever, and the page's own answers keep their records and lists, with nulls inside. */
  sparse: {
    prepare: ({ page }) => answerWithNulls(page, 'plain', START_UP),
    examine: (app, { address }) => open(app, address),
  },
  garbled: {
    isByRoute: true,
    prepare: ({ page }) => page.addInitScript(noteAskedKeys),
    async examine(app, given) {
      const found = await open(app, watched(given.address))
      for (const address of garble(given.address, await app.page.evaluate<string[]>(takeAskedKeys))) {
        // A page may well show the text that its address gives it.
        const isEcho = (flaw: string) => address.includes('=null') && /: shows ".*null/.test(flaw)
        found.push(...(await open(app, address)).filter((flaw) => !isEcho(flaw)))
      }
      return found
    },
  },
  /** The server no longer knows the login, and the user turns back from the login page. */
  lapsed: {
    isByRoute: true,
    async examine(app, given) {
      const { address } = given
      await app.setFaults({ path: '*', kind: 'lapse' })
      const found = await open(app, address)
      const back = () => app.page.evaluate('history.back()')
      if (await app.page.evaluate(isLoginAbove))
        found.push(...(await flawsAfter(app, back, `${address}, back from the login`)))
      await start(app, given)
      return found
    },
  },
  /** Whatever answers a tap does so without a network, too, and again as ever when there is one. */
  offline: {
    isByRoute: true,
    async examine(app, given) {
      const { address } = given
      const context = app.page.context()
      const browser = await context.newCDPSession(app.page)
      // In a new document, which hasn't the code yet.
      await start(app, given)
      const found = await open(app, address)
      /** What does nothing with a network either, and whether it said anything without one. */
      const idle = new Map<string, boolean>()
      for (const name of await listTargets(app)) {
        found.push(...(await renew(app, address)))
        await browser.send('Network.clearBrowserCache')
        await context.setOffline(true)
        const first = await tap(app, name)
        const flaws = (await findFlaws(app)).filter((flaw) => !flaw.includes('WebSocket'))
        await context.setOffline(false)
        await renew(app, address)
        const second = await tap(app, name)
        if (first.unrest) flaws.push(first.unrest)
        if (second.isAnswered === false || second.toasts?.includes('网络异常'))
          idle.set(name, first.isAnswered === false)
        else if (first.isAnswered === false) flaws.push('says nothing')
        found.push(...flaws.map((flaw) => `${address}, ${name}, without a network: ${flaw}`))
      }
      // Some taps never do anything here. Whatever does in a new document has suffered.
      if (idle.size) await start(app, given)
      for (const [name, wasSilent] of idle) {
        await renew(app, address)
        if (!(await tap(app, name)).isAnswered) continue
        if (wasSilent) found.push(`${address}, ${name}, without a network: says nothing`)
        found.push(`${address}, ${name}: does nothing afterwards`)
      }
      return found
    },
  },
  /** What could not be loaded without a network comes once there is one, at the latest with a tap on the button. */
  reconnected: {
    isByRoute: true,
    async examine(app, { address }) {
      const { page } = app
      const found = await open(app, address)
      // Times go on, so all figures count as one.
      const read = async () =>
        (await page.evaluate<string[]>(shownLines)).map((line) => line.replace(/\d+/g, '0'))
      const whole = await read()
      await open(app, '/pages/me/account')
      await page.context().setOffline(true)
      found.push(...(await open(app, address)).filter((flaw) => !flaw.includes('WebSocket')))
      await settle(page, () => page.context().setOffline(false))
      const button = page.locator('button:visible', { hasText: '重新加载' }).last()
      for (let taps = 0; taps < 3 && (await button.count()); taps++) await settle(page, () => button.click())
      const shown = await read()
      const missing = whole.filter((line) => !shown.includes(line))
      if (missing.length) found.push(`${address}, opened without a network, lacks ${missing.join(', ')}`)
      return found
    },
  },
  /** Whatever happens to a form before it is sent, what was entered stands. */
  typed: {
    async examine(app, { address }) {
      const found = await open(app, address)
      if (!(await app.page.evaluate(hasEntries))) return found
      await open(app, '/pages/me/account')
      const lost = await disturbEntries(app, () => app.page.evaluate(goTo(address)))
      return [...found, ...lost.map((loss) => `${address}, ${loss}`)]
    },
  },
  /** Whoever follows a shop's link and taps on finds each page again when the phone has dropped it. */
  reloaded: {
    isByRoute: true,
    async examine(app, given) {
      const { address, company = 'mall' } = given
      const { page } = app
      const shop = 1000 * COMPANIES.indexOf(company) + 1002
      const link = `/pages/index?shop_id=${shop}&invite_code=YX${shop + 2}`
      const found: string[] = []
      const seen = new Set<string>()

      async function reload(name: string, step: () => Promise<unknown>) {
        const before = await observe(app, step)
        const [route = ''] = before.shown[0]?.split('?') ?? []
        if (seen.has(route)) return
        seen.add(route)
        const after = await observe(app, async () => {
          found.push(...(await flawsAfter(app, () => page.reload(), `${address}, ${name}, reloaded`)))
        })
        const lost = changed(before, after).filter((line) => !TICKING.test(line))
        if (lost.length) found.push(`${address}, ${name}, lacks after a reload: ${lost.join(' | ')}`)
      }

      // What an earlier page has left would be found only once the app knows its user.
      await page.evaluate('sessionStorage.clear()')
      await visit(app, { ...given, address: link }, 'data')
      await reload('opened', () => open(app, address))
      for (const name of await listTargets(app)) {
        await renew(app, address)
        await reload(name, async () => {
          await tap(app, name)
          await settleAct(app, () => page.evaluate(confirm))
        })
      }
      return found
    },
  },
  /** The dates and days of China hold in any time zone. */
  abroad: {
    isByRoute: true,
    async examine(app, { address }) {
      const { page } = app
      const browser = await page.context().newCDPSession(page)
      const found = await open(app, address)
      const observeIn = (timezoneId: string) =>
        observe(app, async () => {
          await browser.send('Emulation.setTimezoneOverride', { timezoneId })
          found.push(...(await flawsAfter(app, () => page.reload(), `${address}, in ${timezoneId}`)))
        })
      const home = await observeIn('Asia/Shanghai')
      const others = changed(home, await observeIn('America/Los_Angeles'))
      // Some things change by themselves.
      const moving = others.length ? changed(home, await observeIn('Asia/Shanghai')) : []
      await browser.detach()
      const foreign = others.filter((line) => !moving.includes(line))
      if (foreign.length) found.push(`${address} lacks in America: ${foreign.join(' | ')}`)
      return found
    },
  },
}

const wanted = new RegExp(process.env.PAGES ?? '')

for (const [name, { isByRoute, prepare, examine }] of Object.entries(TRIALS)) {
  const visits = Object.keys(windows)
    .filter((route) => wanted.test(route))
    .flatMap((route) => visitsOf(route).slice(0, isByRoute ? 1 : undefined))

  for (const [who, own] of groupBy(
    visits,
    ({ company = 'mall', user = 'main' }) => `${company}, user ${user}`,
  )) {
    for (let from = 0; from < own.length; from += VISITS_A_PHONE) {
      test.concurrent(`${name} (${who}) from ${own[from]?.address}`, async () => {
        const phone = await openPhone({ scale: 1 })
        const found: string[] = []
        try {
          await prepare?.(phone)
          for (const [at, given] of own.slice(from, from + VISITS_A_PHONE).entries()) {
            if (!at) await start(phone, given)
            found.push(...(await examine(phone, given)))
          }
        } finally {
          await phone.context.close()
        }
        if (found.length) throw new Error(found.join('\n'))
      })
    }
  }
}
