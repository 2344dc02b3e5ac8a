import type { Id } from '@/common/api'
import { pageAddress } from '@/common/method/url'
import type { Services } from '@/common/services'

/** Opens a lesson in the app, or at its own address. That counts as read, whatever the server says to it. */
export async function openLesson({ $ajax, goPage }: Services, id: Id, url?: string) {
  if (!url) return goPage(pageAddress('/pages_sub/dynamics/article_detail', { id }))
  await $ajax('/api/moment/college/read', { moment_id: id }, { type: 'post', isJson: true, noAlert: true })
    .promise()
    .catch(() => {})
  return goPage(url)
}
