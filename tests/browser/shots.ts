/*
 * Takes screenshots of the app's pages from the command line. The arguments become visits, each
 * visit is crossed with the states asked for, and a map keyed by file name holds what is to be
 * shot. The site is built and the browser launched only after that, so a wrong argument ends the
 * run before the slow part. Three workers then share the map, and each shot gets a phone of its
 * own and prints its path with whatever was found wrong.
 */
import { join, resolve } from 'node:path'
import { parseArgs } from 'node:util'
import type { Page } from 'playwright-core'
import { windows } from '@/start/windows'
import { routeOf, type Visit, visitsOf } from './addresses'
import { COMPANIES, createPhone, launch, type Visitor } from './phone'
import { startSite } from './site'
import { findFlaws, STATES, type State, settle, topScroller, visit } from './visit'

const USAGE = `npm run shots -- <page>… [options]

  <page>            a route (pages/me/index), which is opened at the addresses that the sweep has for it,
                    an address (/pages/home/page?uri=page_101), or gallery/<component>
  --company <name>  ${COMPANIES.join(', ')}
  --user <id>       a user's id, main or none
  --state <names>   ${Object.keys(STATES).join(', ')}; several with commas
  --tap <text>      taps what has this text first; may be repeated
  --width <pixels>  375 unless given
  --full            the whole length of the page
  --out <folder>    shots unless given`

function refuse(reason: string): never {
  console.error(`${reason}\n\n${USAGE}`)
  process.exit(1)
}

/**
 * Returns the listed name instead of the given string, which narrows the type without a cast.
 */
function oneOf<T extends string>(names: readonly T[], given: string): T {
  return names.find((name) => name === given) ?? refuse(`"${given}" is none of ${names.join(', ')}.`)
}

function readArguments() {
  try {
    return parseArgs({
      allowPositionals: true,
      options: {
        company: { type: 'string' },
        user: { type: 'string' },
        state: { type: 'string', default: 'data' },
        tap: { type: 'string', multiple: true, default: [] },
        width: { type: 'string', default: '375' },
        full: { type: 'boolean' },
        out: { type: 'string', default: 'shots' },
      },
    })
  } catch (error) {
    refuse((error as Error).message)
  }
}

const { values: options, positionals: pages } = readArguments()
/**
 * Text that is no number gives NaN, which is refused just as 0 is.
 */
const width = Number(options.width) || refuse('The width is a number.')
const states = options.state.split(',').map((name) => oneOf(Object.keys(STATES) as State[], name))
/**
 * What wasn't given stays out as a key, so that spreading this over a visit keeps the visit's own
 * company and user. A user of "3004" becomes a number, while "main" gives NaN and is looked up by
 * name.
 */
const visitor: Visitor = {
  ...(options.company && { company: oneOf(COMPANIES, options.company) }),
  ...(options.user && { user: Number(options.user) || oneOf(['main', 'none'] as const, options.user) }),
}
if (!pages.length) refuse('Name a page.')

const componentOf = ({ address }: Visit) => /^\/?gallery\/(.+)/.exec(address)?.[1]

function visitsFor(page: string): Visit[] {
  const route = routeOf(page)
  if (componentOf({ address: page })) return [{ address: page }]
  if (!windows[route]) refuse(`There is no route "${route}".`)
  // With a query the address is opened as given, so pages/a?b=1 becomes /pages/a?b=1. Without one
  // it stands for the addresses listed for its route.
  return page.includes('?') ? [{ address: page.replace(/^\/?/, '/') }] : visitsOf(route)
}

function nameOf({ address, company, user }: Visit, state: State) {
  // Defaults turn into false and drop out: /pages/home/page?uri=page_101 in the state empty gives
  // pages-home-page-uri-page_101-empty.png.
  const words = [address.slice(0, 120), company, user, state !== 'data' && state, width !== 375 && width]
  const name = [...words, ...options.tap].filter(Boolean).join('-')
  return `${name.replace(/[^\p{L}\d_]+/gu, '-').replace(/^-/, '')}.png`
}

/** A page scrolls inside its frame, so the phone is made as long as the page. */
async function stretch(page: Page) {
  const hidden = await page.evaluate<number>(
    `((body) => body.scrollHeight - body.clientHeight)(${topScroller})`,
  )
  const height = (page.viewportSize()?.height ?? 0) + hidden
  await settle(page, () => page.setViewportSize({ width, height }))
}

const visits = pages.flatMap(visitsFor).map((given) => ({ ...given, ...visitor }))
/**
 * Equal names collapse into one entry, so a page named twice is shot once and no two workers write
 * the same file.
 */
const shots = new Map(
  visits.flatMap((given) => states.map((state) => [nameOf(given, state), { given, state }])),
)
const { site, close } = await startSite({ withGallery: visits.some(componentOf) })
const browser = await launch(site)

async function shoot(name: string, given: Visit, state: State) {
  const phone = await createPhone(browser, site, { width })
  const { page } = phone
  const component = componentOf(given)
  const unrest = component
    ? await settle(page, () => phone.openGallery(component, visitor))
    : await visit(phone, given, state)
  const notes = unrest ? [unrest] : []
  for (const text of options.tap) {
    const target = page.getByText(text).or(page.getByLabel(text)).filter({ visible: true }).last()
    // A failed tap becomes a note instead of an error, so the picture is still taken.
    await settle(page, () =>
      target.tap({ timeout: 5000 }).catch(() => notes.push(`"${text}" can't be tapped`)),
    )
  }
  if (options.full) await stretch(page)
  // Lazy images are excepted, since one out of view may never load and would hold up the shot.
  await page.waitForFunction(
    `[...document.images].every((image) => image.complete || image.loading === 'lazy')`,
  )
  const path = join(resolve(options.out), name)
  await page.screenshot({ path, animations: 'disabled' })
  console.log([path, ...notes, ...(await findFlaws(phone))].join('\n  ! '))
  await phone.context.close()
}

try {
  // All three loops draw from this one iterator, so each entry is taken once and at most three
  // phones are open together.
  const waiting = shots.entries()
  const work = async () => {
    for (const [name, { given, state }] of waiting) await shoot(name, given, state)
  }
  await Promise.all([work(), work(), work()])
} finally {
  await browser.close()
  await close()
}
