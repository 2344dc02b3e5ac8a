/*
 * Lets buyers preview, file, follow and cancel after-sale requests, and send goods back. Preview
 * and create both begin with open, which finds the order, checks the type and fetches the request
 * to be filed again. Filing itself is left to the filing module and later changes of state to
 * takeStep and sendBack. Reading is wider than acting: findOwnOrder and findOwnAfterSale let the
 * seller in as well, while findBought and findAsked accept the buyer alone.
 */
import type { AfterSaleChoice, AfterSaleType } from '@/common/api/afterSale'
import {
  type Area,
  type Call,
  endpoint,
  id,
  json,
  listOf,
  number,
  oneOf,
  optional,
  paged,
  paging,
  Refusal,
  type Rule,
  text,
} from '../../endpoint'
import { checkWhole } from '../../model/amounts'
import { timeText } from '../../model/clock'
import { findOrder, type OrderItem, orders } from '../../model/orders'
import { me } from '../../people'
import { isHandedOn, shipperOf } from '../order/linked'
import { CARRIERS } from '../order/parcels'
import { findOwnOrder, isBuyer, type Viewer } from '../order/roles'
import { checkType, fileAfterSale, fileAgain } from './filing'
import { toAfterSaleRecord, toPreviewLine } from './record'
import { type AfterSale, afterSales, type Claim, claimedOf, findOwnAfterSale, isOpen } from './requests'
import { sendBack, takeStep } from './steps'

const MOST_PICTURES = 3

/** What each tab of the list holds. */
const TABS: ((sale: AfterSale) => boolean)[] = [
  () => true,
  isOpen,
  ({ state }) => state === 'completed',
  ({ state }) => state === 'canceled',
]

const choice: Rule<AfterSaleChoice> = {
  read(value) {
    const read = json<AfterSaleChoice>().read(value)
    // Both counts have to be whole and at least 1. A missing exchangeNum is read as 1 so that it
    // passes, as returns and refunds don't have one.
    for (const count of [read.submitNum, read.exchangeNum ?? 1]) checkWhole(count, '数量', 1)
    return read
  },
}

/**
 * The type is optional here so that open can answer its absence with a message of its own.
 */
const opening = {
  orderId: id(),
  type: optional(oneOf<AfterSaleType>('refund', 'returned', 'exchange')),
  launchType: optional(oneOf('common', 'again', 'multi')),
  afterSaleId: optional(id()),
}

function findBought(buyer: Viewer, orderId: number) {
  const order = findOwnOrder(buyer, orderId)
  // The seller finds the order too and gets 403 here, while someone with no part in it is already
  // stopped by findOwnOrder.
  if (!isBuyer(buyer, order)) throw new Refusal(403, '没有权限')
  return order
}

function findAsked(buyer: Viewer, saleId: number) {
  const sale = findOwnAfterSale(buyer, saleId)
  findBought(buyer, sale.orderId)
  return sale
}

/** The order and type of an application, and the request that it files again. */
function open(
  call: Call<{ orderId: number; type?: AfterSaleType; launchType?: string; afterSaleId?: number }>,
) {
  const { orderId, type, launchType, afterSaleId = 0 } = call.params
  const order = findBought(call, orderId)
  if (!type) throw new Refusal(400, '请选择服务类型')
  checkType(call, order, type)
  // Only "again" looks up an earlier request; "common" and "multi" both file a new one, and an
  // afterSaleId sent with them is ignored.
  return { order, type, earlier: launchType === 'again' ? findAsked(call, afterSaleId) : undefined }
}

function toClaim(one: AfterSaleChoice, isExchange: boolean): Claim {
  const { exchangeSpecId: specId, exchangeNum: count } = one
  // Unless both the spec and the count are given, the claim carries no exchange; a spec sent along
  // with a refund or return is dropped.
  const exchange = isExchange && specId && count ? { specId, count } : undefined
  return { lineId: one.orderItemId, count: one.submitNum, exchange }
}

export const endpoints: Area = {
  'POST /api/after-sale/preview': endpoint({
    params: { ...opening, itemList: optional(listOf(choice)) },
    answer(call) {
      const { order, earlier } = open(call)
      // What the user has chosen comes first, then the claims of the request being filed again.
      // Exchange specs are left out, since the preview needs the counts alone.
      const claims = call.params.itemList?.map((one) => toClaim(one, false)) ?? earlier?.claims
      // Where nothing is chosen yet, all that can be claimed is proposed.
      const wantedOf = ({ id }: OrderItem) => (claims ? claimedOf({ claims }, id) : Number.POSITIVE_INFINITY)
      return order.lines.map((line) => toPreviewLine(call, order, line, wantedOf(line)))
    },
  }),
  'POST /api/after-sale/create': endpoint({
    params: {
      ...opening,
      itemList: listOf(choice),
      amtRefund: number(0),
      goodsState: optional(oneOf(1, 2)),
      reason: text(),
      describe: optional(text(/^.{1,500}$/s)),
      images: optional(listOf(text())),
      phone: text(/^[\d+-]{6,20}$/),
      addressId: optional(id()),
    },
    answer(call) {
      const { order, type, earlier } = open(call)
      const { itemList, amtRefund, goodsState, reason, describe, phone, images = [], addressId } = call.params
      if (!goodsState) throw new Refusal(400, '请选择货物状态')
      if (images.length > MOST_PICTURES) throw new Refusal(400, `最多可上传${MOST_PICTURES}张图片`)
      const isExchange = type === 'exchange'
      // An exchange moves no money, so its amount is 0 whatever was sent. The address is looked up
      // in the caller's own book, and an unknown id gives undefined here instead of a refusal.
      const asked = {
        type,
        reason,
        describe,
        phone,
        pictures: images,
        isReceived: goodsState === 2,
        claims: itemList.map((one) => toClaim(one, isExchange)),
        amount: isExchange ? 0 : amtRefund,
        address: isExchange ? me(call).addresses.find(({ addr_id }) => addr_id === addressId) : undefined,
      }
      // Filing again keeps the earlier request and its id; otherwise a new one is made.
      return { id: (earlier ? fileAgain(call, order, earlier, asked) : fileAfterSale(call, order, asked)).id }
    },
  }),
  'GET /api/after-sale/detail': endpoint({
    params: { id: id() },
    answer: (call) => toAfterSaleRecord(call, findOwnAfterSale(call, call.params.id)),
  }),
  'GET /api/after-sale/list': endpoint({
    params: {
      ...paging,
      tag: optional(number(0, TABS.length - 1)),
      query: optional(text()),
      orderId: optional(id()),
      orderItemId: optional(id()),
    },
    answer(call) {
      const { tag = 0, query = '', orderId, orderItemId } = call.params
      // From the line of an order, its seller sees them too.
      const own = orderId ? [findOwnOrder(call, orderId)] : orders(call).filter((one) => isBuyer(call, one))
      const found = afterSales(call).filter((sale) => {
        const order = own.find((one) => one.id === sale.orderId)
        if (!order || !TABS[tag]?.(sale) || (orderItemId && !claimedOf(sale, orderItemId))) return false
        // Only names of claimed lines are searched: an order of tea and cups with a request for
        // the cups isn't found by "tea". An empty query matches everything.
        const names = order.lines.filter((line) => claimedOf(sale, line.id)).map((line) => line.goodsName)
        return [order.no, sale.no, ...names].some((one) => one.includes(query))
      })
      // The sort is stable, so reversing first puts the later of two requests with the same
      // updateTime in front. The reversal works in place, but on the array that filter has just
      // made.
      const newestFirst = found.reverse().sort((a, b) => b.updateTime - a.updateTime)
      return paged(
        newestFirst.map((sale) => toAfterSaleRecord(call, sale)),
        call.params,
      )
    },
  }),
  'GET /api/after-sale/transfer': endpoint({
    params: { id: id() },
    answer(call) {
      const { no, state, createTime, orderId } = findOwnAfterSale(call, call.params.id)
      const order = findOrder(call, orderId)
      if (!isHandedOn(order)) return []
      // Where no shipper's order is found, the buyer's own order number is shown.
      const passedOn = shipperOf(call, order) ?? order
      const handlerName = order.notes.handedOn === 'transfer' ? '转单上级处理' : '公司代发处理'
      return [{ afterSaleNo: no, orderNo: passedOn.no, handlerName, state, createTime: timeText(createTime) }]
    },
  }),
  'POST /api/after-sale/cancel': endpoint({
    params: { id: id() },
    // Going through findAsked keeps the seller from cancelling or confirming for the buyer;
    // whether the state allows the step is up to takeStep.
    answer: (call) => takeStep(call, findAsked(call, call.params.id), 'cancel'),
  }),
  'POST /api/after-sale/confirm': endpoint({
    params: { id: id() },
    answer: (call) => takeStep(call, findAsked(call, call.params.id), 'confirm'),
  }),
  'POST /api/after-sale/deliver': endpoint({
    params: { afterSaleId: id(), logisticsNo: text(), logisticsCode: text(), logisticsName: text() },
    answer(call) {
      const { afterSaleId, logisticsNo: no, logisticsCode } = call.params
      const sale = findAsked(call, afterSaleId)
      // The carrier's name is taken from the list by its code; the logisticsName that was sent is
      // required but not used.
      const carrier = CARRIERS.find(({ code }) => code === logisticsCode)?.name
      if (!carrier) throw new Refusal(400, '请选择列表里的物流公司')
      // Takes 6 to 32 letters, digits or hyphens, so SF123456 with its 8 characters passes.
      if (!/^[a-z\d-]{6,32}$/i.test(no)) throw new Refusal(400, '物流单号格式不正确')
      sendBack(call, sale, { carrier, no })
    },
  }),
  'GET /api/logistics/company/list': endpoint({ answer: () => CARRIERS }),
}
