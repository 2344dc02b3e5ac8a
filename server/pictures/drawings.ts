/*
 * Turns a path into an SVG picture. The first part of the path selects a layout, and where no
 * layout has that name, the path is tried as an icon. A layout returns mere references to its
 * things, and the helper that makes them notes each thing on first use, so the layout has to run
 * before the definitions are put together. Definitions, ground and layout are then joined in one
 * root. The icons come from a JSON file that is read at the first need and kept for later calls.
 */
import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { escapeText } from '../webPage'
import { isPack, LIGHTS } from './packs'
import { fill, GROUPS, HOMES, type Scene, type Spot, STUDIO } from './scenes'
import { drawThing } from './things'

/** Soft grounds, each from a lighter to a deeper colour. */
const tints = [
  ['fff4ee', 'ffe1d3'],
  ['f0f8f1', 'd5eed9'],
  ['eef6fd', 'd3e7f9'],
  ['fdf7e8', 'faeac2'],
  ['f8f1fb', 'ead9f3'],
  ['f3f5f7', 'dfe5eb'],
]

/** Strong grounds for white text, each from one corner to the other. */
const hues = {
  red: ['ff7a45', 'e0281c'],
  amber: ['f5a623', 'd9620f'],
  green: ['3dbd7d', '0b7346'],
  blue: ['4fa3ff', '2350d8'],
  violet: ['b06bff', '5f27d6'],
  pink: ['ff7fa8', 'de2f6c'],
  teal: ['2fc6c8', '0c7f95'],
  navy: ['6d82b5', '2c3957'],
}
export type Hue = keyof typeof hues

/** Draws a thing whose upper left corner lies at a point. */
type Place = (thing: string, x: number, y: number, size: number, turn?: number) => string

/**
 * The ground is painted first, and what `draw` returns lies on it. The texts are the parts of the
 * path that follow the things.
 */
interface Drawing {
  width: number
  height: number
  /** Instead of a plain ground. */
  ground?(view: number): string
  draw(place: Place, things: string[], texts: string[], view: number): string
}

/** A blur would be nearer to life, but lists scroll hundreds of these. */
const SHADOW =
  '<radialGradient id="shadow"><stop stop-color="#3d2520" stop-opacity=".55"/><stop offset=".55" stop-color="#3d2520" ' +
  'stop-opacity=".2"/><stop offset="1" stop-color="#3d2520" stop-opacity="0"/></radialGradient>'

/** A photograph of up to five things, in one of the scenes. */
function photograph(scenes: Scene[], width: number, height: number): Drawing {
  // Views go round: of three scenes, view 4 shows the second.
  const sceneOf = (view: number) => scenes[view % scenes.length] as Scene
  // The shadow lies near the foot of the thing: for size 200 its centre is 86 below that of the
  // spot, and it is 184 wide and 44 high.
  const shade = ([x, y, size]: Spot) =>
    `<ellipse cx="${x}" cy="${y + size * 0.43}" rx="${size * 0.46}" ry="${size * 0.11}" fill="url(#shadow)"/>`
  return {
    width,
    height,
    ground: (view) => sceneOf(view).ground(width, height),
    draw(place, things, _, view) {
      const { zoom = 1, turn = 0, shift: [right, down] = [0, 0], props = [] } = sceneOf(view)
      // A spot gives the centre of a thing, while `place` takes the upper left corner.
      const put = (thing: string, [x, y, size, turned]: Spot) =>
        place(thing, x - size / 2, y - size / 2, size, turned)
      // The arrangement goes by the number of things. Where there is none for that number, the
      // scene and its props are drawn alone.
      const spots = GROUPS[things.length - 1] ?? []
      // Spots are laid out in a square of 600 whose middle is put on that of the picture: at 600
      // by 450 everything moves up by 75. Shift, turn and zoom apply to the things and leave the
      // props where they are.
      const [middle, centre] = [width / 2, height / 2]
      return (
        `${SHADOW}<g transform="translate(${middle - 300} ${centre - 300})">` +
        `${props.map(([thing, spot]) => shade(spot) + put(thing, spot)).join('')}</g>` +
        `<g transform="translate(${middle + right} ${centre + down}) rotate(${turn}) scale(${zoom}) translate(-300 -300)">` +
        `${spots.map((spot, at) => shade(spot) + put(things[at] ?? '', spot)).join('')}</g>`
      )
    },
  }
}

/**
 * Here `y` is the baseline. Only the text is escaped; `style` goes in as markup, so it has to come
 * from this code and not from a path.
 */
const write = (text: string, x: number, y: number, size: number, style: string) =>
  `<text x="${x}" y="${y}" font-size="${size}" font-family="sans-serif" ${style}>${escapeText(text)}</text>`

const INK = 'fill="#4a3a33"'

const drawings: Record<string, Drawing> = {
  goods: photograph(STUDIO, 600, 600),
  tall: photograph(HOMES, 600, 800),
  square: photograph(HOMES, 600, 600),
  wide: photograph(HOMES, 600, 450),
  avatar: { width: 200, height: 200, draw: (place, [face = '']) => place(face, 24, 24, 152) },
  banner: {
    width: 750,
    height: 320,
    // A single thing fills all three places, and of two the second is repeated. The first is
    // placed last because later marks cover earlier ones.
    draw: (place, [first = '', second = first, third = second], [title = '', line = '']) =>
      place(second, 420, 36, 110, -14) +
      place(third, 610, 178, 96, 12) +
      place(first, 480, 86, 176) +
      write(title, 48, 150, 46, `font-weight="bold" ${INK}`) +
      write(line, 48, 202, 26, `opacity=".65" ${INK}`),
  },
  hero: {
    width: 750,
    height: 320,
    // The words on the button are anchored at 134, the middle of the rectangle that runs from 48
    // to 220.
    draw: (place, [first = '', second = first, third = second], [title = '', line = '']) =>
      '<g fill="#fff" opacity=".13"><circle cx="580" cy="170" r="200"/><circle cx="580" cy="170" r="140"/>' +
      '<circle cx="20" cy="340" r="110"/></g>' +
      place(second, 432, 34, 92, -14) +
      place(third, 640, 196, 88, 12) +
      place(first, 486, 74, 188) +
      write(title, 48, 122, 54, 'font-weight="bold" fill="#fff"') +
      write(line, 50, 172, 26, 'fill="#fff"') +
      '<rect x="48" y="206" width="172" height="52" rx="26" fill="#fff"/>' +
      write('立即查看 ›', 134, 241, 24, `font-weight="bold" text-anchor="middle" ${INK}`),
  },
  tile: {
    width: 344,
    height: 160,
    draw: (place, [thing = ''], [title = '', line = '']) =>
      place(thing, 220, 28, 104, 6) +
      write(title, 24, 70, 32, 'font-weight="bold" fill="#3a2e29"') +
      write(line, 24, 110, 22, 'fill="#6b5d56"'),
  },
  splash: {
    width: 750,
    height: 1624,
    draw: (place, [thing = ''], [title = '', line = '']) =>
      place(thing, 175, 480, 400) +
      write(title, 375, 1040, 46, `font-weight="bold" text-anchor="middle" ${INK}`) +
      write(line, 375, 1092, 26, `opacity=".65" text-anchor="middle" ${INK}`),
  },
}

/** A soft ground for a number, a strong one for the name of a hue. */
function groundOf({ width, height }: Pick<Drawing, 'width' | 'height'>, view: string, things: string) {
  const hue = Object.entries(hues).find(([name]) => name === view)?.[1]
  // The length of the things as written counts too, so one view can have different tints: view 0
  // with `red-apple`, nine signs, gives 9 % 6 = 3, the fourth tint.
  const [light, deep] = hue ?? tints[(Number(view) + things.length) % tints.length] ?? []
  const stops = `<stop stop-color="#${light}"/><stop offset="1" stop-color="#${deep}"/>`
  const gradient = hue
    ? `<linearGradient id="ground" x1="1" x2="0" y2="1">${stops}</linearGradient>`
    : `<radialGradient id="ground" cy=".4">${stops}</radialGradient>`
  return gradient + fill('url(#ground)', width, height)
}

const svg = (width: number, height: number, body: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${body}</svg>`

const { resolve: locate } = createRequire(import.meta.url)

let glyphs: Record<string, { body: string } | undefined> | undefined

/** A line icon: in one colour (`line/e0281c/home`), or white on a strong ground (`entry/red/home`). */
function drawIcon(path: string): string | undefined {
  // A path of another form leaves the name empty. No glyph is found for that, and the result is
  // undefined.
  const [, kind, colour = '', name = ''] = /^(line|entry)\/(\w+)\/([a-z\d-]+)$/.exec(path) ?? []
  glyphs ??= (
    JSON.parse(readFileSync(locate('@iconify-json/ri/icons.json'), 'utf8')) as { icons: typeof glyphs }
  ).icons
  const body = glyphs?.[name]?.body
  if (!body) return undefined
  if (kind === 'line')
    return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" color="#${colour}">${body}</svg>`
  const ground = groundOf({ width: 48, height: 48 }, colour, name)
  // The glyph of 24 grows to about 28, which with 10 before it leaves about 10 after it in the 48.
  return svg(48, 48, `${ground}<g color="#fff" transform="translate(10 10) scale(1.17)">${body}</g>`)
}

/** `3*red-apple+lemon` stands for three apples and a lemon. */
const readThings = (written: string) =>
  written.split('+').flatMap((one) => {
    // Only 1 to 5 are read as a count: `7*lemon` stays whole, as the name of one thing.
    const [, count = 1, thing = ''] = /^(?:([1-5])\*)?(.+)$/.exec(one) ?? []
    return Array<string>(Number(count)).fill(thing)
  })

/** The picture of a path such as `banner/0/red-apple/title/line`. Undefined if it or a thing in it is unknown. */
export function draw(path: string): string | undefined {
  // Decoding comes after the split, so that a title can hold a slash: `Tea%2FCoffee` remains one
  // part.
  const [kind = '', view = '0', written = '', ...texts] = path.split('/').map(decodeURIComponent)
  const drawing = drawings[kind]
  if (!drawing) return drawIcon(path)
  // Each thing is defined once, however often it is seen.
  const seen: string[] = []
  const place: Place = (thing, x, y, size, turn = 0) => {
    if (!seen.includes(thing)) seen.push(thing)
    // Things are drawn in a square of 256, so size 64 gives 0.250. The scale is applied before the
    // turn, which is why the turn's centre is half the final size.
    const scale = (size / 256).toFixed(3)
    return `<use href="#thing${seen.indexOf(thing)}" transform="translate(${x} ${y}) rotate(${turn} ${size / 2} ${size / 2}) scale(${scale})"/>`
  }
  // This fills `seen` through `place`, so it has to come before anything reads that list.
  const body = drawing.draw(place, readThings(written), texts, Number(view))
  const things = seen.map(drawThing)
  if (things.includes(undefined)) return undefined
  const definitions = things.map((thing, at) => `<g id="thing${at}">${thing}</g>`).join('')
  // Packs refer to these gradients by id. Pictures without a pack are spared them.
  const lights = seen.some(isPack) ? LIGHTS : ''
  const ground = drawing.ground?.(Number(view)) ?? groundOf(drawing, view, written)
  return svg(drawing.width, drawing.height, `<defs>${lights}${definitions}</defs>${ground}${body}`)
}
