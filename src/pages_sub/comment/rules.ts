import type { Id } from '@/common/api'
import type { OrderLine } from '@/common/api/order'
import type { GoodsReview, OrderReview, ReviewSubmission } from '@/common/api/review'
import { timeFilter } from '@/common/filters/time'
import { isSameId } from '@/common/method/record'

export const FULL_SCORE = 5

/** Of an earlier year, only the day is told. */
export function reviewTime({ createdAt }: GoodsReview) {
  const text = timeFilter(createdAt, 'yyyy-MM-dd HH:mm:ss')
  return /^\d{4}-\d\d-\d\d/.exec(text)?.[0] ?? text
}

/** A tap on a lit star puts all out, unless it lowers a full score. */
export const scoreAfterTap = (score: number, star: number) =>
  star > score || (score === FULL_SCORE && star < FULL_SCORE) ? star : 0

/** What is being written about one goods. */
export interface WritingEntry {
  subject: Pick<ReviewSubmission, 'goodsId' | 'specId' | 'orderId' | 'parentId'>
  goods: { name?: string; spec?: string; picture?: string }
  desc: string
  score: number
  pic: string[]
}

const goodsOf = (line?: OrderLine) => ({
  name: line?.goods_name,
  spec: line?.spec_name,
  picture: line?.img?.pic_thumb,
})

const blank = () => ({ desc: '', score: FULL_SCORE, pic: [] })

export const isTouched = ({ desc, score, pic }: WritingEntry) =>
  !!desc || score !== FULL_SCORE || pic.length > 0

export const firstEntry = (line: OrderLine, orderId: Id): WritingEntry => ({
  subject: {
    goodsId: line.goods_id,
    specId: line.spec_id,
    orderId: line.order_id ?? orderId,
    parentId: null,
  },
  goods: goodsOf(line),
  ...blank(),
})

/** A review names its goods by ids alone: the order's lines tell what was bought. */
export function followUpEntry(
  { id, goodsId, specId, orderId }: OrderReview,
  lines: OrderLine[],
): WritingEntry {
  const line = lines.find((one) => isSameId(one.spec_id, specId) && isSameId(one.goods_id, goodsId))
  return { subject: { goodsId, specId, orderId, parentId: id }, goods: goodsOf(line), ...blank() }
}

export function toSubmission(
  { subject, desc, score, pic }: WritingEntry,
  isAnonymous: boolean,
): ReviewSubmission {
  const common = { ...subject, desc, pic, cover: '', video: '' }
  if (subject.parentId !== null) return { ...common, score: '', anonymity: null }
  return { ...common, score, anonymity: isAnonymous ? 1 : 0 }
}
