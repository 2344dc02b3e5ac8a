import { type Ref, ref, watch } from 'vue'

/** An element's height in pixels, as it changes. While it is hidden, the last one stays. */
export function useHeight(element: Readonly<Ref<HTMLElement | null>>): Readonly<Ref<number>> {
  const height = ref(0)
  watch(
    element,
    (measured, _, onGone) => {
      if (!measured) return
      const observer = new ResizeObserver(() => {
        height.value = measured.offsetHeight || height.value
      })
      observer.observe(measured)
      onGone(() => observer.disconnect())
    },
    { flush: 'post', immediate: true },
  )
  return height
}
