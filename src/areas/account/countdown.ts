import { onUnmounted, ref } from 'vue'

/** Counts whole seconds down by the clock, until its page closes. Each is shown for a second, the 0 too. */
export function useCountdown() {
  /** Nothing at rest. */
  const left = ref<number>()
  let timer: ReturnType<typeof setInterval> | undefined

  function stop() {
    clearInterval(timer)
    left.value = undefined
  }

  function start(seconds: number) {
    stop()
    left.value = seconds
    const end = Date.now() + seconds * 1000
    timer = setInterval(() => {
      const now = Math.round((end - Date.now()) / 1000)
      if (now < 0) stop()
      else left.value = now
    }, 1000)
  }

  onUnmounted(stop)
  return { left, start, stop }
}
