import { defineStore, type Pinia } from 'pinia'
import { ref } from 'vue'
import { platform } from '@/platform'
import { LOGGED_OUT } from '@/platform/storage'
import { loginKey, TOKEN } from '../ajax/request'
import type { Services } from '../services'
import type { Launch } from './launch'
import { LOGIN_PAGE, loginInPlace } from './login'
import type { Person } from './person'
import type { TokenStore } from './types'

export function createTokenStore(
  services: Services,
  pinia: Pinia,
  { person, launch }: { person: Person; launch: Launch },
): TokenStore {
  const key = loginKey(services.CONFIG.header_platform)

  return defineStore('token', () => {
    const token = ref(platform.credentials.get(key))
    const openid = ref<string | null>(null)
    const unionid = ref<string | null>(null)
    const isDv = ref<number | string | null>(null)
    const lapsedDv = ref<number | string | null>(null)

    function set(given: string) {
      platform.credentials.set(key, given)
      token.value = given
    }

    function drop() {
      token.value = null
      lapsedDv.value = isDv.value ?? lapsedDv.value
      isDv.value = null
    }

    /** Another company, whose link was followed, may refuse a login that the build's own still takes. */
    function remove() {
      const { header } = services.store.queryVal ?? {}
      if (!header || header === services.CONFIG.header_platform) {
        platform.credentials.remove(key)
        // A visitor who is led to the login has none that could lapse, and keeps the link that they came by.
        if (token.value) person.lapse()
      }
      drop()
    }

    /**
     * Ends the login here at once and lets the server know with the token that it ends. Waiting for the
     * server would end the login that the user may have begun meanwhile. The open pages go as well: they
     * still show what was the user's.
     */
    function logout({ isSamePerson = false, isForced = false } = {}) {
      // A login page that is open already keeps its own way back.
      if (isForced && platform.pages.current()?.route === LOGIN_PAGE) return
      const ended = token.value
      openid.value = null
      unionid.value = null
      drop()
      lapsedDv.value = null
      if (ended) {
        platform.credentials.remove(key)
        const header = { [TOKEN]: ended }
        void services.$ajax('/api/user/logout', {}, { type: 'post', noAlert: true, noToken: true, header })
        // What the user did is still told as theirs.
        services.$report('post')
      }
      if (!isForced) platform.storage.set(LOGGED_OUT, true)
      // Without a login to end, the link is that of somebody who is about to log in.
      // The profile, which goes after this, names the company that is left.
      if (ended && !isSamePerson) launch.end()
      person.leave()
      platform.pages.reLaunch(isForced || isSamePerson ? loginInPlace() : `/${LOGIN_PAGE}`)
      if (!services.CONFIG.isDvBo) return
      services.store.shop = null
      services.store.getHomeConfig({}).catch(() => {})
    }

    return {
      token,
      openid,
      unionid,
      isDv,
      lapsedDv,
      set,
      remove,
      setDv(login: { token: string; companyId: number | string }) {
        set(login.token)
        isDv.value = login.companyId
        lapsedDv.value = null
      },
      setOpenid(given: string | null) {
        openid.value = given
      },
      setUnionid(given: string | null) {
        unionid.value = given
      },
      logout,
    }
  })(pinia)
}
