import { activitiesOf } from '@/areas/goods/chooser/activities'
import { getGoodsDetail } from '@/areas/goods/getGoodsDetail'
import type { CheckoutLine } from '@/common/api/cart'
import { isSameId } from '@/common/method/record'
import type { Services } from '@/common/services'

/** A team's price goes with its order; gifts, listings and what is shipped on have prices of their own. */
function isPlain({ is_present, _group, _over_group, _crowd, _shareObj, _specilObj = {} }: CheckoutLine) {
  const { resale_market_id, gift_pay, sourceOrderId, order_type } = _specilObj
  const hasOwnPrice = is_present || resale_market_id || gift_pay || sourceOrderId || order_type
  return !(hasOwnPrice || _group || _over_group || _crowd || _shareObj)
}

async function priceNow(services: Services, line: CheckoutLine) {
  const { goods_id, shop_id, spec, buy_unit, policy_id, stock_type } = line
  const soldAt = { policy_id, stock_type }
  const goods = await getGoodsDetail({ goods_id, shop_id }, services, soldAt).promise()
  const unit = goods.unit_list?.find(({ unit_id }) => isSameId(unit_id, buy_unit?.unit_id))
  const forNewUser = activitiesOf(goods).hasNewUserPrice ? (goods.new_user_act?.spec_list ?? []) : []
  return (unit?.spec_list ?? [...forNewUser, ...goods.spec]).find(({ spec_id }) =>
    isSameId(spec_id, spec.spec_id),
  )?.price
}

/** An offer has ended, or begun, since the lines were chosen: their rows show what each costs by now. */
export async function renewRowPrices(services: Services, lines: readonly CheckoutLine[]) {
  await Promise.allSettled(
    lines.filter(isPlain).map(async (line) => {
      line.spec.price = (await priceNow(services, line)) ?? line.spec.price
    }),
  )
}
