import { onScopeDispose, watch } from 'vue'
import type { Polling, PollingOptions } from '@/common/method/tasks'
import { useApp } from '@/common/services'
import { useInSight } from '@/platform/pages'

/** One timer, which ends with its component. Starting it again forgets what it was to do before. */
export function useTimer() {
  let timer: ReturnType<typeof setTimeout> | undefined
  let isGone = false
  const stop = () => clearTimeout(timer)
  onScopeDispose(() => {
    isGone = true
    stop()
  })

  return {
    start(then: () => void, ms: number) {
      stop()
      if (!isGone) timer = setTimeout(then, ms)
    },
    stop,
  }
}

/** Who has waited for a while doesn't mind another tenth, and a page may stay open for hours. */
const GROWTH = 1.1
const LONGEST_PAUSE_MS = 60_000

/**
 * Repeats a task while its component is in sight, and `when` holds. The pause begins when the task has
 * settled, so slow answers don't pile up. It grows, until the component comes in sight again; `steady`: somebody
 * stands there and waits.
 */
export function useRepeat(
  task: () => unknown,
  ms: number,
  when: () => boolean = () => true,
  { steady = false } = {},
) {
  const timer = useTimer()
  const inSight = useInSight()

  watch(
    () => inSight.value && when(),
    (isOn, _, onOff) => {
      if (!isOn) return
      let isOver = false
      let pause = ms
      async function repeat() {
        try {
          await task()
        } catch (reason) {
          if (reason instanceof Error) console.error(reason)
        }
        if (!steady) pause = Math.min(pause * GROWTH, LONGEST_PAUSE_MS)
        if (!isOver) timer.start(repeat, pause)
      }
      timer.start(repeat, pause)
      onOff(() => {
        isOver = true
        timer.stop()
      })
    },
    { immediate: true },
  )
}

/** `requestPolling` that ends with its component. It has no outcome then: nobody is told of a failure. */
export function usePolling() {
  const { METHOD } = useApp()
  const running = new Set<Polling<unknown>>()
  let isGone = false
  onScopeDispose(() => {
    isGone = true
    for (const polling of running) polling.clear()
  })

  return <T>(options: Omit<PollingOptions<T>, 'returnAll'>) =>
    new Promise<T>((resolve, reject) => {
      if (isGone) return
      const polling = METHOD.requestPolling({ ...options, returnAll: true })
      running.add(polling)
      polling.promise
        .then(
          (value) => isGone || resolve(value),
          (reason) => isGone || reject(reason),
        )
        .finally(() => running.delete(polling))
    })
}
