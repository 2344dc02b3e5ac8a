import type { GoodsPicture } from './api/goods'

const SIZES = ['pic_thumb', 'pic_middle', 'pic_origin'] as const

/** The spec's own pictures, their missing sizes taken from the goods' first one; else the goods' pictures. */
export function fillPictures(own: GoodsPicture[] | undefined, head?: GoodsPicture[]): GoodsPicture[] {
  if (!own?.length) return head ?? []
  return own.map((picture) => {
    const sizes = SIZES.map((size) => [size, picture[size] || head?.[0]?.[size]])
    return { ...picture, ...Object.fromEntries(sizes) }
  })
}
