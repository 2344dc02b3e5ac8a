import { onScopeDispose } from 'vue'
import { platform } from '@/platform'
import type { AppEvents, EventBus } from '@/platform/events'

type Listening<Events> = Pick<EventBus<Events>, 'on' | 'once'>

/** Listens to the app's events, or to those of `store.emmit`, until the component goes. */
export function useEvents(): Listening<AppEvents>
export function useEvents<Events>(bus: Listening<Events>): Listening<Events>
export function useEvents<Events>(bus = platform.events as Listening<Events>): Listening<Events> {
  const ends = new Map<unknown, () => void>()
  let isGone = false
  onScopeDispose(() => {
    isGone = true
    for (const end of ends.values()) end()
  })

  function keep(end: () => void, place: unknown = end) {
    ends.get(place)?.()
    ends.set(place, end)
    if (isGone) end()
    return end
  }

  return {
    on: (name, handler) => keep(bus.on(name, handler)),
    // A chooser that was left without a choice leaves its listener behind: the next takes its place.
    once: (name, handler) => keep(bus.once(name, handler), name),
  }
}
