/*
 * Works out what a request costs and shapes the result for the app. quote prices the items, groups
 * the orderable lines into parcels, adds freight per parcel, then takes off the coupon and lastly
 * the points. Each step builds on the sum left by the one before, so their order can't be changed
 * freely. The same quote feeds toPreview and the creation of orders, which keeps the shown and the
 * charged amounts equal.
 */
import type { OrderPreview } from '@/common/api/checkout'
import { groupBy } from '../../groupBy'
import { readAccount, userAccount } from '../../model/accounts'
import { sum } from '../../model/amounts'
import { findSpec, findUnit } from '../../model/goods'
import { priceInUnit } from '../../model/prices'
import { usualPrice } from '../../model/usualPrice'
import { freightOf, isOutdated, readDelivery } from './delivery'
import { amountOf, exceededLimit, type Line, openShelves, toLine } from './lines'
import { listCoupons, offerPoints } from './offers'
import { applyPromotions, toPresentLine } from './promotions'
import type { OrderRequest } from './request'

/** The request's items in their order, priced. Presents are judged by what the others have earned. */
function priceItems(request: OrderRequest) {
  // One set of shelves serves the whole request: pieces drawn by an earlier line are gone for
  // later ones, and presents get what the paid lines leave.
  const shelves = openShelves(request)
  const main = request.items.flatMap((item) => (item.presentOf ? [] : toLine(request, item, shelves)))
  // Lines with an obstacle don't help to reach a tier. applyPromotions writes each line's `off` in
  // place, so `main` holds the results afterwards.
  const rewards = applyPromotions(
    request.call,
    main.filter(({ obstacle }) => !obstacle),
  )
  // Grows while the loop runs, since toPresentLine counts the earlier presents against the limits
  // of their promotion.
  const given: Line[] = []
  for (const item of request.items)
    if (item.presentOf) given.push(toPresentLine(request, item, { rewards, given, shelves }))
  // Found by identity, so a line must carry the request's own item object and not a copy.
  const placeOf = ({ item }: Line) => request.items.indexOf(item)
  return [...main, ...given].sort((a, b) => placeOf(a) - placeOf(b))
}

/** What leaves another warehouse, or at another time, is an order of its own. So is a course, which never leaves. */
function toParcels(lines: Line[]): Line[][] {
  // Lines with equal keys travel together. Only a pre-sale adds its promotion id; other promotions
  // add false and split nothing.
  const originOf = ({ goods, promotion }: Line) =>
    [
      ...[goods.shopId, goods.warehouse, goods.imported?.supplier_name, !!goods.lessons],
      promotion?.type === 'pre_sell' && promotion.id,
    ].join()
  return [...new Set(lines.map(originOf))].map((origin) => lines.filter((line) => originOf(line) === origin))
}

const payableOf = (lines: Line[]) => sum(lines, (line) => amountOf(line) - line.off)

/**
 * Activity goods and presents earn no coupon, neither towards its minimum nor in what it takes
 * off.
 */
const atUsualPrice = (lines: Line[]) =>
  lines
    .filter(({ activity, item }) => !activity && !item.presentOf)
    .map((line) => ({ goods: line.goods, payable: payableOf([line]) }))

/** The server's own sums, in fen. Lines that can't be ordered count for nothing. */
export function quote(request: OrderRequest) {
  const { coupon_id, point_num } = request.call.params
  const all = priceItems(request)
  const lines = all.filter(({ obstacle }) => !obstacle)
  // Given all lines, even those that can't be ordered, so an obstacle doesn't turn a mixed order
  // into a virtual one.
  const delivery = readDelivery(request, all)
  // Freight is judged for each parcel alone, so two parcels may both pay it though together they
  // would reach the free amount.
  const parcels = toParcels(lines).map((own) => {
    const freight = freightOf(request, delivery, own)
    return { lines: own, freight, payable: payableOf(own) + freight }
  })
  const freight = sum(parcels, (parcel) => parcel.freight)

  // Keeps the order of the parcels, because a coupon's shares are matched to them by position.
  const forCoupons = parcels.map((parcel) => ({ ...parcel, lines: atUsualPrice(parcel.lines) }))
  const coupons = request.gift ? [] : listCoupons(request, forCoupons, delivery.address?.province)
  // A coupon that takes off nothing isn't chosen, even if it was asked for.
  const chosen = coupons.find(({ coupon, off }) => off && coupon.coupon_id === coupon_id)
  // Goods of 10000 with 500 freight and a coupon of 1000 leave 9500. Points may pay a fifth of
  // that, 1900, so a wish for 2500 is cut to 1900 and the total is 7600.
  const beforePoints = payableOf(lines) + freight - (chosen?.off ?? 0)
  const pointsOffer = offerPoints(request, beforePoints)
  const points = Math.min(point_num ?? 0, pointsOffer.score)

  const total = beforePoints - points
  const limit = exceededLimit(
    request,
    lines.filter(({ item }) => !item.presentOf),
  )
  return { all, lines, delivery, parcels, freight, coupons, chosen, pointsOffer, points, total, limit }
}

export type Quote = ReturnType<typeof quote>

const LUCKY_FROM = 9900

/** Only of a policy's gift: any other order can be paid without the pool. */
function isPoolShort({ call, pool, gift }: OrderRequest, total: number) {
  if (!gift || !pool?.hasFunds) return false
  const { available, credit } = readAccount(call, userAccount(call.userId, 'pool', pool.id))
  // A negative balance counts as 0, so an order that costs nothing is never short.
  return total > Math.max(available + credit, 0)
}

/** What a line costs less than its row shows, so that the bill begins with the sum of the rows. */
function markdownOf(
  { call, shop, gift }: OrderRequest,
  { item, goods, activity, promotion, price, bought }: Line,
) {
  const showsOwnPrice = item.presentOf || gift || activity || promotion?.type === 'pre_sell'
  const { spec } = findSpec(call, item.specId)
  // Compared in the unit that was chosen. At a usual 1200 and a price of 1000, 3 bought pieces
  // give 600; a price above the usual one gives 0.
  const usual = priceInUnit(usualPrice(call, shop.shop_id, spec), findUnit(goods, item.unitId))
  return showsOwnPrice ? 0 : Math.max(0, usual - price) * bought
}

export function toPreview(request: OrderRequest, priced: Quote): OrderPreview {
  const { all, lines, parcels, freight, chosen, pointsOffer, points, total } = priced
  const inCloud = sum(lines, ({ price, fromCloud }) => price * fromCloud)
  const markdown = sum(lines, (line) => markdownOf(request, line))
  // With 3 pieces bought at 1000, 2 more from the cloud and a usual price of 1200, this is 3000 +
  // 2000 + 600 = 5600. The savings take the 2000 and 600 off again, which leaves the 3000 that is
  // due.
  const amt_goods = sum(lines, amountOf) + inCloud + markdown
  // Zero entries are dropped, and if none remain the bill stays empty.
  const savings = [
    { name: '云仓抵扣', amount: -inCloud },
    { name: '活动优惠', amount: -markdown - sum(lines, ({ off }) => off) },
    { name: '优惠券', amount: -(chosen?.off ?? 0) },
    { name: `${pointsOffer.name}抵扣`, amount: -points },
  ].filter(({ amount }) => amount)
  const isLucky = request.call.tenant.config.app?.purpose === 'commission' && total >= LUCKY_FROM
  return {
    amt_goods,
    amt_logistics: freight,
    amt_discount: amt_goods + freight - total,
    amt_total: total,
    bill: savings.length
      ? [{ name: '商品金额', amount: amt_goods }, { name: '运费', amount: freight }, ...savings]
      : [],
    coupon_list: priced.coupons.map(({ coupon, off }) => ({ ...coupon, available: off > 0 })),
    integral_info: pointsOffer,
    unsupported: all.flatMap(({ goods, item, obstacle: msg }) =>
      msg
        ? {
            goods_id: goods.id,
            spec_id: item.specId,
            unit_id: item.unitId ?? 0,
            present_market_id: item.presentOf,
            msg,
          }
        : [],
    ),
    cloud_deduction: [...groupBy(lines, ({ item }) => item.specId)].flatMap(([spec_id, own]) => {
      // Several lines of one spec are told as a single deduction.
      const num = sum(own, ({ fromCloud }) => fromCloud)
      return num ? { goods_id: own[0]?.goods.id ?? 0, spec_id, num } : []
    }),
    n_split_order: Math.max(parcels.length, 1),
    split_prompt:
      parcels.length > 1 && lines.some(({ promotion }) => promotion?.type === 'pre_sell')
        ? `预售商品将单独发货，本次共拆分为${parcels.length}个订单`
        : undefined,
    purchase_limit_msg: priced.limit,
    policy_balance_lack: isPoolShort(request, total),
    luck_free_order_msg: isLucky ? '本单已满99元，有机会获得幸运免单' : undefined,
    wrong_address: isOutdated(request, priced.delivery) ? {} : undefined,
    order_item_list: all.map(({ goods, item }) => ({
      orderItemSupportRemark: !item.presentOf && !!goods.isCombined && !goods.isVirtual,
      isMultiple: item.num > 1,
      cardItems: goods.services,
    })),
  }
}
