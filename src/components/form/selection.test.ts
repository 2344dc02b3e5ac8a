/*
 * Checks which rows count as chosen while the list under the selection is paged, reloaded,
 * searched or closed. A small helper builds the list with a fake pager and hands back the row ref,
 * so a test replaces the rows and reads the chosen ids again.
 */
import { expect, it } from 'vitest'
import { reactive, ref, shallowRef } from 'vue'
import { useSelection } from './selection'

interface Row {
  id: number
  isOpen: boolean
}
/**
 * A negative id makes a closed row, which can't be chosen.
 */
const toRows = (ids: number[]): Row[] => ids.map((id) => ({ id, isOpen: id > 0 }))

/** A list of these rows. `later` come with `loadAll`. */
function select(ids: number[], later: number[] = []) {
  const rows = ref(toRows(ids))
  const pager = reactive({
    hasmore: later.length > 0,
    async loadAll() {
      rows.value = toRows([...ids, ...later])
      pager.hasmore = false
    },
  })
  const selection = useSelection(rows, ({ id }) => id, {
    canChoose: ({ isOpen }) => isOpen,
    pager: shallowRef(pager),
  })
  return {
    rows,
    selection,
    chosen: () => selection.chosen.map(({ id }) => id),
    async tickAll(on = true) {
      selection.all = on
      // Assigning `all` gives nothing to await, though ticking may first wait for `loadAll`; a
      // timer runs after those promises have settled.
      await new Promise((resolve) => setTimeout(resolve))
    },
  }
}

it('chooses all that can be chosen, those of the pages to come too', async () => {
  const { selection, chosen, tickAll } = select([1, -2, 3], [4])
  selection.set({ id: 3, isOpen: true }, true)
  selection.set({ id: 1, isOpen: true }, true)
  expect(selection.all).toBe(false)
  await tickAll()
  // Ticks keep the order in which they were first set: 3 and 1 by hand, then 4 from the later
  // page.
  expect([selection.all, chosen()]).toEqual([true, [3, 1, 4]])
  await tickAll(false)
  expect([selection.some, chosen()]).toEqual([false, []])
})

it('keeps its ticks over a reload, but not for rows that have gone or closed', async () => {
  const { rows, chosen, tickAll } = select([1, 2, 3])
  await tickAll()
  rows.value = [
    { id: 1, isOpen: true },
    { id: 2, isOpen: false },
  ]
  expect(chosen()).toEqual([1])
})

it('keeps what was chosen before a search, until it is listed again and goes', async () => {
  const { rows, selection, chosen, tickAll } = select([1, 2])
  await tickAll()
  selection.keep()
  rows.value = toRows([2, 3])
  await tickAll()
  expect(chosen()).toEqual([1, 2, 3])
  await tickAll(false)
  expect(chosen()).toEqual([1])
  // Listing 1 again ends its being kept, so its absence from the next list counts as gone. Both
  // lists are set without a pause, which works only because the selection watches them
  // synchronously.
  rows.value = toRows([1, 4])
  rows.value = toRows([4])
  expect(chosen()).toEqual([])
})

it('is never all where nothing can be chosen', async () => {
  const { selection, tickAll } = select([-1])
  await tickAll()
  expect(selection.all).toBe(false)
})
