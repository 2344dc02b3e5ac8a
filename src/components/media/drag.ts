import { ref } from 'vue'

/** Up to here a finger is still tapping. */
const SLOP = 8

/** Dragging sideways, by finger or mouse. The element takes `listeners`, and "touch-action: pan-y". */
export function useDrag(dropped: (distance: number, milliseconds: number) => void) {
  /** In pixels to the right; nothing while nobody touches. */
  const distance = ref<number>()
  let start: PointerEvent | undefined
  let hasMoved = false

  function end() {
    start = undefined
    distance.value = undefined
  }

  const listeners = {
    pointerdown(event: PointerEvent) {
      if (!event.isPrimary || event.button) return
      start = event
      hasMoved = false
      distance.value = 0
    },
    pointermove(event: PointerEvent) {
      if (event.pointerId !== start?.pointerId) return
      const aside = event.clientX - start.clientX
      if (!hasMoved) {
        if (Math.abs(aside) < Math.max(SLOP, Math.abs(event.clientY - start.clientY))) return
        hasMoved = true
        // From here on, the click that ends a drag doesn't reach what was dragged.
        ;(event.currentTarget as Element).setPointerCapture(event.pointerId)
      }
      distance.value = aside
    },
    pointerup(event: PointerEvent) {
      if (event.pointerId !== start?.pointerId) return
      if (hasMoved) dropped(distance.value ?? 0, event.timeStamp - start.timeStamp)
      end()
    },
    pointercancel: end,
    pointerleave: () => hasMoved || end(),
    dragstart: (event: Event) => event.preventDefault(),
  }

  /** Listens to clicks on their way down. */
  function dropClick(event: MouseEvent) {
    if (hasMoved && event.detail) event.stopImmediatePropagation()
  }

  return { distance, listeners, dropClick }
}
