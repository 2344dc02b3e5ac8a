import { platform } from '@/platform'
import { isDocument } from '@/platform/webAddress'
import type { VisitRecord } from '../api/common'
import type { Services } from '../services'
import { LOGIN_PAGE } from '../store/login'
import { openCustomerService } from './customerService'
import {
  creditSharer,
  enterSharersShop,
  isHome,
  otherCompanyOf,
  throughHome,
  toCurrentPath,
  toMapPoint,
  toOwnPage,
} from './links'
import { fillInviteCode } from './placeholders'
import { createTrust, type Trust, WEB_HOST } from './trust'

interface LinkOptions {
  url: string
  /** Takes the place of the current page. */
  replace?: boolean
}

export type Link = string | LinkOptions

/** How pages move on, and the small services beside it. */
export interface Navigator extends Trust {
  /**
   * Opens whatever the link means, as a stranger's unless it has gone through `trust`. Resolves once it has
   * asked for the navigation; never rejects.
   */
  goPage(link?: Link | null): Promise<void>
  /**
   * Opens a link that somebody may have shared, and credits them: a notification's, that of a scanned code, or one
   * that such a link opens above the home page.
   */
  goLink(link: string): Promise<void>
  /** A record, such as a tap event, counts as one page. */
  goBack(delta?: number | object): void
  /** Opens customer service with the JSON text of a session record, by default the user's. */
  goKefuForApp(text?: string): void
  sendRecord(visit: VisitRecord): void
  telphone(number: string): void
  sendFormId(value?: unknown): void
}

/** A second tap within this time opens nothing. */
const GUARD_MS = 500

export function createNavigator(services: Services): Navigator {
  const { trust, isTrusted } = createTrust(services)

  function follow({ url, replace }: LinkOptions) {
    const { store } = services
    const open = (page: string) => platform.pages[replace ? 'redirectTo' : 'navigateTo'](page)

    if (url.startsWith('scan://')) {
      services.wechat.scanQRCode({ success: followScanned })
    } else if (url.startsWith('location://')) {
      const point = toMapPoint(url)
      if (point) platform.maps.open(point)
    } else if (url.startsWith('mini://')) {
      platform.feedback.toast('请在小程序打开')
    } else if (!url.startsWith('/') && url.includes('://')) {
      // The web host fills the other placeholders: it shares the address as it gets it.
      const address = isTrusted(url) ? trust(fillInviteCode(url, store.userInfo?.info)) : url
      if (isDocument(address)) platform.device.openUrl(address)
      else open(`/${WEB_HOST}?src=${encodeURIComponent(address)}`)
    } else if (isHome(url)) {
      platform.pages.reLaunch(url)
    } else if (url.startsWith('page_')) {
      open(`/pages/home/page?uri=${url}`)
    } else if (!url.startsWith('appid_')) {
      openAppPage(toCurrentPath(url, services.CONFIG.tansformPage), open)
    }
  }

  function openAppPage(link: string, open: (page: string) => void) {
    const { store, token, CONFIG } = services
    if (store.navigateToClicked) return
    store.navigateToClicked = true
    setTimeout(() => {
      store.navigateToClicked = false
    }, GUARD_MS)

    if (token.token || CONFIG.noTokenPages.some((page) => link.startsWith(page))) {
      open(link)
      return
    }
    // Whoever else needs a token now opens no second login page, and one just opened gives way to this.
    if (store.loginStatus === 0) store.setLoginStatus(1)
    const isOpen = platform.pages.current()?.route === LOGIN_PAGE
    platform.pages[isOpen ? 'redirectTo' : 'navigateTo'](`/${LOGIN_PAGE}?reback=${encodeURIComponent(link)}`)
  }

  function followScanned(text: string) {
    const { METHOD } = services
    if (text.includes('/pages/order/write_off')) {
      const { orderId, orderNo, code } = METHOD.parse_url(text)
      if (orderId && orderNo && code) {
        const query = `id=${encodeURIComponent(orderId)}&whose=seller&code=${encodeURIComponent(code)}`
        services.goPage(`/pages/me/order_detail?${query}`)
      } else {
        platform.feedback.toast('请使用正确的核销码')
      }
      return
    }
    const serial = METHOD.getScanSn(text)?.trim()
    if (serial) services.goPage(`/pages_sub/fake/index?inner=1&sn=${encodeURIComponent(serial)}`)
    else goLink(text)
  }

  /** Whoever scans the code of an unknown company stays where they are, and so does who has turned back meanwhile. */
  async function canEnter(company: string): Promise<boolean> {
    const page = platform.pages.current()
    const options = { noToken: true, loading: true, company }
    const answer = services.$ajax('/api/app/config/template', {}, options).promise()
    const isKnown = await answer.then(
      ({ data }) => !!data,
      () => false,
    )
    return isKnown && platform.pages.current() === page
  }

  async function goLink(link: string) {
    const page = toOwnPage(services, link)
    const company = otherCompanyOf(services, page)
    if (company && !(await canEnter(company))) return
    creditSharer(services, page)
    if (company) return services.goPage(throughHome(page))
    const entering = isHome(page) ? undefined : enterSharersShop(services, page)
    if (entering) await entering
    return services.goPage(page)
  }

  return {
    trust,
    isTrusted,
    async goPage(link) {
      platform.device.hideKeyboard()
      const options = typeof link === 'string' ? { url: link } : link
      if (typeof options?.url === 'string' && options.url) follow(options)
    },
    goLink,
    goBack(delta) {
      platform.pages.navigateBack(typeof delta === 'number' ? delta : 1)
    },
    goKefuForApp: (text) => openCustomerService(services, text),
    sendRecord(visit) {
      const { store, CONFIG } = services
      const shop_id = visit.shop_id ?? store.shop?.shop_id
      if (!shop_id || CONFIG.isWxwork) return
      const record = { ...store.queryVal, ...visit, shop_id }
      void services.$ajax('/api/radar/action', record, { type: 'post', noAlert: true })
    },
    telphone(number) {
      if (number && !String(number).includes('*')) platform.device.call(number)
    },
    sendFormId() {},
  }
}
