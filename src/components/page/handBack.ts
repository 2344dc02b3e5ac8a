import { onMounted } from 'vue'
import { platform } from '@/platform'
import type { AppEvents, EventHandler } from '@/platform/events'
import { type PageEntry, useHostPage } from '@/platform/pages'
import { useEvents } from '../time/events'

const keyOf = (name: keyof AppEvents, { id }: PageEntry) => `handed_${name}_${id}`

/**
 * Gives what was chosen here to the page below: by the event, or, while the phone has dropped that page, by the
 * window's storage.
 */
export function handBack<Name extends keyof AppEvents>(name: Name, ...values: AppEvents[Name]) {
  const below = platform.pages.entries.at(-2)
  if (below && !below.state.awake) platform.windowStorage.set(keyOf(name, below), values)
  else platform.events.emit(name, ...(values as never))
}

/**
 * Hears what the page above hands back, also what was chosen while this one wasn't there. Where several parts of a
 * page listen, `isMine` tells theirs apart.
 */
export function useHandedBack<Name extends keyof AppEvents>(
  name: Name,
  take: EventHandler<AppEvents, Name>,
  isMine: (...values: AppEvents[Name]) => boolean = () => true,
) {
  const page = useHostPage()
  useEvents().on(name, ((...values: AppEvents[Name]) => {
    // Another open page may listen to the same choice.
    if (page === platform.pages.entries.at(-2) && isMine(...values)) take(...(values as never))
  }) as never)
  onMounted(() => {
    const values = platform.windowStorage.get<AppEvents[Name]>(keyOf(name, page))
    if (!values || !isMine(...values)) return
    platform.windowStorage.remove(keyOf(name, page))
    take(...(values as never))
  })
}
