/*
 * Times scans of new codes on a sheet that grows from empty to over five hundred, and compares the
 * first nine with the last nine. Each scan waits until its code is listed, so that scans never
 * overlap.
 */
import { test } from 'vitest'
import { compare, median, slowPhone, timeRows, timeStep } from './measure'

const CODES = 500
const RUNS = 9

/** The keys of a handheld that reads a piece of the order's goods. */
const shoot = (number: number) => `for (const key of [...'P200030N${1000 + number}', 'Enter'])
  document.body.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }))`
const holds = (count: number) => `document.getElementsByClassName('code').length >= ${count}`

test(`the next scan on a sheet of ${CODES} codes`, { timeout: 600_000 }, async () => {
  const { page, open, context } = await slowPhone()
  const rows = await timeRows(page)
  // No seeded order takes so many pieces, so the first answer stands for all.
  let first: { data: object } | undefined
  await page.route(/scanning\/spec\/check/, async (route) => {
    // Only the first check reaches the server. Later ones get its answer with their own code put
    // in, so that each scan brings another piece.
    first ??= await (await route.fetch()).json()
    const sn = route.request().postDataJSON().codeValue
    await route.fulfill({ json: { ...first, data: { ...first?.data, sn, codeId: sn } } })
  })
  await page.route(/subSn\/get/, (route) => route.fulfill({ json: { code: 0, data: { snList: [] } } }))
  await open('/pages_four/pda/confirm?id=200071&no=SF1401584362249', { company: 'dealer', user: 'main' })
  await page.getByText('已扫总数').first().waitFor()

  const times: number[] = []
  for (let count = 1; count <= CODES + RUNS; count++)
    times.push(await timeStep(page, shoot(count), holds(count)))
  compare('a scan with its two requests', median(times.slice(0, RUNS)), rows, 1)
  // Of 509 times, this takes those at 500 to 508, when the sheet already holds 500 codes or more.
  compare(`a scan with its two requests, after ${CODES} codes`, median(times.slice(CODES)), rows, 1)
  await context.close()
})
