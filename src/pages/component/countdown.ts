import { onUnmounted, ref } from 'vue'
import { type CountDown, exCountDownTime } from '@/common/method'

/** A count-down that ends with its page. `left` holds the whole seconds left, and nothing at rest. */
export function useCountdown() {
  const left = ref<number>()
  let running: CountDown | undefined

  function stop() {
    running?.stop(true)
    left.value = undefined
  }

  function start(seconds: number) {
    stop()
    running = exCountDownTime({
      time: seconds,
      runFn: (now) => {
        left.value = now
      },
      callback: stop,
    })
  }

  onUnmounted(stop)
  return { left, start, stop }
}
