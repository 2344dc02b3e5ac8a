import type { RequestDeferred } from '@/common/ajax/types'
import type { Failure, Id } from '@/common/api'
import { useApp } from '@/common/services'
import type { LoadTurn } from '@/components/page/load'
import { platform } from '@/platform'

const LAPSED_CHAT_LOGIN = -33

/** What differs for a customer's requests when the app runs inside the enterprise chat. */
export function useChatMode() {
  const { CONFIG, store, token } = useApp()
  const isChat = CONFIG.isWxwork

  /** Logs in again if that is what the failure asks for, and tells whether it was. */
  function renewLogin(failure?: Failure): boolean {
    if (Number(failure?.code) !== LAPSED_CHAT_LOGIN) return false
    token.remove()
    store.getQwLoginState({ name: 'agent', errorType: true }).catch(() => {})
    return true
  }

  /** For a request that was sent with `noAlert`. */
  function tellFailure(failure?: Failure) {
    if (!renewLogin(failure) && failure?.msg) platform.feedback.toast(failure.msg)
  }

  return {
    isChat,
    /** Ends the path. */
    suffix: isChat ? ('_external' as const) : ('' as const),
    canNoToken: isChat,
    /** Joins the parameters of what is written for a customer. */
    contact: (external_user_id?: Id) => (isChat ? { external_user_id } : {}),
    renewLogin,
    tellFailure,
    /** Makes such a request a load's source. One that a newer load has aborted is not told. */
    telling:
      <Data>(send: () => RequestDeferred<Data>) =>
      async ({ wait }: LoadTurn) => {
        try {
          return (await wait(send())).data
        } catch (failure) {
          tellFailure(failure as Failure)
          throw failure
        }
      },
  }
}
