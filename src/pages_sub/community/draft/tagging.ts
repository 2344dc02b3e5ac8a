import { withGeometry } from '@/areas/content/tags'
import type { NoteGoods, NoteTag } from '@/common/api/content/notes'
import { isSameId } from '@/common/method/record'

/** The picture area, in pixels. Its height is known once the first picture has loaded. */
export interface TagArea {
  width: number
  height?: number
}

export interface Point {
  x: number
  y: number
}

export const MOST_TAGS = 10

const FIRST_X = 150
const STEP = 20
/** So much of a tag stays inside the area, for a finger to take it by. */
const GRIP = { x: 60, y: 28 }
const DELETE_CORNER = { width: 40, height: 30 }

const within = (value: number, most: number) => Math.max(0, Math.min(value, most))
const widthOf = (tag: NoteTag) => Number.parseFloat(withGeometry(tag).width)

export const customTag = (title: string, { height }: TagArea): NoteTag =>
  withGeometry({ type: 'custom' as const, title, x: FIRST_X, y: height ? height / 2 - STEP : 120 })

/** Those that are added together climb to the right, so that each can be seen. */
function goodsTag(goods: NoteGoods, rank: number, { width, height }: TagArea): NoteTag {
  const x = Math.min(FIRST_X + STEP * rank, width - GRIP.x)
  const y = Math.max(0, (height ? height / 2 : 100) - STEP * rank)
  return withGeometry({ ...goods, type: 'goods' as const, x, y })
}

export const goodsOfTags = (tags: NoteTag[]): NoteGoods[] =>
  tags.flatMap(({ type, goodsId = '', shopId = '', title, url, price }) =>
    type === 'goods' ? { goodsId, shopId, title, url, price } : [],
  )

/** A picture's tags with one for each of the goods, and none for any other. Those that stay keep their place. */
export function withGoodsTags(tags: NoteTag[], goods: NoteGoods[], area: TagArea): NoteTag[] {
  const names = (tag: NoteTag, { goodsId }: NoteGoods) =>
    tag.type === 'goods' && isSameId(tag.goodsId, goodsId)
  const staying = tags.filter((tag) => tag.type !== 'goods' || goods.some((one) => names(tag, one)))
  const untagged = goods.filter((one) => !staying.some((tag) => names(tag, one)))
  return [...staying, ...untagged.map((one, rank) => goodsTag(one, rank, area))]
}

/** Where a dragged tag comes to lie. One that juts out to the right goes no further out. */
export const placeFor = (tag: NoteTag, { x, y }: Point, { width, height = width }: TagArea): Point => ({
  x: Math.round(within(x, Math.max(width - widthOf(tag), tag.x))),
  y: Math.round(within(y, height - GRIP.y)),
})

export const isInDeleteCorner = (tag: NoteTag, { width }: TagArea) =>
  widthOf(tag) + tag.x > width - DELETE_CORNER.width && tag.y < DELETE_CORNER.height
