import { computed, nextTick, ref, shallowReactive, shallowRef, watch } from 'vue'
import type { Failure } from '@/common/api'
import { Deferred } from '@/common/deferred'
import type { Services } from '@/common/services'
import { platform } from '@/platform'
import type { PageEntry, PageQuery, Pane } from '@/platform/pages'
import { request, toAddress, toLaunch } from './launch'
import { getPane } from './panes'
import { chooseTab, getOnlyPage, hasTabs, isDecorated, isOwnPage, type Tab, toTabs, toTitle } from './tabs'

/** Lets the page settle before its tab is selected again by itself. */
const SETTLE_MS = 150

/** A pane that has been selected at least once. Its component may still be on its way. */
export interface OpenPane {
  readonly url: string
  /** Handed to its load. */
  readonly query: PageQuery
  pane?: Pane
}

/** The failure code of a company whose service has ended. */
export const OVER = -60

const pause = (time: number) => new Promise((resolve) => setTimeout(resolve, time))

const toFailure = (error: unknown): Failure => {
  const failure = error as Partial<Failure> | undefined
  return { ...failure, msg: failure?.msg || '网络错误' }
}

/** The home shell: resolves the launch link, builds the tabs and drives the pane on screen. */
export function createShell(services: Services, page: PageEntry) {
  const { store, CONFIG, METHOD } = services
  const isAppReady = new Deferred()
  const isReady = new Deferred()

  const nowTab = ref('')
  const nowIndex = ref(0)
  const err = shallowRef<Failure | null>(null)
  const scrollTop = ref(0)
  const panes = shallowReactive<OpenPane[]>([])

  let res: PageQuery = {}
  let pendingQuery: PageQuery | null = null
  let quickInOhterPage = false
  let isQueued = false
  let isLeft = false
  let configTurn = 0

  const menuList = computed(() => toTabs(store.homeConfig, store))
  const isOnTop = () => platform.pages.current() === page
  const getOpen = () => panes.find(({ url }) => url === nowTab.value)
  const getNowRef = () => getOpen()?.pane
  const scrollTo = (top: number) => page.scroller?.scrollTo({ top, behavior: 'instant' })

  function load(query: PageQuery) {
    res = toLaunch(query)
    if (res.shop_id && store.queryVal) store.queryVal.shopId = res.shop_id
  }

  async function getPage() {
    try {
      pendingQuery = res.scene ? await request(services, res) : res
    } catch (error) {
      err.value = toFailure(error)
      return
    }
    if (isLeft) return
    const { url, shop_id, header } = pendingQuery
    const hasTenant = !!header
    if (hasTenant) {
      store.shop = null
      store.userInfo = null
    }
    const reload = hasTenant || !!shop_id
    if (url) await openInner(url, shop_id, reload)
    else await getTabs(reload)
  }

  /** The tabs are built when the user comes back from the inner page. */
  async function openInner(url: string, shop_id: string | undefined, reload: boolean) {
    quickInOhterPage = true
    await getConfig(reload).catch(() => {})
    if (shop_id && store.companyType === 'agent') await store.getShop({ flag: true, shop_id }).catch(() => {})
    if (!isOnTop()) return
    // Followed once: a reload doesn't lead there again.
    platform.pages.setAddress(toAddress(page.route, pendingQuery ?? {}), page)
    await services.goPage(METHOD.decode(url))
    // A link that leads to no page leaves the user here.
    if (isOnTop()) buildTabs()
  }

  function buildTabs() {
    if (!quickInOhterPage) return
    quickInOhterPage = false
    getTabs()
  }

  const getConfig = (reload = false) => store.getHomeConfig(reload ? {} : undefined)

  async function getTabs(reload = false) {
    const turn = ++configTurn
    const isShown = !!nowTab.value && !err.value
    err.value = null
    try {
      if (hasTabs(await getConfig(reload))) isReady.resolve()
      else if (turn === configTurn) err.value = { msg: '没有店铺装修' }
    } catch (error) {
      if (turn !== configTurn) return
      const failure = toFailure(error)
      // The tabs that are held still serve, unless the company's service has ended.
      if (isShown && failure.code !== OVER) platform.feedback.toast(failure.msg)
      else err.value = failure
    }
  }

  function show() {
    buildTabs()
    if (isQueued) return
    isQueued = true
    isAppReady.done(() => isReady.done(select))
  }

  async function select() {
    const onlyPage = CONFIG.isDvBo ? '/pages_sub/live/live_list' : getOnlyPage(menuList.value)
    if (!onlyPage) {
      const code = fetchPane(nowTab.value || (res.name ?? ''))
      await nextTick()
      await getShop().catch(() => {})
      // The first tab waits only for its code, so that it isn't drawn empty.
      await (nowTab.value ? pause(SETTLE_MS) : Promise.race([code, pause(SETTLE_MS)]))
    }
    isQueued = false
    // Behind another page nothing is selected: coming back does it.
    if (!isOnTop()) return
    if (onlyPage) platform.pages.redirectTo(services.trust(onlyPage))
    else changeTab(nowTab.value || (res.name ?? ''))
  }

  /** While no shop is held, the link's comes before the server's default one. */
  function getShop() {
    const shop_id = pendingQuery?.shop_id
    if (!shop_id || store.shop) return store.getShop()
    return store.getShop({ shop_id }).catch(() => store.shop ?? store.getShop())
  }

  /** The code of the pane comes while the shop is loaded. */
  function fetchPane(url: string) {
    const tab = chooseTab(menuList.value, url)
    const source = tab && getPane(tab.url)
    return source?.load().catch(() => {})
  }

  async function changeTab(url: string, tapped = false) {
    const tab = chooseTab(menuList.value, url)
    if (!tab) return
    if (tapped && url === nowTab.value) {
      scrollTo(0)
      platform.pages.startPullDownRefresh()
      return
    }
    const before = nowTab.value
    nowTab.value = tab.url
    nowIndex.value = menuList.value.indexOf(tab)
    store.titleObj = toTitle(tab, store.titleObj)
    // A login that begins here and a reload come back to this tab.
    if (before) platform.pages.setAddress(toAddress(page.route, { ...page.query, name: tab.url }), page)
    if (err.value?.code !== OVER) err.value = null

    const open = getOpen()
    if (!open) panes.push({ url: tab.url, query: takeQuery(tab.url) })
    await nextTick()
    if (nowTab.value !== tab.url) return
    // The first tab is at its top; scrolling would only lay the page out once more.
    if (before && before !== tab.url) scrollTo(open?.pane?.__scrollTop ?? 0)
    if (open?.pane) showPane(open)
  }

  /** The launch query goes to the first pane only. */
  function takeQuery(url: string): PageQuery {
    const query = { ...pendingQuery, ...(isDecorated(url) && { uri: url }) }
    pendingQuery = null
    return query
  }

  function showPane({ pane, query }: OpenPane) {
    if (!pane) return
    if (!pane.__hasLoad) {
      pane.__hasLoad = true
      pane._onLoad({ ...query })
      pane._onReady()
    }
    pane._onShow()
  }

  /** A pane's component has come. */
  function adopt(open: OpenPane, pane: Pane) {
    open.pane = pane
    if (open.url === nowTab.value) showPane(open)
  }

  function handleMenuClick(tab: Tab, event: MouseEvent) {
    if (isOwnPage(tab.url)) {
      platform.pages.navigateTo(services.trust(tab.url))
      return
    }
    services.$report('other', {
      ct: 'areas',
      dt: 'customize',
      et: 'tab',
      action: 'click',
      loc_x: event.pageX,
      loc_y: event.pageY,
      s_val: tab.name,
      pos: (tab.sort ?? 0) - 1,
    })
    changeTab(tab.url, true)
  }

  // Somebody else got the configuration that didn't come here.
  watch(
    () => store.homeConfig,
    (config) => {
      if (hasTabs(config) && err.value && configTurn) getTabs()
    },
  )

  // Another side of the shop, or a new configuration, may take the selected tab away.
  watch(menuList, async (tabs) => {
    if (!nowTab.value || !tabs.length) return
    const index = tabs.findIndex(({ url }) => url === nowTab.value)
    nowIndex.value = index >= 0 ? index : Math.min(nowIndex.value, tabs.length - 1)
    if (index >= 0) return
    await nextTick()
    await pause(SETTLE_MS)
    const isGone = !menuList.value.some(({ url }) => url === nowTab.value)
    if (isGone && !isLeft) changeTab(menuList.value[nowIndex.value]?.url ?? '')
  })

  return {
    nowTab,
    nowIndex,
    menuList,
    panes,
    err,
    scrollTop,
    load,
    show,
    getPage,
    changeReady: () => isAppReady.resolve(),
    reloadIndex: () => getTabs(true),
    adopt,
    handleMenuClick,
    leave() {
      isLeft = true
    },
    async refresh() {
      await getTabs(true)
      const pane = getNowRef()
      if (pane?._onPullDownRefresh) pane._onPullDownRefresh()
      else page.state.refreshing = false
    },
    reachBottom: () => getNowRef()?._onReachBottom?.(),
    scroll(event: { scrollTop: number }) {
      scrollTop.value = event.scrollTop
      const pane = getNowRef()
      pane?._onPageScroll?.(event)
      if (pane) pane.__scrollTop = event.scrollTop
    },
  }
}
