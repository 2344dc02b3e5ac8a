import { platform } from '@/platform'
import type { RecommendGroup, ShopRecord, UserProfile } from '../records'
import type { Services } from '../services'
import { watchTenant } from './tenant'
import type { RootActions } from './types'

type Loaders = Pick<RootActions, 'getShop' | 'getRecommend'>
type ShopOptions = NonNullable<Parameters<RootActions['getShop']>[0]>

/** The notice for a deleted or frozen shop, which only its owner may still see. */
function getNotice(shop: ShopRecord, user: UserProfile | null): string | undefined {
  const isOwner = user && String(user.info?.user_id) === String(shop.user_id)
  if (isOwner || !(shop.is_delete || shop.user_state === 2)) return undefined
  const type = shop.is_delete ? 'remove' : 'freeze'
  const headShop = shop.company?.shop_id
  return `/pages_sub/login/frozen?type=${type}&isShop=1${headShop ? `&sid=${headShop}` : ''}`
}

export function createShopLoaders(services: Services): Loaders {
  /** The shop of an "agent" company, with the user's own beside it. */
  async function askAgentShop(params: object, toMyShop?: boolean): Promise<ShopRecord | undefined> {
    const { data } = await services
      .$ajax<{ shop?: ShopRecord; my_shop?: ShopRecord } | null>(
        '/api/shop/info',
        { ...params },
        { canNoToken: true },
      )
      .promise()
    const own = data?.my_shop
    const shop = toMyShop && own ? own : data?.shop
    return shop && { ...shop, my_shop: own }
  }

  async function askHomeShop(params: object): Promise<ShopRecord | undefined> {
    const { data } = await services
      .$ajax<{ shop?: ShopRecord } | null>('/api/home/conf', { ...params, onlyshop: 1 }, { canNoToken: true })
      .promise()
    return data?.shop
  }

  async function askShop(options: ShopOptions): Promise<ShopRecord> {
    const { store } = services
    const isSameTenant = watchTenant(services)
    const params = { shop_id: store.mine.agent?.shopId || options.shop_id, company_id: options.company_id }
    const shop =
      store.companyType === 'agent'
        ? await askAgentShop(params, options.toMyShop)
        : (options.shop ?? (await askHomeShop(params)))
    if (!isSameTenant()) return askShop(options)
    return shop ?? Promise.reject()
  }

  /** Hands the shop out, unless it is blocked for this user. */
  function admit(shop: ShopRecord): Promise<ShopRecord> {
    const { store } = services
    const notice = store.companyType === 'agent' && getNotice(shop, store.userInfo)
    if (!notice) return Promise.resolve(shop)
    platform.pages.reLaunch(notice)
    return Promise.reject()
  }

  return {
    async getShop(options = {}) {
      const { store } = services
      await store.getHomeConfig().catch(() => Promise.reject())
      if (store.shop && !options.flag) return admit(store.shop)
      const shop = await askShop(options).catch(() => Promise.reject())
      store.shop = shop
      services.sendRecord({ type: 'shop', times: 0 })
      return admit(shop)
    },

    async getRecommend({ flag, shop_id } = {}) {
      const { store } = services
      const shop = await store.getShop()
      if (store.recommend && !flag) return store.recommend
      const { data } = await services
        .$ajax<RecommendGroup[] | null>(
          '/api/goods/recommend/new',
          { shop_id: shop_id ?? shop.shop_id },
          { canNoToken: true, noAlert: true },
        )
        .promise()
        .catch(() => Promise.reject())
      store.recommend = (data ?? []).filter((group) => group.list?.length)
      return store.recommend
    },
  }
}
