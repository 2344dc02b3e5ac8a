/*
 * Describes the filters of the goods shelf and the entries of its floating menu as data. Each
 * filter names the field that it narrows and its choices, and chosenName leads back from a
 * narrowing to the caption in force.
 */
import type { ShelfFilter } from '@/common/api/shelf'

export type Narrowing = Pick<ShelfFilter, 'state' | 'stock_state' | 'sales_state'>

export interface Filter {
  field: keyof Narrowing
  title: string
  /** The first is chosen at the start. An empty value isn't sent. */
  choices: { name: string; value: string }[]
}

/**
 * Object.entries keeps the order in which these names are written, so the first one listed becomes
 * the first choice.
 */
const filter = (field: Filter['field'], title: string, names: Record<string, string>): Filter => ({
  field,
  title,
  choices: Object.entries(names).map(([name, value]) => ({ name, value })),
})

export const FILTERS = [
  filter('state', '商品状态', { 全部商品: 'all', 售卖中: 'in_sale', 已下架: 'off_shelf' }),
  filter('stock_state', '库存状态', { 全部库存: '', 库存充裕: 'adequate', 库存不足: 'insufficient' }),
  filter('sales_state', '销售情况', { 全部销量: '', 滞销: 'unsalable', 非滞销: 'non_unsalable' }),
]

/**
 * An unset field counts as the empty value, which gives 全部库存 for stock_state; state has no empty
 * choice, so there it gives undefined.
 */
export const chosenName = ({ field, choices }: Filter, narrowing: Narrowing) =>
  choices.find(({ value }) => value === (narrowing[field] ?? ''))?.name

/** The floating menu, with the switch that hides each entry. */
export const STOCK_TOOLS = [
  { label: '盘点', icon: 'task', url: '/pages_sub/goods/inventory_record', hiddenBy: 'hideInventory' },
  { label: '调拨', icon: 'swap', url: '/pages_third/goods/stock_transfer', hiddenBy: 'hideTransfer' },
  { label: '库存记录', icon: 'history', url: '/pages_sub/goods/store_record', hiddenBy: 'hideStoreRecord' },
] as const
