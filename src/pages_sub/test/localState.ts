import type { Services } from '@/common/services'
import { platform } from '@/platform'

const LINE = 'test_url_index'

/** The chosen test line, as the text of its index. */
export const chosenLine = () => String(platform.phoneStorage.get(LINE) || '0')

/** Nothing that came from one server is kept for another. */
function resetSession({ store, token }: Services) {
  store.getHomeConfig({}).catch(() => {})
  token.remove()
  store.forgetUser()
  store.setVal({ key: 'shop', val: null })
}

export function switchLine(services: Services, index: string) {
  if (index === '0') platform.phoneStorage.remove(LINE)
  else platform.phoneStorage.set(LINE, index)
  resetSession(services)
}

export function wipeLocalState(services: Services) {
  const line = chosenLine()
  platform.phoneStorage.clear()
  switchLine(services, line)
}
