import type { CartLine } from '@/common/api/cart'
import { promotedPrice } from '@/common/market'
import { sum } from '@/common/method/number'

/** The cart counts no line that is off sale or short of stock, though its tick outlasts that. */
export const isInStock = ({ goods_state, num, spec }: Pick<CartLine, 'goods_state' | 'num' | 'spec'>) =>
  goods_state === 1 && num <= (spec?.n_available ?? num)

type PricedLine = Pick<CartLine, 'num' | 'spec'> & Partial<Pick<CartLine, 'buy_unit' | 'common_market'>>

/** What lines come to at the prices in effect, in fen. Only the cart page has laid those over their specs. */
export const linesAmount = (lines: readonly PricedLine[]) =>
  sum(lines, (line) => line.num * (promotedPrice(line.common_market, line) ?? line.spec?.price ?? 0))
