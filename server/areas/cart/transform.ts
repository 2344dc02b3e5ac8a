/*
 * Swaps loose pieces for packs of the same goods where a pack is cheaper, and reports both what
 * was swapped and what is then to be settled. One request works on the sent lines alone, the other
 * also moves the pieces in the user's cart. A running count per spec starts from the lines and is
 * corrected by each swap, so lines that can't be packed pass through unchanged.
 */
import type { SpecTransform, TransformedGoods, TransformParams } from '@/common/api/cart'
import { type Area, type Call, endpoint, id, json, listOf, optional } from '../../endpoint'
import { activityOf } from '../../model/activities'
import { checkWhole } from '../../model/amounts'
import { atomically } from '../../model/atomically'
import { addToCart, type Cart, cartItems, isSameChoice } from '../../model/carts'
import { findSpec, type Goods, type Spec, sellingShopId } from '../../model/goods'
import { promotionOf } from '../../model/promotions'
import { shelfOf, stockOf } from '../../model/stock'
import { cartOf, cartType } from './rules'

/** A spec that is several of another one, as "100g×3盒" is of "100g". */
function packOf({ specs }: Goods, loose: Spec) {
  // For loose "100g" the pack "100g×3盒" is found by the start "100g×", and the 3 is read from what
  // follows.
  const pack = specs.find(({ name }) => name.startsWith(`${loose.name}×`))
  const pieces = Number.parseInt(pack?.name.slice(loose.name.length + 1) ?? '', 10)
  // With loose pieces at 500 and 3 in a pack, the pack must cost less than 1500.
  return pack && pieces > 1 && pack.price < loose.price * pieces ? { pack, pieces } : undefined
}

/** Loose pieces that fill a cheaper pack are settled as that pack. In a cart, they are changed there too. */
function transform(call: Call<TransformParams>, cart?: Cart): SpecTransform {
  const { goodsSpecList: lines, shopId: named } = call.params
  const counts = new Map<number, number>()
  const count = (specId: number, more: number) => counts.set(specId, (counts.get(specId) ?? 0) + more)
  const goodsList: TransformedGoods[] = []

  for (const { specId, num } of lines) {
    checkWhole(num, '数量')
    const { goods, spec } = findSpec(call, Number(specId))
    count(spec.id, num)
    const shopId = sellingShopId(call, goods, Number(named))
    // What is on offer has prices and counts of its own.
    const isOffered = activityOf(call, goods.id, shopId) ?? promotionOf(call, goods.id, shopId)
    const packing = !isOffered && packOf(goods, spec)
    const loose = { shopId, specId: spec.id }
    // With a cart, the line must hold at least the count sent, or the move would take out more
    // than is there.
    const isHeld =
      !cart || cartItems(call, cart).some((item) => isSameChoice(item, loose) && item.count >= num)
    if (!packing || !isHeld) continue
    const { pack, pieces } = packing
    // 7 pieces at 3 to a pack make 2 packs, or 1 if just one pack is in stock.
    const packs = Math.min(Math.floor(num / pieces), stockOf(call, shelfOf(call, shopId, goods), pack.id))
    if (!packs) continue
    // The two moves belong together: 6 loose pieces go and 2 packs come, while the seventh piece
    // stays loose.
    const moves = [
      { shopId, specId: spec.id, count: -packs * pieces },
      { shopId, specId: pack.id, count: packs },
    ]
    for (const move of moves) {
      count(move.specId, move.count)
      if (cart) addToCart(call, cart, move)
    }
    goodsList.push({
      goodsId: goods.id,
      goodsName: goods.name,
      picture: spec.picture,
      fromSpecList: [{ specName: spec.name, num: packs * pieces }],
      toSpecList: [{ specName: pack.name, num: packs }],
    })
  }
  return { goodsList, specListForSettle: [...counts].map(([specId, num]) => ({ specId, num })) }
}

const params = {
  shopId: optional(id()),
  goodsSpecList: listOf(json<TransformParams['goodsSpecList'][number]>()),
}

export const endpoints: Area = {
  'POST /api/goods/spec/transformDirectSettle': endpoint({
    params,
    // Without a cart nothing is written, only worked out.
    answer: (call) => transform(call),
  }),
  'POST /api/goods/spec/transform': endpoint({
    params: { ...params, cartType },
    answer(call) {
      const cart = cartOf(call, call.params.cartType)
      // A failure halfway must not leave the cart with the loose pieces gone and no packs in their
      // place.
      return atomically(call, () => transform(call, cart))
    },
  }),
}
