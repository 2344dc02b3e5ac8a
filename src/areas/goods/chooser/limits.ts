import { LEVEL_REFUSAL, type LevelPurchaseRule } from '@/areas/cart/levelRule'
import type { LimitPeriod, PurchaseLimitFields } from '@/common/api/activity'
import type { BuyUnit } from '@/common/api/cart'
import { unitSize } from '@/common/market'
import type { GoodsDetail } from '../goodsDetail'
import type { Activities } from './activities'

/** How many pieces the user may still take. */
export interface PurchaseLimit {
  /** The word for its period; or empty. */
  filterPeriod: string
  can_buy_num: number
}

const PERIOD_WORDS: Partial<Record<LimitPeriod, string>> = { daily: '当天', weekily: '本周', monthly: '本月' }

function leftOf({ n_limited, n_purchased, can_buy_num }: PurchaseLimitFields): PurchaseLimit | undefined {
  if (n_limited === null || n_limited === undefined) return undefined
  return { filterPeriod: '', can_buy_num: Math.max(can_buy_num ?? n_limited - (n_purchased ?? 0), 0) }
}

function leftInPeriod(limited?: PurchaseLimitFields | null): PurchaseLimit | undefined {
  if (!limited || limited.limited_type === 'unlimited') return undefined
  const left = leftOf(limited)
  return left && { ...left, filterPeriod: PERIOD_WORDS[limited.limited_type ?? 'permanent'] ?? '' }
}

/** An over-group, a share group, a new-user offer and a crowd funding decide even where they set no limit. */
export function purchaseLimitOf(goods: GoodsDetail, activities: Activities): PurchaseLimit | undefined {
  const { group, overGroup } = activities
  const { seckill } = goods
  const ofGroup = leftInPeriod(group)
  if (ofGroup) return ofGroup
  if (overGroup) return (overGroup.n_limited ?? -1) > -1 ? leftOf(overGroup) : undefined
  const ofSeckill =
    seckill?.state === 1 && !!seckill.is_limited && leftOf({ ...seckill, n_limited: seckill.n_limit })
  if (ofSeckill) return ofSeckill
  if (activities.isShareGroup) return leftInPeriod(goods.share)
  if (activities.hasNewUserPrice) return { filterPeriod: '', can_buy_num: 1 }
  const shared = leftInPeriod(goods.mutex_goods_act)
  if (shared || activities.crowd) return shared
  return goods.limited_type && leftInPeriod(goods)
}

function levelRuleText({ canBuy, num, step, limit }: LevelPurchaseRule): string {
  if (!canBuy) return LEVEL_REFUSAL
  const least = step > 1 ? `起购倍数:${step}` : num > 1 ? `最低起购量:${num}` : ''
  if (!limit) return least
  return least ? `${least} 上限:${limit}` : `单次限购${limit}件`
}

/** What stands beside the quantity. */
export function quantityNote(goods: GoodsDetail, rule: LevelPurchaseRule, limit?: PurchaseLimit): string {
  if (!goods.allow_cart && !goods.allow_buy && goods.buy_limit_msg) return goods.buy_limit_msg
  const left = limit && `${limit.filterPeriod}还可购${limit.can_buy_num}件`
  return [levelRuleText(rule), left].filter(Boolean).join('|')
}

/** A bound on the quantity, with what is said of one above it. */
export interface Ceiling {
  most: number
  refusal: string
}

/** Stock and rule count in the unit, the limit in pieces. */
interface Bounds {
  stock: number
  rule: LevelPurchaseRule
  limit?: PurchaseLimit
  unit?: BuyUnit
}

/** In the order in which they are told. */
export function ceilingsOf(
  { numberMax }: GoodsDetail,
  { overGroup, hasNewUserPrice }: Activities,
  { stock, rule, limit, unit }: Bounds,
): Ceiling[] {
  const inUnits = (pieces: number) => Math.floor(pieces / unitSize({ buy_unit: unit }))
  const inOneTeam = overGroup?.n_single_limited ?? -1
  const ceilings = [
    { most: stock, refusal: '库存不足' },
    hasNewUserPrice && { most: 1, refusal: '新人活动商品限购1件' },
    limit && {
      most: inUnits(limit.can_buy_num),
      refusal: `${limit.filterPeriod}剩余可购${limit.can_buy_num}件`,
    },
    rule.limit && { most: rule.limit, refusal: `单次最多可购买${rule.limit}件` },
    inOneTeam > -1 && { most: inUnits(inOneTeam), refusal: `拼团单次限购${inOneTeam}件` },
    numberMax && numberMax > 0 && { most: numberMax, refusal: '库存不足' },
  ]
  return ceilings.flatMap((ceiling) => ceiling || [])
}
