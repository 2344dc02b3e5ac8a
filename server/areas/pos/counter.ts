/*
 * Answers the till's look-ups: goods by bar code, with the store's price and stock, and members by
 * phone. For a bar code the shop is settled first, as it decides which goods match, at what price
 * and from which shelf.
 */
import { type Area, endpoint, id, optional, paged, paging, Refusal, text } from '../../endpoint'
import { allGoods, isSoldBy, priceInShop, specOfCode } from '../../model/goods'
import { findShop } from '../../model/shops'
import { shelfOf, stockOf } from '../../model/stock'
import { people } from '../../people'
import type { Place } from '../../world'
import { findWorkplace } from '../store/guides'

function findByBarCode(place: Place, shopId: number, sku: string) {
  // Goods that carry the code but are off sale or not sold by this shop are passed over, so later
  // goods with the same code can still match.
  for (const goods of allGoods(place)) {
    const spec = specOfCode(goods, sku)
    if (spec && goods.isOnSale && isSoldBy(place, shopId, goods)) return { goods, spec }
  }
  throw new Refusal(404, '未找到该条码的商品')
}

export const endpoints: Area = {
  'GET /api/goods/override/spec/detail': endpoint({
    login: 'optional',
    params: { sku: text(), shopId: optional(id()) },
    answer(call) {
      const shopId = findShop(call, call.params.shopId).shop_id
      const { goods, spec } = findByBarCode(call, shopId, call.params.sku)
      return {
        shopId,
        goodsId: goods.id,
        goodsName: goods.name,
        specId: spec.id,
        specName: spec.name,
        commonPrice: priceInShop(call, shopId, spec),
        stockDto: { nAvailable: stockOf(call, shelfOf(call, shopId, goods), spec.id) },
        goodsImageDto: [{ picThumbUrl: spec.picture }],
      }
    },
  }),
  'GET /api/order/config': endpoint({ answer: () => ({ supportCreditSale: true }) }),
  'GET /api/vip/list': endpoint({
    params: { ...paging, phone: optional(text()) },
    answer(call) {
      // Called only for what it may refuse, before any member is read.
      findWorkplace(call)
      // Any part of a number matches: '1371' finds '13712345678'. People without a phone drop out.
      const members = people(call)
        .map(({ info }) => ({
          userId: info.user_id,
          vipName: info.nickname,
          avatar: info.avatar,
          phone: info.phone,
        }))
        .filter(({ phone }) => phone?.includes(call.params.phone ?? ''))
      return paged(members, call.params)
    },
  }),
}
