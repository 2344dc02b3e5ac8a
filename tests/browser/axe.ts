// What axe-core finds serious, at the first address of each route: npm run axe -- [beginning of a route]…
import axe, { type NodeResult, type Result } from 'axe-core'
import type { Page } from 'playwright-core'
import { windows } from '@/start/windows'
import { type Visit, visitsOf } from './addresses'
import { createPhone, launch } from './phone'
import { startSite } from './site'
import { visit } from './visit'

/** A watermark is faint on purpose. */
const findViolations = `axe
  .run({ exclude: '.page-frame.covered, .waterprint' }, { iframes: false, resultTypes: ['violations'] })
  .then(({ violations }) => violations)`

/** A tenant chooses its main colour, and those of its layouts, which are written on the elements. */
function isTenantsColour(page: Page, { target, any: [check] }: NodeResult) {
  // Only the first check is looked at. If it is missing or has no data, both colours become the
  // word undefined in the script, which equals no colour, and the violation counts.
  const { fgColor, bgColor } = check?.data ?? {}
  // Collects the main colour and the colours written on the element and its parents, up to the
  // page frame. A canvas turns each into the notation that axe reports, so rgb(255, 0, 0) becomes
  // #ff0000 and can be compared as text. One match with the text's or the background's colour is
  // enough.
  return page.evaluate<boolean>(`(() => {
    const element = document.querySelector(${JSON.stringify(target[0])})
    if (!element) return false
    const chosen = [getComputedStyle(element).getPropertyValue('--mainColor').toLowerCase()]
    for (let holder = element; !holder.matches('.page-frame, body'); holder = holder.parentElement)
      chosen.push(holder.style.color, holder.style.backgroundColor)
    const pen = document.createElement('canvas').getContext('2d')
    const inHex = (fillStyle) => Object.assign(pen, { fillStyle }).fillStyle
    return chosen.filter(Boolean).map(inHex).some((colour) => ['${fgColor}', '${bgColor}'].includes(colour))
  })()`)
}

/**
 * Runs axe in the page and returns one line for each distinct serious or critical fault. The
 * library's source is evaluated first, as the page has no axe of its own. Faults with the same
 * rule, reason and class share a key in the map, so twenty equal rows give one line, which shows
 * the HTML of the last of them.
 */
async function findSerious(page: Page): Promise<string[]> {
  await page.evaluate(axe.source)
  const found = new Map<string, string>()
  for (const { id, nodes } of await page.evaluate<Result[]>(findViolations))
    for (const node of nodes) {
      if (node.impact !== 'serious' && node.impact !== 'critical') continue
      if (id === 'color-contrast' && (await isTenantsColour(page, node))) continue
      // A node can fail by checks of three kinds; the first message in the order any, all, none
      // stands for it.
      const reason = [...node.any, ...node.all, ...node.none][0]?.message
      // The rows of a list share their fault.
      found.set(
        `${id} ${reason} ${/class="[^"]*"/.exec(node.html)}`,
        `${id}: ${reason} ${node.html.slice(0, 200)}`,
      )
    }
  return [...found.values()]
}

/**
 * The first two arguments are node and the script. Without more, the empty beginning fits every
 * route.
 */
const beginnings = process.argv.length > 2 ? process.argv.slice(2) : ['']
const routes = Object.keys(windows).filter((route) => beginnings.some((start) => route.startsWith(start)))
// Thrown before the site and the browser start, so there is nothing to close yet.
if (!routes.length) throw new Error('No route begins so.')

const { site, close } = await startSite({ withGallery: false })
const browser = await launch(site)
let faulty = 0

/**
 * Visits one address on a phone of its own and prints what is wrong there. If the visit itself
 * reports unrest, that is the finding and axe isn't run. The context is closed before the
 * printing, so at most three are open at a time.
 */
async function examine(given: Visit) {
  const phone = await createPhone(browser, site, { scale: 1 })
  const unrest = await visit(phone, given, 'data')
  const found = unrest ? [unrest] : await findSerious(phone.page)
  await phone.context.close()
  if (!found.length) return
  faulty++
  console.log([given.address, ...found].join('\n  ! '))
}

try {
  // An iterator, not an array, so that the three workers draw from one queue. With addresses A to
  // D they take A, B and C, and whoever finishes first takes D; none is visited twice.
  const waiting = routes.flatMap((route) => visitsOf(route).slice(0, 1)).values()
  const work = async () => {
    for (const given of waiting) await examine(given)
  }
  await Promise.all([work(), work(), work()])
  console.log(`${faulty} of ${routes.length} pages have something serious.`)
  // Setting the code instead of calling process.exit lets the cleanup below still run.
  process.exitCode = faulty ? 1 : 0
} finally {
  await browser.close()
  await close()
}
