import type { GoodsRecord } from '@/common/api/goods'
import type { GoodStyle } from '@/common/api/goods/lists'
import type { GoodsCard } from '@/common/filters/goods'
import { marketFilter } from '@/common/filters/market'
import { timeFilter } from '@/common/filters/time'
import { isOff } from '@/common/method/record'
import { findCover } from '../cover'

export type CellKind = 'big' | 'default' | 'medium' | 'small' | 'more'

/** What all cells of a grid have in common. */
export interface CellManner {
  kind: CellKind
  /** The grid is the catalogue from which a shop picks its goods. */
  isSelect: boolean
  onlyAddCart: boolean
  /** The quantity is changed on the card. */
  isDirect: boolean
  showsEarn: boolean
  style: GoodStyle | undefined
}

/** A goods that was tapped, and where. */
export type TappedGoods = GoodsCard & { loc_x?: number; loc_y?: number }

const KINDS: Record<number, CellKind> = { 0: 'big', 1.5: 'medium', 2: 'small' }

export const cellKind = (cell: number): CellKind => (cell > 2 ? 'more' : (KINDS[cell] ?? 'default'))

export function pictureOf({ head, seckill }: GoodsRecord, kind: CellKind): string | undefined {
  const cover = findCover(head)
  return kind === 'big' ? seckill?.pic || cover?.pic_middle : cover?.pic_thumb
}

/** When a goods that is sold at set times can next be bought. */
export function saleStartOf({ regular_sale }: GoodsRecord): string | undefined {
  const tips = regular_sale?.tips
  return tips ? `${timeFilter(tips.next_begin_time, 'yyyy.MM.dd HH:mm')}开售` : undefined
}

export function soldOutText({ n_available, regular_sale, seckill, goods_type }: GoodsRecord) {
  if (n_available !== 0 || regular_sale?.tips) return undefined
  if (seckill?.state === 3) return '已结束'
  return goods_type === 'free' ? '已领完' : '已售罄'
}

export function tagsOf({ _show_market_tag, common_market, is_combined, virtual_type }: GoodsCard): string[] {
  const tags = _show_market_tag ? [marketFilter(common_market?.market_type)] : []
  if (is_combined) tags.push(virtual_type === 3 ? '卡项商品' : '组合商品')
  return tags
}

const TAG_RED = '#EB3146'

/** The properties of the `vTag`s. */
export function tagLook(tag?: GoodStyle['tag']) {
  const isFilled = !!tag?.style && tag.style !== 'border'
  const fill = tag?.style === 'border' ? undefined : tag?.acColor
  return {
    color: tag?.color || TAG_RED,
    bgColor: fill || '#fff',
    borderColor: tag?.acColor || TAG_RED,
    border: !isFilled,
    radius: tag?.radius ?? 4,
  }
}

/** The words in the bar of a running flash sale. */
export function seckillWords({ seckill, _seckill_pec: percent, _n_hasbuy }: GoodsCard) {
  if (seckill?.state !== 1 || typeof percent !== 'number') return undefined
  if (percent >= 100) return ['已抢完']
  return percent > 80 ? ['即将抢完'] : [`已售${_n_hasbuy}件`, `${percent}%`]
}

interface Wording {
  when(goods: GoodsRecord): unknown
  long: string
  /** In place of `long` when nothing is left. */
  gone?: string
  /** None: the cart icon. */
  short?: string
}

const COMING = { long: '即将开始', short: '预' }

/** Its flash sale or team purchase is announced: all that can be done is to look at it. */
export const isComing = ({ seckill, group, over_group }: GoodsRecord) =>
  [seckill, group, over_group].some((block) => block?.state === 0)

/** The price on the card, or the goods itself, can't be had through the cart. */
function isSoldApart(goods: GoodsRecord): boolean {
  const { group, over_group, crowd, new_user_act, common_market: market } = goods
  // A list doesn't tell for whom a promotion is, and needs no more of its rules.
  const isPreSold = market?.market_type === 'pre_sell' && market.market_state === 1
  const isActive = [group, over_group, new_user_act].some((block) => block && block.state < 2)
  return isComing(goods) || isActive || crowd?.state === 1 || isPreSold
}

/** The first that applies words the button. */
const WORDINGS: Wording[] = [
  { when: ({ goods_type }) => goods_type === 'free', long: '立即领取', gone: '已领完', short: '领' },
  { when: isComing, ...COMING },
  { when: ({ seckill }) => seckill?.state === 1, long: '立即抢购', gone: '已抢完', short: '抢' },
  { when: ({ group }) => group, long: '立即拼团', gone: '已拼完', short: '拼' },
  { when: ({ over_group }) => over_group, long: '一键拼团', gone: '已拼完', short: '拼' },
  { when: ({ crowd }) => crowd, long: '立即支持', short: '筹' },
  { when: ({ allow_buy }) => isOff(allow_buy), long: '敬请期待', gone: '已售罄' },
]
const PLAIN: Omit<Wording, 'when'> = { long: '立即购买', gone: '已售罄' }

export interface CellButton {
  shape: 'direct' | 'wide' | 'round'
  label: string
  /** None: the cart icon. */
  text?: string
  /** It looks switched off, but can be tapped. */
  dim?: boolean
}

export function buttonOf(goods: GoodsRecord, manner: CellManner): CellButton | undefined {
  const { kind, isDirect, isSelect, onlyAddCart } = manner
  if (kind === 'more' || goods.buy_limit_msg || (goods.limited_buy && !goods.allow_cart)) return undefined
  if (isDirect && !goods.allow_cart) return undefined
  if (isDirect && !isSoldApart(goods)) return { shape: 'direct', label: '加入购物车' }

  const hasStock = (goods.n_available ?? 0) > 0
  const dim = !goods.regular_sale && (!hasStock || (isSelect && !!goods.has_sync))
  if (isSelect || onlyAddCart) return { shape: 'round', label: isSelect ? '选品上架' : '加入购物车', dim }

  const isWide = kind === 'big' || kind === 'default'
  const plain = isWide ? PLAIN : { ...PLAIN, long: '加入购物车' }
  const { long, gone = long, short } = WORDINGS.find(({ when }) => when(goods)) ?? plain
  const label = hasStock ? long : gone
  return { shape: isWide ? 'wide' : 'round', label, text: isWide ? label : short, dim }
}
