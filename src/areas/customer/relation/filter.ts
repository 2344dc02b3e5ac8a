/*
 * Holds the filter of the customer list together with the options for its pickers. Chosen ids are
 * kept in the filter as text joined by commas, and names are looked up in the loaded levels and
 * labels. Options load separately from the filter, so an id may be set before its name is known.
 */
import { reactive } from 'vue'
import type { CustomerFilter, FilterList, FilterRange } from '@/common/api/customer'
import { withValues } from '@/common/method/record'
import { useApp } from '@/common/services'
import { useLoad } from '@/components/page/load'

export const PAGE_SIZE = 20

/** In the order in which they are checked. */
const RANGE_WORDS: [FilterRange, string][] = [
  ['latest_consume', '消费'],
  ['join', '加入'],
  ['bind', '绑定'],
  ['upgrade', '升级'],
]

/** What is wrong with the first range that ends before it starts. */
export function reversedRange(filter: Partial<CustomerFilter>): string | undefined {
  for (const [range, word] of RANGE_WORDS) {
    const [start, end] = [filter[`${range}_start_time`], filter[`${range}_end_time`]]
    // Compares text, which works for dates like 2026-01-10 and 2026-01-09 because the year comes
    // first and the widths are fixed. An open range passes.
    if (start && end && start > end) return `${word}开始时间不能大于结束时间`
  }
}

/** The customer list's filter and what its pickers offer. It outlasts a change of tabs. */
export function useCustomerFilter() {
  const { $ajax } = useApp()
  const levels = useLoad(() => $ajax('/api/customer/level/list'), { on: 'call' })
  const labels = {
    label_id_list: useLoad(() => $ajax('/api/customer/label/list'), { on: 'change' }),
    enterprise_label_list: useLoad(() => $ajax('/api/customer/label/enterprise/list'), { on: 'call' }),
  }
  const filter = reactive<Partial<CustomerFilter>>({})

  // Ids become strings to match those split from the filter. Before a load has given data the
  // result is empty.
  const optionsOf = (key: FilterList) =>
    (key === 'level_id_list'
      ? levels.data?.map(({ level_name, level_id }) => ({ name: level_name, value: String(level_id) }))
      : labels[key].data?.map(({ label_name, label_id }) => ({
          name: label_name,
          value: String(label_id),
        }))) ?? []
  /** For a picker. */
  async function findOptions(key: FilterList) {
    // A failed load rejects here, so the picker learns of it instead of getting an empty list.
    await (key === 'level_id_list' ? levels : labels[key]).need()
    return optionsOf(key)
  }
  // Splitting an empty text would give one empty id, hence the check.
  const idsOf = (key: FilterList) => (filter[key] ? filter[key].split(',') : [])

  return {
    filter,
    findOptions,
    idsOf,
    // Names follow the order of the options, not of the choice; ids without a loaded option are
    // dropped.
    namesOf: (key: FilterList) =>
      optionsOf(key)
        .filter(({ value }) => idsOf(key).includes(value))
        .map(({ name }) => name)
        .join(','),
    toQuery: (): Partial<CustomerFilter> => withValues(filter),
    reset() {
      for (const key of Object.keys(filter) as (keyof CustomerFilter)[]) filter[key] = ''
    },
    loadOptions() {
      levels.reload()
      labels.enterprise_label_list.reload()
    },
  }
}

export type Filtering = ReturnType<typeof useCustomerFilter>
