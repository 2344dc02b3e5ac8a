/*
 * Reads the bar widths back out of the drawn picture and compares them with the expected run of
 * digits.
 */
import { expect, it } from 'vitest'
import { drawBarcode } from './barcode'

/** The widths of the bars and of the gaps between them. */
function readWidths(text: string) {
  const bars = [...decodeURIComponent(drawBarcode(text) ?? '').matchAll(/M(\d+) 0h(\d+)/g)]
  return bars
    .map(([, start, width], place) => {
      // Bars M10 0h2 and M13 0h1 give '21' first: a width of 2, then a gap of 13 - 10 - 2 = 1.
      const next = bars[place + 1]?.[1]
      return width + (next ? String(Number(next) - Number(start) - Number(width)) : '')
    })
    .join('')
}

it.each([
  ['letters', 'YX1', '2112143121133311211232211132222331112'],
  ['pairs of digits', '6201', '2112324311112221221214212331112'],
])('draws %s as scanners read them', (_, text, widths) => {
  expect(readWidths(text)).toBe(widths)
})

it('draws nothing that it cannot hold', () => {
  expect(drawBarcode('会员')).toBeUndefined()
  expect(drawBarcode('')).toBeUndefined()
})
