import { test } from 'vitest'
import { formOf, OPTIONS, sample } from '../tests/support/forms'
import { median, report, slowPhone, timeStep } from './measure'

const FIELDS = 200
const RULES = 50
const RUNS = 9
const TYPES = ['text', 'number', 'select', 'check', 'date']

/** Every rule tests the first field, and hides another for a text of its own. */
const form = formOf(
  Array.from({ length: FIELDS }, (_, at) =>
    sample(TYPES[at % TYPES.length] ?? '', `f${at}`, { options: OPTIONS }),
  ),
  Array.from({ length: RULES }, (_, at) => ({
    ruleItems: [{ type: 2, controls: [{ key: `f${at + 1}` }] }],
    filters: [{ key: 'f0', dataType: 2, filterType: 3, values: [`x${at}`] }],
  })),
)

test(`a form of ${FIELDS} fields and ${RULES} rules`, async () => {
  const { page, open, context } = await slowPhone()
  await page.route(/api\/form\/1$/, (route) => route.fulfill({ json: { code: 0, data: form } }))
  await open('/pages_third/form/layout?formId=1', { company: 'admin', user: 5001 })
  await page.locator('[data-field=f0] input').click()

  const times: number[] = []
  for (let run = 0; run < RUNS; run++) {
    await page.waitForTimeout(300)
    const step = `document.activeElement.select(); document.execCommand('insertText', false, 'x${run}')`
    times.push(await timeStep(page, step, `!document.querySelector('[data-field=f${run + 1}]')`))
  }
  report('a keystroke that every rule tests', median(times), 50, ' ms')
  await context.close()
})
