/*
 * Decides which buttons the chooser offers, and whether they look dim. The cases are tried in
 * order and the first that fits returns, so moving one changes which activity wins.
 */
import { isExchange } from './choice'
import type { Terms } from './terms'

export interface ChooserButton {
  kind: 'cart' | 'buy' | 'exchange'
  label: string
  /** It looks unready, but a tap tells why. */
  isDim: boolean
}

export interface ButtonSettings {
  onlyAddCart?: boolean
  /** A company that sells from pools sells through the cart what that takes. */
  hasPolicy?: boolean
  /** It is bought for somebody else, which the cart would forget. */
  isForOther?: boolean
}

export function chooserButtons(
  terms: Terms,
  { onlyAddCart, hasPolicy, isForOther }: ButtonSettings,
): ChooserButton[] {
  if (isExchange(terms.action)) return [{ kind: 'exchange', label: '完成', isDim: false }]
  const { goods, activities, hasNoAuthBuy } = terms
  const isOpen = !activities.onRegularSale
  // A regular sale empties this list, so every case built on it loses its buy button without a
  // check of its own.
  const buy = (label: string, isDim = hasNoAuthBuy): ChooserButton[] =>
    isOpen ? [{ kind: 'buy', label, isDim }] : []
  const cart: ChooserButton[] =
    goods.allow_cart && !isForOther ? [{ kind: 'cart', label: '加入购物车', isDim: hasNoAuthBuy }] : []
  const alone = [...cart, ...buy('立即下单')]

  if (goods.crowd && isOpen) return buy(activities.crowd ? '立即支持' : '原价购买')
  if (goods.group) return activities.group && isOpen ? buy('拼团购买') : alone
  if (activities.overGroup && isOpen) return buy('一键拼团')
  // An over-group that isn't running leaves no button at all unless separate purchase is
  // permitted.
  if (goods.over_group) return goods.over_group.permit_purchased_separately ? alone : []
  if (onlyAddCart && cart.length && !activities.isPreSell) return cart

  const isRefusedByCart = !goods.allow_cart && !!goods.allow_buy
  const skipsCart =
    isRefusedByCart || activities.isShareGroup || activities.isNewUserAct || activities.isPreSell
  const label = goods.goods_type === 'free' ? '立即领取' : goods.allow_buy ? '立即下单' : '敬请期待'
  // With a policy, goods that the cart takes get the cart button alone. Bought for somebody else,
  // the cart list is empty and the buy button stays.
  return [
    ...(skipsCart ? [] : cart),
    ...((hasPolicy && !isForOther && !skipsCart) || goods.limited_buy
      ? []
      : buy(label, hasNoAuthBuy || activities.overMarketTimes)),
  ]
}
