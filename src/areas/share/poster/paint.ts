/*
 * Paints a list of marks on a canvas context in the order given, so later marks cover earlier
 * ones. The pictures must have been loaded beforehand, because painting is synchronous and only
 * looks them up. Each mark is painted between a save and a restore, so its clip, opacity and font
 * do not reach the next one. Cropping and row breaking are worked out by the fit helpers, and the
 * results are drawn here.
 */
import type { Surface } from '@/platform/surface'
import { cropTo, wrapText } from './fit'
import type { Box, Fill, Mark, Picture, Text } from './layout'

export type Loaded = Awaited<ReturnType<Surface['loadPicture']>>

/** The pictures of a poster by their addresses; those that couldn't be had are missing. */
export interface Pictures {
  get(url: string | undefined): Loaded | undefined
  code?: Loaded
}

export const FONT = '-apple-system, "PingFang SC", "Noto Sans CJK SC", sans-serif'

/** Stands where a picture should be that couldn't be had. */
const MISSING = { kind: 'fill', color: '#f2f2f6' } as const

export function paint(context: CanvasRenderingContext2D, marks: Mark[], pictures: Pictures) {
  for (const mark of marks) {
    // A clip can't be widened again, only restored: without this pair a rounded picture would cut
    // off the marks after it.
    context.save()
    if (mark.kind === 'fill') paintFill(context, mark)
    else if (mark.kind === 'text') paintText(context, mark)
    else if (mark.kind === 'code') paintPicture(context, mark, pictures.code)
    else if (mark.crop && mark.url && !pictures.get(mark.url)) paintFill(context, { ...mark, ...MISSING })
    else paintPicture(context, mark, pictures.get(mark.url))
    context.restore()
  }
}

function outline(context: CanvasRenderingContext2D, { x, y, width, height }: Box, radius = 0) {
  // The radius is limited to half the shorter side so that opposite corners don't overlap. With 0
  // the arcs shrink to plain corners.
  const [right, bottom, curve] = [x + width, y + height, Math.min(radius, width / 2, height / 2)]
  context.beginPath()
  context.moveTo(x + curve, y)
  context.arcTo(right, y, right, bottom, curve)
  context.arcTo(right, bottom, x, bottom, curve)
  context.arcTo(x, bottom, x, y, curve)
  context.arcTo(x, y, right, y, curve)
  context.closePath()
}

function paintFill(context: CanvasRenderingContext2D, fill: Fill) {
  context.globalAlpha = fill.opacity ?? 1
  context.fillStyle = fill.color
  outline(context, fill, fill.radius)
  context.fill()
}

export function paintPicture(
  context: CanvasRenderingContext2D,
  { x, y, width, height, crop, radius }: Box & Pick<Picture, 'crop' | 'radius'>,
  picture: Loaded | undefined,
) {
  // A code or an uncropped picture that couldn't be had leaves what lies beneath it visible.
  if (!picture) return
  if (radius) {
    outline(context, { x, y, width, height }, radius)
    context.clip()
  }
  // Without crop the whole picture is stretched to the box, whatever its proportions.
  const part = crop ? cropTo(picture, { width, height }) : { x: 0, y: 0, ...sizeOf(picture) }
  context.drawImage(picture, part.x, part.y, part.width, part.height, x, y, width, height)
}

/**
 * Reads both by name: on an image element they are accessors of the prototype, which a spread
 * would not copy.
 */
const sizeOf = ({ width, height }: Loaded) => ({ width, height })

function paintText(context: CanvasRenderingContext2D, mark: Text) {
  const { x, y, size, leading = size } = mark
  // Must be set before the text is measured, or the rows would break by the widths of another
  // font.
  context.font = `${mark.bold ? 600 : 400} ${size}px ${FONT}`
  context.textAlign = mark.align ?? 'left'
  context.fillStyle = mark.color
  const measure = (text: string) => context.measureText(text).width
  wrapText(mark.text, mark, measure).forEach((line, row) => {
    context.fillText(line, x, y + row * leading)
  })
  // The line starts at x and is as long as the unbroken text, so it suits a left-aligned text in
  // one row. At size 32 it lies 12 above the baseline.
  if (mark.struck) context.fillRect(x, y - size * 0.375, measure(mark.text), 2)
}
