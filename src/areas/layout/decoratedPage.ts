import { QUIET_PUBLIC } from '@/common/ajax/options'
import type { Services } from '@/common/services'
import { hasStores } from '@/common/workplace'

/** What a decorated page consists of. */
export function getConfiguration({ $ajax, store }: Services, pageId: string, isAhead = false) {
  const templateId = store.queryVal?.templateId || undefined
  return $ajax('/api/app/config/page', { pageId, templateId }, { ...QUIET_PUBLIC, isAhead })
}

/** Asks for it while the shop is still on its way. Where the server remembers in which shop a user is, that comes first. */
export function askAhead(services: Services, pageId: string) {
  if (!hasStores(services.store)) getConfiguration(services, pageId, true)
}
