import { serverNow } from '@/common/clock'
import type { Services } from '@/common/services'
import { platform } from '@/platform'

const HOUR_MS = 3_600_000

/** When members are reminded to synchronise their data. A certification does it too. */
export function createSyncReminder({ store, CONFIG }: Services) {
  const getKey = () => `${CONFIG.header_platform}_${store.userInfo?.info.user_id}_memberAuth`

  return {
    isDue(): boolean {
      if (!store.userInfo || !store.mine.memberAuth?.cycle) return false
      return (platform.storage.get<number>(getKey()) ?? 0) <= serverNow()
    },
    /** Until the tenant's next cycle. */
    postpone() {
      const { cycle = 0 } = store.mine.memberAuth ?? {}
      platform.storage.set(getKey(), serverNow() + cycle * HOUR_MS)
    },
  }
}
