import type { Browser } from 'playwright-core'
import { afterAll, test as base, expect, inject } from 'vitest'
import { bePatient } from './patience'
import { type App, createPhone, launch } from './phone'

export type { App }

let browser: Promise<Browser> | undefined

afterAll(async () => (await browser)?.close())

/** A phone in the browser that the tests of a file share. */
export async function openPhone(how?: Parameters<typeof createPhone>[2]) {
  browser ??= launch(inject('site'))
  return createPhone(await browser, inject('site'), how)
}

export const test = base.extend<{ app: App; isHurried: boolean; hasMouse: boolean }>({
  isHurried: false,
  hasMouse: false,
  app: async ({ isHurried, hasMouse }, use) => {
    const { context, ...app } = await openPhone({ isHurried, hasMouse })
    bePatient(app.page)
    await use(app)
    // A request that the test answers may still be on its way.
    await app.page.unrouteAll({ behavior: 'ignoreErrors' })
    await context.close()
    expect(app.errors, 'errors in the browser').toEqual([])
  },
})

export { expect }
