import { useApp } from '@/common/services'
import { usePage } from '@/platform/pages'

/** Loads the shop and the user that a page's share names. The page does without them. */
export function useSharer() {
  const { store } = useApp()
  usePage({
    onLoad({ shop_id, company_id }) {
      store.getShop({ shop_id, company_id }).catch(() => {})
      store.getProfile().catch(() => {})
    },
  })
}
