import type { CartLine } from '@/common/api/cart'
import { promotedPrice } from '@/common/market'
import { sum } from '@/common/method/number'

type PricedLine = Pick<CartLine, 'num' | 'spec'> & Partial<Pick<CartLine, 'buy_unit' | 'common_market'>>

/** What lines come to at the prices in effect, in fen. Only the cart page has laid those over their specs. */
export const linesAmount = (lines: readonly PricedLine[]) =>
  sum(lines, (line) => line.num * (promotedPrice(line.common_market, line) ?? line.spec?.price ?? 0))
