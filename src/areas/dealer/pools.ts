import type { SellingPolicy } from '@/common/api/dealer'
import { isOff } from '@/common/method/record'

/** Closed for recharging, and empty: of no use any more. */
export const isHistory = ({ rechargeEnable, amtTotal }: Pick<SellingPolicy, 'rechargeEnable' | 'amtTotal'>) =>
  isOff(rechargeEnable) && amtTotal === 0
