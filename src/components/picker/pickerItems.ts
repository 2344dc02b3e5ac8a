export interface PickerItem {
  name: string
  /** What `activeItems` is compared with. Where it holds none of the list's values, the name is. */
  value?: unknown
  disabled?: boolean
  /** A second level. An entry whose list is empty isn't offered. */
  list?: readonly PickerItem[]
  /** Set by the picker: the entry is ticked. */
  on?: boolean
}

/** The entries that can be chosen, those among `active` (a value, a name or a list of them) ticked. */
export function offerItems<T extends PickerItem>(list: readonly T[], active?: unknown): T[] {
  const wanted: unknown[] = Array.isArray(active) ? active : [active]
  const isWanted = (known: unknown) => known !== undefined && wanted.includes(known)
  const hasValue = list.some(({ value }) => isWanted(value))
  for (const item of list) item.on = isWanted(hasValue ? item.value : item.name)
  return list.filter((item) => item.list?.length !== 0)
}

/** The entry at a position or, where it can't be chosen, the nearest that can. */
export function nearestEnabled(list: readonly PickerItem[], position: number): number {
  const isFree = (item: PickerItem) => !item.disabled
  const after = list.findIndex((item, index) => index >= position && isFree(item))
  return after >= 0 ? after : Math.max(list.findLastIndex(isFree), 0)
}
