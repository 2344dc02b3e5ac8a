/*
 * Turns a buyer's level rule into limits and a hint for a stock line, finds the first picked line
 * that breaks them, and shapes a line for the checkout. `limitOf` makes the `_limit` that
 * `faultOf` later reads from the line.
 */
import { type Buyer, LEVEL_REFUSAL, levelRuleOf } from '@/areas/cart/levelRule'
import { type LineLimit, pictureOf, type StockLine } from '@/areas/warehouse/lines'
import type { Id } from '@/common/api'
import type { CheckoutLine } from '@/common/api/cart'
import { specWords } from '@/common/filters/goods'

/**
 * A step goes before a least quantity in the hint: step 6 with limit 30 gives "起购倍数:6 上限:30". A
 * missing limit becomes infinity, so that the comparison in `faultOf` lets any quantity through.
 */
export function limitOf({ spec_config }: StockLine, buyer: Buyer): LineLimit {
  const { canBuy, num: least, step, limit } = levelRuleOf(spec_config, buyer)
  const rule = step > 1 ? `起购倍数:${step}` : least > 1 ? `最低起购量:${least}` : ''
  const capped = rule ? `${rule} 上限:${limit}` : `单次最多可购买${limit}件`
  const msg = !canBuy ? LEVEL_REFUSAL : limit ? capped : rule
  return { canBuy, msg, min: 0, least, step, limit: limit ?? Number.POSITIVE_INFINITY }
}

/**
 * The order decides which message wins: 41 of 40 in stock reads as short stock, even where the
 * limit is 30. Without `_limit` the stock alone is checked.
 */
function faultOf({ _num = 0, num = 0, _limit }: StockLine) {
  if (_num > num) return '库存不足'
  if (!_limit) return
  const { canBuy, least, limit, step } = _limit
  if (!canBuy) return LEVEL_REFUSAL
  if (_num < least) return `最低起购量：${least}`
  if (_num > limit) return `单次最多可购买${limit}件`
  if (_num % step) return `购买数量倍数为${step}`
}

/** What is wrong with the first of the picked lines that can't be picked up so. */
export function findFault(picked: StockLine[]): string | undefined {
  const line = picked.find(faultOf)
  return line && `【${line.goods_name}】：【${specWords(line.spec_name)}】${faultOf(line)}`
}

export function toCheckoutLine(line: StockLine, policy_id?: Id): CheckoutLine {
  const { goods_id, goods_name, shop_id, spec_id, spec_name, price = 0, _num = 0, remark } = line
  return {
    _specilObj: { order_type: 'agent', policy_id, page: '/pages_sub/warehouse/success?t=2' },
    goods_id,
    goods_name,
    shop_id,
    num: _num,
    remark,
    spec: { price, spec_name, spec_id, _img: pictureOf(line) },
  }
}
