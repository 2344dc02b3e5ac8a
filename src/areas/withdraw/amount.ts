import { getFen, getYuan } from '@/common/filters/money'
import type { ValidationRule } from '@/common/method'

export const fenOf = (yuan: string) => Number(getFen(yuan))

/** The bounds of one withdrawal, in fen. A least or a top of 0 is none. */
export function boundRules(least = 0, top = 0, withdrawable = 0): ValidationRule[] {
  const most = top ? Math.min(top, withdrawable) : withdrawable
  return [
    { validator: (yuan) => fenOf(yuan) >= least, msg: `最低可提现${getYuan(least)}元` },
    { validator: (yuan) => fenOf(yuan) <= most, msg: `最多可提现${getYuan(most)}元` },
  ]
}
