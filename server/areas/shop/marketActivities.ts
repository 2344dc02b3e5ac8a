/*
 * Presents the company's flash sales, group purchases and promotions as one shop sees them, and
 * lets its owner join or leave. Each request builds a view, which is the place plus the shop's id
 * once ownership is proved. Records are then computed afresh from the activity, goods, stock and
 * order models. The one thing written is whether the shop takes part. The same records serve the
 * lists, the details, the checks before joining and the start of a world, so a change to `state`
 * or `unShelveGoods` reaches all of them.
 */
import type { ShopMarketActivity, ShopMarketGoods, ShopMarketType } from '@/common/api/shop/activities'
import { type Area, endpoint, id, oneOf, paged, paging, Refusal } from '../../endpoint'
import { type ActivityOf, activitiesOfKind, activityStock, stateOf, type Timed } from '../../model/activities'
import { sum } from '../../model/amounts'
import { timeText } from '../../model/clock'
import { findGoods, findSpec, type Goods } from '../../model/goods'
import { setTakingPart, takesPart } from '../../model/joining'
import { type Promotion, promotions, type Tier } from '../../model/promotions'
import { standingOrders } from '../../model/purchases'
import { findShop } from '../../model/shops'
import { worldOpened } from '../../model/signal'
import type { Place } from '../../world'
import { leaveToOwners, ownShopId, shelfState } from './owner'

/**
 * Every name here yields a list and a detail path, and is searched when a shop joins. A type
 * missing from this list has neither.
 */
const TYPES = ['seckill', 'group', 'rebate', 'discount', 'present', 'presentGap'] as const

/** The company as one shop sees it. */
type View = Place & { shopId: number }

/**
 * Goods are described for this shop: the same goods can be on the shelves in one shop and off in
 * another.
 */
const toGoods = (view: View, goods: Goods): ShopMarketGoods => ({
  pic: goods.pictures[0],
  goodsName: goods.name,
  shelvesState: shelfState(view, view.shopId, goods),
})

/** The shop's paid orders in an activity or promotion. */
function usageOf(view: View, marketId: number) {
  // An order belongs here if one of its lines carries the id as activity or as promotion. Only
  // those lines count: 2 marked pieces beside 5 unmarked ones give 2, and an order with 0 is
  // dropped.
  const paid = standingOrders(view)
    .filter(({ shopId, state }) => shopId === view.shopId && state !== 'unpaid')
    .map((order) => ({
      order,
      pieces: sum(order.lines, ({ notes, count }) =>
        [notes.activityId, notes.promotionId].includes(marketId) ? count : 0,
      ),
    }))
    .filter(({ pieces }) => pieces)
  // Two orders by one buyer count as one person.
  const buyersOf = (some: typeof paid) => new Set(some.map(({ order }) => order.buyerId)).size
  // Orders still 'waiting' are paid, so they stay in the first three numbers and in `buyNum`, but
  // not in `ordersNum` and `personNum`.
  const formed = paid.filter(({ order }) => order.state !== 'waiting')
  return {
    orderNums: paid.length,
    userNums: buyersOf(paid),
    paidNum: paid.length,
    ordersNum: formed.length,
    personNum: buyersOf(formed),
    buyNum: sum(paid, ({ pieces }) => pieces),
  }
}

function toBasics(view: View, timed: Timed & { id: number }, goods: Goods[]): ShopMarketActivity {
  // `shelfState` gives 0 for goods that are not on sale or not sold by this shop. One such item is
  // enough to fill `unShelveGoods`, which later blocks joining.
  const missing = goods.filter((one) => !shelfState(view, view.shopId, one))
  return {
    marketId: timed.id,
    name: goods[0]?.name,
    state: stateOf(view, timed),
    beginTime: timeText(timed.begin),
    endTime: timeText(timed.end),
    shopSelectable: true,
    joinState: takesPart(view, view.shopId, timed.id),
    unShelveGoods: missing.length ? `有${missing.length}件活动商品未上架，上架后才能参与` : '',
    ...usageOf(view, timed.id),
  }
}

function toSeckill(view: View, sale: ActivityOf<'seckill'>): ShopMarketActivity {
  const goods = findGoods(view, sale.goodsId)
  // A spec without a sale price of its own keeps its ordinary price, which then also counts in the
  // lowest and highest price below.
  const spec = goods.specs.map(({ id, name, price }) => ({
    specName: name,
    price,
    seckillPrice: sale.prices[id] ?? price,
    shopStock: activityStock(view, sale, id, view.shopId),
  }))
  const prices = spec.map(({ seckillPrice }) => seckillPrice)
  // The basics are spread first and the fields of this kind are added after them. A `limitNum` of
  // -1 stands for no limit per buyer.
  return {
    ...toBasics(view, sale, [goods]),
    pic: goods.pictures[0],
    minPrice: Math.min(...prices),
    maxPrice: Math.max(...prices),
    shopStock: sum(spec, ({ shopStock }) => shopStock),
    goods: {
      ...toGoods(view, goods),
      originSales: goods.soldBefore,
      limitNum: sale.limit?.count ?? -1,
      spec,
    },
  }
}

function toGroup(view: View, group: ActivityOf<'group'>): ShopMarketActivity {
  // Here a missing limit is sent as a text, unlike the -1 of a flash sale.
  const goods = findGoods(view, group.goodsId)
  return {
    ...toBasics(view, group, [goods]),
    activeTypeName: `${group.teamSize}人团`,
    type: '普通拼团',
    num: group.teamSize,
    duration: `${group.hours}小时`,
    limitNum: group.limit?.count ?? '不限制',
    showOtherTeam: group.showsTeams ? 1 : 0,
    goods: toGoods(view, goods),
  }
}

/**
 * Names a spec together with its goods, since a gift or swap may come from goods outside the
 * promotion.
 */
function specText(view: View, specId: number) {
  const { goods, spec } = findSpec(view, specId)
  return `${goods.name}（${spec.name}）`
}

/**
 * A looping rebate by amount with threshold 20000 and value 3000 reads "每满200元减30元". By pieces the
 * threshold is not divided, so 3 reads "满3件".
 */
function tierText(view: View, { type, measure, loops }: Promotion, { threshold, value, gifts = [] }: Tier) {
  const condition = `${loops ? '每' : ''}满${measure === 'amount' ? `${threshold / 100}元` : `${threshold}件`}`
  const presents = gifts.map(({ specId, count }) => `${specText(view, specId)}×${count}`)
  // A discount value is in percent of the price and is shown in tenths: 85 becomes "打8.5折".
  const rewards: Record<string, string> = {
    rebate: `减${value / 100}元`,
    discount: `打${value / 10}折`,
    present: `赠${presents.join('、')}`,
  }
  // Types without an entry above fall through to the text for buying something extra at a special
  // price.
  return condition + (rewards[type] ?? '可加价换购')
}

function toPromotion(view: View, promotion: Promotion): ShopMarketActivity {
  const { goodsIds, tiers, measure, loops, swaps, role, levels, timesEach } = promotion
  // Goods are resolved up front, because both the shelf check in the basics and the list at the
  // end need them.
  const goods = goodsIds.map((goodsId) => findGoods(view, goodsId))
  return {
    ...toBasics(view, promotion, goods),
    offRate: tiers.map((tier) => tierText(view, promotion, tier)),
    minusType: measure === 'amount' ? 'amtDiscount' : 'numDiscount',
    isLoop: Boolean(loops),
    isOneProduce: 0,
    swapGoods: swaps?.map(({ specId, price }) => `加${price / 100}元换购${specText(view, specId)}`),
    roleType: levels?.join('、') ?? (role && { new: '新用户', old: '老用户' }[role]),
    threshold: { limitedType: timesEach ? 'limited' : 'unlimited', limitedNum: timesEach },
    goods: goods.map((one) => toGoods(view, one)),
  }
}

/**
 * Flash sales and group purchases are stored as activities, the rest as promotions. There the
 * wire's 'presentGap' is spelled 'present_gap', hence the translation.
 */
function listOf(view: View, type: ShopMarketType): ShopMarketActivity[] {
  if (type === 'seckill') return activitiesOfKind(view, type).map((sale) => toSeckill(view, sale))
  if (type === 'group') return activitiesOfKind(view, type).map((group) => toGroup(view, group))
  return promotions(view)
    .filter((promotion) => promotion.type === (type === 'presentGap' ? 'present_gap' : type))
    .map((promotion) => toPromotion(view, promotion))
}

// Runs when a world opens. Only `state` and `marketId` are used, so looking through the default
// shop is enough to find what has not begun, which is state 0.
worldOpened.listen((place) => {
  const all = TYPES.flatMap((type) => listOf({ ...place, shopId: findShop(place).shop_id }, type))
  leaveToOwners(
    place,
    all.flatMap(({ state, marketId }) => (state === 0 ? marketId : [])),
  )
})

/**
 * Ownership is checked while the view is built, so a refused caller gets no record at all.
 */
const viewOf = (call: Parameters<typeof ownShopId>[0]): View => ({ ...call, shopId: ownShopId(call) })

/**
 * Searches the built records, not the models, so the result already has this shop's shelf state
 * and the activity's current state. The first match in the order of `types` wins.
 */
function findIn(view: View, types: readonly ShopMarketType[], wanted: number) {
  const found = types.flatMap((type) => listOf(view, type)).find(({ marketId }) => marketId === wanted)
  if (!found) throw new Refusal(404, '活动不存在')
  return found
}

/**
 * The handlers are typed as those of the group purchase, which stand for the paths of all types.
 * `marketType` accepts only the type that the path names.
 */
const endpointsOf = (type: ShopMarketType): Area => {
  const list: Area['GET /api/market/group/list'] = endpoint({
    params: { marketType: oneOf(type), shopId: id(), state: oneOf(0, 1, 2), ...paging },
    answer: (call) =>
      paged(
        listOf(viewOf(call), type).filter(({ state }) => state === call.params.state),
        call.params,
      ),
  })
  const detail: Area['GET /api/market/group/detail'] = endpoint({
    params: { marketId: id(), shopId: id() },
    answer: (call) => findIn(viewOf(call), [type], call.params.marketId),
  })
  // The paths are computed, so for 'seckill' they are `/api/market/seckill/list` and
  // `/api/market/seckill/detail`.
  return { [`GET /api/market/${type}/list`]: list, [`GET /api/market/${type}/detail`]: detail }
}

/**
 * The pairs of paths are merged into one area before the shared path for joining is added.
 */
export const endpoints: Area = {
  ...(Object.assign({}, ...TYPES.map(endpointsOf)) as Area),
  'GET /api/shop/market/enterin': endpoint({
    params: { marketId: id(), shopId: id(), state: oneOf(0, 1) },
    answer(call) {
      const view = viewOf(call)
      const joins = call.params.state === 1
      // The search covers all types, because the request gives an id without saying of which kind
      // it is.
      const { marketId, state, unShelveGoods } = findIn(view, TYPES, call.params.marketId)
      if (state === 2) throw new Refusal(1, '活动已结束')
      // Missing goods stop a shop from joining but not from leaving. The refusal repeats the text
      // that the list already shows.
      if (joins && unShelveGoods) throw new Refusal(1, unShelveGoods)
      setTakingPart(call, view.shopId, marketId, joins)
    },
  }),
}
