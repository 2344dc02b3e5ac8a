import { type Services, useApp } from '@/common/services'
import { platform } from '@/platform'
import { useHostPage, usePaneSelected } from '@/platform/pages'

/**
 * Follows a link once an answer has come, like `goPage`. Whoever has moved on to another page or tab meanwhile
 * stays there, and finds nothing changed by what `prepare` hands to the page.
 */
export function useGoOn() {
  const services = useApp()
  const page = useHostPage()
  const isSelected = usePaneSelected()
  return async (link: Parameters<Services['goPage']>[0], prepare?: () => void) => {
    if (platform.pages.current() !== page || !isSelected.value) return
    prepare?.()
    await services.goPage(link)
  }
}
