const WIDEST = 480

/** The width of the phone column in pixels, as the style variable "--column" has it. */
export const columnWidth = () => Math.min(window.innerWidth, WIDEST)

/** Turns design units, of which the screen's width holds 750, into pixels. */
export const toPx = (size: number | string) => ((Number.parseFloat(String(size)) || 0) * columnWidth()) / 750

const LENGTH = /(-?(?:\d+\.?\d*|\.\d+))(rpx)?(?![\d.%a-z])/gi

/**
 * The CSS length of a size in design units. A text may hold several sizes, as in "20 30rpx"; those with
 * another unit stay as they are.
 */
export function rpx(size: number | string | null | undefined): string {
  if (size === undefined || size === null) return ''
  return String(size).replace(LENGTH, (_, amount: string) =>
    Number(amount) === 0 ? '0' : `calc(${amount} * var(--rpx))`,
  )
}

/** The CSS size of a text in design units. However narrow the phone, it can still be read. */
export const textSize = (size: number | string) => `max(10px, ${rpx(size)})`
