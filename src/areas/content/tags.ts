import type { NoteTag } from '@/common/api/content/notes'
import { toPx } from '@/platform/size'

type Titled = Pick<NoteTag, 'type' | 'title'>

/** `limit` in units of text, `frame` in rpx. */
const SHAPES = { goods: { limit: 30, frame: 170 }, custom: { limit: 34, frame: 120 } }
const RPX_A_UNIT = 10
const CUT_TEXT_RPX = 356

const shapeOf = (type: NoteTag['type']) => SHAPES[type] ?? SHAPES.custom

/** A Chinese character counts 2, any other 1. */
const unitsOf = (text: string) => text.length + (text.match(/[\u4e00-\u9fa5]/g)?.length ?? 0)

/** Half an emoji at the end is left out. */
export const cutText = (text: string, length: number) => text.slice(0, length).replace(/[\ud800-\udbff]$/, '')

export function tagLabel({ type, title }: Titled): string {
  const { limit } = shapeOf(type)
  let units = 0
  for (let at = 0; at < title.length; at++) {
    units += unitsOf(title.charAt(at))
    if (units > limit) return `${cutText(title, at - (units - limit))}…`
  }
  return title
}

/** In rpx. */
export function tagWidth({ type, title }: Titled): number {
  const { limit, frame } = shapeOf(type)
  const units = unitsOf(title)
  return units && frame + (units > limit ? CUT_TEXT_RPX : units * RPX_A_UNIT)
}

/** The tag with the `label` and the `width` that its title takes on this screen. */
export function withGeometry<T extends Titled>(tag: T): T & { label: string; width: string } {
  const titled = { type: tag.type, title: tag.title ?? '' }
  return { ...tag, label: tagLabel(titled), width: `${toPx(tagWidth(titled))}px` }
}
