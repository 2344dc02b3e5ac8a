import type { Services } from '../services'
import { Refusal } from './answer'

/** The server has refused what the login before has asked: with a code, or it might have been done. */
const OVERTAKEN = { code: 409, msg: '登录状态已变化，请重新操作' }

export const loginNeeded = () => new Refusal({ code: -23, msg: '请先登录' }, true)

/** Hands out the login token. All who ask while one fetch is pending share it. */
export function createTokens(services: Services) {
  let fetching: Promise<string> | undefined

  function fetchToken(force: boolean): Promise<string> {
    if (!fetching) {
      fetching = services.store.getToken(force)
      const empty = () => {
        fetching = undefined
      }
      fetching.then(empty, empty)
    }
    return fetching.catch((reason) => {
      throw reason ? new Refusal(reason, true) : loginNeeded()
    })
  }

  return {
    getToken: () => fetchToken(false),
    /**
     * After the server refused `token`. Keeps the login that replaced it in the meantime; as that may be
     * another user's, only a request that reads gets it.
     */
    renewToken(token: string | undefined, onlyReads: boolean): Promise<string> {
      const held = services.token.token
      if (!held || held === token) return fetchToken(true)
      return onlyReads ? fetchToken(false) : Promise.reject(new Refusal(OVERTAKEN))
    },
  }
}
