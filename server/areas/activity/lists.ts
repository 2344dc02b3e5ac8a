/*
 * Lists the goods on sale in each kind of activity: seckill by time slot, group, crowd and share.
 * The lists start from listed, which drops ended activities, goods off sale, and an activity that
 * activityOf doesn't name as the one for its goods. The handlers then shape the rows and cut out
 * the page last. The two seckill endpoints depend on each other: the first hands out slot ids made
 * by slotOf, and the second takes one back and compares it with slotOf again.
 */
import type { ActivityRow, SeckillSlot } from '@/common/api/activity/lists'
import { type Area, endpoint, id, optional, paged, paging, text } from '../../endpoint'
import {
  type Activity,
  type ActivityKind,
  activitiesOfKind,
  activityOf,
  stateOf,
  timeLeft,
} from '../../model/activities'
import { dayText, MINUTE, now, timeText } from '../../model/clock'
import { crowdProgress } from '../../model/crowds'
import { findGoods, sellingShopId } from '../../model/goods'
import type { Shopper } from '../../model/purchases'
import type { Place } from '../../world'
import { toGoodsRow } from '../goods/records'
import { toHead } from '../goods/specs'

/**
 * Takes ids such as "12,7" and refuses "12," or an empty entry. The text stays a string here and
 * is split in listed, where whole ids are compared, so 1 doesn't match 12.
 */
const ids = () => optional(text(/^\d+(,\d+)*$/))

/** The activities that haven't ended and whose goods are on sale, the earliest first. */
const listed = <Kind extends ActivityKind>(place: Place, kind: Kind, shopId?: number, goodsIds?: string) =>
  activitiesOfKind(place, kind)
    .filter((one) => stateOf(place, one) < 2 && activityOf(place, one.goodsId, shopId) === one)
    .filter(
      ({ goodsId }) =>
        findGoods(place, goodsId).isOnSale && (goodsIds?.split(',').includes(`${goodsId}`) ?? true),
    )
    .toSorted((one, other) => one.begin - other.begin)

/** A slot is named by the minute in which its sales begin. */
const slotOf = ({ begin }: Activity) => Math.floor(begin / MINUTE)

function toSlot(place: Place, sale: Activity): SeckillSlot {
  // Since listed has dropped whatever has ended, a sale that isn't running is still to come.
  const isRunning = stateOf(place, sale) === 1
  const begin = timeText(sale.begin)
  // A sale later today is announced without its day, any other with month and day. The slices here
  // and in title rely on timeText putting its parts at fixed positions.
  const coming = dayText(sale.begin) === dayText(now(place)) ? '即将开抢' : `${begin.slice(5, 10)} 开抢`
  return {
    id: slotOf(sale),
    title: begin.slice(11, 16),
    desc: isRunning ? '抢购中' : coming,
    present: isRunning ? 1 : 0,
  }
}

/** At the price of its cheapest spec. */
function toRow(shopper: Shopper, { goodsId, prices }: Activity): ActivityRow {
  const goods = findGoods(shopper, goodsId)
  // Specs without a price in the activity fall out, and both prices come from the same spec. With
  // specs at 50 and 80 that the activity sells at 30 and 25, the row shows 25 and an origin_price
  // of 80. If no spec has an activity price, cheapest is undefined and the spread adds no prices
  // at all.
  const [cheapest] = goods.specs
    .flatMap(({ id, price }) => (prices[id] === undefined ? [] : { price: prices[id], origin_price: price }))
    .toSorted((one, other) => one.price - other.price)
  return {
    goods_id: goods.id,
    goods_name: goods.name,
    shop_id: sellingShopId(shopper, goods),
    head: toHead(goods),
    ...cheapest,
  }
}

export const endpoints: Area = {
  'GET /api/seckill/time': endpoint({
    login: 'optional',
    params: { shop_id: optional(id()), goodsIds: ids() },
    answer(call) {
      const slots = listed(call, 'seckill', call.params.shop_id, call.params.goodsIds).map((sale) =>
        toSlot(call, sale),
      )
      // Sales that begin in the same minute share one slot. The Map keeps the place of the first
      // and the content of the last, so the order by time survives.
      return [...new Map(slots.map((slot) => [slot.id, slot])).values()]
    },
  }),
  'GET /api/seckill/goods': endpoint({
    login: 'optional',
    params: { ...paging, shop_id: id(), id: id(), goodsId: ids() },
    answer(call) {
      const { shop_id: shopId, id: slot, goodsId } = call.params
      // The id is a slot from the time endpoint, not that of an activity.
      const sales = listed(call, 'seckill', shopId, goodsId).filter((sale) => slotOf(sale) === slot)
      return paged(
        sales.map((sale) => toGoodsRow(call, findGoods(call, sale.goodsId), { shopId })),
        call.params,
      )
    },
  }),
  'GET /api/group/list': endpoint({
    login: 'optional',
    params: { ...paging, shop_id: optional(id()) },
    answer(call) {
      // The same shop decides which activities are listed and how their rows are made.
      const view = { shopId: call.params.shop_id }
      return paged(
        listed(call, 'group', view.shopId).map(({ goodsId }) =>
          toGoodsRow(call, findGoods(call, goodsId), view),
        ),
        call.params,
      )
    },
  }),
  'GET /api/crowd/list': endpoint({
    login: 'optional',
    params: paging,
    answer(call) {
      // Crowds that haven't begun are listed too, unlike the shares below.
      const rows = listed(call, 'crowd').map((crowd) => {
        const { raised, supporters } = crowdProgress(call, crowd)
        return {
          ...toRow(call, crowd),
          crowd_id: crowd.id,
          crowd_amount: raised,
          min_amount: crowd.target,
          join_count: supporters,
        }
      })
      return paged(rows, call.params)
    },
  }),
  'GET /api/group_buying/list': endpoint({
    login: 'optional',
    params: paging,
    answer(call) {
      // A share still to come has no countdown to show, so running ones alone are kept. The
      // seconds are rounded up, so the last started second still counts as 1.
      const rows = listed(call, 'share')
        .filter((share) => stateOf(call, share) === 1)
        .map((share) => ({
          ...toRow(call, share),
          gb_id: share.id,
          count_down: Math.ceil(timeLeft(call, share) / 1000),
        }))
      return paged(rows, call.params)
    },
  }),
}
