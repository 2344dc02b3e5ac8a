import { computed, type MaybeRefOrGetter, type Ref, reactive, shallowReactive, toValue, watch } from 'vue'

interface SelectionOptions<Row> {
  canChoose?(row: Row): boolean
  /** Of a paged list: "全选" takes the pages that haven't come yet, too. */
  pager?: Readonly<Ref<{ hasmore: boolean; loadAll(): Promise<void> } | null>>
}

/**
 * Which rows of a list are ticked, in that order. Ticks are kept by key, so they outlast a reload; a row that
 * has gone, or can't be chosen any more, doesn't count.
 */
export function useSelection<Row>(
  rows: MaybeRefOrGetter<readonly Row[]>,
  keyOf: (row: Row) => string | number,
  { canChoose = () => true, pager }: SelectionOptions<Row> = {},
) {
  const ticked = shallowReactive(new Map<string, Row>())
  /** Chosen before the list began anew: not to be listed doesn't mean to have gone. */
  const kept = shallowReactive(new Set<string>())

  const idOf = (row: Row) => String(keyOf(row))
  const listed = computed(() => new Map(toValue(rows).map((row) => [idOf(row), row])))
  watch(
    listed,
    () => {
      for (const id of listed.value.keys()) kept.delete(id)
    },
    { flush: 'sync' },
  )

  const has = (row: Row) => ticked.has(idOf(row)) && canChoose(row)
  function set(row: Row, on: boolean) {
    if (!on) ticked.delete(idOf(row))
    else if (canChoose(row)) ticked.set(idOf(row), row)
  }

  const open = computed(() => toValue(rows).filter(canChoose))
  const chosen = computed(() =>
    [...ticked].flatMap(([id, row]) => listed.value.get(id) ?? (kept.has(id) ? row : [])).filter(canChoose),
  )
  const isAll = computed(() => open.value.length > 0 && open.value.every(has) && !pager?.value?.hasmore)

  async function setAll(on: boolean) {
    if (on && pager?.value?.hasmore) {
      await pager.value.loadAll()
      if (pager.value?.hasmore) return
    }
    for (const row of open.value) set(row, on)
  }

  return reactive({
    has,
    set,
    chosen,
    some: computed(() => chosen.value.length > 0),
    /** The model of "全选", of what is listed. Off for an empty list. */
    all: computed({ get: () => isAll.value, set: setAll }),
    clear: () => ticked.clear(),
    /** For a list that begins anew, as for a search, before its rows go: what is chosen stays so, whatever comes. */
    keep() {
      for (const row of chosen.value) kept.add(idOf(row))
    },
    /** Only what is listed counts: after a deed that may have used up the rest. */
    forgetUnlisted: () => kept.clear(),
  })
}
