/*
 * Lets a shop take goods of the company onto its shelves, and set its own price and stock for
 * them. `select` is for goods not yet in the shop and `modify` for those that are, and
 * `goodsToPrice` holds both endpoints to this. The price goes to `shopPrices` under the shop and
 * the spec, so the price on the goods itself stays as it is.
 */
import { type Area, endpoint, id, json, listOf, number, oneOf, optional, Refusal } from '../../endpoint'
import { checkWhole } from '../../model/amounts'
import { atomically } from '../../model/atomically'
import { findGoods, isInShop, priceInShop, shopPrices, unpickedGoods } from '../../model/goods'
import type { Shopper } from '../../model/purchases'
import { postStock, shopStock, stockOf } from '../../model/stock'
import { findInShop, shopThatMay } from './goods'
import { isOwnGoods, workingShop } from './records'

const mode = oneOf('select', 'modify')

const specChange = {
  read(value: unknown) {
    // Parsing the JSON proves nothing about its fields, so each is read again by a reader of its
    // own.
    const { specId, price, nStock } = json<Record<string, unknown>>().read(value)
    return {
      specId: id().read(specId),
      price: number(0).read(price),
      nStock: optional(number()).read(nStock),
    }
  },
}

function goodsToPrice(call: Shopper, shopId: number, { goodsId, type }: { goodsId: number; type: string }) {
  const goods = type === 'modify' ? findInShop(call, shopId, goodsId) : findGoods(call, goodsId)
  // Own goods carry their price on the spec itself, which the goods form edits.
  if (isOwnGoods(call, goods)) throw new Refusal(1, '自建商品请在商品编辑中修改')
  if (type === 'select' && isInShop(call, shopId, goods)) throw new Refusal(1, '商品已在店铺中')
  return goods
}

export const endpoints: Area = {
  'GET /api/shop/goods/detail': endpoint({
    params: { goodsId: id(), shopId: id(), type: mode },
    answer(call) {
      const shopId = workingShop(call, call.params.shopId).shop_id
      const goods = goodsToPrice(call, shopId, call.params)
      return {
        goodsId: goods.id,
        goodsName: goods.name,
        img: goods.pictures[0],
        config: { hasStock: goods.isVirtual ? 0 : 1 },
        specs: goods.specs.map((spec) => ({
          specId: spec.id,
          specName: spec.name,
          img: spec.picture,
          price: priceInShop(call, shopId, spec),
          suggestPrice: spec.price,
          nAvailable: stockOf(call, shopStock(shopId), spec.id),
        })),
      }
    },
  }),
  'POST /api/shop/goods/update': endpoint({
    params: { goodsId: id(), type: mode, specs: listOf(specChange) },
    answer(call) {
      const { type, specs } = call.params
      // Selecting needs its right from the start. Modifying asks only for a shop here, and for the
      // right to set prices once a price differs.
      const shopId = type === 'select' ? shopThatMay(call, 'select_goods') : workingShop(call).shop_id
      const goods = goodsToPrice(call, shopId, call.params)
      // Checks and writes take turns in the loop, so a later spec can be refused after earlier
      // ones were written; hence the whole runs inside `atomically`.
      atomically(call, () => {
        for (const { specId, price, nStock = 0 } of specs) {
          const spec = goods.specs.find((one) => one.id === specId)
          if (!spec) throw new Refusal(404, '商品规格不存在')
          checkWhole(price, '金额')
          // Compared with the price now in force, so a change of stock alone passes without this
          // right.
          if (price !== priceInShop(call, shopId, spec)) shopThatMay(call, 'modify_price')
          shopPrices(call).set(`${shopId} ${specId}`, price)
          // `nStock` is a change, and 0 when not sent: -3 takes 3 from the shop's stock.
          const way = nStock < 0 ? { from: shopStock(shopId) } : { to: shopStock(shopId) }
          postStock(call, { ...way, specId, count: Math.abs(nStock), reason: '商品编辑' })
        }
        // Leaving the shop's unpicked set is what selecting comes down to. For `modify`, deleting
        // an absent entry does nothing.
        unpickedGoods(call).get(shopId)?.delete(goods.id)
      })
    },
  }),
}
