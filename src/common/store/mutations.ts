/*
 * Builds the methods that change the root store. setVal writes straight to the refs in the given
 * state, while the others go through services.store, looked up when they are called. What must
 * outlast memory is also copied to platform storage on the way.
 */
import { platform } from '@/platform'
import { choiceKey } from '../market/units'
import type { Services } from '../services'
import type { Person } from './person'
import type { State } from './state'
import type { RootMutations, RootState } from './types'

/** In storage: what a checkout is opened with, until it has opened and keeps that itself. */
export const TO_SETTLE = 'toSettle'
export type ToSettle = Pick<RootState, 'nowList' | 'shareCode'>

/** State that survives a restart. */
const PERSISTED = ['hasDing', 'onGoshop', 'workplace']

export function createMutations(services: Services, state: State, person: Person): RootMutations {
  return {
    setVal({ key, val }) {
      // 'a' replaces the whole value of a, 'a/b' only its member b. Unknown names are ignored, and
      // so is a member when the value held is null or no object.
      const [name = '', member] = key.split('/')
      if (!Object.hasOwn(state, name)) return
      const held = state[name as keyof State] as { value: unknown }
      if (member === undefined) {
        held.value = val
        if (PERSISTED.includes(name)) platform.storage.set(name, val)
      } else if (held.value && typeof held.value === 'object' && member !== '__proto__') {
        Object.assign(held.value, { [member]: val })
      }
    },
    setUserInfoPhone(phone) {
      const info = services.store.userInfo?.info
      if (info) info.phone = phone
    },
    removeCartList(ids) {
      const { cartList, cartObj } = services.store
      // Compared as strings, so that 7 and '7' name the same line.
      const removed = new Set(ids.map(String))
      // Backwards, because splice shifts what follows: going forwards through ids 5, 7, 9,
      // removing 5 would move 7 to index 0 and skip it.
      for (let at = cartList.length - 1; at >= 0; at--) {
        const line = cartList[at]
        if (!line || !removed.has(String(line.id))) continue
        cartList.splice(at, 1)
        const specs = cartObj?.[line.goods_id]
        const key = choiceKey(line.spec?.spec_id, line.buy_unit)
        if (specs?.[key]) specs[key] = null
      }
    },
    setCartList(list) {
      services.store.cartList = list
    },
    setNowList(nowList) {
      const { store } = services
      store.nowList = nowList
      // Takes the share code held at this moment; one set later doesn't reach the stored copy.
      const toSettle: ToSettle = { nowList, shareCode: store.shareCode }
      platform.windowStorage.set(TO_SETTLE, toSettle)
    },
    changLogin(on) {
      services.store.hasLogin = on
    },
    setSession(session) {
      services.store.session = session
    },
    changUserInfo(profile) {
      // Called while the store still holds the former profile, so this must stay ahead of the
      // assignment below.
      if (profile) person.recognise(profile)
      services.store.userInfo = profile
      services.store.hasLogin = Boolean(profile)
    },
    forgetUser: person.leave,
    setLoginStatus(status) {
      services.store.loginStatus = status
    },
  }
}
