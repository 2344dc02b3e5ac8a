import type { Visitor } from '../phone'

/** A page with what it needs to show something. Unless it says otherwise, the mall's main user opens it. */
export interface Visit extends Visitor {
  address: string
}

/** What each file beside this one exports as `addresses`, for its area. A route may have several. */
export type Addresses = (string | Visit)[]

const files = import.meta.glob<Addresses>(['./*.ts', '!./index.ts'], { eager: true, import: 'addresses' })

export const routeOf = (address: string) => address.replace(/^\/|\?.*/g, '')

export const listed = Object.entries(files).flatMap(([file, addresses]) =>
  addresses.map((given) => ({
    area: file.slice('./'.length, -'.ts'.length),
    ...(typeof given === 'string' ? { address: given } : given),
  })),
)

/** A route that no area lists is opened without a query. */
export function visitsOf(route: string): (Visit & { area?: string })[] {
  const visits = listed.filter(({ address }) => routeOf(address) === route)
  return visits.length ? visits : [{ address: `/${route}` }]
}
