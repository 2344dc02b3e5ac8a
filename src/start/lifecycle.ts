import { watch } from 'vue'
import { settleHeldCodes } from '@/areas/code/heldCodes'
import { creditSharer, inShownShop, isHome, throughHome, toOwnPage } from '@/common/navigator/links'
import type { Services } from '@/common/services'
import { CHOSEN_ADDRESS } from '@/common/store/address'
import { leadsToSwitch } from '@/common/store/company'
import { OF_SHARER } from '@/common/store/launch'
import { platform } from '@/platform'
import type { PushMessage } from '@/platform/push'
import type { ShowEvent } from '@/platform/runtime'
import { LOGGED_OUT, loadAnew } from '@/platform/storage'

const DEEP_LINK_DELAY = 300

/** Keeps the app in step with what happens to it on the phone. */
export function startLifecycle(services: Services) {
  const { push, runtime } = platform
  push.onReceive(announce)
  push.onClick((message) => services.isGuideReady.done(() => openPushed(services, message.payload)))
  services.$report('session')
  services.$report('post')
  runtime.onShow((event) => onShow(services, event))
  runtime.onHide(() => services.$report('post'))
  runtime.onHide(() => services.workplace.forget())
  runtime.onShow(() => void services.payments.askAll())
  runtime.onShow(() => void settleHeldCodes(services))
  document.addEventListener('visibilitychange', leaveWithUser)
  window.addEventListener('storage', hearOfLogout)
  watch(
    () => services.store.shop,
    (shop) => shop && nameShop(services),
  )
}

/**
 * The user may have logged out in another window, perhaps one beside this one. Out of sight, it waits: they may sign in
 * again. A visitor's, as this one is from then on, has nothing to hide.
 */
function leaveWithUser() {
  const { runtime, storage, windowStorage } = platform
  if (document.visibilityState !== 'visible' || !storage.user || !storage.get(LOGGED_OUT)) return
  // Whoever signs in next hasn't come by this link, nor chosen this address.
  runtime.forgetLaunch(OF_SHARER)
  windowStorage.remove(CHOSEN_ADDRESS)
  loadAnew()
}

/** Any other write is passed over: on a slow line, each would begin the reload once more. */
function hearOfLogout({ key }: StorageEvent) {
  if (key?.endsWith(LOGGED_OUT)) leaveWithUser()
}

/** The home page stays in the shop that the user has gone on to, also after a reload or a login. */
function nameShop(services: Services) {
  const { pages } = platform
  for (const page of pages.entries) {
    const address = isHome(page.url) ? inShownShop(services, page.url) : page.url
    if (address !== page.url) pages.setAddress(address, page)
  }
}

/** A message that comes while the app runs is shown by the app itself. */
function announce({ type, title, content, payload }: PushMessage) {
  if (platform.device.system().platform === 'android') platform.push.notify({ title, content, payload })
  else if (type === 'receive') platform.push.notify({ title, content, payload: JSON.stringify(payload) })
}

function openPushed(services: Services, payload: unknown) {
  const { page } = ((typeof payload === 'string' ? parseRecord(payload) : payload) as { page?: string }) ?? {}
  if (typeof page === 'string') services.goLink(page)
}

function parseRecord(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}

function onShow(services: Services, { path, query, scene }: ShowEvent) {
  const { store, CONFIG } = services
  const isOn = (...routes: string[]) => routes.some((route) => path.startsWith(route))
  // Every loader tells the user of its own failures.
  const quiet = () => {}

  if (query) store.followLink(query, scene)
  if (!isOn('pages/login/index', 'pages/index', 'pages/goods/detail')) {
    const shop_id = query?.shop_id
    // The page of another company's link enters that first, and then its shop. After a reload, another one may be open.
    const isElsewhere = leadsToSwitch(services, platform.pages.current()?.url ?? '')
    store
      .getHomeConfig()
      .then(async () => {
        if (!isElsewhere) await store.getShop(shop_id ? { flag: true, shop_id } : undefined)
      })
      .catch(quiet)
  }
  // These may lead away from the page: not before its question is answered, nor from what a login needs.
  if (!isOn('pages/login/index', 'pages_sub/login', 'pages/index'))
    services.hasConsent.done(() => store.allInHome({ path }).catch(quiet))
  setTimeout(() => services.hasConsent.done(() => openDeepLink(services)), DEEP_LINK_DELAY)
  if (!CONFIG.isWxwork) store.getProfile().catch(quiet)
}

/** Follows the link by which the app was opened, once: one that names a page of its own, or a shared web link. */
function openDeepLink(services: Services) {
  const { METHOD, goPage } = services
  const link = platform.runtime.launchArguments()
  platform.runtime.clearLaunchArguments()
  if (!link?.includes('://')) return
  const page = toOwnPage(services, link)
  const url = page === link ? METHOD.parse_url(link).url : page
  if (!url) return
  creditSharer(services, url)
  goPage(throughHome(url))
}
