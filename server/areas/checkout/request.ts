/*
 * Checks what a buyer asks for at checkout and gathers it into one `OrderRequest`. `orderParams`
 * sets the rules for the body, and `readRequest` takes the parsed call through rights, order kind,
 * pool and contract before it reads the items. The shop, source order and gift are worked out from
 * those items, and the activity from the kind, so the items have to come first. A check that fails
 * throws a `Refusal`, which ends the reading there, so no half-read request is handed on.
 */
import type { OrderBody, OrderBodyItem } from '@/common/api/checkout'
import {
  type Call,
  flag,
  id,
  json,
  listOf,
  number,
  oneOf,
  optional,
  Refusal,
  text,
  type Values,
} from '../../endpoint'
import { groupBy } from '../../groupBy'
import { findActivity } from '../../model/activities'
import { checkWhole, sum } from '../../model/amounts'
import { checkSigned } from '../../model/contracts'
import { findSpec, findUnit } from '../../model/goods'
import { canBecome, findOrder, type OrderKind, type OrderNotes } from '../../model/orders'
import { type Pool, poolOf } from '../../model/pools'
import type { Way } from '../../model/prices'
import { currentShop, findShop } from '../../model/shops'
import { findPerson, me } from '../../people'
import { isSeller } from '../order/roles'
import { findGiftToOrder } from '../policy/gifts'

/**
 * The shape exists in the types alone, so the readers below still convert what lies inside a part,
 * as `readActivity` does with `Number`.
 */
const part = <Name extends keyof OrderBody>() => optional(json<NonNullable<OrderBody[Name]> & object>())

/**
 * Has the `read` of the other rules but runs in `readItems`, since `orderParams` takes the lines
 * as plain JSON. `num` is passed on as it was sent, which is why its check comes before the result
 * is built. `market_id` is read just for a present; on an ordinary line it is ignored.
 */
const item = {
  read(value: unknown) {
    const given = json<OrderBodyItem>().read(value)
    checkWhole(given.num, '数量', 1)
    return {
      shopId: optional(id()).read(given.shop_id),
      specId: id().read(given.spec_id),
      unitId: optional(id()).read(given.unit_id),
      num: given.num,
      remark: optional(text(/^.{1,200}$/s)).read(given.remark),
      /** The promotion whose gift or add-on goods it is. */
      presentOf: optional(flag()).read(given.is_present) ? id().read(given.market_id) : undefined,
    }
  },
}

export type Item = ReturnType<typeof item.read>

/** The rules of an `OrderBody`. */
export const orderParams = {
  items: listOf(json<OrderBodyItem>()),
  type: optional(
    oneOf('group', 'over_group', 'crowd', 'share', 'purchase', 'replenish', 'agent', 'shop_pos'),
  ),
  logistics_type: oneOf('express', 'selfTake', 'store', 'none'),
  addr_id: optional(id()),
  self_take: part<'self_take'>(),
  intra_city: part<'intra_city'>(),
  virtual: part<'virtual'>(),
  coupon_id: optional(id()),
  point_num: optional(number(0)),
  remark: optional(text(/^.{1,120}$/s)),
  pay_order: optional(listOf(text())),
  order_profile: part<'order_profile'>(),
  crowd: part<'crowd'>(),
  group: part<'group'>(),
  over_group: part<'over_group'>(),
  share: part<'share'>(),
  goods_source: part<'goods_source'>(),
  belong_user_id: optional(id()),
  source_order_id: optional(id()),
  exchange_item_id: optional(id()),
  source: optional(text()),
  foreign_id: optional(id()),
  share_code: optional(text()),
  username: optional(text()),
  id_card: optional(text()),
  inStockShopId: optional(id()),
}

export type OrderCall = Call<Values<typeof orderParams>>

/**
 * 'reserve' isn't among the types a body may name, so it reaches `readRequest` through the `kind`
 * argument alone.
 */
const DEALERS_KINDS: OrderKind[] = ['purchase', 'replenish', 'reserve']

/** As `join_num`: until a team succeeds. */
const ALWAYS = -1

/**
 * One bad line refuses the whole order. The readers may throw a bare string, which gets 商品信息 put
 * before it and becomes a 400; an error of another type passes through unchanged.
 */
export function readItems({ params }: OrderCall): Item[] {
  if (!params.items.length) throw new Refusal(400, '请选择商品')
  try {
    return params.items.map(item.read)
  } catch (error) {
    throw typeof error === 'string' ? new Refusal(400, `商品信息${error}`) : error
  }
}

/** The activity that the buyer asks for, and what the order notes of it. */
function readActivity(call: OrderCall, kind: OrderKind): { way?: Way; notes?: OrderNotes } {
  const { crowd, group, over_group, share, goods_source } = call.params
  // A part that was left out gives `Number(undefined)`, so the activity is looked up as NaN and
  // not skipped.
  const find = (of: Parameters<typeof findActivity>[1], given: unknown) =>
    findActivity(call, of, Number(given)).id
  switch (kind) {
    case 'group':
      return {
        way: kind,
        notes: { group: { groupId: find(kind, group?.group_id), ogId: Number(group?.og_id ?? 0) } },
      }
    case 'over_group': {
      const { market_id, og_id = 0, join_num = 1 } = over_group ?? {}
      if (join_num !== ALWAYS) checkWhole(join_num, '数量', 1)
      // The order being placed uses up one join: 3 leaves 2, the default 1 leaves 0, and `ALWAYS`
      // turns into -2, below zero.
      const overGroup = { marketId: find(kind, market_id), ogId: Number(og_id), joinsLeft: join_num - 1 }
      return { way: kind, notes: { overGroup } }
    }
    case 'crowd': {
      // Whatever isn't 'part' counts as support for the whole, also when the field is missing.
      const supportType = crowd?.support_type === 'part' ? 'part' : 'all'
      const notes = { crowd: { id: find(kind, crowd?.crowd_id), supportType } }
      return { way: supportType === 'part' ? 'crowd_part' : 'crowd', notes }
    }
    case 'share':
      // Looked up just to stop the order if the activity can't be found; a share leaves no notes.
      find(kind, share?.gb_id)
      return { way: kind }
    default:
      if (goods_source) find('resale', goods_source.market_id)
      return { way: goods_source && 'resale' }
  }
}

const piecesOf = <Line extends { specId: number }>(lines: readonly Line[], count: (line: Line) => number) =>
  [...groupBy(lines, ({ specId }) => specId)].map(([specId, own]) => [specId, sum(own, count)]).sort()

/** The buyer's order that a seller ships from cloud stock: all of it, and out of the pool in which it was placed. */
function readSourceOrder(call: OrderCall, items: Item[], pool?: Pool) {
  // Both sides are brought to pieces per spec before they are compared.
  const { source_order_id, type } = call.params
  if (!source_order_id) return undefined
  const source = findOrder(call, source_order_id)
  if (!isSeller(call, source)) throw new Refusal(404, '订单不存在')
  if (type !== 'agent' || !canBecome(source, 'shipped') || source.notes.handedOn)
    throw new Refusal(1, '该订单不能云仓发货')
  if (source.poolId && source.poolId !== pool?.id) throw new Refusal(400, '订单不属于该政策')
  // A spec that came back whole, 3 ordered and 3 returned, would stay as a 0 that no shipped line
  // can match.
  const ordered = piecesOf(source.lines, ({ count, returned }) => count - returned).filter(
    ([, count]) => count,
  )
  // Two of a unit with 6 pieces count as 12; without a unit, `num` is already in pieces.
  const shipped = piecesOf(items, ({ specId, unitId, num }) => {
    const { goods } = findSpec(call, specId)
    return num * (findUnit(goods, unitId)?.pieces ?? 1)
  })
  // Arrays compare by identity, so their texts are compared: 3 of spec 5 and 4 of spec 7 read
  // "5,3,7,4" on both sides. `piecesOf` sorts its pairs, so the order of the lines doesn't matter.
  if (String(ordered) !== String(shipped)) throw new Refusal(1, '云仓发货须一次发出订单的全部商品')
  return source
}

/** The gift of a policy activity: one piece, alone, through its own pool. */
function readGift(call: OrderCall, kind: OrderKind, [item, ...others]: Item[]) {
  const { exchange_item_id, coupon_id } = call.params
  if (!exchange_item_id) return undefined
  const gift = findGiftToOrder(call, exchange_item_id, coupon_id)
  // A unit is ruled out because one of it may hold several pieces.
  const isThatPiece = item?.specId === gift.specId && item.num === 1 && !item.unitId && !item.presentOf
  if (!isThatPiece || others.length) throw new Refusal(400, '商品与所选礼品不一致')
  if (kind !== 'purchase' && kind !== 'replenish') throw new Refusal(400, '订单类型不正确')
  if (poolOf(call)?.id !== gift.policyId) throw new Refusal(400, '礼品不属于该政策')
  return gift
}

/** The shop that the lines name sells them all; a present comes along from there. */
function readShop(call: OrderCall, items: Item[]) {
  // Presents and lines without a shop add nothing here, so they follow the shop that the others
  // name.
  const named = new Set(items.flatMap(({ shopId, presentOf }) => (presentOf ? [] : (shopId ?? []))))
  if (named.size > 1) throw new Refusal(1, '不同店铺的商品请分开下单')
  return named.size ? findShop(call, [...named][0]) : currentShop(call)
}

function readKind({ params: { type } }: OrderCall): OrderKind {
  if (type === 'shop_pos') throw new Refusal(400, '订单类型不正确')
  return type ?? 'common'
}

/** What is asked for, once it is clear that the user may ask it. */
export function readRequest(call: OrderCall, kind = readKind(call)) {
  const { info, permission, agent } = me(call)
  const isDealer = call.tenant.config.app?.purpose === 'dealer'
  // `vip_allow_buy` blocks at exactly 0; a missing value lets the user through.
  if (!permission?.order || info.vip_allow_buy === 0 || (isDealer && !agent))
    throw new Refusal(403, '当前暂无下单权限，请联系公司')
  // Refuses both mismatches: 'common' where the tenant is a dealer's, and 'purchase' where it
  // isn't. 'agent' passes in both.
  if (kind !== 'agent' && DEALERS_KINDS.includes(kind) !== isDealer) throw new Refusal(400, '订单类型不正确')
  const { belong_user_id } = call.params
  if (belong_user_id && !findPerson(call, belong_user_id)) throw new Refusal(404, '用户不存在')
  const pool = poolOf(call)
  if (pool && !pool.isEnabled) throw new Refusal(1, '销售政策已停用')
  checkSigned(call, pool)
  const items = readItems(call)
  const shop = readShop(call, items)
  return {
    call,
    kind,
    isDealer,
    pool,
    items,
    shop,
    source: readSourceOrder(call, items, pool),
    gift: readGift(call, kind, items),
    ...readActivity(call, kind),
  }
}

export type OrderRequest = ReturnType<typeof readRequest>
