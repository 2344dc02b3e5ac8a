import { useApp } from '@/common/services'

/** For whoever has been approved: the home page shows the money that may have come with it. */
export function useWayHome() {
  const { goPage, store } = useApp()

  return () => {
    store.getProfile(true).catch(() => {})
    goPage('/pages/index')
  }
}
