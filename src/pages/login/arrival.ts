import { companyIdOf } from '@/areas/shop/ownShop'
import { POST_JSON_UNMASKED, QUIET } from '@/common/ajax/options'
import type { Id } from '@/common/api'
import type { Deferred } from '@/common/deferred'
import { decode } from '@/common/method'
import { isSameId } from '@/common/method/record'
import { inShownShop, isHome, shopKeyOf } from '@/common/navigator/links'
import type { Services } from '@/common/services'
import { shownShopId } from '@/common/store/shop'
import type { LoadingLayer } from '@/common/store/types'
import { hasStores } from '@/common/workplace'
import { platform } from '@/platform'

interface LoginPage {
  /** A link to open in place of the page, as it stands in the address. */
  readonly backUrl: string
  readonly backPage: boolean
  /** The brand that was chosen, where an app serves several. */
  readonly brandId?: Id
  /** False once the user has left it: nothing may move on from there. */
  isOpen(): boolean
  toBindPhone(): void
  getInvite(): Deferred<void, unknown> | undefined
}

const HOME = '/pages/index'

/** What follows a login: whose it is, what is still missing, and the way back to where it was asked for. */
export function createArrival(services: Services, page: LoginPage) {
  const { store, token, warehouse, $showLoading, $hideLoading } = services
  const { pages, feedback, phoneStorage } = platform
  let layer: LoadingLayer | undefined
  /** The home page is to load the shop as it is for this user. */
  let leavesShop = false

  function setLoading(on: boolean) {
    if (layer) $hideLoading(layer)
    layer = on ? $showLoading() : undefined
  }

  /** From now on messages for this user reach this phone. */
  async function registerPhone() {
    const clientId = await platform.push.clientId()
    const phone = { clientId, uuid: platform.device.id() }
    void services.$ajax('/api/appPush/save', phone, { type: 'post', isJson: true, noAlert: true })
  }

  async function reloadTenant() {
    await store.getHomeConfig({})
    // The one that is shown may be another brand's, and sells nothing here.
    if (page.brandId && !isSameId(companyIdOf(store.shop), page.brandId)) store.shop = null
    if (store.companyType !== 'agent') tellShop()
    if (!hasStores(store)) return
    const home = findHome()
    // A home page that names its shop enters it by itself, and each time counts as a visit.
    leavesShop = page.isOpen() && !!home && !!shopKeyOf(home)
    if (leavesShop) return
    // Whoever has come to a shop, or goes on with something, stays in it. Others may have one of their own.
    if (store.queryVal?.shopId || !home) await store.reloadShop()
    else await store.getShop({ flag: true })
  }

  /** Of a visitor the server remembers none: it would sell to the user in another than the one they see. */
  function tellShop() {
    const shopId = store.queryVal?.shopId && shownShopId(store)
    if (shopId) void services.$ajax('/api/user/in_shop', { shopId }, { ...POST_JSON_UNMASKED, ...QUIET })
  }

  /** The live-only build goes on in the company where the login before has lapsed. */
  async function returnToCompany() {
    const { lapsedDv } = token
    token.lapsedDv = null
    if (lapsedDv) await store.loginByToken({ company_id: lapsedDv }).catch(() => {})
  }

  async function loginSuccess(given?: string) {
    if (given) token.set(given)
    registerPhone().catch(() => {})
    services.$report('other', { ct: 'areas', dt: 'login', action: 'login' })
    setLoading(true)
    try {
      await returnToCompany()
      // The profile has open pages load anew, and for an agent's goods the server must know the shop by then.
      await reloadTenant().catch(() => {})
      await store.getProfile(true)
    } catch {
      return
    } finally {
      setLoading(false)
    }
    if (page.isOpen()) await loginEnd()
  }

  async function loginEnd() {
    const phone = store.userInfo?.info.phone
    if (!phone) {
      page.toBindPhone()
      feedback.toast('请绑定手机号')
      return
    }
    phoneStorage.set('login_phone', phone)
    await page
      .getInvite()
      ?.promise()
      .then(
        () => page.isOpen() && welcome(),
        () => page.isOpen() && goBack(),
      )
  }

  function welcome() {
    if (store.companyType === 'dealer' && !warehouse.agent?.activated) {
      pages.redirectTo('/pages_sub/warehouse/purchase_number')
      return
    }
    feedback.toast('登录成功', { icon: 'success' })
    goBack()
  }

  /** The home alone isn't gone back to but opened anew, on the same tab, as it depends on the user. */
  function findHome(): string | undefined {
    const asked = decode(page.backUrl)
    if (asked) return isHome(asked) ? inShownShop(services, asked) : undefined
    const below = pages.entries.at(-2)?.url ?? HOME
    return !page.backPage && pages.entries.length < 3 && isHome(below)
      ? inShownShop(services, below)
      : undefined
  }

  function goBack() {
    const home = findHome()
    leavesShop = false
    if (home) return void services.goPage(home)
    if (!page.backUrl || !pages.redirectTo(decode(page.backUrl))) pages.navigateBack()
    store.allInHome({ path: pages.current()?.route }).catch(() => {})
  }

  return {
    loginSuccess,
    leave() {
      setLoading(false)
      // The user has turned back to a home page that doesn't open anew.
      if (leavesShop) store.reloadShop().catch(() => {})
    },
  }
}
