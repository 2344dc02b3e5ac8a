/*
 * Works out the quantities in which a cart line may be bought and the first reason that stands
 * against buying it. ruleOf takes the bounds from the shopper's level, then asks saleProblem and,
 * only if that finds nothing, quantityProblem. getDisabled turns the outcome into a yes or no and
 * bars running pre-sales as well.
 */
import { type Buyer, LEVEL_REFUSAL, levelListOf, levelRuleOf, NO_LEVEL_RULE } from '@/areas/cart/levelRule'
import type { LimitPeriod } from '@/common/api/activity'
import type { CartLine } from '@/common/api/cart'
import { piecesOf, runningMarket } from '@/common/market'
import type { RootState } from '@/common/store/types'

type Shopper = Buyer & Pick<RootState, 'userInfo'>

/** In what quantities a line may be bought, and what keeps it from being bought as it stands. */
export interface LineRule {
  msg: string | null
  step: number
  min: number
  /**
   * Null and 0 both set no cap, as quantityProblem tests it for truth.
   */
  limit: number | null
}

const PERIOD_WORDS: Partial<Record<LimitPeriod, string>> = { daily: '每天', weekily: '每周', monthly: '每月' }

/** It can only be bought at once. */
export const isPreSale = (line: CartLine) => !!runningMarket(line, 'pre_sell')

function saleProblem(line: CartLine, isLevelAllowed: boolean) {
  if (line.regular_sale?.tips?.title) return line.regular_sale.tips.title
  if (line.limited_buy) return line.limited_buy_msg || '该商品不支持购买'
  return isLevelAllowed ? null : LEVEL_REFUSAL
}

/**
 * The order of the tests decides which message wins when several fail. Unknown stock falls back to
 * num, and an unknown n_limited to the line's own pieces, so neither can object then.
 */
function quantityProblem(line: CartLine, { step, min, limit }: Omit<LineRule, 'msg'>) {
  const { num, spec, limited_type: period } = line
  const stock = spec?.n_available ?? num
  const pieces = piecesOf(line)
  const allowed = period && period !== 'unlimited' ? (line.n_limited ?? pieces) : pieces
  // Stock is held in the line's units but told in pieces: 9 units of 12 read as 108.
  if (num > stock) return `库存只剩${piecesOf({ ...line, num: stock })}件`
  if (period && pieces > allowed) return `限${PERIOD_WORDS[period] ?? ''}购${allowed}件`
  if (num % step) return `起购倍数:${step}`
  if (num < min) return `最低起购量:${min}`
  return limit && num > limit ? `单次最多可购买${limit}件` : null
}

export function ruleOf(line: CartLine, shopper: Shopper): LineRule {
  const config = line.spec?.spec_config
  const isRuled = shopper.userInfo && levelListOf(config, shopper)
  const { canBuy, num, step, limit } = isRuled ? levelRuleOf(config, shopper) : NO_LEVEL_RULE
  const bounds = { step, min: num, limit: limit ?? null }
  return { ...bounds, msg: saleProblem(line, canBuy) ?? quantityProblem(line, bounds) }
}

/** It can be ticked only to be deleted. */
export const getDisabled = (line: CartLine, shopper: Shopper) =>
  isPreSale(line) || Boolean(line.regular_sale?.tips || ruleOf(line, shopper).msg)
