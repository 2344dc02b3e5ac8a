/*
 * Holds the options and the failure handling that requests of the library share. Code -33 drops
 * the token and, in a chat, logs in again before reloading; other failures are told to the user.
 */
import { useChatMode } from '@/areas/customer/chatMode'
import { POST_JSON_UNMASKED, QUIET_PUBLIC } from '@/common/ajax/options'
import type { Failure } from '@/common/api'
import { useApp } from '@/common/services'

export const QUIET_POST = { ...POST_JSON_UNMASKED, ...QUIET_PUBLIC }

/** Gives the handler of every failed request of the library. */
export function useFailureHandler(reload: () => unknown) {
  const { store, token } = useApp()
  const { isChat, tellFailure } = useChatMode()
  return (failure?: Failure) => {
    // A code sent as the text "-33" counts too, and a missing failure gives NaN and is told.
    if (Number(failure?.code) !== -33) return tellFailure(failure)
    token.remove()
    // If the new login fails, nothing is reloaded, so a refusal can't start a loop.
    if (isChat) store.getQwLoginState({ name: 'agent', errorType: true }).then(reload, () => {})
  }
}
