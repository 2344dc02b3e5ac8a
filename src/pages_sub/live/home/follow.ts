import { POST_JSON } from '@/common/ajax/options'
import type { LivePreview } from '@/common/api/live/records'
import { isSameId } from '@/common/method/record'
import type { Services } from '@/common/services'

/** Follows a preview's anchor, or ends that, and marks all their previews that are shown by then. */
export async function toggleFollow({ $ajax }: Services, item: LivePreview, shown: () => LivePreview[]) {
  const { userId = '' } = item
  const action = item.isSubscribe ? 0 : 1
  await $ajax('/api/live/subscribe', { userId, action }, POST_JSON).promise()
  for (const preview of [item, ...shown()])
    if (isSameId(preview.userId, userId)) preview.isSubscribe = !!action
}
