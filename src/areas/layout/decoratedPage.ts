import { QUIET_PUBLIC } from '@/common/ajax/options'
import type { Services } from '@/common/services'
import { watchLogin } from '@/common/store/login'
import { watchTenant } from '@/common/store/tenant'

/** An answer that nobody has taken by then may be outdated. */
const FRESH_MS = 5000

const ask = ({ $ajax, store }: Services, pageId: string) => {
  const templateId = store.queryVal?.templateId || undefined
  return $ajax('/api/app/config/page', { pageId, templateId }, QUIET_PUBLIC)
}

interface Asked {
  pageId: string
  isCurrent(): boolean
  request: ReturnType<typeof ask>
}

const ahead = new WeakMap<Services, Asked>()

/**
 * Asks what a decorated page consists of while the shop is still on its way. Where the server remembers in which shop
 * a user is, that comes first.
 */
export function askAhead(services: Services, pageId: string) {
  const { companyType, mine } = services.store
  if (companyType === 'agent' || mine.agent?.mutipleShop) return
  const askedAt = Date.now()
  const checks = [watchTenant(services), watchLogin(services), () => Date.now() - askedAt < FRESH_MS]
  const isCurrent = () => checks.every((check) => check())
  ahead.set(services, { pageId, isCurrent, request: ask(services, pageId) })
}

/** What a decorated page consists of. */
export function getConfiguration(services: Services, pageId: string) {
  const asked = ahead.get(services)
  ahead.delete(services)
  return asked?.pageId === pageId && asked.isCurrent() ? asked.request : ask(services, pageId)
}
