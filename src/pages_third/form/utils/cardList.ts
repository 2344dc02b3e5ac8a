import { computed, type Ref, shallowReactive, shallowRef } from 'vue'
import { POST_JSON } from '@/common/ajax/options'
import type { Id } from '@/common/api'
import type { QueryFieldsFilter, RecordSet } from '@/common/api/form'
import { useApp } from '@/common/services'
import type { PagerHandle } from '@/components/list/pager'
import { usePage } from '@/platform/pages'
import { type Listing, type RecordCard, toCards } from './cards'

interface Search {
  keyWords?: string
  queryFieldsFilter?: QueryFieldsFilter
}

/** New records push a card on while its page stands open. */
const MOST_NEW = 50

/** A reload brings all the pages seen at once. */
const MOST_IN_ADDRESS = 40

/** The paged cards of a form's view, each with its custom buttons. */
export function useCardList(
  pager: Readonly<Ref<PagerHandle<RecordCard> | null>>,
  listing: Ref<Listing | undefined>,
) {
  const { $ajax } = useApp()
  const cards = shallowRef<RecordCard[]>([])
  let titleKey = ''
  const inForce = shallowRef<Search>({})

  function fetchButtons(formId: Id, asked: RecordCard[]) {
    const recordIds = asked.map(({ recordId }) => recordId).join(',')
    // What is held can be used meanwhile.
    const loading = asked.some(({ buttons }) => !buttons)
    $ajax('/api/form/:formId/record/custom-button', { formId, recordIds }, { loading }).done(({ data }) => {
      if (data) for (const [at, card] of asked.entries()) card.buttons = data[at]
    })
  }

  function take(set: RecordSet, shown: Listing) {
    titleKey = set.titleKey ?? ''
    const batch = toCards(set, shown).map((card) => {
      const before = cards.value.find(({ recordId }) => recordId === card.recordId)
      return shallowReactive({ ...card, buttons: before?.buttons })
    })
    for (let at = 0; at < batch.length; at += MOST_IN_ADDRESS)
      fetchButtons(shown.formId, batch.slice(at, at + MOST_IN_ADDRESS))
    return batch
  }

  function paramsOf({ formId, view }: Listing) {
    const { keyWords = '', queryFieldsFilter } = inForce.value
    return { formId, viewId: view.id, keyWords, keyWordFields: [titleKey], queryFieldsFilter }
  }

  /** Returns what tells whether a record still is as its card shows it at this moment. */
  function shownCheck({ recordId, mark }: RecordCard) {
    const shown = listing.value
    const num = cards.value.findIndex((card) => card.recordId === recordId) + MOST_NEW
    const params = shown && { ...paramsOf(shown), page: 1, num }
    return async () => {
      if (!params) return true
      const { data } = await $ajax('/api/form/record/list', params, POST_JSON).promise()
      return toCards(data ?? {}, shown).some((card) => card.recordId === recordId && card.mark === mark)
    }
  }

  function ask(page?: number) {
    const shown = listing.value
    if (!shown) return pager.value?.empty()
    pager.value?.init({
      url: '/api/form/record/list',
      type: 'post',
      isJson: true,
      noAlert: true,
      n: page,
      parm: paramsOf(shown),
      own: { key: ({ recordId }) => recordId },
      fn: (set) => take(set, shown),
    })
  }

  usePage({ onReachBottom: () => void pager.value?.next() })

  return {
    cards,
    isFiltered: computed(() => !!inForce.value.queryFieldsFilter),
    shownCheck,
    /** Begins afresh, at the first page. */
    load(search: Search = {}) {
      inForce.value = search
      cards.value = []
      ask(1)
    },
    /** Renews all the pages seen in one request, as they were searched. */
    reload: () => ask(),
  }
}
