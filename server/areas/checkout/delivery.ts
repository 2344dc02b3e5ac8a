/*
 * Settles how an order reaches the buyer, what prevents that, and the freight. readDelivery turns
 * the request into a Delivery and throws when the choice itself is impossible, such as a way the
 * shop doesn't offer or a slot that has passed. A missing address or a wrong phone gets through,
 * because deliveryLack reports those as text; a preview can thus price a request that is still
 * incomplete. freightOf works on one parcel at a time and splits its lines into those with a
 * template and the rest.
 */
import type { AddressRecord } from '@/common/api/address'
import { Refusal } from '../../endpoint'
import { sum } from '../../model/amounts'
import { now, padHour, readTime } from '../../model/clock'
import type { Delivery } from '../../model/orders'
import { me } from '../../people'
import { regionIds } from '../address'
import { amountOf, type Line } from './lines'
import type { OrderRequest } from './request'
import { findUndelivered, freightByTemplates, templateOf } from './tariffs'

/**
 * In fen, so 99 yuan. It is compared with price times bought pieces, before promotions, coupons or
 * points take anything off.
 */
const FREE_FROM = 9900
const WITHIN_CITY = 500
const TO_OTHER_CITY = 400

function findAddress({ call }: OrderRequest): AddressRecord | undefined {
  const { addr_id } = call.params
  // Only the caller's own addresses are searched, so another person's addr_id is refused like an
  // unknown one. No addr_id at all is let through.
  const found = me(call).addresses.find((address) => address.addr_id === addr_id)
  if (addr_id && !found) throw new Refusal(404, '收货地址不存在，请重新选择')
  return found
}

function readSlot({ call }: OrderRequest, start = '', end = '') {
  // A time that reads as undefined counts as 0, and two equal times fail the check below.
  const [from = 0, to = 0] = [start, end].map((text) => readTime(text))
  if (!(from < to)) throw new Refusal(400, '请选择时间段')
  // Only the end counts: a slot that has begun but not ended can still be chosen.
  if (to <= now(call)) throw new Refusal(1, '所选时间段已过，请重新选择')
  return { start: padHour(start), end: padHour(end) }
}

/** The delivery that is asked for, if the shop offers it. Its address or phone may still be missing. */
export function readDelivery(request: OrderRequest, lines: Line[]): Delivery {
  const { call, kind, shop, source } = request
  const { logistics_type: way, self_take, intra_city, virtual } = call.params
  if (kind === 'reserve') return { way: 'none' }
  if (source) return { way: 'express', address: source.delivery.address }
  // An empty phone is kept as '' and not as undefined, since deliveryLack checks the number only
  // where the field is set.
  if (lines.every(({ goods }) => goods.isVirtual)) return { way: 'none', phone: virtual?.phone ?? '' }

  const { logistics_express, logistics_self_take, logistics_store } = shop.config ?? {}
  // The 0 for none refuses that way to goods that need delivering; the cases above return before
  // this lookup.
  const offered = {
    express: logistics_express,
    selfTake: logistics_self_take,
    store: logistics_store,
    none: 0,
  }
  if (!offered[way]) throw new Refusal(1, '该店铺不支持此配送方式')
  if (way === 'selfTake') {
    const slot = readSlot(request, self_take?.pick_up_start_time, self_take?.pick_up_end_time)
    return { way, phone: self_take?.reserved_phone ?? '', slot }
  }
  const address = findAddress(request)
  if (way !== 'store') return { way, address }
  // A preview throws here too, but without an address the city can't be compared and the order
  // passes.
  if (address && address.city !== shop.city)
    throw new Refusal(1, `同城配送仅限${shop.city}，请更换地址或配送方式`)
  return {
    way,
    address,
    slot: readSlot(request, intra_city?.deliver_start_time, intra_city?.deliver_end_time),
  }
}

/** Its region has been redrawn since it was saved. A shipped order's own address goes as it is. */
export const isOutdated = ({ source }: OrderRequest, { address }: Delivery) =>
  !source && !!address && !regionIds(address).county_id

/** What stands in the way of delivering. */
export function deliveryLack(request: OrderRequest, delivery: Delivery, lines: Line[]): string | undefined {
  const { way, address, phone } = delivery
  if ((way === 'express' || way === 'store') && !address) return '请选择收货地址'
  if (isOutdated(request, delivery)) return '收货地址已失效，请重新编辑'
  if (phone !== undefined && !/^1\d{10}$/.test(phone)) return '预留手机号不正确'
  const undelivered = findUndelivered(request, delivery, lines)
  if (undelivered) return `${undelivered.goods.name}不支持配送到该地区`
}

/** Of one parcel. Under a pool the company bears it. */
export function freightOf(request: OrderRequest, delivery: Delivery, lines: Line[]): number {
  if (request.pool) return 0
  const others = lines.filter((line) => !templateOf(request, delivery, line))
  return freightByTemplates(request, delivery, lines) + usualFreight(request, delivery, others)
}

/** Of goods without a template. */
function usualFreight({ shop }: OrderRequest, { way, address }: Delivery, lines: Line[]): number {
  if (!lines.length || sum(lines, amountOf) >= FREE_FROM) return 0
  if (way === 'store') return WITHIN_CITY
  // The dearest freight is charged once, not the sum. Goods with 800 and 1200 cost 1200, or 1600
  // to another city; if all are 0, the surcharge is dropped too.
  const lowest = way === 'express' ? Math.max(0, ...lines.map(({ goods }) => goods.freight)) : 0
  return lowest && address && address.city !== shop.city ? lowest + TO_OTHER_CITY : lowest
}
