import { computed, shallowRef, watch } from 'vue'
import type { ResponseEnvelope } from '@/common/api'
import type { PeltoLayout } from '@/common/api/layout'
import { readPath } from '@/common/method'
import { isSameForm } from '@/common/method/record'
import type { Services } from '@/common/services'
import { askFigures } from '../figures'
import { type Bound, collectData } from './data'
import { listBindings, prepareLayout } from './layout'

const groupByApi = (records: Bound[]) => {
  const groups = new Map<string, Bound[]>()
  for (const record of records) {
    const api = record.api ?? ''
    groups.set(api, [...(groups.get(api) ?? []), record])
  }
  return groups
}

/** One layout with what it shows now. */
export function createRenderer(services: Services, getContent: () => PeltoLayout | null | undefined) {
  const { store, token } = services

  const clickIndex = shallowRef<unknown>()
  const pnData = shallowRef<Record<string, unknown>>({})

  const layout = computed(() => {
    const content = getContent()
    return content ? prepareLayout(content) : undefined
  })
  const data = computed(() => collectData(services, { clickIndex: clickIndex.value, pnData: pnData.value }))

  // The same one comes anew with each reload of its page.
  watch(
    getContent,
    (content, before) => {
      if (!isSameForm(content, before)) clickIndex.value = content?.clickIndex
    },
    { immediate: true },
  )

  /** Without an answer the records show what they have for that case. */
  function keep(records: Bound[], answer?: ResponseEnvelope) {
    const values = records.map(({ _random, pn, returnAll }) => {
      const root = returnAll ? answer : answer?.data
      return [_random, readPath(root, pn ?? '')]
    })
    pnData.value = { ...pnData.value, ...Object.fromEntries(values) }
  }

  let round = 0

  /** Loads every value that comes from the server: one request a path, all side by side. */
  async function getPnData(ask = askFigures(services)) {
    if (!layout.value?.position.length) return
    const asked = ++round
    if (token.token) await store.getProfile().catch(() => {})
    const records = layout.value ? listBindings(layout.value) : []
    for (const [api, group] of groupByApi(records)) {
      const take = (answer?: ResponseEnvelope) => asked === round && keep(group, answer)
      ask(api)
        .done(take)
        .fail(() => take())
    }
  }

  return {
    layout,
    data,
    getPnData,
    /** Chooses among the elements whose `show` is a number. */
    choose(chosen: unknown) {
      clickIndex.value = chosen
      getPnData()
    },
    /** What the server gave a record. The layout's own answer only decides whether it shows. */
    getValue: ({ api, _random }: Partial<Bound>) =>
      api && _random ? (pnData.value[_random] ?? '') : undefined,
  }
}
