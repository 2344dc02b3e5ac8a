import type { Component } from 'vue'
import DecoratedPage from '../home/page.vue'
import { isDecorated } from './tabs'

/** The pages that tabs show. Each works embedded as it works alone. */
const pages: Record<string, () => Promise<{ default: Component }>> = {
  ...import.meta.glob<{ default: Component }>([
    '../goods/{index,shop_goods}.vue',
    '../member/{index,team,balance}.vue',
    '../{cart,me,message}/index.vue',
    '../warehouse/{index,team}.vue',
    '../me/relation/index.vue',
  ]),
  // Nearly every home begins with it, so it comes with the app itself.
  '../home/page.vue': async () => ({ default: DecoratedPage }),
}

export interface PaneSource {
  load: () => Promise<{ default: Component }>
  props?: Record<string, unknown>
}

interface PaneRow {
  page: string
  props?: Record<string, unknown>
}

/** A decorated page of one block, which holds one kind of content. */
const content = (type: string, name: string): PaneRow => ({
  page: 'home/page',
  props: {
    initData: {
      name,
      configContent: {
        title: { bgColor: '#fff', frontColor: '#000' },
        flow: [{ type: 'unity', tabs: [{ type, name: '' }] }],
      },
    },
  },
})

const ROWS: Record<string, PaneRow> = {
  goods: { page: 'goods/index' },
  member: { page: 'member/index' },
  cart: { page: 'cart/index' },
  me: { page: 'me/index' },
  community: content('community', '种草'),
  dynamics: content('dynamics', '素材'),
  article: content('article', '成长学院'),
  message: { page: 'message/index' },
  kefu: { page: 'me/relation/index', props: { typeTabs: ['客户'] } },
  leida: { page: 'me/relation/index', props: { typeTabs: ['雷达', '群雷达'] } },
  shopGoods: { page: 'goods/shop_goods' },
  warehouse: { page: 'warehouse/index' },
  warehouse_team: { page: 'warehouse/team' },
  member_team: { page: 'member/team' },
  balance: { page: 'member/balance' },
}

/** Importing a module again takes long enough for an empty frame to be drawn. */
const loaded = new Map<string, { default: Component }>()

/** What the tab shows; nothing for a tab without a page. */
export function getPane(url: string): PaneSource | undefined {
  const row = isDecorated(url) ? { page: 'home/page' } : ROWS[url]
  const fetchCode = row && pages[`../${row.page}.vue`]
  if (!fetchCode) return undefined
  const { page, props } = row
  const load = async () => {
    const code = loaded.get(page) ?? (await fetchCode())
    loaded.set(page, code)
    return code
  }
  return { load, props }
}
