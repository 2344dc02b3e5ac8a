/*
 * Turns a poster's record into a flat list of marks with fixed positions, without touching a
 * canvas. The order of the list is the order of painting, so a later mark covers an earlier one:
 * white ground, theme tint, background picture, footer, price, and then the note or the goods.
 * Whatever the record lacks is mostly left out here, so the painter needs no knowledge of goods or
 * notes. The addresses in the picture marks also tell the caller what to load before it paints.
 */
import { isGiven } from '@/common/method/record'
import type { PosterBackground, PosterData, PosterNote } from './types'

/** In the poster's own pixels, like all sizes here. */
export const POSTER = { width: 750, height: 1334 }

export interface Box {
  x: number
  y: number
  width: number
  height: number
}

export interface Fill extends Box {
  kind: 'fill'
  color: string
  opacity?: number
  radius?: number
}

export interface Picture extends Box {
  kind: 'picture'
  /**
   * Without an address nothing is painted, not even the grey placeholder of a cropped picture that
   * failed to load.
   */
  url?: string
  /** Keeps its proportions; what stands over is cut off. */
  crop?: boolean
  /**
   * The painter limits it to half the shorter side, so 32 on a box of 64 makes a circle.
   */
  radius?: number
}

/** The code that leads to the shared page. */
interface Code extends Box {
  kind: 'code'
}

export interface Text {
  kind: 'text'
  text: string
  /** The left end of the first baseline, or its right end. */
  x: number
  /**
   * The baseline of the first row, not the top of the letters.
   */
  y: number
  size: number
  color: string
  bold?: boolean
  align?: 'right'
  struck?: boolean
  /** A longer text goes on in the next row; after the last one it is cut. */
  width?: number
  /**
   * Counts as 1 when absent. Rows only matter together with a width, since a text without one does
   * not break.
   */
  rows?: number
  /**
   * The distance from one baseline to the next; the font size when absent.
   */
  leading?: number
}

export type Mark = Fill | Picture | Code | Text

const RED = '#ff2845'
const BLACK = '#000000'
const GREY = '#999999'

const icon = (name: string) => `/static/image/${name}.png`
/**
 * A box with no height given is a square.
 */
const box = (x: number, y: number, width: number, height = width): Box => ({ x, y, width, height })

/** All that stands on one poster, from the bottom up. */
export function layOut(data: PosterData, background: PosterBackground, theme: string): Mark[] {
  const surface = { ...box(0, 0, POSTER.width, POSTER.height) }
  return [
    { kind: 'fill', ...surface, color: '#ffffff' },
    { kind: 'fill', ...surface, color: theme || '#ffffff', opacity: 0.2 },
    { kind: 'picture', ...surface, url: background.url },
    ...layOutFoot(data, background),
    ...layOutPrice(data),
    ...(data.recommend ? layOutNote(data, data.recommend) : layOutGoods(data)),
  ]
}

function layOutFoot({ nickname, avatar }: PosterData, { style, describe }: PosterBackground): Mark[] {
  // The code follows the picture in the list so that it lies on top of it, 14 pixels in from its
  // left and top edges.
  if (style === 'style2') {
    return [
      { kind: 'picture', ...box(561, 1145, 170), url: icon('post_style2') },
      { kind: 'code', ...box(575, 1159, 140) },
    ]
  }
  if (style !== 'style1') return []
  // The constant assertion keeps kind the literal 'text', which the spreads below need to pass as
  // a Text.
  const line = { kind: 'text', x: 164, width: 375, rows: 1 } as const
  // Both lines depend on the nickname: without one, the description is left out as well.
  const sharer: Mark[] = [
    { ...line, text: nickname ?? '', y: 1215, size: 32, color: BLACK },
    { ...line, text: describe || '长按识别二维码，进入小程序！', y: 1264, size: 24, color: '#666666' },
  ]
  return [
    { kind: 'picture', ...box(0, 1116, 750, 218), url: icon('post_style1') },
    { kind: 'picture', ...box(50, 1183, 94), url: avatar || icon('me/avatar'), crop: true, radius: 12 },
    ...(nickname ? sharer : []),
    { kind: 'code', ...box(555, 1145, 160) },
  ]
}

function layOutPrice({ price, origin_price, biao }: PosterData): Mark[] {
  if (!isGiven(price)) return []
  // There is no canvas here to measure with, so the width is reckoned at 24 a character, half the
  // font size. The price starts at 106 and another 24 is left as a gap: "39.90" gives 130 + 24 * 5
  // = 250.
  const x = 130 + 24 * String(price).length
  const marks: Mark[] = [
    { kind: 'text', text: '¥', x: 84, y: 961, size: 34, color: RED },
    { kind: 'text', text: String(price), x: 106, y: 961, size: 48, color: RED, bold: true },
  ]
  if (biao) {
    marks.push(
      { kind: 'fill', ...box(x, 930, 72, 30), color: RED, radius: 4 },
      { kind: 'text', text: biao, x: x + 10, y: 952, size: 18, color: '#ffffff' },
    )
  }
  // Both are compared as numbers, since as strings "100" would come before "39.90". A missing
  // original price becomes NaN and fails the comparison.
  if (Number(origin_price) > Number(price)) {
    const text = `¥${origin_price}`
    // The label's box is 72 wide, so 90 leaves a gap of 18 behind it.
    marks.push({ kind: 'text', text, x: biao ? x + 90 : x, y: 957, size: 32, color: '#b2b2b2', struck: true })
  }
  return marks
}

function layOutTitle(title: string | undefined, look: Pick<Text, 'y' | 'size' | 'rows' | 'leading'>): Text[] {
  // The breaks go before the check below, so a title made of nothing else gives no mark.
  const text = title?.replace(/[\r\n]+/g, '')
  return text ? [{ kind: 'text', text, x: 65, width: 590, color: BLACK, bold: true, ...look }] : []
}

function layOutGoods({ cover, title, titleRows = 2 }: PosterData): Mark[] {
  return [
    { kind: 'picture', ...box(54, 113, 620), url: cover, crop: true, radius: 16 },
    ...layOutTitle(title, { y: 830, size: 42, leading: 54, rows: titleRows }),
  ]
}

function layOutNote({ cover, title }: PosterData, note: PosterNote): Mark[] {
  const marks: Mark[] = [
    { kind: 'picture', ...box(54, 113, 620, 728), url: cover, crop: true, radius: 16 },
    ...layOutTitle(title, { y: 900, size: 40, leading: 50, rows: 2 }),
    { kind: 'picture', ...box(65, 990, 64), url: note.avatar || icon('me/avatar'), crop: true, radius: 32 },
    { kind: 'picture', ...box(620, 1002, 36), url: icon(note.isLiked ? 'icon_liked' : 'icon_like') },
  ]
  // Comes after the cover in the list, or the cover would hide it.
  if (note.type === 'video') marks.push({ kind: 'picture', ...box(596, 124, 72), url: icon('icon_video') })
  // Without a nickname the likes are left out too, though the avatar and the heart stay.
  if (!note.nickname) return marks
  const line = { kind: 'text', y: 1032, size: 30 } as const
  marks.push({ ...line, text: note.nickname, x: 142, width: 340, rows: 1, color: GREY })
  const likes = String(note.likedCount ?? '')
  // parseFloat reads the leading number, so "1.2万" passes as 1.2. An empty string gives NaN and
  // "0" gives 0, and neither is shown.
  if (Number.parseFloat(likes) > 0) {
    // Ends at 610, just before the heart at 620, so a longer count grows to the left.
    marks.push({ ...line, text: likes, x: 610, align: 'right', color: note.isLiked ? '#F65C7F' : GREY })
  }
  return marks
}
