/*
 * Derives from a choice everything that decides whether and how it can be bought. termsOf first
 * finds the activities, then the chosen spec and headline, and from these the limits, the level
 * rule and the highest quantity. objectionTo reads the finished terms and returns the first reason
 * against going on, so the order of its checks decides which message the user sees.
 */
import { type Buyer, levelRuleOf, NO_LEVEL_RULE } from '@/areas/cart/levelRule'
import { NO_ORDER_PERMISSION } from '@/areas/cart/settlement'
import type { Id } from '@/common/api'
import { isOff, isSameId } from '@/common/method/record'
import type { RootStore } from '@/common/store/types'
import type { GoodsDetail } from '../goodsDetail'
import { activitiesOf } from './activities'
import { type Choice, type ChooserProps, isExchange, specOf, unitOf } from './choice'
import { ceilingsOf, purchaseLimitOf } from './limits'
import { chosenSpecOf, headlineOf } from './prices'

/** Who chooses, in which pool, and what for. */
export interface Occasion extends Buyer, Pick<ChooserProps, 'action' | 'isPosterPrice'> {
  policyId?: Id
}

/**
 * Only 'exchange' is free of the rule; the other kinds of exchange still keep least quantity and
 * step.
 */
export const levelRuleFor = (goods: GoodsDetail, occasion: Occasion) =>
  occasion.action === 'exchange' ? NO_LEVEL_RULE : levelRuleOf(specOf(goods)?.spec_config, occasion)

/** A choice with all that follows from it. */
export function termsOf(choice: Choice, occasion: Occasion) {
  const { goods } = choice
  const { action, policyId, isPosterPrice } = occasion
  const activities = activitiesOf(goods)
  const pricing = { ...choice, activities, isPosterPrice }
  const currentSpec = chosenSpecOf(pricing)
  const headline = headlineOf(pricing, currentSpec)

  const limit = action === 'exchange' ? undefined : purchaseLimitOf(goods, activities)
  const rule = levelRuleFor(goods, occasion)
  // Until a spec is chosen, the headline's stock is that of the whole goods.
  const bounds = { stock: headline.n_available, rule, limit, unit: currentSpec?.buy_unit }
  const ceilings = ceilingsOf(goods, activities, bounds)
  // The tightest ceiling wins: a stock of 50 with 2 left to buy gives 2. A new user's price holds
  // for one piece, whatever the others allow.
  const inputMax = activities.hasNewUserPrice ? 1 : Math.min(...ceilings.map(({ most }) => most))

  // A goods or an occasion without a pool fits everywhere; only two known and different pools
  // clash.
  const isOfOtherPool = Boolean(policyId && goods.policy_id && !isSameId(goods.policy_id, policyId))
  const isForNewUsers =
    activities.isNewUserAct && !goods.new_user_flag && isOff(goods.new_user_act?.allow_all)
  const hasNoAuthBuy = isOfOtherPool || !rule.canBuy || isForNewUsers || inputMax === 0
  return {
    ...choice,
    action,
    activities,
    currentSpec,
    headline,
    limit,
    rule,
    ceilings,
    inputMax,
    hasNoAuthBuy,
  }
}

export type Terms = ReturnType<typeof termsOf>

/** A `notice` takes a dialog, an `error` the error line. */
export type Objection = { notice: string } | { error: string }

type Company = Pick<RootStore, 'companyType' | 'permission' | 'mine' | 'shop'>

function quantityError({ num, inputMax, ceilings, rule }: Terms): string | undefined {
  // Where several ceilings are exceeded, the first in the list gives the message, so their order
  // matters.
  if (num > inputMax) return ceilings.find(({ most }) => num > most)?.refusal
  if (num < rule.num) return `购买数量至少为${rule.num}`
  // Only reached from the least quantity up. With a step of 6, 8 leaves 2 and is refused, while 12
  // passes.
  return num % rule.step ? `购买数量倍数为${rule.step}` : undefined
}

function notForSale({ mine, shop }: Company): string {
  if (mine.detail?.notAvailableWord) return mine.detail.notAvailableWord
  return shop?.phone ? `有任何售前、售中、售后的问题，可联系卖家 ${shop.phone}` : '该商品不可购买'
}

/** The first thing that speaks against going on. */
export function objectionTo(terms: Terms, company: Company): Objection | undefined {
  const { goods, currentSpec } = terms
  if (!company.permission.order) return { notice: NO_ORDER_PERMISSION }
  if (!currentSpec) return { error: '还未选择规格' }
  if (goods.unit_list?.length && !unitOf(terms)) return { error: '还未选择单位' }
  const error = quantityError(terms)
  if (error) return { error }
  // An exchange skips both the right to buy and the sale status, but the quantity above and the
  // stock below still count.
  if (!isExchange(terms.action)) {
    if (terms.hasNoAuthBuy) return { error: '该商品不可购买' }
    if (!goods.allow_buy) return { notice: notForSale(company) }
  }
  // Dealers may go on without stock.
  if (company.companyType === 'dealer' || currentSpec.n_available > 0) return undefined
  return { error: goods.goods_type === 'free' ? '该规格已领完' : '该规格已售罄' }
}
