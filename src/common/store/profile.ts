import { platform } from '@/platform'
import type { Failure } from '../api'
import type { UserProfile } from '../api/account'
import { getYuan } from '../filters/money'
import type { Services } from '../services'
import { isLoginMissing, watchLogin } from './login'
import { watchTenant } from './tenant'
import type { RootActions } from './types'

/** The profile as pages read it: with the account's yuan texts, and the unread count as a number. */
function complete(profile: UserProfile): UserProfile {
  const { account, stations } = profile
  return {
    ...profile,
    account: account && {
      ...account,
      _balance: getYuan(account.amt_balance),
      _available: getYuan(account.amt_available),
    },
    stations: { ...stations, un_read_total: Number(stations?.un_read_total) || 0 },
  }
}

/** The next login is offered the number that holds now: with an older one its user would be somebody new. */
function rememberPhone({ info: { phone } }: UserProfile) {
  if (phone && platform.phoneStorage.get('login_phone')) platform.phoneStorage.set('login_phone', phone)
}

/** Hands the profile out, unless its user is frozen: that user gets the notice. */
function admit(profile: UserProfile): Promise<UserProfile> {
  if (profile.info?.user_state !== 2) return Promise.resolve(profile)
  platform.pages.reLaunch('/pages_sub/login/frozen?type=freeze')
  return Promise.reject(profile)
}

type Loaders = Pick<RootActions, 'getProfile' | 'getUnReadMsg'>

export function createProfileLoaders(services: Services): Loaders {
  /** The login that the held profile came with. A new one may be another user's. */
  let askedWith: string | null | undefined

  async function askProfile(): Promise<UserProfile> {
    const { store, token, $ajax } = services
    const isSameLogin = watchLogin(services)
    const isSameTenant = watchTenant(services)
    const { data } = await $ajax('/api/user/profile').promise()
    // Another login has begun, or none is left: its own answer counts. Another company knows the user by its own.
    if (!isSameLogin() || !isSameTenant()) return askProfile()
    if (!data?.info || typeof data.info !== 'object') return Promise.reject({ msg: '请稍后重试' })
    const profile = complete(data)
    askedWith = token.token
    store.changUserInfo(profile)
    rememberPhone(profile)
    store.unReadMsg = profile.stations?.un_read_total ?? 0
    return store.userInfo ?? profile
  }

  /** Without a login there is no profile. After any other failure the user is still signed in. */
  function dropProfile(failure?: Failure): Promise<never> {
    const { store } = services
    if (isLoginMissing(services, failure)) {
      store.unReadMsg = 0
      store.changUserInfo(null)
    }
    return Promise.reject(failure)
  }

  let coming: Promise<UserProfile> | undefined

  /** The start and its first page ask side by side, and one answer does for both. A forced one has to be newer. */
  function askShared(force?: boolean): Promise<UserProfile> {
    if (coming && !force) return coming
    const asked = askProfile()
      .catch(dropProfile)
      .finally(() => {
        if (coming === asked) coming = undefined
      })
    coming = asked
    return asked
  }

  async function getProfile(force?: boolean): Promise<UserProfile> {
    const { store, token } = services
    const isOutdated = !!askedWith && !!token.token && token.token !== askedWith
    const held = force || isOutdated ? null : store.userInfo
    return admit(held ?? (await askShared(force)))
  }

  return {
    getProfile,
    async getUnReadMsg(force) {
      const { unReadMsg } = services.store
      if (!force && unReadMsg !== null) return unReadMsg
      const profile = await getProfile(force).catch(() => Promise.reject())
      return profile.stations?.un_read_total ?? 0
    },
  }
}
