import { type Component, nextTick, onMounted, type Ref, shallowRef } from 'vue'
import { useTimer } from '@/components/time/timers'
import { platform } from '@/platform'
import { askOnce } from '@/platform/code'

/** By then the page has usually loaded, and its user reads. */
const REST_MS = 2000

/**
 * A dialog whose code comes when a tap asks for it, or after the page if it `isLikely` to be asked for. The page draws
 * `view` once there is one, and refers to it by `drawn`.
 */
export function useLateDialog<Dialog>(
  load: () => Promise<{ default: Component }>,
  drawn: Readonly<Ref<Dialog | null>>,
  { isLikely = false } = {},
) {
  const view = shallowRef<Component>()
  const timer = useTimer()
  if (isLikely && !platform.device.isFrugal())
    onMounted(() => timer.start(() => void load().catch(() => {}), REST_MS))

  return {
    view,
    /** Nothing when the code doesn't come, which the user has been told, or when the page has gone. */
    async getDialog(): Promise<Dialog | null> {
      view.value ??= (await askOnce(load))?.default
      await nextTick()
      return drawn.value
    },
  }
}
