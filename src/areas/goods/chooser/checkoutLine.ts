/*
 * Turns the chosen spec and its terms into the line that the checkout receives, then splits that
 * line once the server has said which specs it settles in. Activity and promotion fields are built
 * apart and spread over the basic ones, so a field that doesn't apply is left out, not sent empty.
 * The split starts from a finished line and hands these fields on to the parts.
 */
import { settledCount } from '@/areas/cart/settlement'
import type { CheckoutLine, SpecialOrderContext, SpecTransform } from '@/common/api/cart'
import { goodsCommonMarketFilter, piecesOf } from '@/common/market'
import { isSameId } from '@/common/method/record'
import type { RootStore } from '@/common/store/types'
import type { GoodsDetail } from '../goodsDetail'
import { sellingShopId } from '../sellingShop'
import type { ChosenSpec } from './choice'
import type { Terms } from './terms'

type Seller = Pick<RootStore, 'companyType' | 'shop'> & { queryVal: { invite_code?: string } | null }

/** What makes it an order of a crowd funding, a team or a share group. */
function activityFields({ goods, activities, crowdSupport, pinxuan }: Terms, { queryVal }: Seller) {
  const { crowd, group, overGroup, isShareGroup } = activities
  const fields: Partial<CheckoutLine> = {}
  if (crowd) fields._crowd = { ...crowd, support_type: crowdSupport ? 'part' : 'all' }
  if (group) fields._group = { group_id: group.group_id, duration: group.duration, og_id: group.og_id ?? '' }
  if (overGroup) {
    // Type 2 sends the chosen number of tries, type 3 sends -1 for no bound: type 2 with num 5
    // gives 5, type 3 with num 5 gives -1.
    const join_num = { 1: 1, 2: pinxuan.num, 3: -1 }[pinxuan.type]
    fields._over_group = { og_id: overGroup.og_id ?? '', market_id: overGroup.market_id, join_num }
  }
  if (isShareGroup && queryVal) {
    const { gb_id, group: shared } = goods.share ?? {}
    fields._shareObj = { invite_code: queryVal.invite_code, gb_id, group_id: shared?.group_id }
  }
  return fields
}

function promotionFields({ goods, activities, num }: Terms, { price, buy_unit }: ChosenSpec) {
  const { common_market, new_user_act } = goods
  const fields: Partial<CheckoutLine> = {}
  // A user whom the activity excludes gets neither the new-user offer nor the market, so the line
  // claims no promotion.
  if (activities.identityLimit) return fields
  if (activities.isNewUserAct && new_user_act) fields._new_user_act = { ...new_user_act }
  if (common_market?.market_state !== 1) return fields
  // The discount may be running for other specs of the goods; a line for a spec outside it must
  // not carry it.
  if (common_market.market_type === 'period_discount' && !activities.isPeriodDiscount) return fields
  const _common_market = goodsCommonMarketFilter({ common_market, spec: { price }, num, buy_unit })
  if (!_common_market) return fields
  const { market_id: _id, market_type: _type, reduction_title: _reduction_title } = common_market
  return { ...fields, _common_market, _market: { _id, _type, _reduction_title } }
}

export function toCheckoutLine(
  terms: Terms,
  spec: ChosenSpec,
  seller: Seller,
  context?: SpecialOrderContext | null,
): CheckoutLine {
  const { goods, num, action } = terms
  const { goods_id, goods_name, goods_state, id_required, feature, is_combined, policy_id, stock_type } =
    goods
  // The spec goes out at its price from before the market, if it has one, while the promotion
  // fields below are worked out from the price in the chosen spec. In a resale, the context is
  // spread last and wins over the listing's id.
  return {
    shop_id: sellingShopId(goods, seller, context),
    goods_id,
    goods_name,
    goods_state,
    id_required,
    feature,
    is_combined,
    policy_id,
    stock_type,
    spec_id: spec.spec_id,
    spec: { ...spec, price: spec._market_origin_price ?? spec.price },
    buy_unit: spec.buy_unit,
    num,
    _specilObj:
      action === 'resale' ? { resale_market_id: goods.market_id, ...context } : (context ?? undefined),
    ...activityFields(terms, seller),
    ...promotionFields(terms, spec),
  }
}

/**
 * The gifts belong to the purchase as a whole; repeated on each part, they would be counted
 * several times.
 */
const withoutGifts = (line: CheckoutLine): CheckoutLine => ({
  ...line,
  _common_market: line._common_market && { ...line._common_market, _present: undefined },
})

/** The line as the specs that the server settles it in, by the piece. The first brings the gifts of all. */
export const transformLine = (line: CheckoutLine, goods: GoodsDetail, transform: SpecTransform) =>
  goods.spec
    .flatMap((spec): CheckoutLine[] => {
      const { spec_id } = spec
      const num = settledCount(transform, spec_id)
      // Specs without a count drop out here, before the gifts are dealt with, so the first line
      // that remains keeps them even if the goods' first spec is unused.
      if (!num) return []
      const isAsChosen = isSameId(spec_id, line.spec_id) && num === piecesOf(line)
      // If the line makes 24 pieces and all 24 settle in the chosen spec, it stays as it is, unit
      // included. Settled as 20 and 4, it becomes two lines that count pieces, so the unit must go
      // or the number would be read as packs.
      return [isAsChosen ? line : { ...line, spec_id, spec: { ...spec }, num, buy_unit: undefined }]
    })
    .map((settled, at) => (at ? withoutGifts(settled) : settled))
