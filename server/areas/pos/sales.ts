/*
 * Prices and makes sales at the till. `quoteSale` reads the items, finds the store and works out
 * price, stock and obstacle for each line; `previewSale` reports that, while `createSale` refuses
 * on the first hindrance and otherwise places the order. A sale to be paid now goes through
 * `payOrder`, and its goods are handed over when `orderPaid` is heard. A sale on credit is handed
 * over at once.
 */
import type { OrderPreview } from '@/common/api/checkout'
import type { PayAnswer, PayParams } from '@/common/api/pay'
import { type Call, id, listOf, number, optional, Refusal, type Values } from '../../endpoint'
import { sum } from '../../model/amounts'
import { atomically } from '../../model/atomically'
import { findSpec, isSoldBy, priceInShop, saleObstacle } from '../../model/goods'
import {
  completeOrder,
  type LineDraft,
  type Order,
  orderPaid,
  placeOrder,
  shipOrder,
} from '../../model/orders'
import { shelfOf, stockOf } from '../../model/stock'
import { findPerson } from '../../people'
import type { Place } from '../../world'
import { type OrderCall, readItems } from '../checkout/request'
import { payOrder } from '../pay/orders'
import { findWorkplaceFor } from '../store/guides'

/** What a sale at the till adds to the rules of an order. */
export const saleParams = {
  guider_ids: optional(listOf(id())),
  small_change_discount: optional(number()),
  vip_user_id: optional(id()),
}

type SaleCall = OrderCall & Call<Values<typeof saleParams>>

/** The buyer of a sale to somebody who isn't a member. */
export const WALK_IN = 0
const YUAN = 100

function quoteSale(call: SaleCall) {
  const items = readItems(call)
  // Lines are checked against the stock one by one, so with 5 in stock two lines of 3 for the same
  // spec would both pass. Duplicates are therefore refused.
  if (new Set(items.map(({ specId }) => specId)).size < items.length) throw new Refusal(400, '商品重复')
  const { shopId, guides } = findWorkplaceFor(call, 'sell', items[0]?.shopId)
  const all = items.map(({ specId, num: count }) => {
    const { goods, spec } = findSpec(call, specId)
    const from = shelfOf(call, shopId, goods)
    const left = stockOf(call, from, specId)
    // The first hindrance found is the one told: that of the goods, then that of this store, then
    // the stock.
    const obstacle =
      saleObstacle(call, goods) ??
      (isSoldBy(call, shopId, goods) ? undefined : '本店暂未上架') ??
      (count > left ? `库存仅剩${left}件` : undefined)
    return { goods, specId, count, from, price: priceInShop(call, shopId, spec), obstacle }
  })
  const amount = sum(all, ({ obstacle, price, count }) => (obstacle ? 0 : price * count))
  const asked = call.params.small_change_discount ?? 0
  // Whole amounts from 0 to 99 pass if they don't exceed the sum. With an `amount` of 30, a wish
  // for 50 fails and `waived` becomes 0.
  const isSmallChange = Number.isInteger(asked) && asked >= 0 && asked < YUAN && asked <= amount
  return { shopId, guides, all, amount, isSmallChange, waived: isSmallChange ? asked : 0 }
}

/** Small change that can't be waived counts for nothing here; creation refuses it. */
export function previewSale(call: SaleCall): OrderPreview {
  const { all, amount, waived } = quoteSale(call)
  return {
    amt_goods: amount,
    amt_discount: waived,
    amt_total: amount - waived,
    unsupported: all.flatMap(({ goods, specId, obstacle: msg }) =>
      msg ? { goods_id: goods.id, spec_id: specId, msg } : [],
    ),
  }
}

/** The customer takes the goods along; a card stays open until its items are written off. */
function handOver(place: Place, order: Order) {
  shipOrder(place, order)
  if (!order.notes.isCardOrder) completeOrder(place, order)
}

export function createSale(call: SaleCall & Call<PayParams>): PayAnswer {
  const { guider_ids = [], vip_user_id, remark, payment } = call.params
  const { shopId, guides, all, isSmallChange, waived } = quoteSale(call)
  const refused = all.find(({ obstacle }) => obstacle)
  const serving = guides.filter(({ userId }) => guider_ids.includes(userId))
  const isOnCredit = payment === 'none'
  const isCardOrder = all.some(({ goods }) => goods.services)
  // The texts are built before any check is judged, hence the `?.` in the first one. The first
  // entry that hinders gives the message, so their order is their priority.
  const checks: [hinders: unknown, why: string][] = [
    [refused, `${refused?.goods.name}${refused?.obstacle}`],
    [!isSmallChange, '抹零金额不正确'],
    [serving.length < guider_ids.length, '导购不存在'],
    [vip_user_id && !findPerson(call, vip_user_id), '会员不存在'],
    [!vip_user_id && (isOnCredit || isCardOrder), '请选择会员'],
  ]
  const refusal = checks.find(([hinders]) => hinders)
  if (refusal) throw new Refusal(1, refusal[1])

  // Order and payment belong together: if `payOrder` refuses, no order and no taken stock may stay
  // behind.
  return atomically(call, () => {
    const order = placeOrder(call, {
      buyerId: vip_user_id ?? WALK_IN,
      shopId,
      remark,
      isOnCredit,
      discount: waived,
      lines: all.map(({ specId, count, price, from }): LineDraft => ({ specId, count, price, from })),
      delivery: { way: 'none' },
      notes: {
        source: 'till',
        cashierId: call.userId,
        isCardOrder,
        guides: guider_ids,
      },
    })
    if (!isOnCredit) return payOrder(call, order)
    // Nothing is paid now, so no `orderPaid` would hand the goods over.
    handOver(call, order)
    return { order_id: order.id, pay_state: 1 }
  })
}

orderPaid.listen((place, order) => {
  // `cashierId` marks the sales of the till. A credit sale has left 'toShip' by the time it is
  // settled, so it isn't handed over a second time.
  if (order.notes.cashierId && order.state === 'toShip') handOver(place, order)
})
