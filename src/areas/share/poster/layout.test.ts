/*
 * Checks the marks that layOut gives for small records: where they stand, how many rows they may
 * take and which are left out. Nothing is painted, so no canvas or picture is needed.
 */
import { expect, it } from 'vitest'
import { layOut, type Mark, type Text } from './layout'
import type { PosterData } from './types'

const goods: PosterData = {
  nickname: '小满',
  cover: 'cover',
  title: '苹果\n五斤',
  price: '39.90',
  origin_price: '59.90',
}
const read = (data: PosterData, style = 'style1') => layOut(data, { url: 'ground', style }, '#e60012')
const findText = (marks: Mark[], text: string) =>
  marks.find((mark): mark is Text => mark.kind === 'text' && mark.text === text)
const has = (marks: Mark[], kind: Mark['kind']) => marks.some((mark) => mark.kind === kind)

it('puts the original price behind the price, and behind its label when there is one', () => {
  // Five characters give 130 + 24 * 5 = 250. With a label, its text starts at 260 and the original
  // price moves on to 340.
  const behind = 130 + 24 * '39.90'.length
  expect(findText(read(goods), '¥59.90')).toMatchObject({ x: behind, struck: true })
  const labelled = read({ ...goods, biao: '拼团价' })
  expect(findText(labelled, '拼团价')).toMatchObject({ x: behind + 10 })
  expect(findText(labelled, '¥59.90')).toMatchObject({ x: behind + 90 })
})

// The price is 39.90. A missing list price turns into NaN, which is not greater than anything, and
// an equal or lower one is no reduction.
it.each([0, undefined, '39.90', '19.90'])('strikes no list price of %s through', (origin_price) => {
  expect(read({ ...goods, origin_price }).some((mark) => mark.kind === 'text' && mark.struck)).toBe(false)
})

it('shows a price of 0, but no currency sign without a price', () => {
  expect(findText(read({ ...goods, price: 0 }), '0')).toBeDefined()
  expect(findText(read({ ...goods, price: undefined }), '¥')).toBeUndefined()
})

it('draws the title without its line breaks, in two rows unless the page allows more', () => {
  expect(findText(read(goods), '苹果五斤')).toMatchObject({ rows: 2 })
  expect(findText(read({ ...goods, titleRows: 4 }), '苹果五斤')).toMatchObject({ rows: 4 })
})

// The record has a nickname throughout, so a missing sharer comes from the style alone.
it.each([
  ['style1', true, true],
  ['style2', true, false],
  ['plain', false, false],
])('a background of %s has a code: %s, a sharer: %s', (style, code, sharer) => {
  const marks = read(goods, style)
  expect([has(marks, 'code'), !!findText(marks, '小满')]).toEqual([code, sharer])
})

// "1.2万" has to count as 1.2, which Number would turn into NaN.
it.each([
  ['1.2万', true],
  [5, true],
  ['0', false],
  [undefined, false],
])('counts %s likes of a note: %s', (likedCount, shown) => {
  const marks = read({ title: '喝茶', recommend: { nickname: '茶事', likedCount, isLiked: true } })
  // For the missing count this looks for the word "undefined", which must not reach the poster.
  expect(!!findText(marks, String(likedCount))).toBe(shown)
})
