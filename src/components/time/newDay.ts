import { useApp } from '@/common/services'
import { usePage } from '@/platform/pages'

/** Asks again for what is named after a day, such as "今日", once the page is shown on another one. */
export function useNewDay(renew: () => unknown) {
  const { changes } = useApp()
  let mark = changes.mark()
  usePage({
    onShow() {
      if (mark >= changes.dayAt) return
      mark = changes.mark()
      renew()
    },
  })
}
