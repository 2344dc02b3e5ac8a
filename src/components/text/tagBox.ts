import { rpx } from '@/platform/size'

/** A number of design units, or up to four of them in CSS order. */
export type Sizes = number | string

/** The inner spacing of a tag. A framed one gives its frame's unit away, so that it keeps its size. */
export function tagPadding(sizes: Sizes, isFramed: boolean): string {
  return String(sizes)
    .trim()
    .split(/\s+/)
    .map((size) => rpx(isFramed ? Math.max(Number.parseFloat(size) - 1, 0) : size))
    .join(' ')
}
