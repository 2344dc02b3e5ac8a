/*
 * Keeps a set of loading layers and derives from it what is shown. Showing adds a layer tied to
 * the page current at that moment, and hiding takes that same object back. A flag holds while at
 * least one wanted layer asks for it.
 */
import { defineStore, type Pinia } from 'pinia'
import { computed, shallowReactive } from 'vue'
import { platform } from '@/platform'
import type { PageEntry } from '@/platform/pages'
import type { LoadingLayer, LoadingStore } from './types'

/** A layer whose page has closed would lock the page that is on top by then. */
const isWanted = ({ page }: { page?: PageEntry }) => !page || platform.pages.entries.includes(page)

export function createLoadingStore(pinia: Pinia): LoadingStore {
  return defineStore('loading', () => {
    const given = shallowReactive(new Set<LoadingLayer & { page?: PageEntry }>())
    const layers = computed(() => [...given].filter(isWanted))

    // The newest layer with a non-empty title gives the text: after 'A' and then an untitled
    // layer, 'A' still shows.
    return {
      visible: computed(() => layers.value.length > 0),
      title: computed(() => layers.value.findLast(({ title }) => title)?.title ?? ''),
      mask: computed(() => layers.value.some(({ mask }) => mask)),
      holdsBack: computed(() => layers.value.some(({ holdsBack }) => holdsBack)),
      show({ title, mask, holdsBack }: LoadingLayer = {}) {
        // A new object per call, as the set goes by identity: two callers passing the same options
        // still get separate layers.
        const layer = { title, mask, holdsBack, page: platform.pages.current() }
        given.add(layer)
        return layer
      },
      hide: (layer: LoadingLayer) => void given.delete(layer),
    }
  })(pinia)
}
