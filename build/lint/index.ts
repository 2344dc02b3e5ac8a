// What Biome can't check: the order of the rooms, what modules keep, what old phones lack, ids, awaited requests, plain fields, China's time, and the links of the documents.
import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { dirname, join, sep } from 'node:path'
import { checkAwaited } from './awaited'
import { checkIds } from './ids'
import { checkMemory } from './memory'
import { checkNewer } from './newer'
import { checkRooms } from './rooms'

const read = (path: string) => readFileSync(path, 'utf8')

const paths = ['src', 'server'].flatMap((root) =>
  readdirSync(root, { recursive: true, encoding: 'utf8' })
    .map((path) => `${root}/${path.replaceAll(sep, '/')}`)
    .filter((path) => /\/[^./][^/]*\.\w+$/.test(path)),
)
const files = new Map(paths.map((path) => [path, /\.(ts|js|vue)$/.test(path) ? read(path) : '']))

/** Inside a spread, the compiler finds no misspelt field. */
const packed = [...files]
  .filter(([, code]) => code.includes('...{'))
  .map(([file]) => `an object lists its fields, and spreads no other literal:\n  ${file}`)

/** A phone or a machine may be set to any zone. */
const LOCAL_TIME =
  /\.[gs]et(?:FullYear|Month|Date|Day|Hours)\(|\.to(?:Locale)?(?:Date|Time)String\(|new Date\([^()]+,/
const local = [...files]
  .filter(([, code]) => LOCAL_TIME.test(code))
  .map(([file]) => `a time is China's, as method/instant.ts and model/clock.ts read and make it:\n  ${file}`)

const documents = ['.', 'docs', 'server', 'src/components'].flatMap((folder) =>
  readdirSync(folder)
    .filter((name) => name.endsWith('.md'))
    .map((name) => join(folder, name)),
)
const deadLinks = documents.flatMap((document) =>
  Array.from(read(document).matchAll(/\]\((?!\w+:)([^)#]+)/g), ([, link = '']) => link)
    .filter((link) => !existsSync(join(dirname(document), link)))
    .map((link) => `a link leads somewhere:\n  ${document} → ${link}`),
)

const broken = [
  ...checkRooms(files),
  ...checkMemory(files),
  ...checkNewer(files),
  ...checkIds(files),
  ...checkAwaited(files),
  ...packed,
  ...local,
  ...deadLinks,
]
for (const rule of broken) console.error(`Broken: ${rule}\n`)
if (broken.length) process.exitCode = 1
