import { useChatMode } from '@/areas/customer/chatMode'
import type { Failure } from '@/common/api'
import { useApp } from '@/common/services'

export const GET = { canNoToken: true, noAlert: true } as const
export const POST = { ...GET, type: 'post', isJson: true } as const

/** Gives the handler of every failed request of the library. */
export function useFailureHandler(reload: () => unknown) {
  const { store, token } = useApp()
  const { isChat, tellFailure } = useChatMode()
  return (failure?: Failure) => {
    if (Number(failure?.code) !== -33) return tellFailure(failure)
    token.remove()
    if (isChat) store.getQwLoginState({ name: 'agent', errorType: true }).then(reload, () => {})
  }
}
