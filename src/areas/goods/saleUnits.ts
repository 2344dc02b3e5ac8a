import type { BuyUnit } from '@/common/api/cart'
import type { GoodsRecord, SaleUnit } from '@/common/api/goods'
import { promotedPrice } from '@/common/market'
import { isSameId } from '@/common/method/record'

type Units = Pick<GoodsRecord, 'unit_list' | 'goods_packages' | 'common_market'>

/** The unit as the lines that are bought in it carry it. */
export const toBuyUnit = ({ goods_packages }: Units, { unit_id }: SaleUnit): BuyUnit => ({
  unit_id,
  unit_num: goods_packages?.find((one) => isSameId(one.unit_id, unit_id))?.convert_unit_count,
})

/** Every spec in every unit, at the price in effect. */
export const pricedUnits = (goods: Units) =>
  (goods.unit_list ?? []).flatMap((unit) => {
    const buy_unit = toBuyUnit(goods, unit)
    return (unit.spec_list ?? []).map((spec) => ({
      ...spec,
      buy_unit,
      price: promotedPrice(goods.common_market, { spec, buy_unit }) ?? spec.price,
    }))
  })
