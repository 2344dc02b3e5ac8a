import { expect, it } from 'vitest'
import { ref } from 'vue'
import { useSelection } from './selection'

function select(...ids: number[]) {
  const rows = ref(ids.map((id) => ({ id, isOpen: id > 0 })))
  const selection = useSelection(
    rows,
    ({ id }) => id,
    ({ isOpen }) => isOpen,
  )
  return { rows, selection, chosen: () => selection.chosen.map(({ id }) => id) }
}

it('chooses all that can be chosen, and is no longer all when a further page has come', () => {
  const { rows, selection, chosen } = select(1, -2, 3)
  selection.all = true
  expect([selection.all, chosen()]).toEqual([true, [1, 3]])
  rows.value.push({ id: 4, isOpen: true })
  expect([selection.all, selection.some]).toEqual([false, true])
  selection.all = false
  expect(chosen()).toEqual([])
})

it('keeps its ticks over a reload, but not for rows that have gone or closed', () => {
  const { rows, selection, chosen } = select(1, 2, 3)
  selection.all = true
  rows.value = [
    { id: 1, isOpen: true },
    { id: 2, isOpen: false },
  ]
  expect(chosen()).toEqual([1])
})

it('is never all where nothing can be chosen', () => {
  const { selection } = select(-1)
  selection.all = true
  expect(selection.all).toBe(false)
})
