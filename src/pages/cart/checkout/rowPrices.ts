import { activitiesOf } from '@/areas/goods/chooser/activities'
import { openChoice } from '@/areas/goods/chooser/choice'
import { chosenSpecOf } from '@/areas/goods/chooser/prices'
import { getGoodsDetail } from '@/areas/goods/getGoodsDetail'
import type { GoodsDetail } from '@/areas/goods/goodsDetail'
import type { CheckoutLine } from '@/common/api/cart'
import type { Services } from '@/common/services'

/** A team's price goes with its order; gifts, listings and what is shipped on have prices of their own. */
function isPlain({ is_present, _group, _over_group, _crowd, _shareObj, _specilObj = {} }: CheckoutLine) {
  const { resale_market_id, gift_pay, sourceOrderId, order_type } = _specilObj
  const hasOwnPrice = is_present || resale_market_id || gift_pay || sourceOrderId || order_type
  return !(hasOwnPrice || _group || _over_group || _crowd || _shareObj)
}

/** As the chooser would put it into the row today. */
function specNow(goods: GoodsDetail, { spec, num, buy_unit }: CheckoutLine) {
  const opening = { spec_id: spec.spec_id, unit_id: buy_unit?.unit_id }
  const choice = openChoice(goods, opening, undefined, () => num)
  const chosen = chosenSpecOf({ ...choice, activities: activitiesOf(goods) })
  return {
    price: chosen?._market_origin_price ?? chosen?.price ?? spec.price,
    spec_name: chosen?.spec_name || spec.spec_name,
  }
}

function rowsByGoods(lines: readonly CheckoutLine[]) {
  const rows = new Map<string, CheckoutLine[]>()
  for (const line of lines) {
    const key = `${line.shop_id}:${line.goods_id}`
    rows.set(key, [...(rows.get(key) ?? []), line])
  }
  return [...rows.values()]
}

/** Makes the rows show what each spec costs and is called by now. Tells whether a price has changed. */
export async function renewRowPrices(services: Services, lines: readonly CheckoutLine[]) {
  const before = lines.map(({ spec }) => spec.price)
  await services.METHOD.requestControl(rowsByGoods(lines.filter(isPlain)), undefined, async (rows) => {
    const [first] = rows
    if (!first) return
    const { goods_id, shop_id } = first
    const goods = await getGoodsDetail({ goods_id, shop_id, alone: true }, services, first).promise()
    for (const row of rows) Object.assign(row.spec, specNow(goods, row))
  })
  return lines.some(({ spec }, at) => spec.price !== before[at])
}
