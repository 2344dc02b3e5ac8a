import type { OrderLine } from '@/common/api/order'
import { inSizes } from '../../media'
import { allGoods, findGoods, type Goods } from '../../model/goods'
import {
  canBecome,
  completeOrder,
  isUnderWay,
  type Order,
  type OrderItem,
  orderPlaced,
  orderReady,
} from '../../model/orders'
import type { Place } from '../../world'
import { opensContent, type Part } from './notes'
import { shippedCount } from './parcels'
import { isDealersOrder, isParty, type Viewer } from './roles'
import { claimableCount } from './worth'

/** A card holds its services; any other combination, the first two goods of the catalogue. */
function partsOf(place: Place, { isCombined, services }: Goods): Part[] | undefined {
  if (!isCombined) return undefined
  if (services)
    return services.flatMap(({ name = '', image: picture = '', spec_list }) =>
      (spec_list ?? []).map(({ name: specName = '', price, num: count = 1 }) => ({
        name,
        picture,
        specName,
        count,
        price: Number(price),
        used: 0,
      })),
    )
  return allGoods(place)
    .slice(0, 2)
    .flatMap(({ name, specs: [spec] }) =>
      spec ? { name, specName: spec.name, picture: spec.picture, price: spec.price, count: 1 } : [],
    )
}

// A line keeps what its goods was when it was ordered.
orderPlaced.listen((place, order) => {
  for (const { goodsId, notes } of order.lines) {
    const goods = findGoods(place, goodsId)
    notes.parts ??= partsOf(place, goods)
    notes.virtualType ??= goods.lessons ? 2 : goods.services && 3
    notes.contentIds ??= goods.lessons?.map(({ content_id }) => content_id)
    notes.tradeType ??= goods.imported?.trade_type
    if (goods.services) order.notes.isCardOrder = true
  }
})

// A course or a ticket is the buyer's as soon as it is paid.
orderReady.listen((place, order) => {
  if (opensContent(order) && canBecome(order, 'completed')) completeOrder(place, order)
})

export const stands = (order: Order) => isUnderWay(order) || order.state === 'completed'

/** What goes down the dealers' channel is traced, and what agents' shops sell, but for presents and fresh goods. */
export const needsCodes = (place: Place, order: Order, { goodsId, notes }: OrderItem) =>
  !notes.present &&
  (isDealersOrder(order) ||
    (place.tenant.config.app?.purpose === 'agent' && !findGoods(place, goodsId).isFresh))

export const partId = (line: OrderItem, index: number) => line.id * 100 + index

export function toOrderLine(viewer: Viewer, order: Order, line: OrderItem): OrderLine {
  const { notes } = line
  return {
    id: line.id,
    order_id: order.id,
    goods_id: line.goodsId,
    spec_id: line.specId,
    shop_id: order.shopId,
    goods_name: line.goodsName,
    spec_name: line.specName,
    goods_state: 1,
    img: inSizes(line.picture),
    price: line.price,
    num: line.count,
    remark: isParty(viewer, order) ? line.remark : undefined,
    order_partial_cancel_num: stands(order) ? line.returned : 0,
    partial_send_goods_num: shippedCount(order, line),
    market_type: notes.marketType,
    ...(notes.shipsInDays && {
      deliver_type: 2,
      deliver_days: notes.shipsInDays,
      pay_tern: notes.hasDeposit ? 2 : 1,
    }),
    is_present: notes.present ?? 0,
    is_combined: !!notes.parts,
    child_order_item_list: notes.parts?.map(({ name, specName, picture, price, count, used }, index) => ({
      id: partId(line, index),
      order_id: order.id,
      goods_name: name,
      spec_name: specName,
      img: inSizes(picture),
      price,
      num: count * line.count,
      ...(used !== undefined && { total_num: count * line.count, use_num: used }),
    })),
    sale_unit_list: notes.units,
    service_id: notes.afterSaleId,
    is_supported: claimableCount(viewer, order, line) > 0,
    goods_type: findGoods(viewer, line.goodsId).type ?? 'common',
    virtual_type: notes.virtualType,
    goods_trade_type: notes.tradeType,
    delivery_need_scan: needsCodes(viewer, order, line) ? 1 : 0,
    spec_num_name: '件',
  }
}

/** A line that tells neither which goods it is nor of what that consists. */
export const withoutGoods = (line: OrderLine): OrderLine => ({
  ...line,
  goods_id: 0,
  goods_name: '***',
  img: null,
  child_order_item_list: null,
})

/** So many pieces of a line, as previews and shipments tell of them. */
export const toBriefLine = (
  { specId, specName, goodsName, picture, price, notes }: OrderItem,
  num: number,
) => ({
  specId,
  specName,
  goodsName,
  image: picture,
  price,
  num,
  marketType: notes.marketType,
  isPresent: notes.present ?? 0,
  isCombined: !!notes.parts,
})
