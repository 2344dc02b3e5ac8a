import { type Ref, ref, watchEffect } from 'vue'

/** Whether a small menu or bubble is open. A tap or a drag outside `root` closes it. */
export function useOpenUntilOutside(root: Readonly<Ref<Element | null>>) {
  const isOpen = ref(false)

  function closeFromOutside({ target }: Event) {
    if (!root.value?.contains(target as Node)) isOpen.value = false
  }

  watchEffect((onCleanup) => {
    if (!isOpen.value) return
    for (const gesture of ['click', 'touchmove']) {
      document.addEventListener(gesture, closeFromOutside, { capture: true, passive: true })
      onCleanup(() => document.removeEventListener(gesture, closeFromOutside, true))
    }
  })

  return isOpen
}
