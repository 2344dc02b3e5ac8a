/*
 * Builds, from a goods and an action, either the address of its detail page or the query for a
 * chooser; the query also carries the activity data for the records of clicks.
 */
import type { Id } from '@/common/api'
import type { ChooserQuery, GoodsRecord } from '@/common/api/goods'
import { pageAddress } from '@/common/method/url'

/** `offerId`: the coupon with which the buyer has set out. */
export function cellAddress(goods: GoodsRecord, action: string, offerId?: Id): string {
  const { goods_id, shop_id, group, market_id, crowd_id, has_sync } = goods
  // A condition that fails spreads nothing, so its key stays out of the parameters altogether;
  // `has_sync` goes along only with 'select', as 1 or 0.
  return pageAddress('/pages/goods/detail', {
    goods_id,
    shop_id,
    ...(group && { group_id: group.group_id }),
    ...(action === 'resale' && { market_id }),
    ...(!!crowd_id && { crowd_id }),
    ...(!!action && { action }),
    ...(action === 'select' && { has_sync: has_sync ? 1 : 0 }),
    ...(!!offerId && { offerId }),
  })
}

/** Names a goods' activity in the records of its clicks. */
export function activityDataOf({ seckill, group }: GoodsRecord) {
  // With both blocks present, the flash sale is the one recorded.
  if (seckill) return { activity: 's', activity_id: seckill.seckill_id }
  return group ? { activity: 'gw', activity_id: group.group_id } : {}
}

export function chooserQuery(goods: GoodsRecord, action: string): ChooserQuery {
  const { goods_id, shop_id, crowd_id, group, market_id } = goods
  return {
    action,
    goods_id,
    shop_id,
    crowd_id,
    group_id: group?.group_id,
    market_id: action === 'resale' ? market_id : '',
    activityData: activityDataOf(goods),
  }
}
