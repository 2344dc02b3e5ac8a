/*
 * Derives what the root store tells of configuration, profile and warehouse, such as colours,
 * company, wording, rights and the buying place. The values build on one another through
 * services.store: shareImgs reads mine, which reads homeConfig. That store is still being set up
 * when createGetters runs, so it may be read only inside the computed functions, which wait until
 * somebody asks.
 */
import { computed } from 'vue'
import type { Permission } from '../api/account'
import type { MineConfig } from '../api/home'
import type { ShareImages } from '../api/share'
import { isOff, merge, withoutNulls } from '../method/record'
import type { Services } from '../services'
import { STOCKS } from './buyingPlace'
import { toPageStyle } from './theme'
import type { RootGetters } from './types'

export const DEALER_WORDS = {
  jinhuo: '我要进货',
  dinghuo: '我要订货',
  yicang: '移仓',
  tihuo: '提货',
  remark: '输入留言信息',
}

export function createGetters(services: Services) {
  const isDealer = () => services.store.companyType === 'dealer'

  const pageColor = computed(() => {
    const colour = services.store.homeConfig?.skin?.color
    return colour ? `#${colour}` : ''
  })

  // The first code that isn't empty wins, so a header of '' falls through to the profile and then
  // to the build.
  const companyCode = computed(() => {
    const { CONFIG, store } = services
    const own = CONFIG.isWxwork ? undefined : store.userInfo?.app_code
    return store.queryVal?.header || own || CONFIG.header_platform
  })

  const companyType = computed(() => services.store.homeConfig?.app?.purpose ?? '')

  const mine = computed<RootGetters['mine']>(() => {
    const { mine: base, newMine } = services.store.homeConfig ?? {}
    const defaults = isDealer() && {
      ...DEALER_WORDS,
      inviteBg: services.CONFIG.settings.inviteBg,
      level: [],
    }
    // Nulls go after the merge, not before: a null in newMine thereby removes the setting of the
    // base instead of letting it show through.
    const given = withoutNulls(merge<MineConfig>(true, base, newMine))
    // With the nulls gone, a given setting replaces a default only where it has a value. For
    // anyone but a dealer, defaults is false and spreads to nothing.
    return { ...given, warehouse: { ...defaults, ...given.warehouse } }
  })

  const stock_cart_type = computed<RootGetters['stock_cart_type']>(() => {
    if (!isDealer()) return { cart_type: 'default', stock_type: '' }
    return STOCKS[services.warehouse.dhTypeGetter === 'online' ? 'cloud' : 'local']
  })

  const kefuSession = computed(() => {
    const info = services.store.userInfo?.info
    if (!info) return {}
    const session: Record<string, string | number> = { openid: info.user_id }
    if (info.phone) session.mobile = info.phone
    if (info.nickname) session.weixin = session.nickName = info.nickname
    if (info.avatar) session.avatarUrl = info.avatar
    if (info.open_user_id) session.open_user_id = info.open_user_id
    return session
  })

  const permission = computed<Permission>(() => {
    const { userInfo } = services.store
    // A dealer whose profile holds no permission gets the full set, as does everyone who is no
    // dealer.
    const granted = (isDealer() && userInfo?.permission) || { order: 1, operate: 1, invite: 1 }
    // Takes away ordering alone, and from a copy, so the profile's own record stays as it came.
    return isOff(userInfo?.info?.vip_allow_buy) ? { ...granted, order: 0 } : granted
  })

  const shareImgs = computed(() => {
    const icon = (name: string) => `${services.CONFIG.settings.staticHost}/static/image/share/${name}.svg`
    const builtIn: ShareImages = {
      wx: icon('wx'),
      post: icon('post'),
      peng: icon('peng'),
      save: icon('save'),
      download: icon('download'),
    }
    // A tenant may replace single pictures; the others stay built in.
    return { ...builtIn, ...services.store.mine.share?.imgs }
  })

  const shareId = computed(() => {
    const { isDvBo, settings } = services.CONFIG
    return isDvBo ? settings.liveShareId : (services.store.mine.share?.shareId ?? '')
  })

  const level = computed(() => {
    const held = isDealer() ? services.warehouse.agent?.level : services.store.userInfo?.info?.vip_level
    return held ?? 0
  })

  return {
    pageColor,
    pageStyle: computed(() => toPageStyle(services.store.pageColor)),
    companyCode,
    companyType,
    mine,
    stock_cart_type,
    stock_type: computed(() => services.store.stock_cart_type.stock_type),
    cart_type: computed(() => services.store.stock_cart_type.cart_type),
    kefuSession,
    permission,
    shareImgs,
    shareId,
    level,
  }
}
