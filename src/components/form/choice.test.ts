/*
 * Follows one choice through reloads of its list, with the first row as the preselection.
 */
import { expect, it } from 'vitest'
import { shallowRef } from 'vue'
import { useChoice } from './choice'

const cards = (...ids: (number | string)[]) => ids.map((id) => ({ id }))

it('keeps the chosen row through a reload, and preselects only without one', () => {
  const rows = shallowRef(cards(1, 2, 3))
  const choice = useChoice(
    rows,
    ({ id }) => id,
    ([first]) => first,
  )
  expect(choice.chosen?.id).toBe(1)
  choice.chosen = rows.value[1]
  // Keys are compared as strings, so the chosen 2 is found again as '2'.
  rows.value = cards('3', '2', '1')
  expect(choice.chosen?.id).toBe('2')
  rows.value = cards(3, 1)
  expect(choice.chosen?.id).toBe(3)
  // Choosing none is remembered as null, which keeps row 1 from being preselected.
  choice.chosen = undefined
  rows.value = cards(1)
  expect(choice.chosen).toBeUndefined()
})
