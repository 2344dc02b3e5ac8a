/*
 * Builds the icon font and its TypeScript table from a text list. Each line gives a name, a
 * picture of the icon set and perhaps a code point; toFont draws the outlines into an SVG font,
 * which becomes TrueType and then WOFF2. Font and table come from the same glyphs, so their code
 * points agree.
 */
import { readFile, writeFile } from 'node:fs/promises'
import icons from '@iconify-json/ri/icons.json' with { type: 'json' }
import svg2ttf from 'svg2ttf'
import svgpath from 'svgpath'
import { compress } from 'wawoff2'

const EM = 1200
/** Lifts the pictures' middle to that of the text beside them. */
const DESCENT = EM * 0.14
const FIRST_FREE = 0xf100

const list = new URL('icons.txt', import.meta.url)
const target = new URL('../../src/components/icon/', import.meta.url)

function readIcons(text) {
  let free = FIRST_FREE
  return text
    .split('\n')
    .filter((line) => line.trim() && !line.startsWith('#'))
    .map((line) => {
      const [name, picture, code] = line.trim().split(/\s+/)
      const body = icons.icons[picture]?.body
      // Takes only a picture made of a single path, whose outline can become a glyph; an unknown
      // picture ends in the same error.
      const path = body?.match(/^<path fill="currentColor" d="([^"]+)"\/>$/)?.[1]
      if (!path) throw new Error(`"${name}": the set has no plain picture "${picture}"`)
      // Lines without a code get f100, f101 and so on; a line with its own hexadecimal code
      // doesn't move the counter.
      return { name, path, code: code ? Number.parseInt(code, 16) : free++ }
    })
}

function toFont(glyphs) {
  const scale = EM / icons.height
  const drawn = glyphs.map(({ name, path, code }) => {
    const outline = svgpath(path)
      .scale(scale, -scale)
      .translate(0, EM - DESCENT)
      .round(0)
    return `<glyph glyph-name="${name}" unicode="&#x${code.toString(16)};" d="${outline}"/>`
  })
  const svg = `<svg xmlns="http://www.w3.org/2000/svg"><defs><font id="icons" horiz-adv-x="${EM}">
<font-face font-family="icons" units-per-em="${EM}" ascent="${EM - DESCENT}" descent="${-DESCENT}"/>
<missing-glyph/>${drawn.join('\n')}</font></defs></svg>`
  const copyright = 'Drawn from Remix Icon, licensed under the Apache License 2.0'
  // A fixed timestamp keeps the time of the build out of the font.
  return compress(svg2ttf(svg, { ts: 0, copyright }).buffer)
}

const glyphs = readIcons(await readFile(list, 'utf8'))
const names = glyphs.map(({ name, code }) => `  '${name}': '\\u${code.toString(16)}',`)
const map = `// Made by "npm run icons" from build/icons/icons.txt.
export const glyphs = {
${names.join('\n')}
} as const

export type IconName = keyof typeof glyphs
`
await writeFile(new URL('icons.woff2', target), await toFont(glyphs))
await writeFile(new URL('glyphs.ts', target), map)
