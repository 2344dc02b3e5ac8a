import { activityOf, activityStock, activityUsage, stateOf } from '../../model/activities'
import { sum } from '../../model/amounts'
import { goesBy } from '../../model/freight'
import { findSpec, type Goods, isSoldBy, saleObstacle } from '../../model/goods'
import { type Price, priceFor } from '../../model/prices'
import { goodsUsage, isNewUser, levelObstacle, type Usage } from '../../model/purchases'
import { cloudStock, type Holder, shelfOf, stockOf } from '../../model/stock'
import type { Item, OrderRequest } from './request'

/** An item as the server sees it. Counts are single pieces, amounts fen. */
export interface Line extends Price {
  item: Item
  goods: Goods
  /** The pieces that are bought, and those that come out of the buyer's own cloud stock. */
  bought: number
  fromCloud: number
  /** Its share of what its promotion takes off. */
  off: number
  /** Why it can't be ordered. */
  obstacle?: string
}

export const amountOf = ({ price, bought }: Line) => price * bought

/** Stock that is counted down as the lines of one order draw on it. */
export function openShelves({ call }: OrderRequest) {
  const drawn = new Map<string, number>()
  const left = (holder: Holder, specId: number) =>
    stockOf(call, holder, specId) - (drawn.get(`${holder} ${specId}`) ?? 0)
  return {
    left,
    draw(holder: Holder, specId: number, count: number) {
      drawn.set(`${holder} ${specId}`, (drawn.get(`${holder} ${specId}`) ?? 0) + count)
    },
  }
}

export type Shelves = ReturnType<typeof openShelves>

/** Takes a line's pieces off the shop's shelf, or tells why not. */
export function takeFromShop({ call, shop }: OrderRequest, shelves: Shelves, { goods, item, bought }: Line) {
  const shelf = shelfOf(call, shop.shop_id, goods)
  const left = shelves.left(shelf, item.specId)
  if (bought > left) return left ? `库存仅剩${left}件` : '已售罄'
  shelves.draw(shelf, item.specId, bought)
}

/** What goes into the cloud isn't delivered. */
export const findWayObstacle = ({ call, kind, shop, source }: OrderRequest, goods: Goods) =>
  kind === 'reserve' || goesBy(call, shop.shop_id, goods, source ? 'express' : call.params.logistics_type)
    ? undefined
    : '不支持此配送方式'

function findObstacle({ call, kind, pool, shop }: OrderRequest, { item, goods, activity, bought }: Line) {
  const own = activityOf(call, goods.id, shop.shop_id)
  const isForNewOnly = own?.kind === 'new_user' && !own.admitsOthers && stateOf(call, own) === 1
  const stockType = kind === 'reserve' ? 'cloud' : 'local'
  const checks: [hinders: unknown, why: string][] = [
    [!isSoldBy(call, shop.shop_id, goods), '本店暂未上架'],
    [goods.poolId && goods.poolId !== pool?.id, '不在当前政策内'],
    [
      goods.stockType && goods.stockType !== stockType,
      stockType === 'cloud' ? '不支持云仓备货' : '仅支持云仓备货',
    ],
    [isForNewOnly && !isNewUser(call), '仅限新用户购买'],
    [activity && bought > activityStock(call, activity, item.specId, shop.shop_id), '活动库存不足'],
  ]
  return (
    saleObstacle(call, goods) ??
    checks.find(([hinders]) => hinders)?.[1] ??
    levelObstacle(call, findSpec(call, item.specId).spec, item.num)
  )
}

/** Prices an item that is no present. */
export function toLine(request: OrderRequest, item: Item, shelves: Shelves): Line {
  const { call, kind, pool, way, gift } = request
  const { goods } = findSpec(call, item.specId)
  const price: Price = gift
    ? { price: gift.price, pieces: 1 }
    : priceFor(call, item.specId, { way, unitId: item.unitId, shopId: request.shop.shop_id })
  const count = item.num * price.pieces
  const cloud = cloudStock(call.userId, pool?.id)
  const usesCloud = kind === 'agent' || (kind !== 'reserve' && !gift && pool?.deductsCloudStock)
  const wholeUnits = Math.floor(shelves.left(cloud, item.specId) / price.pieces) * price.pieces
  const fromCloud = usesCloud ? Math.min(count, wholeUnits) : 0
  const line: Line = { ...price, item, goods, bought: count - fromCloud, fromCloud, off: 0 }
  line.obstacle = findWayObstacle(request, goods)
  if (kind === 'agent') line.obstacle ??= line.bought ? '云仓库存不足' : undefined
  else line.obstacle ??= findObstacle(request, line) ?? takeFromShop(request, shelves, line)
  if (!line.obstacle) shelves.draw(cloud, item.specId, fromCloud)
  return line
}

const PERIODS = { daily: '每天', weekily: '每周', monthly: '每月', permanent: '每人' }

/** The first purchase limit that the lines exceed, in words. */
export function exceededLimit({ call }: OrderRequest, lines: Line[]): string | undefined {
  for (const { goods, activity } of lines) {
    const sharing = [goods.id, ...(goods.limit?.sharedWith ?? [])]
    const limits: [Usage | undefined, Line[]][] = [
      [goodsUsage(call, goods), lines.filter((line) => sharing.includes(line.goods.id))],
      [activity && activityUsage(call, activity), lines.filter((line) => line.activity === activity)],
    ]
    for (const [usage, counted] of limits)
      if (usage && sum(counted, ({ bought }) => bought) > usage.left)
        return `${goods.name}${PERIODS[usage.period]}限购${usage.count}件，您还可购买${usage.left}件`
  }
}
