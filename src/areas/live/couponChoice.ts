import type { Id } from '@/common/api'
import { useApp } from '@/common/services'
import { useEvents } from '@/components/time/events'
import { platform } from '@/platform'
import { idsText } from './links'

declare module '@/platform/events' {
  interface AppEvents {
    chooseLiveCoupon: [couponIds: string[]]
  }
}

/** Gives the way to the coupon chooser, where `ids` come up ticked. Only the last one who went there hears it. */
export function useCouponChoice(onChosen: (couponIds: string[]) => void) {
  const { goPage } = useApp()
  const events = useEvents()
  return (ids: Id[]) => {
    platform.events.off('chooseLiveCoupon')
    events.once('chooseLiveCoupon', onChosen)
    goPage(`/pages_sub/live/choose_coupon?ids=${idsText(ids)}`)
  }
}
