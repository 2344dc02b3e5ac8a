/*
 * Shapes orders and after-sale requests into what the API answers. A preview line tells, before
 * filing, how many pieces of an order line can be claimed and what they are worth; a record shows
 * a filed request together with its order, as seen by one viewer. Both build on goodsOf for the
 * goods, while counts, worth and allowed types come from the same functions that filing checks
 * against.
 */
import type { AfterSaleLine, AfterSalePreviewLine, AfterSaleRecord } from '@/common/api/afterSale'
import { now, timeText } from '../../model/clock'
import { findSpec } from '../../model/goods'
import { findOrder, type Order, type OrderItem } from '../../model/orders'
import type { Place } from '../../world'
import { isHandedOn } from '../order/linked'
import { isBuyer, type Viewer } from '../order/roles'
import { claimableCount, worthOf } from '../order/worth'
import { payFieldsOf } from '../pay/orders'
import { findLine, typesFor } from './filing'
import type { AfterSale, Claim } from './requests'

const goodsOf = ({ shopId }: Order, { goodsId, goodsName, specName, picture }: OrderItem) => ({
  goodsId,
  shopId,
  goodsName,
  specName,
  goodsPic: picture,
})

/**
 * Asked only when nothing is claimable. A present is named first, as it has no after-sale whatever
 * else is noted; afterSaleId also stands for a refused request that is still open.
 */
function obstacleOf({ notes }: OrderItem) {
  if (notes.present) return '赠品及加价购不支持售后'
  return notes.afterSaleId ? '售后处理中' : '已无可售后数量'
}

export function toPreviewLine(
  place: Place,
  order: Order,
  line: OrderItem,
  wanted: number,
): AfterSalePreviewLine {
  const maxNum = claimableCount(place, order, line)
  // With 5 wanted and 3 claimable, the preview is cut to 3 and priced for 3; with none claimable
  // it is 0, and msg says why.
  const previewNum = Math.min(wanted, maxNum)
  return {
    ...goodsOf(order, line),
    orderItemId: line.id,
    maxNum,
    previewNum,
    totalPrice: worthOf(order, line, previewNum),
    isSupported: maxNum > 0,
    msg: maxNum ? '' : obstacleOf(line),
    orderCategory: order.delivery.way === 'none' ? 'virtual' : undefined,
  }
}

const toLine = (place: Place, order: Order, { lineId, count, exchange }: Claim): AfterSaleLine => ({
  ...goodsOf(order, findLine(order, lineId)),
  submitNum: count,
  exchangeSpecName: exchange && findSpec(place, exchange.specId).spec.name,
  exchangeNum: exchange?.count,
})

function addressOf({ address }: AfterSale) {
  if (!address) return undefined
  const { addr_id, name, phone, province, city, county, detail } = address
  return { addressId: addr_id, name, phone, province, city, county, detail }
}

export function toAfterSaleRecord(viewer: Viewer, sale: AfterSale): AfterSaleRecord {
  const { id, orderId, type, state, reason, describe, amount, deadline, buyerParcel, sellerParcel } = sale
  const order = findOrder(viewer, orderId)
  const mayAct = isBuyer(viewer, order)
  // The deadline in refunding is when the money arrives, which nobody has to act on, so no
  // countdown is shown.
  const isSomebodysTurn = deadline && state !== 'refunding'
  // The countdown is in whole seconds and stops at 0: 90,500 ms left gives 90. The talks are
  // reversed in a copy, since move relies on appending to the stored list. amtRefund stays 0 until
  // the request is completed.
  return {
    id,
    orderId,
    type,
    state,
    reason,
    describe,
    afterSaleNo: sale.no,
    extPic: sale.pictures,
    applyFrom: sale.isByMerchant ? 'admin' : 'user',
    expiredSecond: isSomebodysTurn ? Math.max(Math.floor((deadline - now(viewer)) / 1000), 0) : 0,
    supportTypes:
      mayAct && order.lines.some((line) => claimableCount(viewer, order, line))
        ? typesFor(viewer, order)
        : [],
    communications: sale.talks.toReversed(),
    buyerLogisticsName: buyerParcel?.carrier,
    buyerLogisticsNo: buyerParcel?.no,
    sellerLogisticsName: sellerParcel?.carrier,
    sellerLogisticsNo: sellerParcel?.no,
    payment: payFieldsOf(viewer, order).payment,
    amtApplyRefund: amount,
    amtRefund: state === 'completed' ? amount : 0,
    goodsState: sale.isReceived ? 2 : 1,
    createTime: timeText(sale.createTime),
    updateTime: timeText(sale.updateTime),
    secondGrade: isHandedOn(order) ? '转单售后' : undefined,
    transfer: isHandedOn(order),
    addressId: sale.address?.addr_id,
    address: addressOf(sale),
    items: sale.claims.map((claim) => toLine(viewer, order, claim)),
    banOperate: !mayAct,
    goodsDeliverState: mayAct,
  }
}
