import { platform } from '@/platform'
import { noneIfRefused } from '../ajax/refused'
import type { Failure, Id } from '../api'
import type { ShopRecord } from '../api/shop'
import { isSameId } from '../method/record'
import type { Services } from '../services'
import type { Launch } from './launch'
import { watchLogin } from './login'
import { watchTenant } from './tenant'
import type { RootActions, RootStore } from './types'

type Loaders = Pick<RootActions, 'getShop' | 'reloadShop' | 'getRecommend'>
type ShopOptions = NonNullable<Parameters<RootActions['getShop']>[0]>

/** What the server says to an id that isn't one, and to that of no shop. */
const NO_SUCH_SHOP = [400, 404]

export const isBlocked = ({ is_delete, user_state }: Pick<ShopRecord, 'is_delete' | 'user_state'>) =>
  Boolean(is_delete) || user_state === 2

function openNotice({ is_delete, company }: ShopRecord) {
  const type = is_delete ? 'remove' : 'freeze'
  const headShop = company?.shop_id ? `&sid=${company.shop_id}` : ''
  platform.pages.reLaunch(`/pages_sub/login/frozen?type=${type}&isShop=1${headShop}`)
}

/** The shop that the user is in. After a reload it is known before it is there. */
export const shownShopId = ({ shop, queryVal }: Pick<RootStore, 'shop' | 'queryVal'>): Id | undefined =>
  shop?.shop_id ?? (queryVal?.shopId || queryVal?.pickedShop)

export function createShopLoaders(services: Services, launch: Pick<Launch, 'keepShop'>): Loaders {
  /** Reloads are counted, so that a late answer never takes the place of a later choice. */
  let lastAsked = 0
  let lastHeld = 0
  /** The last reload, until it has come. */
  let coming: Promise<ShopRecord> | undefined
  /** The loads under way, by what they ask for. */
  const underWay = new Map<string, Promise<ShopRecord>>()

  /** The shop of an "agent" company, with the user's own beside it. */
  async function askAgentShop(params: object, toMyShop?: boolean): Promise<ShopRecord | undefined> {
    const { data } = await services.$ajax('/api/shop/info', { ...params }, { canNoToken: true }).promise()
    const own = data?.my_shop
    const shop = toMyShop && own && !isSameId(own.shop_id, data.shop?.shop_id) ? own : data?.shop
    return shop && { ...shop, my_shop: own }
  }

  /** The shop for which the held recommendations were asked. */
  let recommendedIn: Id | undefined
  /** Whether they were given to the login held now: a visitor's prices aren't a member's. */
  let isRecommendedToUser = () => false

  async function askHomeShop(params: object): Promise<ShopRecord | undefined> {
    const { data } = await services
      .$ajax('/api/home/conf', { ...params, onlyshop: 1 }, { canNoToken: true })
      .promise()
    return data?.shop
  }

  async function askShop(options: ShopOptions): Promise<ShopRecord> {
    const { store } = services
    const isSameTenant = watchTenant(services)
    const isSameLogin = watchLogin(services)
    const params = { shop_id: store.mine.agent?.shopId || options.shop_id, company_id: options.company_id }
    const shop =
      store.companyType === 'agent' ? await askAgentShop(params, options.toMyShop) : await askHomeShop(params)
    if (!isSameTenant() || (shop?.my_shop && !isSameLogin())) return askShop(options)
    return shop ?? Promise.reject()
  }

  /** At the start several parts of the app want the shop. Only a reload asks beside a load of the same. */
  function askShopOnce(options: ShopOptions): Promise<ShopRecord> {
    const key = [options.shop_id, options.company_id, options.toMyShop].join()
    const asked = (!options.flag && underWay.get(key)) || askShop(options)
    underWay.set(key, asked)
    return asked.finally(() => underWay.get(key) === asked && underWay.delete(key))
  }

  async function isOwnerOf(shop: ShopRecord): Promise<boolean> {
    const { store, token } = services
    // At the start the shop can arrive before the profile.
    const user =
      store.userInfo ?? (token.token ? await store.getProfile().catch(noneIfRefused(services)) : undefined)
    return !!user && isSameId(user.info?.user_id, shop.user_id)
  }

  /** Whether there is no such shop as that in which the user was to begin. Any other refusal may pass. */
  function isMissing(shopId?: Id, failure?: Failure) {
    const { store } = services
    const isFirst = !store.shop && !!shopId && isSameId(shopId, shownShopId(store))
    return isFirst && (!failure || NO_SUCH_SHOP.includes(Number(failure.code)))
  }

  /** Whoever is on the way to a shop visits that one, and not the one that is shown until then. */
  function tellVisit(isReload = false) {
    const tell = () => services.sendRecord({ type: 'shop', times: 0 })
    if (coming && !isReload) coming.catch(tell)
    else tell()
  }

  /** Hands the shop out. A blocked one is still shown to its owner; others get the notice. */
  async function admit(shop: ShopRecord): Promise<ShopRecord> {
    if (services.store.companyType !== 'agent' || !isBlocked(shop) || (await isOwnerOf(shop))) return shop
    openNotice(shop)
    return Promise.reject()
  }

  return {
    async getShop(options = {}) {
      const { store } = services
      await store.getHomeConfig().catch(() => Promise.reject())
      if (store.shop && !options.flag) return admit(store.shop)
      // After a reload, the address of a page may still name a shop that the user has left.
      const kept = !options.flag && !options.toMyShop && shownShopId(store)
      const wanted = kept ? { ...options, shop_id: kept } : options
      const isNamed = kept
        ? !!store.queryVal?.shopId
        : !options.isPicked && !!(options.shop_id || options.toMyShop)
      const asked = options.flag ? ++lastAsked : 0
      const isSameLogin = watchLogin(services)
      const answer = askShopOnce(wanted)
      if (options.flag) coming = answer
      const shop = await answer
        .finally(() => {
          if (coming === answer) coming = undefined
        })
        .catch((failure?: Failure) => (isMissing(wanted.shop_id, failure) ? null : Promise.reject()))
      if (!shop) {
        launch.keepShop()
        if (!kept) return Promise.reject()
        const isSame = isSameId(options.shop_id, kept)
        return store.getShop({ ...options, shop_id: isSame ? undefined : options.shop_id })
      }
      // A logout has led the user out of it meanwhile.
      if (!isSameLogin() && !shownShopId(store)) return store.getShop()
      // A load without the flag is content with any shop: it replaces none.
      if (asked > lastHeld || !store.shop) {
        lastHeld = Math.max(lastHeld, asked)
        const isOther = !isSameId(shop.shop_id, store.shop?.shop_id)
        store.shop = shop
        launch.keepShop(shop.shop_id, isNamed && (isOther || !!store.queryVal?.shopId))
        tellVisit(options.flag)
      }
      return admit(store.shop ?? shop)
    },

    reloadShop() {
      const { store } = services
      return store.getShop({ flag: true, shop_id: shownShopId(store), isPicked: !store.queryVal?.shopId })
    },

    async getRecommend({ flag, shop_id } = {}) {
      const { store } = services
      const shop = await store.getShop()
      const wanted = shop_id ?? shop.shop_id
      if (!isSameId(recommendedIn, wanted)) store.recommend = null
      recommendedIn = wanted
      if (store.recommend && !flag && isRecommendedToUser()) return store.recommend
      const isSameLogin = watchLogin(services)
      const isSameTenant = watchTenant(services)
      const { data } = await services
        .$ajax('/api/goods/recommend/new', { shop_id: wanted }, { canNoToken: true, noAlert: true })
        .promise()
        .catch(() => Promise.reject())
      if (!isSameLogin() || !isSameTenant()) return store.getRecommend({ flag, shop_id })
      const groups = (data ?? []).filter((group) => group.list?.length)
      if (recommendedIn === wanted) {
        store.recommend = groups
        isRecommendedToUser = isSameLogin
      }
      return groups
    },
  }
}
