import { type Ref, ref, watchEffect } from 'vue'

/** Whether a small menu or bubble is open. A tap or a drag outside `root` closes it, and so does Escape. */
export function useOpenUntilOutside(root: Readonly<Ref<Element | null>>) {
  const isOpen = ref(false)

  function close(event: Event) {
    const isMeant = 'key' in event ? event.key === 'Escape' : !root.value?.contains(event.target as Node)
    if (isMeant) isOpen.value = false
  }

  watchEffect((onCleanup) => {
    if (!isOpen.value) return
    for (const gesture of ['click', 'touchmove', 'keydown']) {
      document.addEventListener(gesture, close, { capture: true, passive: true })
      onCleanup(() => document.removeEventListener(gesture, close, true))
    }
  })

  return isOpen
}
