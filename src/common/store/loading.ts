import { defineStore, type Pinia } from 'pinia'
import { computed, shallowReactive } from 'vue'
import type { LoadingLayer, LoadingStore } from './types'

export function createLoadingStore(pinia: Pinia): LoadingStore {
  return defineStore('loading', () => {
    const layers = shallowReactive(new Set<LoadingLayer>())

    return {
      visible: computed(() => layers.size > 0),
      title: computed(() => [...layers].findLast(({ title }) => title)?.title ?? ''),
      mask: computed(() => [...layers].some(({ mask }) => mask)),
      holdsBack: computed(() => [...layers].some(({ holdsBack }) => holdsBack)),
      show({ title, mask, holdsBack }: LoadingLayer = {}) {
        const layer = { title, mask, holdsBack }
        layers.add(layer)
        return layer
      },
      hide: (layer: LoadingLayer) => void layers.delete(layer),
    }
  })(pinia)
}
