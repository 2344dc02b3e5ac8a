import { computed, nextTick, ref, shallowRef, watch } from 'vue'
import { askAhead } from '@/areas/layout/decoratedPage'
import type { Failure } from '@/common/api'
import { Deferred } from '@/common/deferred'
import type { Services } from '@/common/services'
import { leadsToSwitch } from '@/common/store/company'
import { platform } from '@/platform'
import type { PageEntry, PageQuery } from '@/platform/pages'
import { toAddress } from './launch'
import { createLink } from './link'
import { createOpenPanes } from './openPanes'
import { getPane } from './panes'
import { chooseTab, getOnlyPage, hasTabs, isDecorated, isOwnPage, type Tab, toTabs, toTitle } from './tabs'

/** Lets the page settle before its tab is selected again by itself. */
const SETTLE_MS = 150

/** The failure code of a company whose service has ended. */
export const OVER = -60

const pause = (time: number) => new Promise((resolve) => setTimeout(resolve, time))

const toFailure = (error: unknown): Failure => {
  const failure = error as Partial<Failure> | undefined
  return { ...failure, msg: failure?.msg || '网络错误' }
}

/** The home shell: follows the launch link, builds the tabs and selects one. */
export function createShell(services: Services, page: PageEntry) {
  const { store, CONFIG, METHOD } = services
  const isAppReady = new Deferred()
  const isReady = new Deferred()

  const link = createLink(services)
  const open = createOpenPanes(page)
  const { nowTab } = open
  const nowIndex = ref(0)
  const err = shallowRef<Failure | null>(null)

  /** The link has led to an inner page: the tabs are built when the user comes back from there. */
  let isInside = false
  /** A selection is on its way. */
  let isQueued = false
  let isLeft = false
  let configTurn = 0

  const menuList = computed(() => toTabs(store.homeConfig, store))
  const isOnTop = () => platform.pages.current() === page

  async function getPage() {
    const query = await link.follow().catch((error) => {
      err.value = toFailure(error)
    })
    if (!query || isLeft) return
    const { url, shop_id } = query
    const reload = !!shop_id
    if (url) await openInner(query, url, reload)
    else await getTabs(reload)
  }

  async function openInner(query: PageQuery, url: string, reload: boolean) {
    isInside = true
    await getConfig(reload).catch(() => {})
    const inner = METHOD.decode(url)
    if (query.shop_id && !leadsToSwitch(services, inner)) await link.enterShop().catch(() => {})
    if (!isOnTop()) return
    // Followed once: a reload doesn't lead there again.
    platform.pages.setAddress(toAddress(page.route, query), page)
    await services.goLink(inner)
    // A link that leads to no page leaves the user here.
    if (isOnTop()) buildTabs()
  }

  function buildTabs() {
    if (!isInside) return
    isInside = false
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
    services.workplace.leave().catch(() => {})
    buildTabs()
    if (isQueued) return
    isQueued = true
    isAppReady.done(() => isReady.done(select))
  }

  async function select() {
    const onlyPage = CONFIG.isDvBo ? '/pages_sub/live/live_list' : getOnlyPage(menuList.value)
    if (!onlyPage) {
      const code = fetchPane(nowTab.value || link.tab())
      await nextTick()
      await link.enterShop().catch(() => {})
      // The first tab waits only for its code, so that it isn't drawn empty.
      await (nowTab.value ? pause(SETTLE_MS) : Promise.race([code, pause(SETTLE_MS)]))
    }
    isQueued = false
    // Behind another page nothing is selected: coming back does it.
    if (!isOnTop()) return
    if (onlyPage) platform.pages.redirectTo(services.trust(onlyPage))
    else changeTab(nowTab.value || link.tab())
  }

  /** The code of the pane comes while the shop is loaded, and what the first one consists of. */
  function fetchPane(url: string) {
    const tab = chooseTab(menuList.value, url)
    if (tab && !nowTab.value && isDecorated(tab.url)) askAhead(services, tab.url.replace('page_', ''))
    const source = tab && getPane(tab.url)
    return source?.load().catch(() => {})
  }

  async function changeTab(url: string, tapped = false) {
    const tab = chooseTab(menuList.value, url)
    if (!tab) return
    if (tapped && url === nowTab.value) {
      open.scrollTo(0)
      platform.pages.startPullDownRefresh()
      return
    }
    nowIndex.value = menuList.value.indexOf(tab)
    store.titleObj = toTitle(tab, store.titleObj)
    // A login that begins here and a reload come back to this tab.
    if (nowTab.value) platform.pages.setAddress(toAddress(page.route, { ...page.query, name: tab.url }), page)
    if (err.value?.code !== OVER) err.value = null

    // The launch query goes to the first pane only.
    await open.select(tab.url, () => ({ ...link.take(), ...(isDecorated(tab.url) && { uri: tab.url }) }))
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
    panes: open.panes,
    err,
    scrollTop: open.scrollTop,
    load: link.read,
    show,
    getPage,
    changeReady: () => isAppReady.resolve(),
    reloadIndex: () => getTabs(true),
    adopt: open.adopt,
    handleMenuClick,
    leave() {
      isLeft = true
    },
    async refresh() {
      await getTabs(true)
      open.refresh()
    },
    reachBottom: open.reachBottom,
    scroll: open.scroll,
  }
}
