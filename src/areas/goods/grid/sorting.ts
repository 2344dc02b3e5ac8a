import type { GoodsRecord } from '@/common/api/goods'

/** `_index` is its place in the order of arrival. */
export type SortedGoods = GoodsRecord & { _index?: number }

export interface SortEntry {
  name: string
  attr: keyof typeof RANKS
  /** "asc" turns the order round: it puts the dearest first. */
  default: '' | 'asc' | 'des'
  /** "multiple": each tap flips it. */
  type: 'single' | 'multiple'
}

const lowestPrice = ({ spec, price }: GoodsRecord) =>
  spec?.length ? Math.min(...spec.map((one) => one.price)) : (price ?? 0)

/** The lower comes first. */
const RANKS = {
  '': (goods: SortedGoods) => goods._index ?? 0,
  sales: (goods: SortedGoods) => -(goods.total_sales ?? 0),
  price: lowestPrice,
}

export const sortEntries = (): SortEntry[] => [
  { name: '新品', attr: '', default: '', type: 'single' },
  { name: '销量', attr: 'sales', default: 'des', type: 'single' },
  { name: '价格', attr: 'price', default: 'asc', type: 'multiple' },
]

export function sortGoods(list: readonly SortedGoods[], entry: SortEntry): SortedGoods[] {
  const rank = RANKS[entry.attr]
  const sign = entry.default === 'asc' ? -1 : 1
  return [...list].sort((one, other) => sign * (rank(one) - rank(other)))
}
