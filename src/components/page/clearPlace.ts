import { onMounted, onUnmounted, type Ref, ref } from 'vue'
import { sum } from '@/common/method/number'
import { useTimer } from '@/components/time/timers'
import { useHostPage } from '@/platform/pages'

interface Span {
  top: number
  bottom: number
}

const REST_MS = 200
const MOST = 220
const GAP = 2

/** How far a thing has to rise to lie on none of the others, or on as little of them as it can. */
export function riseOver({ top, bottom }: Span, others: Span[], most = MOST): number {
  const covered = (rise: number) =>
    sum(others, (other) =>
      Math.max(0, Math.min(bottom - rise, other.bottom) - Math.max(top - rise, other.top)),
    )
  return others
    .map((other) => Math.ceil(bottom - other.top + GAP))
    .filter((rise) => rise > 0 && rise <= most)
    .sort((one, next) => one - next)
    .reduce((best, rise) => (covered(rise) < covered(best) ? rise : best), 0)
}

/** Whether it is scrolled by more than a screenful, or lies in something that is. */
const isFarDown = (scrolled: Element, page: HTMLElement): boolean =>
  scrolled.scrollTop > scrolled.clientHeight ||
  (scrolled !== page && !!scrolled.parentElement && isFarDown(scrolled.parentElement, page))

/**
 * For what floats at the right edge: it makes way while the page, or a list in it, is scrolled, and then
 * finds a place where it covers no button of a row.
 */
export function useClearPlace(corner: Readonly<Ref<HTMLElement | null>>) {
  const page = useHostPage()
  const rest = useTimer()
  const isAway = ref(false)
  /** The page is scrolled by more than a screenful. */
  const isFar = ref(false)
  const rise = ref(0)

  function settle() {
    isAway.value = false
    const [own, scroller] = [corner.value, page.scroller]
    if (!own || !scroller) return
    const frame = scroller.getBoundingClientRect()
    const { top, bottom } = own.getBoundingClientRect()
    const edge = frame.right - 2 * own.offsetWidth
    const buttons = [...scroller.querySelectorAll('button')]
      .filter((button) => !own.contains(button))
      .map((button) => button.getBoundingClientRect())
      // A wide one can be tapped beside the corner.
      .filter(({ right, width }) => width && width < frame.width / 3 && right > edge)
    rise.value = riseOver({ top: top + rise.value, bottom: bottom + rise.value }, buttons)
  }

  function onScroll({ target }: Event) {
    if (!(target instanceof Element) || !page.scroller?.contains(target)) return
    isAway.value = true
    isFar.value = isFarDown(target, page.scroller)
    rest.start(settle, REST_MS)
  }

  const growing = new ResizeObserver(() => rest.start(settle, REST_MS))
  onMounted(() => {
    document.addEventListener('scroll', onScroll, { capture: true, passive: true })
    for (const part of page.scroller?.children ?? []) growing.observe(part)
  })
  onUnmounted(() => {
    document.removeEventListener('scroll', onScroll, true)
    growing.disconnect()
  })

  return { isAway, isFar, rise }
}
