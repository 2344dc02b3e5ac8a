import { computed, type MaybeRefOrGetter, reactive, shallowReactive, toValue } from 'vue'

/**
 * Which rows of a list are ticked. Ticks are kept by key, so they outlast a reload; a row that has gone, or
 * can't be chosen any more, doesn't count.
 */
export function useSelection<Row>(
  rows: MaybeRefOrGetter<readonly Row[]>,
  keyOf: (row: Row) => string | number,
  canChoose: (row: Row) => boolean = () => true,
) {
  const keys = shallowReactive(new Set<string | number>())

  const has = (row: Row) => keys.has(keyOf(row)) && canChoose(row)
  function set(row: Row, on: boolean) {
    if (on && canChoose(row)) keys.add(keyOf(row))
    else keys.delete(keyOf(row))
  }

  const open = computed(() => toValue(rows).filter(canChoose))
  const chosen = computed(() => open.value.filter(has))

  return reactive({
    has,
    set,
    chosen,
    some: computed(() => chosen.value.length > 0),
    /** The model of "全选". Off for an empty list, and again when a further page has come. */
    all: computed({
      get: () => open.value.length > 0 && chosen.value.length === open.value.length,
      set(on) {
        keys.clear()
        for (const row of open.value) set(row, on)
      },
    }),
  })
}
