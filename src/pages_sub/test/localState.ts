import type { Services } from '@/common/services'
import { platform } from '@/platform'

const LINE = 'test_url_index'

/** The chosen test line, as the text of its index. */
export const chosenLine = () => String(platform.storage.get(LINE) || '0')

/** Nothing that came from one server is kept for another. */
function resetSession({ store, token, warehouse }: Services) {
  store.getHomeConfig({}).catch(() => {})
  for (const key of ['wxcode', 'session'] as const) store.setVal({ key, val: null })
  store.setCartList([])
  store.changUserInfo(null)
  store.setAddress(null)
  store.changLogin(false)
  warehouse.setAgent(null)
  token.remove()
  store.setVal({ key: 'shop', val: null })
}

export function switchLine(services: Services, index: string) {
  if (index === '0') platform.storage.remove(LINE)
  else platform.storage.set(LINE, index)
  resetSession(services)
}

export function wipeLocalState(services: Services) {
  const line = chosenLine()
  platform.storage.clear()
  switchLine(services, line)
}
