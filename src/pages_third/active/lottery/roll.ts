/*
 * Loads a list page by page into one reactive object, where a change of subject starts again from
 * page 1 and the end of the scroll asks for the next page after a pause.
 */
import { shallowReactive, watch } from 'vue'
import type { RequestDeferred } from '@/common/ajax/types'
import { useTimer } from '@/components/time/timers'

const ROWS = 15
const PAUSE_MS = 1000

/** A list that grows as it is scrolled. It begins anew whenever `subject` changes. */
export function useRoll<Row>(
  subject: () => unknown,
  request: (paging: { page: number; num: number }) => RequestDeferred<Row[] | null>,
) {
  const timer = useTimer()
  let latest: RequestDeferred<Row[] | null> | undefined
  let current = 0
  let pages = 0

  function load(page: number) {
    const asked = request({ page, num: ROWS })
    latest = asked
    asked.done((answer) => {
      // A newer request has been made since, perhaps for another subject, so this answer must not
      // touch the rows.
      if (latest !== asked) return
      roll.rows = [...(page > 1 ? roll.rows : []), ...(answer.data ?? [])]
      current = page
      pages = answer.page?.pages ?? 0
    })
  }

  const roll = shallowReactive({
    rows: [] as Row[],
    reachEnd: () => timer.start(() => current < pages && load(current + 1), PAUSE_MS),
  })
  // Loads at once, so it must stand after `roll`, which the answer writes to.
  watch(subject, () => load(1), { immediate: true })
  return roll
}
