// @vitest-environment node
import { expect, test } from 'vitest'
import { checkNewer } from './newer'

/**
 * With a single file in the map, the result holds one message or none, however many matches the
 * code has.
 */
const check = (file: string, code: string) => checkNewer(new Map([[file, code]]))

test.each([
  'const copy = structuredClone(form)',
  'const copy = window.structuredClone(form)',
  'const copies = forms.map(structuredClone)',
  'scheduler.postTask(save)',
  'if (URL.canParse(address)) open()',
  'const signal = AbortSignal.timeout(1000)',
  'context.roundRect(0, 0, 10, 10, 2)',
  'const [digits] = /(?<=¥)\\d+/.exec(text)',
  '.note { background: color-mix(in srgb, var(--ink) 9%, white) }',
  '.mark {\n  translate: -50%;\n}',
])('old phones lack what is used in %s', (code) => {
  expect(check('src/common/a.ts', code)).toHaveLength(1)
  // The same code passes in a test or on the server, since only the other files under src are
  // searched.
  expect(check('src/common/a.test.ts', code)).toEqual([])
  expect(check('server/a.ts', code)).toEqual([])
})

// A named group begins with "(?<" as a lookbehind does, but must not be refused. at and hasOwn
// stand in the LANGUAGE table, which checkNewer doesn't search.
test.each([
  'list.at(-1)',
  'Object.hasOwn(form, key)',
  'const url = new URL(address)',
  'const [name] = /(?<name>a)/.exec(text)',
])('old phones know, or are taught, what is used in %s', (code) => {
  expect(check('src/common/a.ts', code)).toEqual([])
})
