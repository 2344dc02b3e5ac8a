/*
 * Checks that paging reaches the last row although new rows have shifted the list.
 */
import { expect, it } from 'vitest'
import { withMore } from './stretch'

it.each([0, 1, 7])('reaches the end of a list when %i rows have been written meanwhile', async (written) => {
  // New rows get negative ids: with 7 written, ids run from -7 to 11.
  const all = Array.from({ length: 12 + written }, (_, at) => ({ id: at - written, isUnfolded: false }))
  const ask = async (start: number, size: number) => ({ data: all.slice(start, start + size) })
  let rows = [0, 1, 2, 3, 4, 5].map((id) => ({ id, isUnfolded: true }))

  // With 7 written, the taps give 11, 16 and 19 rows.
  for (let taps = 0; taps < 3; taps++) ({ rows } = await withMore(rows, ask))

  expect(rows.map(({ id }) => id)).toEqual(all.map(({ id }) => id))
  expect(rows.find(({ id }) => id === 0)?.isUnfolded).toBe(true)
})
