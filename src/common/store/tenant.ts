import { platform } from '@/platform'
import type { Id } from '../api'
import type { ConfigQuery, HomeConfig } from '../api/home'
import { isSameId, withoutNulls } from '../method/record'
import type { Services } from '../services'
import type { RootActions } from './types'

/** What decides whose configuration the server answers with. */
function getTenant({ CONFIG, store, token }: Services): string {
  const { header, templateId } = store.queryVal ?? {}
  return JSON.stringify([header || CONFIG.header_platform, templateId || '', token.isDv])
}

/** Returns a check whether the tenant is still the one asked now. */
export function watchTenant(services: Services): () => boolean {
  const asked = getTenant(services)
  return () => getTenant(services) === asked
}

type Loaders = Pick<RootActions, 'getHomeConfig' | 'setCompanyConfig' | 'loginByToken'>

export function createTenantLoaders(services: Services): Loaders {
  /** The last request for a configuration. */
  let last: { isCurrent: () => boolean; isPending: boolean; answer: Promise<HomeConfig> } | undefined

  async function askConfig(params: ConfigQuery, isCurrent: () => boolean): Promise<HomeConfig> {
    const { store, $ajax } = services
    const templateId = store.queryVal?.templateId
    const asked = templateId ? { ...params, templateId } : params
    const { data } = await $ajax('/api/app/config/template', asked, {
      canNoToken: true,
      noAlert: true,
    }).promise()
    if (!isCurrent()) return last?.isCurrent() ? last.answer : getHomeConfig(params)
    if (!data) return Promise.reject({ msg: '配置错误' })
    // A null of `newMine` clears what `mine` sets.
    const config = { ...withoutNulls(data), ...(data.newMine && { newMine: data.newMine }) }
    store.homeConfig = { ...config }
    return config
  }

  async function getHomeConfig(params?: ConfigQuery): Promise<HomeConfig> {
    const { homeConfig } = services.store
    if (!params && homeConfig) return homeConfig
    if (last?.isPending && last.isCurrent()) return last.answer

    const isCurrent = watchTenant(services)
    const request = { isCurrent, isPending: true, answer: askConfig(params ?? {}, isCurrent) }
    const settle = () => {
      request.isPending = false
    }
    request.answer.then(settle, settle)
    last = request
    return request.answer
  }

  /** Whoever has come to one of the company's shops stays there; others enter the linked one, or their own. */
  async function reloadTenant(companyId: Id, linkedShop?: Id) {
    const { store } = services
    await store.getHomeConfig({})
    const isChosen = isSameId(store.queryVal?.shopId, store.shop?.shop_id)
    const isInside = isChosen && isSameId(store.shop?.company_id, companyId)
    const shop_id = (isInside && store.shop?.shop_id) || linkedShop || undefined
    await store.getShop({ flag: true, shop_id, toMyShop: !shop_id })
  }

  /** The company of the link that has led here no longer counts once the user has entered another one. */
  function leaveLinked(entered?: string) {
    const { queryVal } = services.store
    if (!queryVal?.header || !entered || entered === queryVal.header) return
    queryVal.header = ''
    platform.runtime.forgetLaunch(['header'])
  }

  return {
    getHomeConfig,
    async setCompanyConfig() {
      const { data } = await services
        .$ajax('/api/company/business/config', {}, { noAlert: true, canNoToken: true })
        .promise()
      services.store.companyConfig = data ?? {}
    },
    async loginByToken({ company_id, shop_id }) {
      const { $ajax, store, token } = services
      // Whoever is new to that company is the sharer's.
      const invite_code = store.queryVal?.invite_code || undefined
      const { data } = await $ajax(
        '/api/user/login_by_company',
        { company_id, invite_code },
        { type: 'post' },
      ).promise()
      if (!data?.token) return Promise.reject({ msg: '请稍后重试' })
      token.setDv({ token: data.token, companyId: company_id })
      // Until its shop is there, a visit would be told to the one before.
      const [, profile] = await Promise.allSettled([
        reloadTenant(company_id, shop_id),
        store.getProfile(true),
      ])
      if (profile.status === 'fulfilled') leaveLinked(profile.value.app_code)
    },
  }
}
