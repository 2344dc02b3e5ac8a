import { defineStore, type Pinia } from 'pinia'
import { computed, ref } from 'vue'
import type { LoadingStore } from './types'

/** Longer than any single request lasts. */
const LONGEST_MS = 70_000

export function createLoadingStore(pinia: Pinia): LoadingStore {
  return defineStore('loading', () => {
    const shown = ref<{ title?: string; mask?: boolean }[]>([])
    let release: ReturnType<typeof setTimeout> | undefined

    return {
      visible: computed(() => shown.value.length > 0),
      title: computed(() => shown.value.findLast(({ title }) => title)?.title ?? ''),
      mask: computed(() => shown.value.some(({ mask }) => mask)),
      show({ title, mask }: { title?: string; mask?: boolean } = {}) {
        shown.value.push({ title, mask })
        clearTimeout(release)
        release = setTimeout(() => {
          shown.value = []
        }, LONGEST_MS)
      },
      hide() {
        shown.value.pop()
        if (!shown.value.length) clearTimeout(release)
      },
    }
  })(pinia)
}
