/*
 * Drives the waterfall with covers that load when a test says so, to check where notes land and
 * when. `open` keeps the resolver of each pending measurement, and `load` settles them by note id
 * with a ratio of width to height.
 */
import { expect, it, vi } from 'vitest'
import type { CommunityNote } from '@/common/api/content/notes'
import { createWaterfall } from './waterfall'

// At half size a card counts 148 plus 157.5 divided by its ratio.
vi.mock('@/platform/size', () => ({ toPx: (size: number) => size / 2 }))

const notes = (...ids: number[]) =>
  ids.map((id): CommunityNote => ({ id, type: 'image', bodySnapshot: { image: `${id}` } }))

function open() {
  const loads = new Map<string, (ratio?: number) => void>()
  const falls = createWaterfall((cover) => new Promise((resolve) => loads.set(cover, resolve)))
  return {
    ...falls,
    placed: () => falls.columns.value.map((column) => column.map(({ note }) => note.id)),
    async load(ratios: Record<number, number | undefined>) {
      for (const [cover, ratio] of Object.entries(ratios)) loads.get(cover)?.(ratio)
      // Lets the promise chains behind the measurements run out before a test looks at the
      // columns.
      await new Promise((resolve) => setTimeout(resolve))
    },
  }
}

it('places a batch as a whole, each note in the shorter column, whether its cover loads or not', async () => {
  const { add, load, placed } = open()
  add([...notes(1, 2, 3), { id: 4, type: 'video' }])
  await load({ 1: 0.3, 2: 2 })
  expect(placed()).toEqual([[], []])
  await load({ 3: undefined })
  // Note 1 counts 673 on the left. On the right, 2 counts 226.75 and 3, taken as a square, brings
  // that to 532.25, still less than 673, so 4 goes there too.
  expect(placed()).toEqual([[1], [2, 3, 4]])
})

it('loses no batch that the next one overtakes, and renews a repeated note where it stands', async () => {
  const { add, load, placed, isMeasuring, columns } = open()
  add(notes(1, 2))
  add(notes(3, 4))
  await load({ 3: 1, 4: 1 })
  expect([placed(), isMeasuring.value]).toEqual([[[], []], true])
  await load({ 1: 1, 2: 1 })
  // Nothing is awaited here: the ratio of note 2 is known, so `add` places the batch before it
  // returns.
  add([{ id: 2, liked: true }])
  expect([placed().join(' '), isMeasuring.value]).toEqual(['1,3 2,4', false])
  expect(columns.value[1][0]?.note.liked).toBe(true)
})

it('drops what was being measured for another tab, and places known notes at once', async () => {
  const { add, clear, load, placed } = open()
  add(notes(1))
  clear()
  // The late ratio is still remembered though its batch is gone, which is why the next `add` needs
  // no measuring.
  await load({ 1: 1 })
  expect(placed()).toEqual([[], []])
  add(notes(1))
  expect(placed()).toEqual([[1], []])
})
