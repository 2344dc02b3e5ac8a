import { type Files, type Import, readImports } from './imports'

/** From the top: each imports only from those below it. */
const ROOMS = ['gallery', 'start', 'pages', 'areas', 'components', 'common', 'platform', 'styles']
const PANE_TABLE = 'src/pages/index/panes.ts'

const roomOf = (file: string) => /^src\/(pages(?=_)|[^/]+(?=\/))/.exec(file)?.[1]
const floorOf = (file: string) => ROOMS.indexOf(roomOf(file) ?? '')
const areaOf = (file: string) => /^src\/areas\/[^/]+/.exec(file)?.[0]
/** A page that lies right in a root, such as pages/index.vue, owns the folder of its name. */
const pageFolderOf = (file: string) => /^src\/pages[^/]*\/[^/.]+/.exec(file)?.[0]
const isTest = (file: string) => file.endsWith('.test.ts')
const isApp = (file: string) => file.startsWith('src/')

const RULES: Record<string, (found: Import) => boolean> = {
  'a room imports only from those below it': ({ from, to }) =>
    isApp(from) && isApp(to) && floorOf(to) < floorOf(from),
  'a page imports from no other page folder; what both need belongs in an area': ({ from, to }) =>
    roomOf(from) === 'pages' &&
    roomOf(to) === 'pages' &&
    pageFolderOf(from) !== pageFolderOf(to) &&
    from !== PANE_TABLE &&
    !isTest(from),
  'the app imports nothing from beside it': ({ from, to }) =>
    isApp(from) && !isTest(from) && !isApp(to) && to !== 'package.json',
  'of the app, the server sees only the types of the contract': ({ from, to, isType }) =>
    from.startsWith('server/') && isApp(to) && !(isType && to.startsWith('src/common/api/')),
}

/** Circles among the groups that files belong to, each as the imports that make it. */
function findCircles(imports: Import[], groupOf: (file: string) => string | undefined): Import[][] {
  const ways = new Map<string, Map<string, Import>>()
  for (const found of imports) {
    const [from, to] = [groupOf(found.from), groupOf(found.to)]
    if (from && to && from !== to) ways.set(from, (ways.get(from) ?? new Map()).set(to, found))
  }
  const circles: Import[][] = []
  const seen = new Set<string>()
  function walk(group: string, trail: Import[]) {
    const begin = trail.findIndex(({ from }) => groupOf(from) === group)
    if (begin >= 0) circles.push(trail.slice(begin))
    if (seen.has(group)) return
    seen.add(group)
    for (const [next, found] of ways.get(group) ?? []) walk(next, [...trail, found])
  }
  for (const group of ways.keys()) walk(group, [])
  return circles
}

const tell = (rule: string, imports: Import[]) =>
  [`${rule}:`, ...imports.map(({ from, to }) => `${from} → ${to}`)].join('\n  ')

/** What breaks the order of the rooms. */
export function checkRooms(files: Files): string[] {
  const imports = readImports(files)
  const shipped = imports.filter(({ from }) => !isTest(from))
  // Types may name one another: only code can be loaded in the wrong order.
  const loaded = shipped.filter(({ isType }) => !isType)
  return [
    ...[...files.keys()]
      .filter((file) => roomOf(file) && floorOf(file) < 0)
      .map((file) => `every file has one of the rooms:\n  ${file}`),
    ...Object.entries(RULES).flatMap(([rule, breaks]) =>
      imports.filter(breaks).map((one) => tell(rule, [one])),
    ),
    ...findCircles(shipped, areaOf).map((circle) => tell('areas form no circle', circle)),
    ...findCircles(loaded, (file) => file).map((circle) => tell('files form no circle', circle)),
  ]
}
