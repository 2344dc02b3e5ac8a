import type { CartLine } from '@/common/api/cart'
import { sum } from '@/common/method/number'

/** What lines come to at their specs' prices, in fen. */
export const linesAmount = (lines: readonly Pick<CartLine, 'num' | 'spec'>[]) =>
  sum(lines, ({ num, spec }) => num * (spec?.price ?? 0))
