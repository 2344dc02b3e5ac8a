// @vitest-environment node
import { expect, test } from 'vitest'
import { checkRooms } from './rooms'

/**
 * Keys are paths from the project root and values are source text, the shape that `checkRooms`
 * reads.
 */
const check = (files: Record<string, string>) => checkRooms(new Map(Object.entries(files)))

// Each case names a module in another syntax, but all lead from `src/components/form/b.vue` into
// areas. Areas stand at index 3 of ROOMS and components at 4, so each import goes up and breaks
// the first rule.
test.each([
  "import { a } from '@/areas/pay/a'",
  "import type { A } from '../../areas/pay/a.ts'",
  "export * from '@/components/../areas/pay'",
  "const load = () => import('@/areas/pay/a')",
  // biome-ignore lint/suspicious/noTemplateCurlyInString: it is code
  'const load = (name) => import(`../../areas/${name}/a.ts`)',
  "type A = import('@/areas/pay/a').A",
  "import.meta.glob<A>(['../../{areas,common}/**/*.ts', '!**/index.ts'])",
])('sees an import from above in %s', (code) => {
  const found = check({
    'src/components/form/b.vue': `<script setup lang="ts" generic="T extends A<B>">${code}</script>`,
    'src/areas/pay/a.ts': '',
    'src/areas/pay/index.ts': '',
  })
  expect(found).toEqual([expect.stringContaining('only from those below')])
})

// The third column is a fragment of the expected message, and undefined means that the import is
// allowed. The imported file isn't in the map, so its path alone decides.
test.each([
  ['src/platform/a.ts', "import '@/common/b'", 'below'],
  ['src/common/a.ts', "import '@/components/form/b'", 'below'],
  ['src/areas/pay/a.ts', "import '@/pages_sub/me/b'", 'below'],
  ['src/pages_four/me/a.ts', "import '@/start/windows'", 'below'],
  ['src/pages/me/a.ts', "import '../cart/b'", 'other page folder'],
  ['src/pages/me/a.ts', "import '@/pages_sub/me/b'", 'other page folder'],
  ['src/pages/me/real/a.ts', "import '../component/b'", undefined],
  ['src/pages/index.ts', "import './index/tabs'", undefined],
  ['src/pages/index/panes.ts', "import '../me/index.vue'", undefined],
  ['src/common/a.ts', "import '../../server/world'", 'beside'],
  ['src/common/a.test.ts', "import '../../tests/support/services'", undefined],
  ['server/a.ts', "import type { A } from '@/common/api/order'", undefined],
  ['server/a.ts', "import { a } from '@/common/api/order'", 'contract'],
  ['server/a.ts', "import type { A } from '../src/common/services'", 'contract'],
  ['src/helpers/a.ts', '', 'one of the rooms'],
])('%s with %s', (file, code, rule) => {
  expect(check({ [file]: code })).toEqual(rule ? [expect.stringContaining(rule)] : [])
})

test('refuses a circle of files, unless only types close it', () => {
  // All three files lie in common, so no other rule can add a finding. Only the import that leads
  // from c back to a changes.
  const circle = (closing: string) =>
    check({
      'src/common/a.ts': "import './b'",
      'src/common/b.ts': "import './c'",
      'src/common/c.ts': closing,
    })
  expect(circle("import('./a')")).toEqual([expect.stringContaining('files form no circle')])
  expect(circle("import type { A } from './a'")).toEqual([])
})

// No file here is both importer and imported, so only grouping by area shows pay → order → goods →
// pay. The last step is a type import: for areas those count too.
test('refuses a circle of areas, though their files form none', () => {
  const found = check({
    'src/areas/pay/a.ts': "import '../order/b'",
    'src/areas/order/a.ts': "import '../goods/b'",
    'src/areas/goods/a.ts': "import type { B } from '@/areas/pay/b'",
  })
  expect(found).toEqual([expect.stringContaining('areas form no circle')])
})
