import { getMarketIdentityLimit } from '@/common/filters/market'
import { exclusionOf, runningMarket } from '@/common/market'
import { isOff, isSameId } from '@/common/method/record'
import type { GoodsDetail } from '../goodsDetail'
import { specOf } from './choice'

/** The block, while it runs and the purchase is made in a team. */
const inTeam = <T extends { state: number; group_type?: string }>(block?: T | null) =>
  block?.state === 1 && block.group_type !== 'single' ? block : undefined

/** Which of a goods' activities bear on this purchase. */
export function activitiesOf(goods: GoodsDetail) {
  const { common_market: market, new_user_act, share, crowd } = goods
  const runningType = market?.market_state === 1 ? market.market_type : undefined
  const specId = specOf(goods)?.spec_id
  const isNewUserAct = new_user_act?.state === 1
  const exclusion = market ? exclusionOf(market) : undefined
  const isDiscountOpen = runningType === 'period_discount' && Boolean(market?.market_config?._state)
  const isPeriodDiscount =
    isDiscountOpen && Boolean(market?.spec?.some(({ spec_id }) => isSameId(spec_id, specId)))
  return {
    group: inTeam(goods.group),
    overGroup: inTeam(goods.over_group),
    crowd: crowd?.state === 1 ? crowd : undefined,
    isNewUserAct,
    /** The user is new, and gets the offer. */
    hasNewUserPrice: isNewUserAct && Boolean(goods.new_user_flag),
    isShareGroup: share?.state === 1 && Boolean(share.group),
    isPreSell: !!runningMarket(goods, 'pre_sell'),
    /** A period discount is open, and the user gets it or not, whichever spec is chosen. */
    hasDiscountPrices: isDiscountOpen && !exclusion,
    missesDiscount: isDiscountOpen && !!exclusion,
    /** The chosen spec is in an open period discount. */
    isPeriodDiscount,
    /** The activity's price is not for this user. */
    identityLimit: isNewUserAct ? !goods.new_user_flag : exclusion === 'audience',
    overMarketTimes: isPeriodDiscount && exclusion === 'usedUp',
    onRegularSale: Boolean(goods.regular_sale?.tips),
  }
}

export type Activities = ReturnType<typeof activitiesOf>

/** The tag before the price. */
export function marketTypeTag({ common_market }: GoodsDetail, activities: Activities): string {
  if (activities.identityLimit) return ''
  if (activities.isNewUserAct) return '新人专享价'
  if (activities.isPeriodDiscount) return activities.hasDiscountPrices ? '限时折扣' : ''
  return activities.isPreSell && common_market?.market_config?.pay_tern === 1 ? '预售价' : ''
}

/** Why the user doesn't get the activity's price. */
export function marketWarningMsg(
  { common_market, new_user_act }: GoodsDetail,
  activities: Activities,
): string {
  if (!activities.identityLimit) return ''
  if (activities.isNewUserAct)
    return isOff(new_user_act?.allow_all) ? '该商品仅允许新人购买' : '您不是新人用户，只可原价购买'
  if (!activities.isPeriodDiscount) return ''
  const audience = getMarketIdentityLimit(common_market?.role_type, common_market?.level_name)
  return `该活动仅限${audience}才可参与，其余用户只可原价购买！`
}
