import { type MaybeRefOrGetter, onScopeDispose, readonly, ref, toValue, watch } from 'vue'
import { serverNow } from '@/common/clock'

const BEAT = 500

/** All count-downs share one timer, so that a list of them is drawn once a beat. */
const running = new Set<() => void>()
let timer: ReturnType<typeof setInterval> | undefined

function join(look: () => void) {
  running.add(look)
  timer ??= setInterval(() => {
    for (const each of [...running]) if (running.has(each)) each()
  }, BEAT)
}

function leave(look: () => void) {
  running.delete(look)
  if (running.size) return
  clearInterval(timer)
  timer = undefined
}

export interface CountdownOptions {
  /** The deadline, in milliseconds as `serverNow` gives them. It is followed when it changes. */
  until?: MaybeRefOrGetter<number | undefined>
  /** Time has run out. Not called for a deadline that had passed already: a reload would never end. */
  onEnd?(): void
}

/** Counts whole seconds down by the clock, until its component goes. */
export function useCountdown({ until, onEnd }: CountdownOptions = {}) {
  const left = ref<number>()
  let deadline = 0
  /** The deadline by the phone's clock while that is wrong. */
  let end = 0
  /** In milliseconds, when it was last looked at. */
  let rest = 0
  let isGone = false

  function look() {
    const now = serverNow()
    // Once the phone's clock was put back, the count goes on from where it was, until the server tells the time anew.
    end = deadline - now <= rest ? deadline : Math.min(end, now + rest)
    const time = end - now
    if (time > 0) {
      rest = time
      left.value = Math.floor(time / 1000)
    } else {
      stop()
      onEnd?.()
    }
  }

  function stop() {
    leave(look)
    left.value = undefined
  }

  function runTo(given = 0) {
    stop()
    const time = given - serverNow()
    if (isGone || !(time > 0)) return
    deadline = end = given
    rest = time
    left.value = Math.floor(time / 1000)
    join(look)
  }

  if (until !== undefined) watch(() => toValue(until), runTo, { immediate: true })
  onScopeDispose(() => {
    isGone = true
    leave(look)
  })

  return {
    /** The whole seconds left; nothing at rest. `METHOD.getTimeByNum` splits them. */
    left: readonly(left),
    /** Counts from this number. Each is shown for a second, the 0 too. */
    start: (from: number) => runTo(serverNow() + from * 1000 + 999),
    stop,
  }
}
