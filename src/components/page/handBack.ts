import { onMounted } from 'vue'
import { platform } from '@/platform'
import type { AppEvents, EventHandler } from '@/platform/events'
import { type PageEntry, useHostPage } from '@/platform/pages'
import { useEvents } from '../time/events'

const keyOf = (name: keyof AppEvents, { id }: PageEntry) => `${name}_${id}`

/**
 * Gives what was chosen here to the page below: by the event, or, while the phone has dropped that page, by the
 * window's storage.
 */
export function handBack<Name extends keyof AppEvents>(name: Name, ...values: AppEvents[Name]) {
  const below = platform.pages.entries.at(-2)
  if (below && !below.state.awake) platform.windowStorage.set(keyOf(name, below), values)
  else platform.events.emit(name, ...(values as never))
}

/** What was chosen for this page while it wasn't there; once. */
export function takeHanded<Name extends keyof AppEvents>(
  name: Name,
  page: PageEntry,
): AppEvents[Name] | undefined {
  const values = platform.windowStorage.get<AppEvents[Name]>(keyOf(name, page))
  platform.windowStorage.remove(keyOf(name, page))
  return values
}

/** Hears what another page hands back, also what was chosen while this one wasn't there. */
export function useHandedBack<Name extends keyof AppEvents>(name: Name, take: EventHandler<AppEvents, Name>) {
  const page = useHostPage()
  useEvents().on(name, take)
  onMounted(() => {
    const values = takeHanded(name, page)
    if (values) take(...(values as never))
  })
}
