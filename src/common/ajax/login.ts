import type { Services } from '../services'
import { Refusal } from './answer'

export const loginNeeded = () => new Refusal({ code: -23, msg: '请先登录' }, true)

/** Hands out the login token. All who ask while one fetch is pending share it. */
export function createLogin(services: Services) {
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
    /** After the server refused `token`. Keeps the login that replaced it in the meantime. */
    renewToken(token: string | undefined) {
      const held = services.token.token
      return fetchToken(!held || held === token)
    },
  }
}
