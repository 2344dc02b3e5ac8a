import type { CheckoutLine, SpecTransform } from '@/common/api/cart'
import { piecesOf } from '@/common/market'
import { isSameId } from '@/common/method/record'
import type { Services } from '@/common/services'
import type { ModalOptions } from '@/components/dialog/vModal.vue'

// What stands between chosen lines and the checkout, from the cart and in a purchase at once.

export const CHECKOUT_PAGE = '/pages/cart/order'
export const NO_ORDER_PERMISSION = '当前暂无下单权限，请联系公司'
export const PROMOTIONS_MISSING = '服务繁忙，请稍后再试'
export const TRANSFORM_NOTICE: ModalOptions = { title: '温馨提示', confirmText: '知道了', force: true }

/** What the server is asked about before the checkout. It counts single pieces. */
export type ChosenLine = Pick<CheckoutLine, 'goods_id' | 'spec_id' | 'num' | 'buy_unit' | 'shop_id'>

/**
 * Asks whether the lines are to be bought in other specs. No answer means no: so it is in a pool, and when the
 * request fails. From the cart, the server rewrites the cart too.
 */
export async function askTransform(
  { $ajax, store, warehouse }: Services,
  lines: readonly ChosenLine[],
  source: 'cart' | 'direct',
): Promise<SpecTransform | undefined> {
  if (warehouse.policy) return undefined
  const goodsSpecList = lines.map((line) => ({
    goodsId: line.goods_id,
    specId: line.spec_id,
    num: piecesOf(line),
  }))
  /** A live sells for its anchor's shop, and a cart lists the shop that is shown. */
  const sellingShop = source === 'direct' ? lines[0]?.shop_id : undefined
  const params = { shopId: sellingShop ?? store.shop?.shop_id, goodsSpecList }
  const options = { type: 'post', isJson: true, noAlert: true } as const
  const request =
    source === 'cart'
      ? $ajax('/api/goods/spec/transform', { ...params, cartType: store.cart_type }, options)
      : $ajax('/api/goods/spec/transformDirectSettle', params, options)
  const answer = await request.promise().catch(() => undefined)
  return answer?.data?.goodsList?.length ? answer.data : undefined
}

/** How many pieces of a spec are to be bought after the transform. */
export const settledCount = ({ specListForSettle }: SpecTransform, specId: number | undefined) =>
  specListForSettle?.find((entry) => isSameId(entry.specId, specId))?.num ?? 0
