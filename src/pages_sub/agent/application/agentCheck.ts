import { useApp } from '@/common/services'
import { isLoginMissing } from '@/common/store/login'
import type { LoadTurn } from '@/components/page/load'

/** What the pages of an agent need before they load anything of their own. */
export function useAgentCheck({ logsOut = false } = {}) {
  const services = useApp()
  const { store, token, warehouse } = services

  return async ({ wait }: LoadTurn) => {
    await wait(store.getHomeConfig())
    await wait(store.getProfile()).catch((failure) => {
      if (logsOut && (!token.token || isLoginMissing(services, failure))) token.logout({ isForced: true })
      throw failure
    })
    await wait(warehouse.getAgent())
  }
}
