/*
 * Tells what still keeps an order from being placed: `findMissing` gives the message of the first
 * gap, or `undefined` if there is none, and `mayReserve` compares the agent's level with those
 * allowed to reserve.
 */
import type { MineConfig } from '@/common/api/home'
import { serverDate } from '@/common/clock'
import { isOnOffer } from './delivery'
import type { Order } from './order'

/** The first thing that the buyer has still to supply. */
export function findMissing({ delivery, address, choice, assembly, purchase }: Order) {
  if (delivery.needChooseAddress && !address) return '请选择收货地址'
  if ((delivery.isVirtual || delivery.isSelfTake) && !choice.phone) return '请填写手机号码'
  if ((delivery.isSelfTake || delivery.isStore) && !isOnOffer(choice.slot, serverDate()))
    return `${delivery.isSelfTake ? '自提' : '配送'}时间已过，请重新选择`
  // One marked line without a remark is enough, but it counts only if the order has an `assembly`.
  const lacksMethod = purchase.lines.some((line) => line.orderItemSupportRemark && !line.remark)
  return assembly && lacksMethod ? `您未选择${assembly.title ?? ''},请选择后提交` : undefined
}

export function mayReserve(
  { showBtn, showCloudLevel }: NonNullable<MineConfig['warehouse']>,
  level?: number,
) {
  // Whatever isn't set, level 0 included, restricts nobody: with levels [1, 2], level 3 is refused
  // and a missing level passes.
  return !showBtn || !showCloudLevel?.length || !level || showCloudLevel.includes(level)
}
