/*
 * Holds the rules of the goods management list: its tabs, its batch modes, what may be done with
 * each item and where editing leads. The batch modes for stock lead to a shared confirmation page,
 * which tells them apart by the `action` in the address; a count has none.
 */
import type { ShelfCounts, ShopGoods } from '@/common/api/shelf'
import type { ShopSwitches } from '@/common/api/shop'
import { pageAddress } from '@/common/method/url'

export const TABS = [
  { label: '售卖中', state: 'in_sale', count: 'in' },
  { label: '已下架', state: 'off_shelf', count: 'off' },
  { label: '全部商品', state: 'all', count: 'all' },
] as const

/**
 * A count of 12 gives "售卖中(12)"; 0 or a missing count leaves the bare label.
 */
export const tabLabels = (counts?: ShelfCounts | null) =>
  TABS.map(({ label, count }) => (counts?.[count] ? `${label}(${counts[count]})` : label))

interface BatchMode {
  /** The button that ends it. */
  closing: string
  /** The stock page that the ticked goods go to. */
  next?: string
  /** Goods that the shop has taken off don't take part. */
  skipsShelvedOff?: boolean
}

const CONFIRM = '/pages_sub/goods/inventory_confirm'

export type Mode = 'select' | 'warehouse' | 'out_stock' | 'inventory'

export const MODES: Record<Mode, BatchMode> = {
  select: { closing: '完成' },
  warehouse: { closing: '确认入库', next: `${CONFIRM}?action=warehouse`, skipsShelvedOff: true },
  out_stock: { closing: '确认出库', next: `${CONFIRM}?action=out_stock`, skipsShelvedOff: true },
  inventory: { closing: '选品盘点', next: CONFIRM },
}

/**
 * Without a mode all goods take part. State 2 is left out only when stock goes in or out, so such
 * goods can still be counted.
 */
export const takesPart = (mode: Mode | undefined, { state }: ShopGoods) =>
  !(mode && MODES[mode].skipsShelvedOff && state === 2)

export type Deed = '下架' | '上架' | '编辑' | '删除'

/**
 * State 1 is offered "下架", any other state "上架". Deleting needs the right, state 2 and goods of
 * the shop's own, all at once.
 */
export function deedsOf({ state, isOwnGoods }: ShopGoods, rights: ShopSwitches): Deed[] {
  const offered: [Deed, unknown][] = [
    [state === 1 ? '下架' : '上架', rights.modify_shelves],
    ['编辑', true],
    ['删除', rights.select_goods && state === 2 && !!isOwnGoods],
  ]
  return offered.filter(([, isOffered]) => isOffered).map(([deed]) => deed)
}

/**
 * Own goods open in the full editor; others open in the detail page with the `modify` action.
 */
export const editorAddress = ({ goodsId: id, isOwnGoods }: ShopGoods) =>
  isOwnGoods
    ? pageAddress('/pages_sub/goods/add', { id })
    : pageAddress('/pages_sub/goods/manage_detail', { id, action: 'modify' })
