// @vitest-environment node
import { readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { windows } from '@/start/windows'
import { areas } from '../../server/areas'
import { tenants } from '../../server/tenants'
import { routeOf, visitsOf } from '../browser/addresses'

/**
 * Gives the texts of the sources without their tests. `leftOut` is matched against the path
 * relative to the folder.
 */
const read = (folder: string, leftOut: RegExp) =>
  readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter((file) => /(?<!\.test)\.(ts|vue)$/.test(file) && !leftOut.test(file))
    .map((file) => readFileSync(`${folder}/${file}`, 'utf8'))

/**
 * The dots stand for any separator of folders, so the pattern also holds where paths have
 * backslashes.
 */
const app = read('src', /^(gallery|common.api|common.config.pages)/)
/**
 * The tenants are left out here because `designs` has them as evaluated data.
 */
const server = read('server', /^tenants/)
/**
 * Pages are functions, so each is called to get its content. As JSON every address stands in
 * double quotes, on which the patterns below rely. The order is that of `tenants`.
 */
const designs = tenants.map((tenant) => {
  const pages = Object.values(tenant.pages).map((page) => page({ tenant, untilMidnight: 1 }))
  return JSON.stringify([tenant.config, tenant.people, pages])
})

/**
 * The pattern needs the flag `g`, or `matchAll` throws.
 */
const findAll = (texts: string[], pattern: RegExp) => texts.flatMap((text) => [...text.matchAll(pattern)])

/** What a value inside a path may be: a constant of the file, one of two words, or any word. */
function patternOf(value: string, text: string) {
  // Only a bare name can be a constant, and it is looked up in the same file.
  const constant = /^\w+$/.test(value) && text.match(`const ${value} = '(/api/.+?)'`)?.[1]
  // For example, `isOn ? 'open' : 'close'` becomes `(open|close)`.
  const choice = /\? '(\w+)' : '(\w+)'$/.exec(value)
  return constant || (choice ? `(${choice[1]}|${choice[2]})` : '\\w*')
}

/**
 * Turns each path in a text into a pattern for the server's calls. The space in front and the `$`
 * demand the whole path, whatever stands before the space; a query is cut off at its question
 * mark.
 */
function pathsIn(text: string): RegExp[] {
  const filled = text.replace(/\$\{([^{}]+)\}/g, (_, value) => patternOf(value, text))
  return findAll([filled], /['"`](\/api\/[^'"`?]+)/g).map(([, path]) => new RegExp(` ${path}$`))
}

test('every call that the server answers is made by the app, or by what a tenant has designed', () => {
  const made = [...app, ...designs].flatMap(pathsIn)
  expect(Object.keys(areas).filter((call) => !made.some((path) => path.test(call)))).toEqual([])
})

/** Beginnings of routes, and the address in a code that is scanned. */
const NO_PAGES = ['pages_third/account', 'pages_sub/login', 'pages/order/write_off']

test('every address that is written out is a route', () => {
  // The quote or question mark at the end leaves out addresses that go on with a placeholder.
  const routes = findAll([...app, ...server, ...designs], /['"`]\/(pages\w*\/[\w/]+)['"`?]/g)
  const unknown = routes.map(([, route = '']) => route).filter((route) => !(route in windows))
  expect(unknown.filter((route) => !NO_PAGES.includes(route))).toEqual([])
})

/**
 * An address without a query gives no keys.
 */
const keysOf = (address: string) => [...new URLSearchParams(address.split('?')[1]).keys()]

/** The ids without which the sweep never opens the page. */
function idsNeeded(route: string) {
  // An id counts as needed if every visit has it. Visits with `?id=1&tab=2` and `?id=3` give `id`;
  // a route without visits needs none.
  const [first = [], ...others] = visitsOf(route).map(({ address }) => keysOf(address))
  return first.filter((key) => /id$/i.test(key) && others.every((keys) => keys.includes(key)))
}

/** Takes a parcel's number or an after-sale in place of the order. */
const TRACKING = 'pages_third/me/logistics_detail'

test('a link names the record that its page needs', () => {
  // Designs have their addresses in double quotes, sources in single quotes or backticks. From
  // sources only those with a query are taken.
  const written = [
    ...findAll(designs, /"(\/pages[^"]+)"/g),
    ...findAll([...app, ...server], /['`](\/pages[\w/]+\?[^'`]+)/g),
  ].map(([, address = '']) => ({ route: routeOf(address), keys: keysOf(address) }))
  // A call that spreads an object is skipped, as its keys can't be read from the text. `{ id: 3,
  // tab }` gives `id` and `tab`.
  const built = findAll(app, /pageAddress\(\s*'\/([\w/]+)',\s*(\{[^{}]*\})/g)
    .filter(([whole]) => !whole.includes('...'))
    .map(([, route = '', query = '']) => ({
      route,
      keys: query.match(/(?<=[{,]\s*)\w+/g) ?? ([] as string[]),
    }))
  // Each entry reads "route: id", so a failure tells which link lacks what.
  const lacking = [...written, ...built]
    .filter(({ route }) => route !== TRACKING)
    .flatMap(({ route, keys }) =>
      idsNeeded(route).flatMap((id) => (keys.includes(id) ? [] : `${route}: ${id}`)),
    )
  expect(lacking).toEqual([])
})

test.each(tenants)('the decorated pages that $code links to exist', (tenant) => {
  // A page is named at the start of a quoted string or as the value of a parameter.
  const named = findAll([designs[tenants.indexOf(tenant)] ?? ''], /["=]page_(\d+)/g)
  expect(named.map(([, id = '']) => id).filter((id) => !(id in tenant.pages))).toEqual([])
})
