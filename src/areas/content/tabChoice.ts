import { computed, type Ref, reactive } from 'vue'

/** The chosen tab of a feed, and the chosen one of its children. One that has gone gives way to the first. */
export function useTabChoice<Tab>(
  tabs: Readonly<Ref<Tab[]>>,
  childrenOf: (tab: Tab) => Tab[] | null | undefined,
) {
  const chosen = reactive({ tab: 0, child: 0 })
  const current = computed(() => (chosen.tab < tabs.value.length ? chosen.tab : 0))
  const tab = computed(() => tabs.value[current.value])
  const children = computed(() => (tab.value && childrenOf(tab.value)) || [])
  const childCurrent = computed(() => (chosen.child < children.value.length ? chosen.child : 0))
  const child = computed(() => children.value[childCurrent.value])
  const choose = (index: number, childIndex = 0) => Object.assign(chosen, { tab: index, child: childIndex })
  return { current, tab, children, childCurrent, child, choose }
}
