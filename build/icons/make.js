// Makes the icon font and the table of its glyphs from icons.txt, unless they are up to date.
import { createHash } from 'node:crypto'
import { existsSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'

const FIRST_FREE = 0xf100

const at = (path) => fileURLToPath(new URL(path, import.meta.url))
const read = (path) => readFileSync(at(path), 'utf8')
const FONT = '../../src/components/icon/icons.woff2'
const TABLE = '../../src/components/icon/glyphs.ts'

function readIcons(text) {
  // A merge may bring the same line twice.
  const lines = new Set(text.split('\n').map((line) => line.trim().replace(/\s+/g, ' ')))
  let free = FIRST_FREE
  const icons = []
  for (const line of lines) {
    if (!line || line.startsWith('#')) continue
    const [name, picture, given] = line.split(' ')
    const code = given ? Number.parseInt(given, 16) : free++
    const twin = icons.find((icon) => icon.name === name || icon.code === code)
    if (twin) throw new Error(`Icon "${name}": its name or its code point is taken by "${twin.name}"`)
    icons.push({ name, picture, code })
  }
  return icons
}

/** A check that runs beside this one never reads half a file. */
function write(path, content) {
  const draft = `${at(path)}.${process.pid}`
  writeFileSync(draft, content)
  renameSync(draft, at(path))
}

const sources = ['icons.txt', 'font.js', 'make.js'].map(read).join()
const heading = `// Made from build/icons/icons.txt (${createHash('sha1').update(sources).digest('hex')}).`

if (![FONT, TABLE].map(at).every(existsSync) || !read(TABLE).startsWith(heading)) {
  const icons = readIcons(read('icons.txt'))
  const { toFont } = await import('./font.js')
  const rows = icons.map(({ name, code }) => `  '${name}': '\\u${code.toString(16)}',`)
  write(FONT, await toFont(icons))
  write(
    TABLE,
    `${heading}
export const glyphs = {
${rows.join('\n')}
} as const

export type IconName = keyof typeof glyphs
`,
  )
}
