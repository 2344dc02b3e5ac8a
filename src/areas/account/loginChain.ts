import type { Failure } from '@/common/api'
import type { Services } from '@/common/services'
import { isLoginMissing, openLoginPage } from '@/common/store/login'
import { platform } from '@/platform'
import { bindInviter, findInviter, type Inviter } from './inviters'

interface Dialogs {
  /** Resolves when the user wants to activate the membership; else rejects. */
  offerActivation(): Promise<void>
  /** Resolves once an inviter is bound; without one given, the user types a code. */
  bindInviter(inviter?: Inviter): Promise<void>
}

/** The user completes the step elsewhere: whoever waits for it goes no further. */
export const elsewhere = () => new Promise<never>(() => {})

/** What has to be true before the user may act, step by step. A step that the user refuses rejects. */
export function createLoginChain(services: Services, dialogs: Dialogs) {
  const { store, warehouse, goPage } = services

  /** Opens the login page, also when it has been shown before. */
  function renewLogin() {
    store.setLoginStatus(0)
    store.getToken(true).catch(() => {})
  }

  async function getUserInfo(force = false): Promise<void> {
    await store.getHomeConfig().catch(() => {})
    try {
      await store.getProfile()
    } catch (error) {
      const failure = error as Failure | undefined
      if (!isLoginMissing(services, failure)) {
        if (failure?.msg) platform.feedback.toast(failure.msg)
      } else if (force) renewLogin()
      throw failure
    }
  }

  async function getPhone(force = false): Promise<void> {
    const { info } = await store.getProfile()
    if (info.phone) return
    if (!force) throw undefined
    platform.feedback.toast('请绑定手机号码')
    openLoginPage(services)
    await elsewhere()
  }

  async function getMemberAuth(): Promise<void> {
    if (store.userInfo?.info.vip_auth !== 0) return
    await dialogs.offerActivation()
    goPage('/pages_sub/account/auth')
    await elsewhere()
  }

  /** Binds the inviter whose link started the app. Whoever has one keeps that. */
  async function defaultInvitor(): Promise<void> {
    if (store.userInfo?.info.invitor_user_id) return
    const launch = store.queryVal
    if (!launch?.invite_code) throw undefined
    try {
      await bindInviter(services, { code: launch.invite_code }, { noAlert: true })
    } catch (error) {
      // A code that the server refused isn't offered again; one that never got there is.
      if ((error as Failure).code !== undefined) launch.invite_code = ''
      throw error
    }
  }

  /** Quiet: the user is never asked to type a code. */
  async function getInvite(quiet = false): Promise<void> {
    if (store.companyType === 'commission') return
    if (store.companyType === 'dealer') {
      await warehouse.getAgent()
      return
    }
    const info = store.userInfo?.info
    if (!info || info.invitor_user_id) return
    if (info.invitor_default) {
      const bound = await defaultInvitor().then(
        () => true,
        () => false,
      )
      if (bound) return
    }
    if (!info.invitor_required) return
    const code = store.queryVal?.invite_code
    const inviter = code ? await findInviter(services, code) : undefined
    await (inviter || !quiet ? dialogs.bindInviter(inviter) : elsewhere())
  }

  return {
    getUserInfo,
    getPhone,
    getMemberAuth,
    getInvite,
    defaultInvitor,
    async getLogin(force = false, skipInvitation = false): Promise<void> {
      await getUserInfo(force)
      await getPhone(force)
      if (skipInvitation) return
      await getMemberAuth()
      await getInvite()
    },
  }
}
