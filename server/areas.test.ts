// @vitest-environment node
import { readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { areas, joinAreas } from './areas'

const folder = new URL('../src/common/api/', import.meta.url)
/**
 * The contract is read as text, since its types leave nothing to look up at run time.
 */
const contract = readdirSync(folder, { recursive: true, encoding: 'utf8' })
  .filter((file) => file.endsWith('.ts'))
  .map((file) => readFileSync(new URL(file, folder), 'utf8'))

test('each call is declared once, and the server answers it', () => {
  // Finds only names in single quotes that begin an indented line, up to the closing quote. A call
  // declared in another layout would be missed and then show up as undeclared.
  const declared = contract.flatMap((text) => text.match(/(?<=^ +')(GET|POST) [^']+/gm) ?? [])
  expect({
    twice: declared.filter((name, at) => declared.indexOf(name) !== at),
    unanswered: declared.filter((name) => !(name in areas)),
    undeclared: Object.keys(areas).filter((name) => !declared.includes(name)),
  }).toEqual({ twice: [], unanswered: [], undeclared: [] })
})

test('a call that two files answer is refused', () => {
  // `helper.ts` exports no endpoints, which must not disturb the joining.
  const endpoints = { 'GET /api/regions': { answer: () => [] } }
  expect(() => joinAreas({ 'a.ts': { endpoints }, 'helper.ts': {}, 'b.ts': { endpoints } })).toThrow(
    'GET /api/regions is declared twice: in a.ts and in b.ts',
  )
})
