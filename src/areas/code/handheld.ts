import { watch } from 'vue'
import { platform } from '@/platform'
import { useInSight } from '@/platform/pages'

declare module '@/platform/events' {
  interface AppEvents {
    getScanUrl: [text: string]
  }
}

/**
 * Hears the scanner of a handheld device while the page is the one shown. Without `hear` the scans are
 * swallowed, so that their Enter presses no button. While the page doesn't want them, they are typed as by a keyboard.
 */
export function useHandheld(hear: (text: string) => void = () => {}, isWanted = () => true) {
  const { scanner, events } = platform
  const isInSight = useInSight()
  watch(
    () => isInSight.value && isWanted(),
    (isHeard, _, onEnd) => {
      if (!isHeard) return
      onEnd(scanner.onHardwareScan((text) => events.emit('getScanUrl', text)))
      onEnd(events.on('getScanUrl', hear))
    },
    { immediate: true },
  )
}

/** Gives each code its turn: the scanner may read one while an earlier one is being looked up. */
export function inTurn(isBusy: () => boolean, take: (text: string) => unknown) {
  const waiting: string[] = []
  function takeNext() {
    const [text] = waiting
    if (text === undefined || isBusy()) return
    waiting.shift()
    take(text)
  }
  watch(isBusy, takeNext)
  return (text: string) => {
    waiting.push(text)
    takeNext()
  }
}
