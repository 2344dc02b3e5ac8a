/*
 * Compares a keystroke in a large form with one in a small form, to show how the cost grows with
 * fields and rules. Both forms stay open on phones of their own and are typed into by turns, so
 * that a change in the machine's speed meets both.
 */
import { test } from 'vitest'
import { formOf, OPTIONS, sample } from '../tests/support/forms'
import { compare, median, slowPhone, timeStep } from './measure'

const RUNS = 21
const TYPES = ['text', 'number', 'select', 'check', 'date']

/** Every rule tests the first field, and hides another for a text of its own. */
const formWith = (fields: number, rules: number) =>
  formOf(
    Array.from({ length: fields }, (_, at) =>
      sample(TYPES[at % TYPES.length] ?? '', `f${at}`, { options: OPTIONS }),
    ),
    Array.from({ length: rules }, (_, at) => ({
      ruleItems: [{ type: 2, controls: [{ key: `f${at + 1}` }] }],
      filters: [{ key: 'f0', dataType: 2, filterType: 3, values: [`x${at}`] }],
    })),
  )

async function openForm(fields: number, rules: number) {
  const { page, open, context } = await slowPhone()
  const form = formWith(fields, rules)
  await page.route(/api\/form\/1$/, (route) => route.fulfill({ json: { code: 0, data: form } }))
  await open('/pages_third/form/layout?formId=1', { company: 'admin', user: 5001 })
  // The focus set here has to last, because each later step types into whatever element is active.
  await page.locator('[data-field=f0] input').click()
  const times: number[] = []
  return {
    times,
    context,
    async type(run: number) {
      // A page in the background may get no animation frames, and the timing waits for one.
      await page.bringToFront()
      await page.waitForTimeout(300)
      // Run 7 types x2 into the form with 5 rules and waits until f3 is gone; with 50 rules it
      // types x7 and waits for f8. Successive runs never wait for the same field.
      const hides = run % rules
      const step = `document.activeElement.select(); document.execCommand('insertText', false, 'x${hides}')`
      times.push(await timeStep(page, step, `!document.querySelector('[data-field=f${hides + 1}]')`))
    },
  }
}

test('a keystroke that every rule of a form tests', async () => {
  const [small, large] = [await openForm(20, 5), await openForm(200, 50)]
  for (let run = 0; run < RUNS; run++) for (const form of [small, large]) await form.type(run)
  compare(
    'a form of 200 fields and 50 rules: a keystroke, against 20 and 5',
    median(large.times),
    median(small.times),
    1.5,
  )
  for (const { context } of [small, large]) await context.close()
})
