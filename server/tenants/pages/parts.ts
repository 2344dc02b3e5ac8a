import type {
  BlockHead,
  PageBlock,
  PageConfig,
  QuickEntry,
  SearchBlockEntry,
} from '@/common/api/home/decoration'
import { entryIcon, hero, tile } from '../../media'
import type { Hue } from '../../pictures/drawings'
import type { Tenant } from '../tenant'

/** What a page is made with, at the moment that it is asked for. */
export interface Setting {
  tenant: Tenant
  /** Seconds to the end of the day. */
  untilMidnight: number
}

/** A company's decorated pages, by their ids. */
export type Pages = Record<number, (setting: Setting) => PageConfig>

export const head = (title: string, sub_title?: string): BlockHead => ({
  title,
  sub_title,
  title_fontBold: 1,
  has_more_name: '更多',
})

export const messages: SearchBlockEntry = { type: 'message', name: '消息', link: '/pages/message/index' }

/** The bar in the theme's colour. */
export const search = (list: SearchBlockEntry[], more?: Partial<PageBlock<'search'>>): PageBlock => ({
  type: 'search',
  isThemeColor: 1,
  list,
  ...more,
})

type Slide = [icons: string, title: string, line: string, hue: Hue, link: string]

/** Pictures that take turns. The icons of each are joined by blanks. */
export const heroes = (...slides: Slide[]): PageBlock => ({
  type: 'banner',
  isPadding: 1,
  ratio: 750 / 320,
  list: slides.map(([icons, title, line, hue, link]) => ({
    img: hero(icons.split(' '), title, line, hue),
    link,
  })),
})

export const tiles = (...rows: [icon: string, title: string, line: string, link: string][]): PageBlock => ({
  type: 'banner',
  isPadding: 1,
  col: 2,
  ratio: 344 / 160,
  list: rows.map(([icon, title, line, link], view) => ({ img: tile(icon, title, line, view), link })),
})

type Entry = [name: string, icon: string, hue: Hue, link: string, more?: QuickEntry]

export const toEntry = ([name, icon, hue, link, more]: Entry): QuickEntry => ({
  name,
  img: entryIcon(icon, hue),
  link,
  ...more,
})

export const entries = (col: number, ...rows: Entry[]): PageBlock => ({
  type: 'lnk',
  isBlock: 1,
  col,
  list: rows.map(toEntry),
})

/** The badge of an entry: a count in the user's profile. */
export const counted = (pn: string): QuickEntry => ({ api: '/api/user/profile', pn })

export const topCategories = ({ categories }: Tenant) => categories.filter(({ parentId }) => !parentId)

/** The goods of each category, shown while the strip has chosen it. */
export const byCategory = (tenant: Tenant, col: number) =>
  topCategories(tenant).map(
    ({ id, name }): PageBlock => ({
      type: 'goods',
      id,
      ...head(name),
      col,
      num: 6,
      query: { condition: 'cat_id', cat_id: id },
    }),
  )

export const tabsOf = (tenant: Tenant) => topCategories(tenant).map(({ id, name }) => ({ id, name }))

/** Goods by the last digits of their ids. */
export const chosen = ({ companyId }: Tenant, ...numbers: number[]) => ({
  condition: 'ids',
  ids: numbers.map((number) => companyId * 10 + number),
})
