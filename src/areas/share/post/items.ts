/** Places and sizes are pixels of the poster's canvas. */
export interface PosterItem {
  /** A "dot" is a circle of radius `w` that bears its `text`. */
  type: 'img' | 'text' | 'fill' | 'dot'
  x: number
  y: number
  /** Of a text, the width at which it wraps; of a round fill, the radius. */
  w?: number
  h?: number
  /** A key of the poster's data, whose value stands in place of `img` or `text`. */
  lei?: string
  img?: string
  text?: string
  /** The text is put in for every "${text}". */
  template?: string
  size?: number
  color?: string
  strokeStyle?: string
  lineWidth?: number
  /** The most lines. */
  line?: number
  center?: boolean
  /** A picture is clipped to a circle; a fill is one, around `x` and `y`. */
  radius?: boolean
  /** A picture is cut to its box, not stretched. */
  auto?: boolean
  /** Without this picture, nothing is painted. */
  isNeeded?: boolean
  bgc?: string
}

/** A later item paints over an earlier one. */
export interface PosterLayout {
  width: number
  height: number
  list: PosterItem[]
}

export type PosterValues = Record<string, string | null | undefined>

/** In what the families of posters differ. */
export interface PosterManner {
  baseline: CanvasTextBaseline
  /** How far below `y` the first line stands. */
  drop(size: number): number
  /** Marks the last line of a text that was cut. */
  cut(line: string): string
}

export const PLAIN_MANNER: PosterManner = {
  baseline: 'top',
  drop: () => 0,
  cut: (line) => `${[...line].slice(0, -2).join('')}....`,
}

/** Stands for the text in a `template`. */
export const TEXT = `\${text}`

const valueFor = ({ lei }: PosterItem, data: PosterValues) => (lei ? data[lei] : undefined)

export const sourceOf = (item: PosterItem, data: PosterValues) => valueFor(item, data) || item.img || ''

export function textOf(item: PosterItem, data: PosterValues) {
  const text = String(valueFor(item, data) || item.text || '')
  return item.template ? item.template.split(TEXT).join(text) : text
}

/**
 * A single-byte character is one `unit` wide, any other two. The character that opens a later line isn't
 * counted: the layouts are made for that.
 */
export function getTextLine(text: string, unit: number, width: number, most = 100, cut = PLAIN_MANNER.cut) {
  const lines: string[] = []
  let line = ''
  let units = 0
  for (const character of text) {
    units += character.charCodeAt(0) <= 0xff ? 1 : 2
    if (line && units * unit > width) {
      lines.push(line)
      line = ''
      units = 0
    }
    line += character
  }
  lines.push(line)
  return lines.length > most ? [...lines.slice(0, most - 1), cut(lines[most - 1] ?? '')] : lines
}
