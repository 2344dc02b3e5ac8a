import { platform } from '@/platform'
import { POST_JSON_UNMASKED, QUIET } from './ajax/options'
import type { RequestDeferred } from './ajax/types'
import type { CallName, Id, PathOf } from './api'
import type { ShopRecord } from './api/shop'
import { isSameId } from './method/record'
import type { Services } from './services'
import { watchLogin } from './store/login'
import { isBlocked } from './store/shop'
import type { RootStore } from './store/types'

/** These calls name no store: the server takes them for those of the one that it has heard of last. */
const AT_WORK = new Set<string>([
  '/api/worker/guide/curr',
  '/api/worker/guide/list',
  '/api/shop/manage/guide/list',
  '/api/shop/manage/guide/delete',
  '/api/shop/manage/guide/permission/list',
  '/api/shop/manage/guide/permission/update',
  '/api/shop/data/index/type',
  '/api/shop/data/business/index',
  '/api/shop/data/business/history',
  '/api/shop/data/vip',
  '/api/shop/data/goods',
  '/api/shop/pos/collection/records',
  '/api/vip/list',
  '/api/securityCode/scan',
  '/api/securityCode/getgoodsbyid',
  '/api/securityCode/mix/logistics',
  '/api/store/card',
  '/api/store/card/detail',
  '/api/store/card/flowAmount',
  '/api/store/card/store/flow/list',
  '/api/store/card/recharge/guide/recharge',
  '/api/store/activity/list',
  '/api/store/activity/detail',
  '/api/store/activity/participation',
  '/api/store/activity/flow/list',
] satisfies PathOf<CallName>[])

/** By these it hears of one. */
const NAMING = new Set<string>([
  '/api/shop/info',
  '/api/shop/switch',
  '/api/user/in_shop',
  '/api/radar/action',
] satisfies PathOf<CallName>[])

/** In the user's storage: which of their windows has named one last. */
const NAMED_BY = 'shop_named_by'

interface Naming {
  /** Nothing, while that can't be known. */
  shopId?: Id | null
  answer: Promise<unknown>
  /** Neither another user nor another window has named one since. */
  isLast(): boolean
}

/** Where the user works, which no link changes: the store chosen under "任职门店", else their own, if it is open. */
export function workplaceOf({ workplace, shop }: Pick<RootStore, 'workplace' | 'shop'>): Id | undefined {
  const own = shop?.my_shop
  return workplace ?? (own && !isBlocked(own) ? own.shop_id : undefined)
}

export interface Workplace {
  find(): Promise<Id>
  /** Has the server know the store before a call that names none. Nothing for any other. */
  enterFor(path: string): Promise<unknown> | undefined
  /** Takes the server back to the shop that is shown: a visitor's calls name none, either. */
  leave(): Promise<void>
  /** Notes a call that tells the server where the user is. */
  hear(path: string, params: object, request: RequestDeferred<unknown>): void
  /** From now on, another phone or browser may tell it something else. */
  forget(): void
}

export function createWorkplace(services: Services): Workplace {
  let last: Naming | undefined
  let wasHidden = false

  const hasStores = ({ companyType, mine }: RootStore) => companyType === 'agent' || !!mine.agent?.mutipleShop

  const isTold = (shopId: Id) => !!last?.isLast() && isSameId(last.shopId, shopId)

  function hear(path: string, params: object, request: RequestDeferred<unknown>) {
    const { type, shopId, shop_id: asked = shopId } = params as Record<string, Id | undefined>
    if (!NAMING.has(path) || (path === '/api/radar/action' && type !== 'shop')) return
    if (asked && isTold(asked)) return
    const isSameLogin = watchLogin(services)
    const mark = Math.random()
    platform.storage.set(NAMED_BY, mark)
    const naming: Naming = {
      shopId: asked,
      answer: request.promise().then(
        ({ data }) => {
          const answered = data as { shop?: ShopRecord; shopId?: Id } | undefined
          naming.shopId = path === '/api/user/in_shop' ? answered?.shopId : (answered?.shop?.shop_id ?? asked)
        },
        (failure) => {
          naming.shopId = undefined
          throw failure
        },
      ),
      isLast: () => isSameLogin() && platform.storage.get(NAMED_BY) === mark,
    }
    naming.answer.catch(() => {})
    last = naming
  }

  async function tell(shopId: Id) {
    // The server may take up first what was sent last.
    await last?.answer.catch(() => {})
    if (!isTold(shopId)) services.$ajax('/api/user/in_shop', { shopId }, { ...POST_JSON_UNMASKED, ...QUIET })
    const telling = last
    await telling?.answer
    // A closed store takes nobody in.
    if (!isSameId(telling?.shopId, shopId)) throw { msg: '请先选择门店' }
  }

  /** A guide who has neither chosen nor owns a store works in the first that has taken them on. */
  async function askStores(): Promise<Id | undefined> {
    const { store, $ajax } = services
    const isSameLogin = watchLogin(services)
    const { data } = await $ajax('/api/seller/shops').promise()
    if (!isSameLogin()) return find()
    const taken = data?.find(({ identity }) => identity === 'manager') ?? data?.[0]
    if (taken) store.workplace = taken.shop_id
    return taken?.shop_id
  }

  async function find(): Promise<Id> {
    const { store, token } = services
    await store.getHomeConfig()
    if (store.workplace) return store.workplace
    const shop = await store.getShop()
    const own = workplaceOf(store)
    if (own || !token.token || !hasStores(store)) return own ?? shop.shop_id
    return (await askStores()) ?? shop.shop_id
  }

  async function enter() {
    const { store, token } = services
    await store.getHomeConfig().catch(() => {})
    if (!token.token || !hasStores(store)) return
    // A chosen store is known before the shop that is shown has named itself.
    if (store.workplace && !store.shop) await store.getShop().catch(() => {})
    await tell(await find())
  }

  return {
    find,
    enterFor: (path) => (AT_WORK.has(path) ? enter() : undefined),
    async leave() {
      const { store, token } = services
      const shopId = store.shop?.shop_id
      if (shopId && token.token && hasStores(store) && (last || wasHidden)) await tell(shopId)
    },
    hear,
    forget() {
      last = undefined
      wasHidden = true
    },
  }
}
