/*
 * Turns a checkout request into a preview, or into orders that are placed and paid. Both paths run
 * readRequest and then quote; a preview ends in toPreview, while creation passes the quote through
 * findRefusal and toDrafts, which makes one draft per parcel. Placing, leaving the cart and paying
 * then share one atomically call. The endpoints send till sales elsewhere and fix the kind for
 * reservations. Two listeners stand apart: one joins a paying buyer to an inviter's team, the
 * other fills dealers' cloud stock when a world opens.
 */
import type { PayAnswer } from '@/common/api/pay'
import { type Area, type Call, endpoint, Refusal, type Values } from '../../endpoint'
import { shareOut, sum } from '../../model/amounts'
import { atomically } from '../../model/atomically'
import { type CartItem, cartItems, isSameChoice, removeFromCart } from '../../model/carts'
import { allGoods } from '../../model/goods'
import { joinTeam } from '../../model/members'
import {
  type LineDraft,
  type LineNotes,
  type OrderDraft,
  type OrderKind,
  orderPaid,
  placeOrder,
} from '../../model/orders'
import { pools } from '../../model/pools'
import { promotionOf } from '../../model/promotions'
import { worldOpened } from '../../model/signal'
import { cloudStock, postStock, shopStock } from '../../model/stock'
import { findPerson, people } from '../../people'
import { ownRealNames } from '../account/settings'
import { extendFields } from '../common/extendFields'
import { payeeOf } from '../order/roles'
import { payOrder, payParams } from '../pay/orders'
import { createSale, previewSale, saleParams } from '../pos/sales'
import { managedShops } from '../shop'
import { deliveryLack } from './delivery'
import type { Line } from './lines'
import { type Quote, quote, toPreview } from './quote'
import { type OrderCall, type OrderRequest, orderParams, readRequest } from './request'

/**
 * Merged into the model's own OrderNotes, so that the field is typed wherever notes are read.
 */
declare module '../../model/orders' {
  interface OrderNotes {
    /** Becomes the buyer's inviter once it is paid. */
    newInviterId?: number
  }
}

/** What the app tells of the real name and the way here. */
const ignored = [
  'is_default',
  'image_front',
  'image_behind',
  'realname_id',
  'url_front',
  'url_behind',
  'category',
  'invite_code',
  'attach',
  'scene',
  'vip_user_name',
] as const
/** A reservation is made at no till. */
const ignoredOfReserve = [...ignored, 'vip_user_id', 'guider_ids', 'small_change_discount'] as const

const createParams = { ...orderParams, ...payParams }

/** What a preview only tells, creation refuses. */
function findRefusal(request: OrderRequest, priced: Quote): string | undefined {
  const { call, isDealer } = request
  const { coupon_id, point_num = 0, username, id_card, order_profile, inStockShopId } = call.params
  const refused = priced.all.find(({ obstacle }) => obstacle)
  const needsName = !isDealer && priced.lines.some(({ goods }) => goods.imported)
  // Name and ID number must match within the same record; a name from one and a number from
  // another don't pass.
  const hasName = ownRealNames(call).some((one) => one.username === username && one.id_card === id_card)
  const unfilled = extendFields(call, 'order_info').find(
    (one) => one.required && !order_profile?.[one.fieldName],
  )
  // The first check that holds gives the answer, so the order decides which message the buyer
  // sees. The texts are built even where nothing hinders, hence the optional chaining. Points are
  // compared with what the quote granted: whoever asks for 500 when 300 are allowed is refused,
  // not charged 200 more than expected.
  const checks: [hinders: unknown, why: string][] = [
    [refused, `${refused?.goods.name}${refused?.obstacle}`],
    [coupon_id && !priced.chosen && !request.gift, '优惠券不可用'],
    [point_num !== priced.points, `${priced.pointsOffer.name}抵扣已变化，请重新确认`],
    [needsName && !hasName, '请填写订购人的实名信息'],
    [unfilled, `请选择${unfilled?.frontFieldName}`],
    [inStockShopId && !managedShops(call).some(({ shop_id }) => shop_id === inStockShopId), '入库门店不存在'],
  ]
  // The purchase limit and the delivery come last, after the faults of single lines and fields.
  return (
    checks.find(([hinders]) => hinders)?.[1] ??
    priced.limit ??
    deliveryLack(request, priced.delivery, priced.lines)
  )
}

function toLineNotes({ item, goods, activity, promotion }: Line): LineNotes {
  // Only a unit of more than one piece is noted. The first of the goods' units gives the name it
  // is converted to.
  const unit = goods.units?.find(({ id, pieces }) => id === item.unitId && pieces > 1)
  return {
    activityId: activity?.id,
    promotionId: promotion?.id,
    marketType: promotion?.type,
    ...(item.presentOf && { present: promotion?.type === 'present_gap' ? 2 : 1 }),
    shipsInDays: promotion?.ships?.withinDays,
    hasDeposit: !!promotion?.deposit,
    units: unit && [{ num: item.num, unit: unit.name, convert_unit: goods.units?.[0]?.name }],
  }
}

/** Pieces out of cloud stock were paid when they went in. */
function toLineDrafts({ call, pool }: OrderRequest, line: Line): LineDraft[] {
  const { specId, remark } = line.item
  // One line can become two drafts. Of 10 pieces with 4 from the cloud, 6 are sold at the line's
  // price and 4 leave cloud stock at price 0. A draft without pieces is dropped.
  return [
    { specId, remark, count: line.bought, price: line.price, notes: toLineNotes(line) },
    { specId, remark, count: line.fromCloud, price: 0, from: cloudStock(call.userId, pool?.id) },
  ].filter(({ count }) => count)
}

function toDrafts(request: OrderRequest, { parcels, delivery, chosen, points }: Quote): OrderDraft[] {
  const { call, kind, shop, pool, source } = request
  const { remark, order_profile, pay_order, foreign_id, share_code, inStockShopId } = call.params
  // Shares are matched to parcels by position, so the parcels must keep the order in which the
  // quote worked them out.
  const couponShares = chosen?.shares ?? []
  // Points are weighed by what a parcel still costs after its coupon share. Parcels of 6000 and
  // 4000 with coupon shares of 600 and 400 weigh 5400 and 3600.
  const pointShares = shareOut(
    points,
    parcels.map(({ payable }, at) => payable - (couponShares[at] ?? 0)),
  )
  // A buyer's own code finds nobody, so no one becomes their own inviter.
  const inviter = people(call).find(
    ({ info }) => info.invite_code === share_code && info.user_id !== call.userId,
  )
  const named = { kind, buyerId: call.userId, poolId: pool?.id }
  // The parcels share one delivery, but each draft gets its own clone of the request's notes, so a
  // later change to one order's notes doesn't reach the others. Where both set `to`, the shop that
  // takes the goods in wins over the null of a source order, because it is spread later.
  return parcels.map(({ lines, freight }, at) => ({
    ...named,
    payee: payeeOf(call, named),
    shopId: shop.shop_id,
    delivery,
    freight,
    remark,
    lines: lines.flatMap((line) => toLineDrafts(request, line)),
    discount: sum(lines, ({ off }) => off) + (couponShares[at] ?? 0) + (pointShares[at] ?? 0),
    ...(source && { to: null }),
    ...(inStockShopId && { to: shopStock(inStockShopId) }),
    notes: {
      ...structuredClone(request.notes),
      couponUserId: chosen?.coupon.coupon_user_id,
      points: pointShares[at],
      profile: order_profile,
      vouchers: pay_order,
      sourceOrderId: source?.id,
      stockShopId: inStockShopId,
      belongUserId: call.params.belong_user_id,
      giftCouponId: request.gift?.couponId,
      source: foreign_id ? 'live' : undefined,
      foreignId: foreign_id,
      isCardOrder: lines.some(({ goods }) => goods.services),
      newInviterId: share_code ? inviter?.info.user_id : undefined,
    },
  }))
}

/** An order takes its lines out of the cart. Who asks for one of them again hasn't heard of it. */
function leaveCart({ call, kind, isDealer, pool, shop, items }: OrderRequest) {
  // Type, pool and buyer together pick the cart. A reservation has its own, even for a dealer.
  const type = kind === 'reserve' ? kind : isDealer ? 'purchase' : 'default'
  const cart = { userId: call.userId, type, poolId: pool?.id } as const
  const { shop_id: shopId } = shop
  // Presents are left out here, or the count below would expect them in the cart.
  const bought = items.filter(({ presentOf }) => !presentOf)
  const isOrdered = (held: CartItem) => bought.some((item) => isSameChoice(held, { ...item, shopId }))
  // Fewer matches than bought items means that some have already left the cart, as when the same
  // order is sent twice.
  if (cartItems(call, cart).filter(isOrdered).length < bought.length)
    throw new Refusal(1, '购物车中已没有这些商品，请先查看是否已经下单')
  removeFromCart(call, cart, isOrdered)
}

/**
 * Obstacles that the quote found are reported in the answer; only what readRequest or quote throws
 * ends a preview.
 */
function preview(call: OrderCall, kind?: OrderKind) {
  const request = readRequest(call, kind)
  return toPreview(request, quote(request))
}

/** An order whose payment is refused, as for a wrong password, is not placed. */
function create(call: Call<Values<typeof createParams>>, kind?: OrderKind): PayAnswer {
  const request = readRequest(call, kind)
  // Priced afresh from the request; no result of an earlier preview is used.
  const priced = quote(request)
  const refusal = findRefusal(request, priced)
  // If every line has an obstacle there are no parcels, and so no first draft. The refusal then
  // names the obstacle, and the general text is left for an order without one.
  const [first, ...splitOff] = toDrafts(request, priced)
  if (refusal || !first) throw new Refusal(1, refusal ?? '请选择商品')
  // A full cart check or payment can still throw after placeOrder, so the three steps must stay in
  // this one call.
  return atomically(call, () => {
    const order = placeOrder(call, first, ...splitOff)
    if (call.params.source === 'cart') leaveCart(request)
    const answer = payOrder(call, order)
    const { group, overGroup } = order.notes
    return {
      ...answer,
      group: group && { group_id: group.groupId, og_id: group.ogId },
      over_group: overGroup && { market_id: overGroup.marketId, og_id: overGroup.ogId },
    }
  })
}

// Without a newInviterId that belongs to someone, payment changes no team.
orderPaid.listen((place, { buyerId, notes }) => {
  const buyer = findPerson(place, buyerId)
  const inviter = findPerson(place, notes.newInviterId)
  if (buyer && inviter) joinTeam(place, buyer, inviter.info)
})

// Where cloud stock is deducted, dealers hold a little of what is promoted: their rewards then shrink.
worldOpened.listen((place) => {
  const promoted = allGoods(place).filter(({ id }) => promotionOf(place, id)?.loops)
  for (const pool of pools(place).filter(({ deductsCloudStock }) => deductsCloudStock))
    for (const { info } of people(place).filter(({ agent }) => agent?.activated))
      for (const { specs, units } of promoted)
        for (const { id: specId } of specs) {
          // One full unit of the last kind listed, or 2 pieces where the goods have no units.
          // toLine draws only whole units from the cloud, so a smaller count could not serve an
          // order in that unit.
          const count = units?.at(-1)?.pieces ?? 2
          postStock(place, { to: cloudStock(info.user_id, pool.id), specId, count, reason: '期初入库' })
        }
})

/**
 * Preview and create serve the till as well, so they accept the parameters of both and choose by
 * type. The reserve endpoints never go to the till.
 */
export const endpoints: Area = {
  'POST /api/order/preview': endpoint({
    params: { ...orderParams, ...saleParams },
    ignored,
    answer: (call) => (call.params.type === 'shop_pos' ? previewSale(call) : preview(call)),
  }),
  'POST /api/order/create': endpoint({
    params: { ...createParams, ...saleParams },
    ignored,
    answer: (call) => (call.params.type === 'shop_pos' ? createSale(call) : create(call)),
  }),
  'POST /api/reserve/preview': endpoint({
    params: orderParams,
    ignored: ignoredOfReserve,
    answer: (call) => preview(call, 'reserve'),
  }),
  'POST /api/reserve/commit': endpoint({
    params: createParams,
    ignored: ignoredOfReserve,
    answer: (call) => create(call, 'reserve'),
  }),
}
