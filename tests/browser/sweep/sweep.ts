/*
 * Opens the app's routes at their listed addresses in several states and gathers the flaws. sweep
 * picks a share of the routes, sweepRoute declares one test per route, and examine looks at one
 * address in one state. An address keeps its phone through its states, and the next one gets a new
 * phone.
 */
import { test } from 'vitest'
import { windows } from '@/start/windows'
import { routeOf, type Visit, visitsOf } from '../addresses'
import { type App, openPhone } from '../app'
import { findFlaws, pullDown, STATES, type State, settle, visit } from '../visit'

const PARTS = 4

/** A failed start-up is the same for all addresses of a route, and an empty one for all pages but the shell. */
function statesOf(route: string, isFirst: boolean): State[] {
  if (route === 'pages/index' && isFirst) return Object.keys(STATES) as State[]
  return isFirst ? ['down', 'failing', 'empty', 'data'] : ['failing', 'empty', 'data']
}

async function examine(app: App, given: Visit, state: State): Promise<string[]> {
  const { page } = app
  const unrest = await visit(app, given, state)
  const flaws = await findFlaws(app)
  if (unrest) return [unrest, ...flaws]
  // Only a page that has settled without flaws is pulled down, so what is found afterwards comes
  // from the refresh.
  if (flaws.length || !windows[routeOf(given.address)]?.pullDownRefresh) return flaws
  const refreshing = await settle(page, () => page.evaluate(pullDown))
  return [...(refreshing ? [refreshing] : []), ...(await findFlaws(app))].map(
    (flaw) => `pulled down, ${flaw}`,
  )
}

function sweepRoute(route: string) {
  const visits = visitsOf(route)
  // Areas end up in the test's name with an @, so that a run can be narrowed to them by name.
  const areas = new Set(visits.flatMap(({ area }) => (area ? [`@${area}`] : [])))

  // Three minutes for each address, so a route with three of them has nine.
  test.concurrent([route, ...areas].join(' '), { timeout: 180_000 * visits.length }, async ({ expect }) => {
    const found: string[] = []
    for (const given of visits) {
      const who = `${given.company ?? 'mall'}, user ${given.user ?? 'main'}`
      const phone = await openPhone({ scale: 1 })
      try {
        for (const state of statesOf(route, given === visits[0])) {
          const flaws = await examine(phone, given, state)
          found.push(...flaws.map((flaw) => `${given.address} (${who}, ${state}): ${flaw}`))
        }
      } finally {
        await phone.context.close()
      }
    }
    expect(found).toEqual([])
  })
}

/** The files beside this one share the routes, as a file runs on one processor. */
export function sweep(part: number) {
  // Part 1 takes the routes 1, 5, 9 and so on, so no route is swept by two parts.
  const routes = Object.keys(windows).filter((_, index) => index % PARTS === part)
  for (const route of routes) sweepRoute(route)
}
