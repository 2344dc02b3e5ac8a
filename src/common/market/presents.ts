import type { GiftEntry, MarketActivity, OfferedGoods, PresentEntry } from '../api/market'
import { sum } from '../method/number'
import { isSameId } from '../method/record'

/** The gifts and add-on goods of a promotion's detail, as a goods keeps them: each gift's spec once. */
export function listOffers({ present_goods_map, swap_goods }: MarketActivity) {
  // Whole numbers as keys come in ascending order.
  const gifts = Object.values(present_goods_map ?? {}).flatMap((list) => list ?? [])
  const isFirst = ({ spec }: OfferedGoods, at: number) =>
    gifts.findIndex((other) => isSameId(other.spec.spec_id, spec.spec_id)) === at
  return { _present_goods: gifts.filter(isFirst), _swap_goods: swap_goods }
}

/** A copy, at the promotion's price. */
export const offerAt = (goods: OfferedGoods, price = 0, num = goods.num): OfferedGoods => ({
  ...goods,
  spec: { ...goods.spec, price },
  num,
})

/** The goods that the gift entries name, in the quantity due for so many times. */
export function matchGifts(
  candidates: readonly OfferedGoods[] | null | undefined,
  gifts: readonly GiftEntry[],
  times: number,
  priceOf: (gift: GiftEntry, goods: OfferedGoods) => number | undefined,
): OfferedGoods[] {
  return (candidates ?? []).flatMap((goods) => {
    const gift = gifts.find(({ spec_id }) => isSameId(spec_id, goods.spec.spec_id))
    return gift?.num ? offerAt(goods, priceOf(gift, goods), gift.num * times) : []
  })
}

/** One unticked entry a goods, with all its specs to choose from. */
export function toEntries(offers: readonly OfferedGoods[], more?: Pick<PresentEntry, 'market_id'>) {
  const entries = new Map<number, PresentEntry>()
  for (const offer of offers) {
    const entry = entries.get(offer.goods_id) ?? {
      ...offer,
      ...more,
      num: offer.num ?? 0,
      _specs: [],
      is_present: true,
      _check: false,
      _disabled: null,
    }
    entry._specs.push({ ...offer.spec })
    entries.set(offer.goods_id, entry)
  }
  return [...entries.values()]
}

const isAvailable = ({ goods_state, spec }: OfferedGoods) => goods_state !== 0 && spec.n_available !== 0

/** A gift whose spec is sold out is given in the first one that is in stock, or not at all. */
export function giveFromStock(gifts: readonly PresentEntry[]) {
  for (const gift of gifts) {
    const inStock = gift._specs.find(({ n_available }) => n_available !== 0)
    if (gift.spec.n_available === 0 && inStock) gift.spec = { ...inStock }
    gift._check &&= isAvailable(gift)
  }
}

/** Ticks the first entry that can be had, or all of them. */
export function tickAvailable(entries: readonly PresentEntry[], isAll: boolean) {
  const available = entries.filter(isAvailable)
  for (const entry of isAll ? available : available.slice(0, 1)) entry._check = true
}

/** Keeps the ticks and specs that the user chose before, and the quantities up to `most`. */
export function carryOver(
  entries: readonly PresentEntry[],
  before: readonly PresentEntry[] | null | undefined,
  most: number,
) {
  for (const entry of entries) {
    const chosen = before?.find(({ goods_id }) => isSameId(goods_id, entry.goods_id))
    if (!chosen) continue
    entry._check = chosen._check
    entry._num = chosen._num
    entry.num = chosen._num ? Math.min(chosen._num, most) : entry.num
    const spec = entry._specs.find(({ spec_id }) => isSameId(spec_id, chosen.spec.spec_id))
    if (spec) entry.spec = { ...spec }
  }
}

/** Where only one entry may be taken, the one that was ticked before goes ahead of a newcomer. */
export function keepOneTick(entries: readonly PresentEntry[], before?: readonly PresentEntry[] | null) {
  const ticked = entries.filter(({ _check }) => _check)
  const kept =
    ticked.find(({ goods_id }) => before?.some((old) => isSameId(old.goods_id, goods_id))) ?? ticked[0]
  for (const entry of ticked) entry._check = entry === kept
}

export const stockOf = (offers: readonly OfferedGoods[]) => sum(offers, ({ spec }) => spec.n_available)
