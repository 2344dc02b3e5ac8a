import { platform } from '@/platform'
import { decode } from '../method/url'
import type { Services } from '../services'
import { isLoginMissing, watchLogin } from './login'
import type { RootActions } from './types'

/** Pages on which an "agent" company's user is left alone. */
const UNCHECKED = ['pages_third/account', 'pages/home/webview', 'pages_sub/login']

const AUDIT_PAGE = 'pages_third/examine/index'

export function createStartupChecks(services: Services): Pick<RootActions, 'allInHome' | 'lookAround'> {
  function submitAttachment(attach: string) {
    void services.$ajax(
      '/api/common/attach/submit',
      { bizType: 'user_extend', scene: 'login_params', attach: decode(attach) },
      { type: 'post', isJson: true, noAlert: true },
    )
  }

  /** Whether the applicant has chosen to look around, with the login held now. */
  let isLookingAround = () => false

  /** Whoever is no approved member goes to the audit. No answer, and a login that has lapsed, say nothing of that. */
  function checkMembership() {
    const isVisitor = !services.token.token
    services
      .$ajax('/api/vip/audit/apply/result', {}, { noAlert: true, canNoToken: true })
      .done(({ data }) => {
        if (data?.state !== 1) openAudit()
      })
      .fail((failure) => {
        if (failure.code !== undefined && (isVisitor || !isLoginMissing(services, failure))) openAudit()
      })
  }

  /**
   * An audit that is open already keeps its invitation code, and what has been typed, also while its user is on
   * the way through the login.
   */
  function openAudit() {
    const isOpen = platform.pages.entries.some(({ route }) => route === AUDIT_PAGE)
    if (!isOpen) platform.pages.redirectTo(`/${AUDIT_PAGE}`)
  }

  function checkForward() {
    const shopId = services.store.queryVal?.shopId
    services.$ajax('/api/user/config/check', shopId ? { shopId } : {}, { noAlert: true }).done(({ data }) => {
      if (data?.isForward && data.url) platform.pages.redirectTo(services.trust(data.url))
    })
  }

  return {
    lookAround() {
      isLookingAround = watchLogin(services)
    },
    async allInHome({ path = '', ref } = {}) {
      const { store, CONFIG } = services
      const config = await store.getHomeConfig()
      if (CONFIG.isWxwork) return
      if (store.queryVal?.attach) submitAttachment(store.queryVal.attach)
      const { vipAudit } = config.config ?? {}
      const isAudited = vipAudit?.enable && !(vipAudit.allowPreview && isLookingAround())
      if (store.companyType === 'social_mall' && isAudited) checkMembership()
      if (store.companyType === 'agent' && !UNCHECKED.some((page) => path.startsWith(page))) checkForward()
      if (store.companyType === 'dealer') ref?.initPopupRecommender()
    },
  }
}
