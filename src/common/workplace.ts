import { platform } from '@/platform'
import { POST_JSON_UNMASKED, QUIET } from './ajax/options'
import type { RequestDeferred } from './ajax/types'
import type { CallName, Calls, Id, PathOf } from './api'
import type { ShopRecord } from './api/shop'
import { isSameId } from './method/record'
import type { Services } from './services'
import { watchLogin } from './store/login'
import { isBlocked, shownShopId } from './store/shop'
import { watchTenant } from './store/tenant'
import type { RootStore } from './store/types'

/** The calls at work (`atWork`) stand here once more, as types are gone at run time. */
const AT_WORK: { [C in CallName as Calls[C] extends { atWork: true } ? PathOf<C> : never]: true } = {
  '/api/worker/guide/curr': true,
  '/api/worker/guide/list': true,
  '/api/shop/manage/guide/list': true,
  '/api/shop/manage/guide/delete': true,
  '/api/shop/manage/guide/permission/list': true,
  '/api/shop/manage/guide/permission/update': true,
  '/api/shop/data/index/type': true,
  '/api/shop/data/business/index': true,
  '/api/shop/data/business/history': true,
  '/api/shop/data/vip': true,
  '/api/shop/data/goods': true,
  '/api/shop/pos/collection/records': true,
  '/api/vip/list': true,
  '/api/order/config': true,
  '/api/securityCode/scan': true,
  '/api/securityCode/getgoodsbyid': true,
  '/api/securityCode/mix/logistics': true,
  '/api/store/card': true,
  '/api/store/card/detail': true,
  '/api/store/card/flowAmount': true,
  '/api/store/card/store/flow/list': true,
  '/api/store/card/recharge/guide/recharge': true,
  '/api/store/activity/list': true,
  '/api/store/activity/detail': true,
  '/api/store/activity/participation': true,
  '/api/store/activity/flow/list': true,
}

/** By these the server hears in which shop the user is. */
const NAMING = new Set<string>([
  '/api/shop/info',
  '/api/shop/switch',
  '/api/user/in_shop',
  '/api/radar/action',
] satisfies PathOf<CallName>[])

/** In the user's storage: which of their windows has named one last. */
const NAMED_BY = 'shop_named_by'
/** There, too: the server may still take the user to be at work, and not in the shop that is shown. */
const IS_AWAY = 'is_at_work'

/** At work, what was named counts for so long: the user's other phone may have named another shop since. */
const TRUSTED_MS = 2000
/** And so long before a buyer is told what goods cost. */
const TRUSTED_TO_BUY_MS = 60_000
/** For so long a buyer waits until the server knows of the shop that is shown. */
const PATIENCE_MS = 1000

/** Whether the server must know in which of the company's shops a user is. */
export const hasStores = ({ companyType, mine }: Pick<RootStore, 'companyType' | 'mine'>) =>
  companyType === 'agent' || !!mine.agent?.mutipleShop

/** The shop whose prices a visitor is to see: of somebody without a login, the server remembers none. */
export const visitorShopId = ({ store, token }: Pick<Services, 'store' | 'token'>): Id | undefined =>
  token.token ? undefined : shownShopId(store)

interface Naming {
  /** Nothing, while that can't be known. */
  shopId?: Id | null
  answer: Promise<unknown>
  /** When the answer came: never, until then. */
  toldAt: number
  /** Neither another user nor another window has named one since. */
  isLast(): boolean
}

/**
 * Where the user works: in the store that they have chosen; else in the one that is shown, if they work there and no
 * link has led them to it; else in their own, if it is open; else in the first that has taken them on.
 */
export function workplaceOf({
  workplace,
  workplaces,
  shop,
  queryVal,
}: Pick<RootStore, 'workplace' | 'workplaces' | 'shop' | 'queryVal'>): Id | undefined {
  const own = shop?.my_shop
  const shown = !queryVal?.shopId && workplaces?.find(({ shop_id }) => isSameId(shop_id, shop?.shop_id))
  return workplace ?? (shown || (own && !isBlocked(own) ? own : workplaces?.[0]))?.shop_id
}

export interface Workplace {
  find(): Promise<Id>
  /** The user has chosen the store in which they work, or has gone back to their own. */
  choose(shopId: Id | null): void
  /** Has the server know the store before a call at work. Nothing for any other. */
  enterFor(path: string, params: object): Promise<unknown> | undefined
  /**
   * Takes the server back to the shop that is shown: a visitor's calls name none, either. Whoever has worked in
   * another one waits until that is done, and a buyer for a moment. `isBuying`: goods are about to be priced.
   */
  leave(purpose?: { isBuying?: boolean }): Promise<void>
  /** Notes a call that tells the server where the user is. */
  hear(path: string, params: object, request: RequestDeferred<unknown>): void
  /** From now on, another phone or browser may tell it something else. */
  forget(): void
}

export function createWorkplace(services: Services): Workplace {
  let last: Naming | undefined
  let wasHidden = false
  /** The newest question for the stores in which the user works. */
  let asked: { isCurrent(): boolean; answer: Promise<void> } | undefined

  const isTold = (shopId: Id) => !!last?.isLast() && isSameId(last.shopId, shopId)

  function trustFor(ms: number) {
    if (last && performance.now() - last.toldAt >= ms) last = undefined
  }

  function hear(path: string, params: object, request: RequestDeferred<unknown>) {
    const { type, shopId, shop_id: asked = shopId } = params as Record<string, Id | undefined>
    if (!NAMING.has(path) || (path === '/api/radar/action' && type !== 'shop')) return
    if (asked && isTold(asked)) return
    const isSameLogin = watchLogin(services)
    const mark = Math.random()
    platform.storage.set(NAMED_BY, mark)
    const naming: Naming = {
      shopId: asked,
      toldAt: Number.POSITIVE_INFINITY,
      answer: request.promise().then(
        ({ data }) => {
          const answered = data as { shop?: ShopRecord; shopId?: Id } | undefined
          naming.toldAt = performance.now()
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
    const isAway = !isSameId(shopId, services.store.shop?.shop_id)
    if (isAway) platform.storage.set(IS_AWAY, true)
    if (!isTold(shopId))
      void services.$ajax('/api/user/in_shop', { shopId }, { ...POST_JSON_UNMASKED, ...QUIET })
    const telling = last
    await telling?.answer
    // A closed store takes nobody in.
    if (!isSameId(telling?.shopId, shopId)) throw { msg: '请先选择门店' }
    if (!isAway && last === telling) platform.storage.remove(IS_AWAY)
  }

  function getStores(): Promise<void> {
    if (asked?.isCurrent()) return asked.answer
    const [isSameLogin, isSameTenant] = [watchLogin(services), watchTenant(services)]
    const isCurrent = () => asked?.isCurrent === isCurrent && isSameLogin() && isSameTenant()
    asked = { isCurrent, answer: askStores(isCurrent) }
    return asked.answer
  }

  async function askStores(isCurrent: () => boolean) {
    const { store, $ajax } = services
    try {
      const { data } = await $ajax('/api/seller/shops').promise()
      if (!isCurrent()) return getStores()
      store.workplaces = data
      // A store that has let them go.
      if (data?.every(({ shop_id }) => !isSameId(shop_id, store.workplace)))
        store.setVal({ key: 'workplace', val: null })
    } catch (failure) {
      // A choice holds without them: no call waits for them once more.
      if (isCurrent() && !store.workplace) asked = undefined
      throw failure
    }
  }

  async function find(): Promise<Id> {
    const { store, token } = services
    await store.getHomeConfig()
    const shop = store.getShop()
    const answers = [shop, token.token && hasStores(store) && getStores()]
    await Promise.allSettled(answers)
    // Without a choice, nothing is known until both have come.
    if (!store.workplace) await Promise.all(answers)
    return workplaceOf(store) ?? (await shop).shop_id
  }

  async function enter() {
    const { store, token } = services
    await store.getHomeConfig().catch(() => {})
    if (!token.token || !hasStores(store)) return
    const shopId = await find()
    trustFor(TRUSTED_MS)
    await tell(shopId)
  }

  return {
    find,
    choose(shopId) {
      services.store.setVal({ key: 'workplace', val: shopId })
      asked = undefined
    },
    // A call that names an order is about the store of that order.
    enterFor: (path, params) =>
      Object.hasOwn(AT_WORK, path) && !('orderId' in params) ? enter() : undefined,
    async leave({ isBuying } = {}) {
      const { store, token } = services
      const shopId = store.shop?.shop_id
      if (!shopId || !token.token || !hasStores(store) || !(last || wasHidden)) return
      if (isBuying) trustFor(TRUSTED_TO_BUY_MS)
      const telling = tell(shopId)
      if (platform.storage.get(IS_AWAY)) return telling
      await Promise.race([
        telling.catch(() => {}),
        new Promise((resolve) => setTimeout(resolve, PATIENCE_MS)),
      ])
    },
    hear,
    forget() {
      last = undefined
      asked = undefined
      wasHidden = true
    },
  }
}
