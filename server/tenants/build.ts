/*
 * Builds a whole company from the few facts in Given: its settings, four shops, people, goods and
 * funds. Ids are offsets from `first`, so two companies need firsts far enough apart, like 3000
 * and 5000, for their ids not to meet. What Given holds is laid over the usual data or added
 * beside it, and the result is frozen.
 */
import type { CompanyType, MineConfig, TabEntry } from '@/common/api/home'
import type { DeliverySwitches, ShopRecord } from '@/common/api/shop'
import { banner, lineIcon, square, terms } from '../media'
import type { Pool } from '../model/pools'
import { buildCatalogue, type Catalogue } from './catalogue'
import { usualGoodsPage } from './goodsPage'
import { usualFunds, usualPeople } from './people'
import type { Funds, Person, Tenant } from './tenant'

interface Given {
  /**
   * Compared with the platform code that a request names. With a suffix it also gives the default
   * map keys, such as velmora-agent-nearby.
   */
  code: string
  /** Ids of the company, its shops, people and goods are counted from here. */
  first: number
  brand: string
  /** An icon. */
  emblem: string
  purpose: CompanyType
  /**
   * Six hex digits without a "#". It also colours the icon of the selected tab.
   */
  color: string
  /** The first is the default. A line icon stands where the app has none for the url. */
  tabs: [url: string, name: string, icon?: string][]
  pages: Tenant['pages']
  /**
   * Its detail, agent, login and account are merged with the usual ones, so a login of { onlyPass:
   * 1 } keeps the logo and agreements. Any other key replaces the default whole.
   */
  mine: MineConfig
  catalogue: Catalogue
  /** Laid over the usual people, by their last digit. */
  people?: Record<number, Partial<Person>>
  /** Beside the usual ones. */
  morePeople?: Person[]
  pools?: Pool[]
  /** Beside the usual ones. */
  funds?: Funds[]
  /** How its shops deliver, beside express. */
  delivery?: DeliverySwitches
}

const PLACE = { province: '浙江省', city: '杭州市', county: '西湖区', detail: '文三路478号' }
const GOODS_RIGHTS = { select_goods: 1, modify_price: 1, modify_shelves: 1 } as const

/**
 * Freezes in place and returns the same object, so nested parts of Given are frozen too, not
 * copied. Objects reached twice, like the company of the four shops, do no harm, but a cycle would
 * never end.
 */
function freeze<T>(value: T): T {
  if (value && typeof value === 'object') Object.values(Object.freeze(value)).forEach(freeze)
  return value
}

/** A company with its head shop and three shops of its people: an open one, a frozen one and a removed one. */
export function buildTenant(given: Given): Tenant {
  const { code, first, brand, emblem, purpose, color, mine, catalogue } = given
  const company = { company_id: first, company_name: brand, company_code: code, shop_id: first + 1 }
  // With a first of 3000, key 6 changes user 3006. The overlay is shallow: an `info` given here
  // would replace the whole info. People from morePeople are added later and get no overlay.
  const people = usualPeople(first).map((one) => ({ ...one, ...given.people?.[one.info.user_id - first] }))
  // `more` is spread last, so it can override any field; that is how the frozen and the removed
  // shop differ from an open one. Delivery likewise comes after the express switch and could turn
  // it off.
  const shop = (shop_id: number, name: string, user_id: number, more?: Partial<ShopRecord>): ShopRecord => ({
    shop_id,
    company_id: first,
    name,
    phone: '4008001234',
    cover: square(emblem),
    shop_logo: square(emblem, 2),
    bg: [{ url: banner([emblem], name, '好物都在这里') }],
    share_title: `${name}，好物都在这里`,
    user_id,
    user_state: 1,
    is_delete: 0,
    shop_state: 1,
    in_business: 1,
    switchable: mine.agent?.mutipleShop ? 1 : 0,
    ...PLACE,
    address: { ...PLACE, longitude: 120.126, latitude: 30.276 },
    config: { logistics_express: 1, ...GOODS_RIGHTS, ...given.delivery },
    company,
    ...more,
  })
  // Code that needs to change any of this must work on a copy, as a write to a frozen object
  // throws in a module. With a first of 3000 the head shop is 3001 and belongs to user 3000, while
  // shop 3002 belongs to user 3004. The first tab alone gets def 1, and sort counts from 1.
  return freeze({
    code,
    companyId: first,
    config: {
      templateId: first,
      app: { purpose },
      skin: { color },
      mine: {
        kefu: '/pages_plugins/kefu/qiyu',
        qiyu: { appid: 'YXwxapp0001', key: '0123456789abcdef0123456789abcdef' },
        share: { shareId: 'gh_0123456789ab' },
        defaultIcon: {},
        ...mine,
        detail: { ...usualGoodsPage, ...mine.detail },
        agent: { amapKey1: `${code}-nearby`, amapKey2: `${code}-geocode`, ...mine.agent },
        login: {
          logo: square(emblem),
          agree: [
            { name: '用户协议', url: terms('用户协议') },
            { name: '隐私政策', url: terms('隐私政策') },
          ],
          ...mine.login,
        },
        account: { showDeregister: 1, ...(mine.account as object | undefined) },
      },
      tab: given.tabs.map(
        ([url, name, icon], index): TabEntry => ({
          url,
          name,
          def: index === 0 ? 1 : 0,
          sort: index + 1,
          ...(icon && { icon_def: lineIcon(icon, '5c5c66'), icon_sel: lineIcon(icon, color) }),
        }),
      ),
      config: {
        moduleControl: [{ on: true, config: { term: 'client', moduleKey: 'radar.*' } }],
      },
    },
    pages: given.pages,
    companyConfig: { stockChangeType: 'total' },
    shops: [
      shop(first + 1, `${brand}旗舰店`, first),
      shop(first + 2, '陈掌柜的小店', first + 4, { agent: { level: { name: '金牌店主' } } }),
      shop(first + 3, '大伟的小店', first + 3, { user_state: 2 }),
      shop(first + 4, '已关闭的小店', first + 8, { is_delete: 1 }),
    ],
    people: [...people, ...(given.morePeople ?? [])],
    ...buildCatalogue(catalogue, first, purpose),
    pools: given.pools ?? [],
    funds: [...usualFunds(first), ...(given.funds ?? [])],
  })
}
