import { type Services, useApp } from '@/common/services'
import { platform } from '@/platform'
import { useHostPage, usePaneSelected } from '@/platform/pages'

/**
 * Follows a link once an answer has come, like `goPage`. Whoever has moved on to another page or tab meanwhile
 * stays there.
 */
export function useGoOn(): Services['goPage'] {
  const services = useApp()
  const page = useHostPage()
  const isSelected = usePaneSelected()
  return async (link) => {
    if (platform.pages.current() === page && isSelected.value) await services.goPage(link)
  }
}
