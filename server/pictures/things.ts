import { existsSync, readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { dirname, join } from 'node:path'
import { drawPack, packs } from './packs'

const colours: Record<string, string> = {
  white: '#fbf9f5',
  cream: '#f3e6d0',
  gold: '#eeb13a',
  orange: '#f0863a',
  red: '#cf3d32',
  pink: '#f2a5b6',
  rose: '#bf6a72',
  violet: '#9d82cf',
  blue: '#5f9bdc',
  teal: '#43b0a8',
  green: '#64ab62',
  pine: '#2f6a50',
  brown: '#85583d',
  rust: '#a94f30',
  grey: '#a2a8b4',
  black: '#3d3e49',
}

const { resolve: locate } = createRequire(import.meta.url)

/** The code points of a rendered thing, by its name. */
let codes: Map<string, string> | undefined

function readCodes() {
  const path = locate('@iconify-json/fluent-emoji-flat/chars.json')
  const names = Object.entries(JSON.parse(readFileSync(path, 'utf8')) as Record<string, string>)
  return new Map(names.map(([code, name]) => [name, code]))
}

const images = new Map<string, string>()

/** The picture of a rendered thing, as the address of its data. */
function imageOf(name: string): string | undefined {
  const known = images.get(name)
  if (known) return known
  codes ??= readCodes()
  const folder = join(dirname(locate('@lobehub/fluent-emoji-3d/package.json')), 'assets')
  const code = codes.get(name) ?? 'none'
  const file = [code, `${code}-fe0f`].map((file) => join(folder, `${file}.webp`)).find(existsSync)
  if (!file) return undefined
  const image = `data:image/webp;base64,${readFileSync(file, 'base64')}`
  images.set(name, image)
  return image
}

/** Paints a thing in one colour, but keeps its light and shade. */
function tint(id: string, colour: string) {
  const rows = [1, 3, 5].map((at) => {
    const part = Number.parseInt(colour.slice(at, at + 2), 16) / 255
    return [0.3, 0.4, 0.1, 0, 0.38].map((share) => (share * part).toFixed(3)).join(' ')
  })
  return `<filter id="${id}" color-interpolation-filters="sRGB"><feColorMatrix values="${rows.join(' ')} 0 0 0 1 0"/></filter>`
}

/**
 * Draws a thing in a square of 256. It is written as its name (`headphone`), perhaps with a colour
 * (`headphone.black`), or as a pack, its colour, what is pictured on its label and the words there
 * (`jar.gold.honey-pot.椴树蜜`). Undefined if there is none.
 */
export function drawThing(written: string): string | undefined {
  const [name = '', colourName = '', motif = '', words = ''] = written.split('.')
  const colour = colours[colourName]
  const pack = packs[name]
  const image = imageOf(pack ? motif : name)
  if (!image || (colourName && !colour)) return undefined
  const draw = (x: number, y: number, size: number) =>
    `<image href="${image}" x="${x.toFixed(1)}" y="${y.toFixed(1)}" width="${size.toFixed(1)}" height="${size.toFixed(1)}"/>`
  if (pack) return drawPack(pack, colour ?? '', words, draw)
  if (!colour) return draw(0, 0, 256)
  const id = `in-${colourName}`
  return `${tint(id, colour)}<g filter="url(#${id})">${draw(0, 0, 256)}</g>`
}
