import { useApp } from '@/common/services'
import { platform } from '@/platform'
import { useHostPage } from '@/platform/pages'

/** Goes back from the page once its work is done, unless the user has left it meanwhile. */
export function useLeavePage() {
  const { goBack } = useApp()
  const page = useHostPage()
  return () => {
    if (platform.pages.current() === page) goBack()
  }
}
