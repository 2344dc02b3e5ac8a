import { POST_JSON_UNMASKED, QUIET } from './ajax/options'
import type { CallName, Id, PathOf } from './api'
import { isSameId } from './method/record'
import type { Services } from './services'
import { watchLogin } from './store/login'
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

/** Where the user works, which no link changes: the store chosen under "任职门店", else their own. */
export const workplaceOf = ({ workplace, shop }: Pick<RootStore, 'workplace' | 'shop'>): Id | undefined =>
  workplace ?? shop?.my_shop?.shop_id

export interface Workplace {
  find(): Promise<Id>
  /** Has the server know the store for the calls that name none. Resolves with it. */
  enter(): Promise<Id>
  /** Does so before a call that needs it. Nothing for any other. */
  enterFor(path: string): Promise<unknown> | undefined
  /** Takes the server back to the shop that is shown: a visitor's calls name none, either. */
  leave(): Promise<void>
  /** The server has been told, or has said, where the user is. */
  hear(shopId?: Id | null): void
  /** From now on, another window may tell it something else. */
  forget(): void
}

export function createWorkplace(services: Services): Workplace {
  /** The last that the server has heard. Nothing, while that can't be known. */
  let told: { shopId: Id; answer: Promise<unknown>; isSameLogin(): boolean } | undefined
  let wasHidden = false

  const hasStores = ({ companyType, mine }: RootStore) => companyType === 'agent' || !!mine.agent?.mutipleShop

  async function tell(shopId: Id) {
    if (!told?.isSameLogin() || !isSameId(told.shopId, shopId)) {
      const answer = services.$ajax('/api/user/in_shop', { shopId }, { ...POST_JSON_UNMASKED, ...QUIET })
      told = { shopId, answer: answer.promise(), isSameLogin: watchLogin(services) }
    }
    const telling = told
    try {
      await telling?.answer
    } catch (failure) {
      if (told === telling) told = undefined
      throw failure
    }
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

  async function enter(): Promise<Id> {
    const { store, token } = services
    const shopId = await find()
    if (token.token && hasStores(store)) await tell(shopId)
    return shopId
  }

  async function enterStore() {
    const { store } = services
    await store.getHomeConfig().catch(() => {})
    if (hasStores(store)) await enter()
  }

  return {
    find,
    enter,
    enterFor: (path) => (AT_WORK.has(path) ? enterStore() : undefined),
    async leave() {
      const { store, token } = services
      const shopId = store.shop?.shop_id
      if (shopId && token.token && hasStores(store) && (told || wasHidden)) await tell(shopId)
    },
    hear(shopId) {
      if (shopId) told = { shopId, answer: Promise.resolve(), isSameLogin: watchLogin(services) }
    },
    forget() {
      told = undefined
      wasHidden = true
    },
  }
}
