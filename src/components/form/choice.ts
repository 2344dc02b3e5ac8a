import { computed, type MaybeRefOrGetter, reactive, shallowRef, toValue } from 'vue'

/**
 * The one chosen row of a list. It is kept by key, so it outlasts a reload. A preselection counts only while
 * nothing was chosen, or when the chosen row has gone.
 */
export function useChoice<Row>(
  rows: MaybeRefOrGetter<readonly Row[] | null | undefined>,
  keyOf: (row: Row) => unknown,
  preselect: (rows: readonly Row[]) => Row | undefined = () => undefined,
) {
  /** Null: the user has chosen none. */
  const key = shallowRef<string | null>()
  const nameOf = (row: Row) => String(keyOf(row))

  const chosen = computed({
    get() {
      if (key.value === null) return undefined
      const held = toValue(rows) ?? []
      return held.find((row) => nameOf(row) === key.value) ?? preselect(held)
    },
    set(row: Row | undefined) {
      key.value = row ? nameOf(row) : null
    },
  })

  return reactive({
    /** Assign it to choose, also none. */
    chosen,
    has: (row: Row) => chosen.value !== undefined && nameOf(chosen.value) === nameOf(row),
  })
}
