import { platform } from '@/platform'
import type { Failure } from '../api'
import type { Services } from '../services'
import type { RootActions } from './types'

export const LOGIN_PAGE = 'pages/login/index'

/** The login page in place of the page on top, to which it then leads back. One that is open leads where it did. */
export function loginInPlace(): string {
  const [below, page] = [platform.pages.entries.at(-2), platform.pages.current()]
  const isOpen = page?.route === LOGIN_PAGE
  const asked = (isOpen && page.query.reback) || encodeURIComponent((isOpen ? below : page)?.url ?? '')
  return `/${LOGIN_PAGE}${asked && `?reback=${asked}`}`
}

/** Returns a check whether the login is still the one held now. An answer asked for by another isn't kept. */
export function watchLogin({ token }: Services): () => boolean {
  const held = token.token
  return () => token.token === held
}

/** Whether a call failed because no login is held or the held one has lapsed. */
export function isLoginMissing({ CONFIG }: Services, failure?: Failure): boolean {
  const code = Number(failure?.code)
  return code === -23 || (CONFIG.isWxwork && code === -33)
}

/** Opens it over the page on top, also right after a tap, when `goPage` follows no link. */
export function openLoginPage({ CONFIG, store }: Services) {
  store.setLoginStatus(1)
  if (platform.pages.current()?.route === LOGIN_PAGE) return
  // The first page of the live-only build shows nothing without a login. What lies above it is kept.
  const replaces = CONFIG.isDvBo && platform.pages.entries.length < 2
  if (replaces) platform.pages.redirectTo(loginInPlace())
  else platform.pages.navigateTo(`/${LOGIN_PAGE}`)
}

export function createLogin(services: Services): Pick<RootActions, 'getToken' | 'getQwLoginState'> {
  async function getToken(force?: boolean): Promise<string> {
    const { store, token } = services
    if (force) {
      store.wxcode = null
      token.remove()
    }
    if (token.token) return token.token
    if (store.loginStatus === 0) openLoginPage(services)
    else if (store.loginStatus === 2 && force) store.setLoginStatus(0)
    return Promise.reject()
  }

  return {
    getToken,
    async getQwLoginState() {
      await getToken()
    },
  }
}
