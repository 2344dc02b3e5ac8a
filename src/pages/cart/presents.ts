/*
 * Holds the rules for a present's entry: whether it can be picked, what to say when it can't, and
 * how it looks to the spec chooser. A refusal may sit on the entry or on its spec, and both places
 * are read wherever it matters.
 */
import type { GoodsDetail } from '@/areas/goods/goodsDetail'
import type { PresentEntry } from '@/common/api/market'
import { getYuan } from '@/common/filters/money'
import { fillPictures } from '@/common/goodsPictures'
import { sum } from '@/common/method/number'
import { isSameId } from '@/common/method/record'
import { pageAddress } from '@/common/method/url'

export const detailPageOf = ({ goods_id, shop_id }: Pick<PresentEntry, 'goods_id' | 'shop_id'>) =>
  pageAddress('/pages/goods/detail', { goods_id, shop_id })

export const isRefused = (entry: PresentEntry) => Boolean(entry._disabled || entry.spec._disabled)

/**
 * Only an exact 0 blocks, so an entry without a goods_state can still be picked.
 */
export const isSelectable = (entry: PresentEntry) =>
  entry.goods_state !== 0 && entry.spec.n_available !== 0 && !isRefused(entry)

/** Why it can't be had, as its picture tells it. */
export function obstacleOf({ goods_state, spec, _disabled }: PresentEntry) {
  // An entry that is both off the shelves and sold out is told as off the shelves, and a refusal's
  // own message comes last.
  if (goods_state === 0) return '已下架'
  if (spec.n_available === 0) return '已售罄'
  return _disabled?.msg || spec._disabled?.msg
}

/** The entry as a goods for the spec chooser: only the specs on offer, at the promotion's prices. */
export function toChooserGoods(entry: PresentEntry, numberMax?: number): GoodsDetail {
  const { goods_id, shop_id, goods_name, goods_state, _specs } = entry
  const head = entry.head ?? []
  // Gives -1 when the entry's spec is not among those on offer; the chooser then gets null, and
  // starts with none active.
  const at = _specs.findIndex(({ spec_id }) => isSameId(spec_id, entry.spec.spec_id))
  return {
    goods_id,
    shop_id,
    goods_name,
    goods_state,
    head,
    numberMax,
    activeIndex: at < 0 ? null : at,
    n_available: sum(_specs, ({ n_available }) => n_available),
    spec: _specs.map((spec) => ({
      ...spec,
      goods_id,
      img: fillPictures(spec.img, head),
      _price: getYuan(spec.price),
      _earn: '',
    })),
  }
}
