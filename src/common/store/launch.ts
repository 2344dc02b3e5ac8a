import { platform } from '@/platform'
import type { PageQuery } from '@/platform/pages'
import type { Id } from '../api'
import type { LaunchQuery } from '../api/common'
import type { Services } from '../services'

/** What a link says of whoever has shared it, and adds to orders. It belongs to the user who followed it. */
const NO_ORIGIN = { t_share: 0, invite_code: '', force: false, source: '', attach: '', ddl: '' }

type Origin = Pick<LaunchQuery, keyof typeof NO_ORIGIN>

/** The link's own names for these. */
export const OF_SHARER = ['share_time', 'invite_code', 'force', 'source', 'attach', 'ddl']
const IN_LINK = [...OF_SHARER, 'header']
/** What it names of its company. */
const OF_COMPANY = ['shop_id', 'templateId']
/** Kept for a reload: the shop that the server has picked, where nobody has chosen one. */
const PICKED = 'picked_shop'

function originOf({ t_share, invite_code, force, source, attach, ddl }: LaunchQuery): Origin {
  return { t_share, invite_code, force, source, attach, ddl }
}

/** The launch parameters, and whose they are. */
export function createLaunch(services: Services) {
  /** Of a user whose login has lapsed. */
  let waiting: { user: string; origin: Origin } | undefined

  /** All that follows is asked of this company, or of the build's own. What is held of another one goes. */
  function enterCompany(header: string) {
    const { store, CONFIG } = services
    const before = store.companyCode
    if (store.queryVal) store.queryVal.header = header
    if (header) platform.runtime.addToLaunch({ header })
    // The profile that is held names its company, too.
    if (before === (header || CONFIG.header_platform)) return
    store.homeConfig = null
    store.shop = null
    store.changUserInfo(null)
  }

  /** A reload goes on in the shop that is shown by now, and not in that of the link. */
  function keepShop(shopId?: Id, isChosen = true) {
    const { queryVal } = services.store
    const [name, other] = isChosen ? ['shop_id', PICKED] : [PICKED, 'shop_id']
    if (queryVal) {
      queryVal.shopId = shopId && isChosen ? String(shopId) : ''
      delete queryVal.pickedShop
    }
    platform.runtime.forgetLaunch([other, ...(shopId ? [] : [name])])
    if (shopId) platform.runtime.addToLaunch({ [name]: String(shopId) })
  }

  return {
    enterCompany,
    keepShop,
    /**
     * A link has opened the app or brought it to the front. What it doesn't name stays, but for the moment of
     * sharing. Of another company, it stands alone.
     */
    follow(query: PageQuery, scene = '') {
      const { store } = services
      const held = store.queryVal
      const isElsewhere = !!held && !!query.header && query.header !== store.companyCode
      const before = isElsewhere ? null : held
      if (isElsewhere) platform.runtime.forgetLaunch([...IN_LINK, ...OF_COMPANY, PICKED])
      platform.runtime.addToLaunch(query)
      store.queryVal = {
        _firstData: true,
        t_share: query.share_time || 0,
        invite_code: query.invite_code || before?.invite_code || '',
        force: query.force || before?.force || false,
        source: query.source || before?.source || '',
        attach: query.attach || before?.attach || '',
        header: held?.header || '',
        scene,
        templateId: query.templateId || before?.templateId || '',
        ddl: query.ddl || before?.ddl || '',
        shopId: query.shop_id || before?.shopId || '',
        ...(query[PICKED] && { pickedShop: query[PICKED] }),
      }
      if (query.header) enterCompany(query.header)
    },
    /** Until the user is back, nobody registers with the code that they came by. */
    putAside(user: string) {
      const { queryVal } = services.store
      if (!queryVal || waiting) return
      waiting = { user, origin: originOf(queryVal) }
      Object.assign(queryVal, NO_ORIGIN)
    },
    /** Somebody has signed in. A link that was followed meanwhile is theirs. */
    handBack(user: string) {
      const { queryVal } = services.store
      const left = waiting
      waiting = undefined
      if (!queryVal || left?.user !== user) return
      const hasNewer = Object.values(originOf(queryVal)).some(Boolean)
      if (!hasNewer) Object.assign(queryVal, left.origin)
    },
    /** Also forgets the shop, and takes the app back to its own company. */
    end() {
      const { store } = services
      waiting = undefined
      platform.runtime.forgetLaunch(IN_LINK)
      keepShop()
      store.shop = null
      if (!store.queryVal) return
      Object.assign(store.queryVal, NO_ORIGIN)
      if (store.companyCode !== services.CONFIG.header_platform) {
        store.queryVal.templateId = ''
        platform.runtime.forgetLaunch(['templateId'])
      }
      enterCompany('')
      if (!store.homeConfig) store.getHomeConfig().catch(() => {})
    },
  }
}

export type Launch = ReturnType<typeof createLaunch>
