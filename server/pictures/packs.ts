/*
 * Draws packaged goods as SVG: outlines in a square of 256 are filled with a colour, overlaid with
 * light, and labelled with a picture and a name. A table holds the shapes, and the drawing
 * function combines one of them with a colour, a name and a callback for the picture. The light
 * comes from gradients that the outlines name by id, so an image with packs needs those among its
 * definitions. On the label the name is sized first, and the picture gets the room that is left.
 */
import { escapeText } from '../webPage'

type Box = [x: number, y: number, width: number, height: number]

/** Drawn in a square of 256. */
interface Pack {
  /** From back to front: the colour, '' for the pack's own; the outline; and how light falls on it. */
  parts: [colour: string, outline: string, light?: 'round' | 'flat' | 'side'][]
  /**
   * The area that picture and name share, in units of the square of 256.
   */
  label: Box
  /** The label is of paper, rather than printed on the pack. */
  paper?: boolean
}

/** A rectangle whose upper and lower corners are round. */
const rounded = (x: number, y: number, width: number, height: number, top: number, bottom = top) =>
  `M${x} ${y + top}q0-${top} ${top}-${top}h${width - 2 * top}q${top} 0 ${top} ${top}v${height - top - bottom}` +
  `q0 ${bottom}-${bottom} ${bottom}h-${width - 2 * bottom}q-${bottom} 0-${bottom}-${bottom}z`

/** A column of make-up in a palette. */
const pans = (column: number) =>
  [0, 1, 2].map((row) => rounded(34 + column * 64, 131 + row * 37, 60, 32, 7)).join('')

const WHITE = '#fffdf8'
const DARK = '#463c40'

/**
 * Where parts meet they overlap a little, so that no gap shows: the jar's body begins at 62 and
 * its lid ends at 68. In colours of eight digits the last two are the opacity. The first part
 * matters beyond its place at the back, as its light decides whether a paper label gets a sheet.
 */
export const packs: Record<string, Pack> = {
  jar: {
    parts: [
      ['', rounded(44, 62, 168, 186, 34, 26), 'round'],
      [WHITE, rounded(58, 24, 140, 44, 10, 6), 'round'],
    ],
    label: [44, 104, 168, 112],
    paper: true,
  },
  tub: {
    parts: [
      ['', rounded(28, 98, 200, 146, 6, 38), 'round'],
      [WHITE, rounded(22, 60, 212, 50, 16, 8), 'round'],
    ],
    label: [44, 116, 168, 116],
  },
  tin: {
    parts: [
      ['', rounded(50, 56, 156, 192, 6, 16), 'round'],
      ['', rounded(46, 16, 164, 52, 20, 5), 'round'],
    ],
    label: [50, 86, 156, 128],
    paper: true,
  },
  pouch: {
    parts: [
      ['', 'M40 14h176l-3 30q10 90 5 188-1 14-16 14H54q-15 0-16-14-5-98 5-188z', 'round'],
      ['#ffffff50', 'M40 14h176l-2 22H42z'],
      ['#2a163318', 'M40 214q88 26 176 0v18q0 14-15 14H55q-15 0-15-14z'],
    ],
    label: [56, 46, 144, 164],
  },
  box: {
    parts: [
      ['', 'M30 72l26-30h176l-28 30z', 'flat'],
      ['', 'M204 72l28-30v172l-28 34z', 'side'],
      ['', 'M30 72h174v176H30z', 'flat'],
    ],
    label: [38, 84, 158, 154],
  },
  bottle: {
    parts: [
      ['', 'M104 46h48v30q0 14 22 30t22 42v82q0 18-18 18H78q-18 0-18-18v-82q0-26 22-42t22-30z', 'round'],
      [DARK, rounded(99, 8, 58, 44, 8, 4), 'round'],
    ],
    label: [60, 128, 136, 94],
    paper: true,
  },
  pump: {
    parts: [
      [WHITE, 'M117 30h22v36h-22zM86 16q0-10 10-10h62q30 0 32 28h-16q-2-10-16-10H96q-10 0-10-8z', 'round'],
      [WHITE, rounded(94, 52, 68, 32, 8, 4), 'round'],
      ['', rounded(50, 76, 156, 172, 42, 26), 'round'],
    ],
    label: [56, 104, 144, 124],
  },
  spray: {
    parts: [
      [WHITE, rounded(88, 8, 80, 76, 16, 4), 'round'],
      ['', rounded(74, 76, 108, 172, 16, 18), 'round'],
    ],
    label: [76, 96, 104, 134],
  },
  dropper: {
    parts: [
      [DARK, 'M111 50V26q0-20 17-20t17 20v24z', 'round'],
      ['#d9b36a', rounded(98, 42, 60, 42, 6, 4), 'round'],
      ['', rounded(56, 78, 144, 170, 38, 22), 'round'],
    ],
    label: [56, 126, 144, 94],
    paper: true,
  },
  tube: {
    parts: [
      ['', 'M46 10h164l-28 186H74z', 'round'],
      ['#ffffff60', 'M46 10h164l-3 18H49z'],
      [WHITE, rounded(74, 190, 108, 58, 6, 16), 'round'],
    ],
    label: [74, 34, 108, 148],
  },
  carton: {
    parts: [
      [WHITE, rounded(62, 10, 132, 28, 4), 'flat'],
      ['', 'M62 34h132l20 50H42z', 'side'],
      ['', 'M42 84h172v164H42z', 'round'],
    ],
    label: [50, 92, 156, 148],
  },
  /** Opened: the name is in its lid. */
  palette: {
    parts: [
      ['', rounded(28, 8, 200, 116, 16, 6), 'flat'],
      ['', rounded(22, 120, 212, 128, 6, 18), 'flat'],
      ['#f3cdb8', pans(0), 'flat'],
      ['#d99a86', pans(1), 'flat'],
      ['#a8645c', pans(2), 'flat'],
    ],
    label: [40, 14, 176, 104],
  },
  card: {
    parts: [['', rounded(6, 48, 244, 160, 22), 'flat']],
    label: [30, 58, 196, 142],
  },
  tote: {
    parts: [
      ['', 'M80 98q0-90 48-90t48 90h-14q0-74-34-74T94 98z', 'side'],
      ['', 'M34 84h188l12 146q1 18-18 18H40q-19 0-18-18z', 'flat'],
    ],
    label: [58, 98, 140, 134],
  },
  cake: {
    parts: [
      ['', 'M8 134a120 114 0 1 1 240 0 120 114 0 1 1-240 0z', 'flat'],
      ['', 'M8 124a120 114 0 1 1 240 0 120 114 0 1 1-240 0z', 'flat'],
      [WHITE, 'M52 124a76 72 0 1 1 152 0 76 72 0 1 1-152 0z'],
    ],
    label: [70, 66, 116, 112],
    paper: true,
  },
}

/**
 * What stands before the first dot decides, so `jar` and `jar.` with anything after it both count
 * as packs.
 */
export const isPack = (thing: string) => (thing.split('.')[0] ?? '') in packs

/**
 * Both end in the name of an attribute, so that each stop only has to add its value.
 */
const DUSK = 'stop-color="#2a1633" stop-opacity'
const GLOSS = 'stop-color="#fff" stop-opacity'

/** How light falls on packs; for the definitions of their picture. */
export const LIGHTS =
  `<linearGradient id="round"><stop ${DUSK}=".3"/><stop offset=".08" ${DUSK}=".1"/><stop offset=".16" ${GLOSS}=".5"/>` +
  `<stop offset=".26" ${GLOSS}=".3"/><stop offset=".44" ${GLOSS}="0"/><stop offset=".7" ${DUSK}=".02"/>` +
  `<stop offset=".93" ${DUSK}=".26"/><stop offset="1" ${DUSK}=".16"/></linearGradient>` +
  `<linearGradient id="flat" x2="1" y2="1"><stop ${GLOSS}=".36"/><stop offset=".5" ${GLOSS}="0"/><stop offset="1" ${DUSK}=".12"/></linearGradient>` +
  `<linearGradient id="side" x2="0" y2="1"><stop ${DUSK}=".14"/><stop offset="1" ${DUSK}=".32"/></linearGradient>`

function isLight(colour: string) {
  // Needs six lower-case hex digits; a missing pair counts as 0. `#f5a623` comes to about 175 and
  // is light, `#e0281c` to about 94 and is not.
  const [red = 0, green = 0, blue = 0] =
    colour.match(/[\da-f]{2}/g)?.map((part) => Number.parseInt(part, 16)) ?? []
  return red * 0.3 + green * 0.59 + blue * 0.11 > 170
}

/**
 * Chinese puts no spaces between words, so a segmenter has to find where they begin.
 */
const words = new Intl.Segmenter('zh', { granularity: 'word' })

/** A long name is broken between two words, as near to its middle as can be. */
function linesOf(name: string): string[] {
  if (name.length < 6) return name ? [name] : []
  const fromMiddle = (at: number) => Math.abs(at - name.length / 2)
  const breaks = [...words.segment(name)].map(({ index }) => index)
  // On a tie the earlier break stays: `red apple jam` has its middle at 6.5, both 4 and 9 are 2.5
  // away, and it breaks at 4, before `apple`.
  const middle = breaks.reduce((best, at) => (fromMiddle(at) < fromMiddle(best) ? at : best))
  // A name that is one single word has its only break at 0. The empty first half is dropped, and
  // the name stays on one line.
  return [name.slice(0, middle), name.slice(middle)].filter(Boolean)
}

/** A pack whose label has a picture, drawn by `picture`, and a name below it. */
export function drawPack(
  { parts, label, paper }: Pack,
  colour: string,
  name: string,
  picture: (x: number, y: number, size: number) => string,
): string {
  // Each outline is painted once in its colour and, if it has a light, again with that gradient on
  // top.
  const solids = parts.map(([own, outline, light]) => {
    const shape = `d="${outline}"`
    return `<path fill="${own || colour}" ${shape}/>${light ? `<path fill="url(#${light})" ${shape}/>` : ''}`
  })
  const [x, y, width, height] = label
  const lines = linesOf(name)
  // Without a name this is -Infinity, which brings the size below to zero and leaves the picture
  // the whole height but 6.
  const longest = Math.max(...lines.map((line) => line.length))
  // A full-width sign is about as wide as its size, so the last limit keeps the longest line some
  // 6 inside either edge. Four signs on the jar get the least of 27, 24.64 and 39, which is 24.64.
  const size = Math.min(27, height * 0.22, (width - 12) / longest)
  // A line takes 1.16 times its size, and 6 stay free at the foot. The jar with one line at 24.64
  // keeps about 77 of its 112 for the picture.
  const room = height - lines.length * size * 1.16 - 6
  const side = Math.min(room, width * 0.78)
  const sheet = `d="M${x} ${y}h${width}v${height}h-${width}z"`
  // Text is placed by its baseline, 0.86 of the way down its line: for that jar 104 + 77.4 + 24.6,
  // so 206.
  const written = lines.map(
    (line, at) =>
      `<text x="${x + width / 2}" y="${(y + room + (at + 0.86) * size * 1.16).toFixed(1)}" font-size="${size.toFixed(1)}">${escapeText(line)}</text>`,
  )
  // The order is that of painting: the sheet hides the pack's colour, and picture and name lie on
  // the sheet. It gets the round light at about half strength, to curve with the pack. The cake is
  // marked as paper too, but its first part is flat, so it gets no sheet and its own white disc
  // serves. Names on paper are brown whatever the pack's colour.
  return (
    solids.join('') +
    (paper && parts[0]?.[2] === 'round'
      ? `<path fill="${WHITE}" ${sheet}/><path fill="url(#round)" opacity=".55" ${sheet}/>`
      : '') +
    picture(x + (width - side) / 2, y + (room - side) / 2 + 2, side) +
    `<g fill="${paper || isLight(colour) ? '#4a3226' : '#fff'}" font-weight="bold" font-family="sans-serif" text-anchor="middle">${written.join('')}</g>`
  )
}
