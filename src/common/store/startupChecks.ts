import { platform } from '@/platform'
import { decode } from '../method/url'
import type { Services } from '../services'
import type { RootActions } from './types'

/** Pages on which an "agent" company's user is left alone. */
const UNCHECKED = ['pages_third/account', 'pages/home/webview', 'pages_sub/login']

const AUDIT_PAGE = 'pages_third/examine/index'

export function createStartupChecks(services: Services): Pick<RootActions, 'allInHome'> {
  function submitAttachment(attach: string) {
    services.$ajax(
      '/api/common/attach/submit',
      { bizType: 'user_extend', scene: 'login_params', attach: decode(attach) },
      { type: 'post', isJson: true, noAlert: true },
    )
  }

  /** Whoever isn't known to be an approved member goes to the audit. */
  function checkMembership() {
    services
      .$ajax('/api/vip/audit/apply/result', {}, { noAlert: true, canNoToken: true })
      .done(({ data }) => {
        if (data?.state !== 1) openAudit()
      })
      .fail(openAudit)
  }

  /** An audit that is open already keeps its invitation code, and what has been typed. */
  function openAudit() {
    if (platform.pages.current()?.route !== AUDIT_PAGE) platform.pages.redirectTo(`/${AUDIT_PAGE}`)
  }

  function checkForward() {
    const shopId = services.store.queryVal?.shopId
    services.$ajax('/api/user/config/check', shopId ? { shopId } : {}, { noAlert: true }).done(({ data }) => {
      if (data?.isForward && data.url) platform.pages.redirectTo(services.trust(data.url))
    })
  }

  return {
    async allInHome({ path = '', ref } = {}) {
      const { store, CONFIG } = services
      const config = await store.getHomeConfig()
      if (CONFIG.isWxwork) return
      if (store.queryVal?.attach) submitAttachment(store.queryVal.attach)
      if (store.companyType === 'social_mall' && config.config?.vipAudit?.enable) checkMembership()
      if (store.companyType === 'agent' && !UNCHECKED.some((page) => path.startsWith(page))) checkForward()
      if (store.companyType === 'dealer') ref?.initPopupRecommender()
    },
  }
}
