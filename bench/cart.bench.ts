/*
 * Times a tick and a change of quantity in a cart of a hundred promoted lines, both told in the
 * time that plain rows take. The server's answer is lengthened on its way to the page, and a step
 * counts as done when the total's text changes.
 */
import { test } from 'vitest'
import type { CartLine } from '@/common/api/cart'
import { compare, median, slowPhone, timeRows, timeStep } from './measure'

const LINES = 100
const RUNS = 9

/** The seeded cart's lines under promotions, repeated as other goods. */
function lengthen(seeded: CartLine[]): CartLine[] {
  const promoted = seeded.filter(({ common_market }) => common_market?.reduction)
  // With 4 promoted lines, places 0 to 24 repeat the first, 25 to 49 the second. Place 0 keeps its
  // seeded ids; without promoted lines the cart is empty.
  return Array.from({ length: LINES }).flatMap((_, at) => {
    const line = promoted[Math.floor((at * promoted.length) / LINES)]
    if (!line?.spec || !at) return line ?? []
    return { ...line, id: at, goods_id: at, spec: { ...line.spec, spec_id: at } }
  })
}

test(`a cart of ${LINES} lines with promotions`, async () => {
  const { page, open, context } = await slowPhone()
  // Has to come before the cart is opened, as it replaces the page's body.
  const rows = await timeRows(page)
  await page.route(/cart\/goods\/list/, async (route) => {
    const answer = await (await route.fetch()).json()
    await route.fulfill({ json: { ...answer, data: lengthen(answer.data) } })
  })
  await open('/pages/cart/index', { user: 1004 })
  await page.getByText('全选').click()
  await page.getByText('更换赠品').first().waitFor()

  const total = `document.querySelector('.bar-total').textContent`
  async function time(...selectors: string[]) {
    const times: number[] = []
    for (let run = 0; run < RUNS; run++) {
      await page.waitForTimeout(300)
      const selector = selectors[run % selectors.length]
      const step = `const before = ${total}; document.querySelector('.cart-line ${selector}').click()`
      times.push(await timeStep(page, step, `${total} !== before`))
    }
    return median(times)
  }
  compare(`a cart of ${LINES} lines: a tick`, await time('.tick'), rows, 1)
  // More and less take turns, so the quantity stays within one of where it began.
  const step = await time('[aria-label="增加"]', '[aria-label="减少"]')
  compare(`a cart of ${LINES} lines: a step with its request`, step, rows, 1)
  await context.close()
})
