/*
 * Builds the reactive state of the personal centre out of the shared store and warehouse, and
 * loads what they lack. A show or a refresh loads the profile first, because level, VIP state and
 * company type decide which blocks there are; the blocks' goods and numbers are asked for after
 * that. The answers land in shallow refs, and data gathers them with the store's fields into one
 * object. The chosen tab is kept per services and isPage, so it outlives a single centre.
 */
import { computed, ref, shallowRef, watch } from 'vue'
import { toGoodsRequest } from '@/areas/layout/goodsRequest'
import { getRandom } from '@/areas/layout/pelto/values'
import { isSeller as isSellerOf } from '@/areas/shop/ownShop'
import { serverPath } from '@/common/ajax'
import { QUIET_PUBLIC } from '@/common/ajax/options'
import type { ResponseEnvelope } from '@/common/api'
import type { GoodsRecord } from '@/common/api/goods'
import type { MeGoodsQuery } from '@/common/api/home/me'
import type { MenuItem } from '@/common/api/layout'
import { Deferred } from '@/common/deferred'
import { readPath } from '@/common/method'
import type { Services } from '@/common/services'
import { useLoad } from '@/components/page/load'
import { filterBlocks, isVipUser } from './blocks'
import { createLoaded } from './loaded'
import { chooseTab, lastTabs, PERSONAL, SELLER } from './tabs'
import { type CentreData, getSBData } from './values'

interface View {
  isPage: boolean
  /** The profile has been loaded anew. */
  onProfile(): void
}

export type Centre = ReturnType<typeof createCentre>

/** The personal centre: who looks at it, what it shows them and when that is loaded. */
export function createCentre(services: Services, { isPage, onProfile }: View) {
  const { store, warehouse, token, $ajax } = services

  // Undefined as long as no tab was ever chosen; selectTab then settles it.
  const current = ref(lastTabs(services).get(isPage))
  // Loaded by changeTab when the seller's tab is opened.
  const seller = useLoad(() => $ajax('/api/seller/profile'), { on: 'call' })
  const selleData = computed(() => seller.data ?? null)
  // Keyed by getRandom of the menu item. A shallow ref notices only a new object, so writers
  // replace it and never set a key in place.
  const pnData = shallowRef<Record<string, unknown>>({})
  // Keyed by toKey of the query, and replaced as a whole for the same reason.
  const goods = shallowRef<Record<string, GoodsRecord[]>>({})
  /** The blocks, whose layouts load their values. */
  const blocks = createLoaded()
  /** The seller's tab, whose customer radar loads its rows. */
  const sellerTab = createLoaded()
  /** The shows that are under way. */
  const showing = ref(0)
  /** Resolved when the first show has loaded everything. */
  const readyDefer = new Deferred()

  const isSeller = computed(() => isSellerOf(store))
  const isVip = computed(() => isVipUser(store.userInfo))
  const isDealer = () => store.companyType === 'dealer'
  const meBlockList = computed(() =>
    filterBlocks(store.mine.meBlock ?? [], { level: store.level, isVip: isVip.value }),
  )

  const data = computed<CentreData>(() => ({
    userInfo: store.userInfo,
    shop: store.shop,
    unReadMsg: store.unReadMsg,
    onGoshop: store.onGoshop,
    companyType: store.companyType,
    level: store.level,
    stock_type: store.stock_type,
    pageColor: store.pageColor,
    mine: store.mine,
    agent: warehouse.agent,
    policy: warehouse.policy,
    selleData: selleData.value,
    current: current.value,
    isSeller: isSeller.value,
    isVip: isVip.value,
    pnData: pnData.value,
  }))

  /** Until it is known who the user is, another user's centre would flash by. */
  const isKnown = computed(() => {
    if (!store.homeConfig) return false
    // A visitor without a token is known at once. A logged-in user needs a profile, and a dealer
    // also the agent; blocks.hasCome() lets in a dealer whose agent could not be loaded.
    return !token.token || (!!store.userInfo && (!isDealer() || !!warehouse.agent || blocks.hasCome()))
  })
  /** Whoever is logged in and has no profile isn't shown as a visitor. */
  const hasFailed = computed(() => blocks.hasCome() && !showing.value && !isKnown.value)

  const topColor = computed(() => {
    // The VIP colour counts only for a VIP and only when one is set; otherwise the common head
    // colour applies, then the page's.
    const { topBgColor, topBgColorVip } = store.mine.meHead ?? {}
    return (isVip.value && topBgColorVip) || topBgColor || store.pageColor
  })

  // The next user isn't shown the numbers of the last one.
  watch(
    () => store.userInfo?.info.user_id,
    (_, last) => {
      // The first profile to arrive has no user before it, so there is nothing to clear. Logging
      // out does clear, as the id then turns undefined.
      if (last === undefined) return
      seller.data = undefined
      pnData.value = {}
    },
  )

  // Choosing the seller's tab loads its numbers each time, even when it is already open; refresh
  // relies on that.
  function changeTab(index: number) {
    current.value = index
    lastTabs(services).set(isPage, index)
    if (index !== SELLER) return
    sellerTab.tell()
    seller.reload()
  }

  // The shop must come first, since isSeller is worked out from the store.
  async function selectTab() {
    try {
      await store.getShop()
      changeTab(chooseTab(lastTabs(services).get(isPage), isSeller.value))
    } catch {
      // Without its shop nobody is known as a seller; the next show looks again.
      current.value ??= PERSONAL
    }
  }

  // Turns a failure into false, so that show can go on to the blocks without a new profile.
  async function loadProfile(): Promise<boolean> {
    try {
      await store.getProfile(true)
      return true
    } catch {
      return false
    }
  }

  // The agent is awaited before the blocks are told, but its failure is swallowed, or a dealer
  // would get no blocks. Goods and values are only started here, and their answers come later.
  async function getMeBlockList() {
    if (isDealer()) await warehouse.getAgent(true).catch(() => {})
    blocks.tell()
    loadGoods()
    loadValues()
  }

  // The order of the keys counts: {a, b} and {b, a} give two texts. An undefined query finds
  // nothing, so getGoods answers with an empty list.
  const toKey = (query: MeGoodsQuery | undefined) => JSON.stringify(query)

  // Each request carries the shop's id, so without a shop none is sent.
  async function loadGoods() {
    const queries = meBlockList.value.flatMap(({ type, query }) => (type === 'good' && query ? [query] : []))
    if (!queries.length) return
    const shop = await store.getShop().catch(() => null)
    if (!shop) return
    for (const query of queries) {
      const request = toGoodsRequest(query)
      if (!request) continue
      const shelf = { is_shows: '0,1', shop_id: shop.shop_id }
      const stock_type = store.stock_type || undefined
      // A failed request stores an empty list under its own query and leaves the others alone.
      // Spreading the present value keeps answers that came in between.
      const keep = (list: GoodsRecord[] | null) => {
        goods.value = { ...goods.value, [toKey(query)]: list ?? [] }
      }
      const asked =
        'filter' in request
          ? $ajax('/api/goods/list', { ...shelf, ...request.filter, stock_type }, QUIET_PUBLIC)
          : $ajax(
              '/api/goods/config/list',
              { ...shelf, goodsIds: request.goodsIds },
              { ...QUIET_PUBLIC, transfer: 'lower' },
            )
      asked.done((answer) => keep(answer.data)).fail(() => keep(null))
    }
  }

  /** Loads what the rows of numbers and the menus take from server paths of their own. */
  function loadValues() {
    // Items without a path of their own drop out, and items that share one share the request:
    // three items over two paths make two requests.
    const { meBuyer, meSeller } = store.mine
    const lists = meBlockList.value.map(({ type, list }) => (type === 'icons' && list) || [])
    const items = [meBuyer?.data ?? [], meSeller?.data ?? [], ...lists].flat().filter(({ api }) => api)
    for (const api of new Set(items.map((item) => item.api ?? '')))
      $ajax(serverPath(api), {}, QUIET_PUBLIC).done((answer) =>
        keepValues(
          items.filter((item) => item.api === api),
          answer,
        ),
      )
  }

  // With returnAll the item's path is read from the whole envelope, else from its data. The new
  // values are laid over the old ones, so other items keep theirs.
  function keepValues(items: MenuItem[], answer: ResponseEnvelope) {
    const values = items.map((item) => [
      getRandom(item),
      readPath(item.returnAll ? answer : answer.data, item.pn ?? ''),
    ])
    pnData.value = { ...pnData.value, ...Object.fromEntries(values) }
  }

  return {
    current,
    selleData,
    isSeller,
    isVip,
    isKnown,
    hasFailed,
    topColor,
    blocks,
    sellerTab,
    readyDefer,
    meBlockList,
    data,
    changeTab,
    getGoods: (query: MeGoodsQuery | undefined) => goods.value[toKey(query)] ?? [],
    getSBData: (item: MenuItem, root = '', hidesZero = false) => getSBData(item, root, data.value, hidesZero),
    // Shows can overlap, hence a counter: with two under way, the end of the first leaves 1, and
    // hasFailed stays false until the second is done. The tab is chosen alongside, without
    // waiting.
    async show() {
      showing.value++
      selectTab()
      const hasProfile = await loadProfile()
      await store.getHomeConfig().catch(() => {})
      if (hasProfile) onProfile()
      await getMeBlockList()
      showing.value--
      readyDefer.resolve()
    },
    // The caller's stop runs as soon as the profile has answered or failed, before the slower
    // rest. Without a profile the blocks stay as they are.
    async refresh(stop: () => void) {
      const hasProfile = await loadProfile()
      stop()
      store.reloadShop().catch(() => {})
      if (!hasProfile) return
      onProfile()
      await getMeBlockList()
      // Choosing the same tab again reloads the seller's numbers. The comparison is with undefined
      // because an index of 0 is a tab, too.
      if (current.value !== undefined) changeTab(current.value)
    },
  }
}
