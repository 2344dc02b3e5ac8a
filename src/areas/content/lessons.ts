import type { Id } from '@/common/api'
import { pageAddress } from '@/common/method/url'
import { useApp } from '@/common/services'
import { useGoOn } from '@/components/action/goOn'

/**
 * Opens a lesson in the app, whose page counts the reading, or at its own address once that is counted here.
 * It opens whatever the server says to that.
 */
export function useLessons() {
  const { $ajax } = useApp()
  const goOn = useGoOn()
  return async (id: Id, url?: string, onRead?: () => void) => {
    if (!url) {
      onRead?.()
      return goOn(pageAddress('/pages_sub/dynamics/article_detail', { id }))
    }
    // Reading needs no login.
    const manner = { type: 'post', isJson: true, canNoToken: true, noAlert: true } as const
    await $ajax('/api/moment/college/read', { moment_id: id }, manner)
      .promise()
      .then(onRead, () => {})
    return goOn(url)
  }
}
