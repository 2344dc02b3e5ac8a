// @vitest-environment node
import { expect, test } from 'vitest'
import { checkMemory } from './memory'

// The number is how many messages the code should bring: filled tables, weak maps and variables
// inside a function bring none.
test.each([
  ['let last: string | undefined', 1],
  ['export const chosen = reactive({ area: "" })', 1],
  ['const seen: Set<number> = new Set()', 1],
  ['const held = new Map<string, Map<string, number>>()', 1],
  ['const TABLE = new Map([[1, 2]])', 0],
  ['const byPage = new WeakMap<object, number>()', 0],
  ['function use() {\n  const open = ref(false)\n}', 0],
])('%s', (code, found) => {
  // The comment put first makes sure a declaration is found on a later line too.
  expect(checkMemory(new Map([['src/pages/me/a.ts', `// First\n${code}\n`]]))).toHaveLength(found)
})
