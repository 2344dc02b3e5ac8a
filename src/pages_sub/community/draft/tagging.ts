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
const TAG_HEIGHT = 26
/** So much of a tag stays inside the area, for a finger to take it by. */
const GRIP = { x: 60, y: 28 }
const DELETE_CORNER = { width: 40, height: 30 }

const within = (value: number, most: number) => Math.max(0, Math.min(value, most))
const widthOf = (tag: NoteTag) => Number.parseFloat(withGeometry(tag).width)

const areClose = (one: Point, other: Point) =>
  Math.abs(one.x - other.x) < STEP && Math.abs(one.y - other.y) < TAG_HEIGHT

/** New tags climb to the right, past those that lie there, so that each can be seen. */
function freePlace(tags: NoteTag[], top: number, { width }: TagArea): Point {
  const placeAt = (rank: number): Point => ({
    x: Math.min(FIRST_X + STEP * rank, width - GRIP.x),
    y: Math.max(0, top - STEP * rank),
  })
  // One tag may be in the way of two places.
  const most = tags.length * 2
  let rank = 0
  while (rank < most && tags.some((tag) => areClose(tag, placeAt(rank)))) rank++
  return placeAt(rank)
}

export const withCustomTag = (tags: NoteTag[], title: string, area: TagArea): NoteTag[] => [
  ...tags,
  withGeometry({
    type: 'custom' as const,
    title,
    ...freePlace(tags, area.height ? area.height / 2 - STEP : 120, area),
  }),
]

const withGoodsTag = (tags: NoteTag[], goods: NoteGoods, area: TagArea): NoteTag[] => [
  ...tags,
  withGeometry({
    ...goods,
    type: 'goods' as const,
    ...freePlace(tags, area.height ? area.height / 2 : 100, area),
  }),
]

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
  return untagged.reduce((all, one) => withGoodsTag(all, one, area), staying)
}

/** Where a dragged tag comes to lie. One that juts out to the right goes no further out. */
export const placeFor = (tag: NoteTag, { x, y }: Point, { width, height = width }: TagArea): Point => ({
  x: Math.round(within(x, Math.max(width - widthOf(tag), tag.x))),
  y: Math.round(within(y, height - GRIP.y)),
})

export const isInDeleteCorner = (tag: NoteTag, { width }: TagArea) =>
  widthOf(tag) + tag.x > width - DELETE_CORNER.width && tag.y < DELETE_CORNER.height
