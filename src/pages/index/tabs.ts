import { isSeller } from '@/areas/shop/ownShop'
import { objKeyTransfer } from '@/common/ajax/keyCase'
import type { CompanyType, HomeConfig, MineConfig, TabEntry } from '@/common/api/home'
import type { ShopRecord } from '@/common/api/shop'
import type { TitleRecord } from '@/common/store/types'
import { glyphs } from '@/components/icon/glyphs'

export interface Tab extends TabEntry {
  /** The glyph of the tab, drawn when it has no pictures. */
  icon?: string
}

const ICONS = new Map([
  ['home', glyphs.home],
  ['goods', glyphs.category],
  ['member', glyphs.member],
  ['cart', glyphs.cart],
  ['me', glyphs.me],
  ['dynamics', glyphs.discover],
  ['community', glyphs.discover],
  ['article', glyphs.college],
  ['message', glyphs.message],
  ['member_team', glyphs.team],
  ['warehouse', glyphs.warehouse],
  ['warehouse_team', glyphs.team],
  ['balance', glyphs.wallet],
  ['unity', glyphs.message],
  ['kefu', glyphs.message],
  ['leida', glyphs.message],
  ['explore', glyphs.explore],
])

export const isDecorated = (url: string) => url.startsWith('page_')
export const isOwnPage = (url: string) => url.startsWith('/pages')

export interface Viewer {
  companyType: CompanyType | ''
  mine: Pick<MineConfig, 'tabs'>
  shop: ShopRecord | null
  onGoshop: 'seller' | 'buyer'
}

/** The tabs that the owner of an agent shop sees differ by the side from which the shop is looked at. */
function getAllowed(viewer: Viewer): string[] | undefined {
  const { companyType, mine, shop } = viewer
  if (companyType !== 'agent' || !shop?.shop_id) return undefined
  return isSeller(viewer) ? mine.tabs?.seller : mine.tabs?.buyer
}

/** A tab that leads nowhere must not take the others with it. */
const readTabs = (config: HomeConfig | null) =>
  Array.isArray(config?.tab) ? config.tab.filter((tab) => tab?.url && typeof tab.url === 'string') : []

export const hasTabs = (config: HomeConfig | null) => readTabs(config).length > 0

/** The tabs of the bar, in the order of the configuration. */
export function toTabs(config: HomeConfig | null, viewer: Viewer): Tab[] {
  const allowed = getAllowed(viewer)
  return objKeyTransfer(readTabs(config), 'lower')
    .filter(({ url }) => !allowed?.length || allowed.includes(url))
    .map((tab) => ({ ...tab, icon: ICONS.get(isDecorated(tab.url) ? 'home' : tab.url) }))
}

/** A company may have no tabs but one page. */
export const getOnlyPage = ([first, second]: Tab[]) =>
  first && !second && isOwnPage(first.url) ? first.url : undefined

/** The tab that is meant: the named one, else the default, else the first. */
export const chooseTab = (tabs: Tab[], url: string): Tab | undefined =>
  tabs.find((tab) => tab.url === url) ?? tabs.find((tab) => tab.def) ?? tabs[0]

/** What the title bar shows for a tab. A decorated page brings its own colours: until then they stay. */
export function toTitle({ url, name }: Tab, held: TitleRecord | null): TitleRecord {
  if (isDecorated(url) && held) return { ...held, uri: url, title: name }
  const colours =
    url === 'me'
      ? { frontColor: held?.frontColor ?? '', bgColor: held?.bgColor ?? '' }
      : { frontColor: '#000000', bgColor: '#ffffff' }
  return { uri: url, title: name, ...colours, isSticky: true }
}
