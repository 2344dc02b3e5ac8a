/*
 * Lets the holder of a share reserve a gift, order it at a reduced price and give it up again. A
 * reservation gets a coupon id, which the order that buys it carries in its notes; that link is
 * the only tie between the two. No state is stored on the gift: whether it is held, ordered or
 * bought is read from the orders each time. A share can have one gift at most that is reserved and
 * not yet paid for.
 */
import type { GiftOption } from '@/common/api/policy/rights'
import { type Area, endpoint, id, optional, Refusal } from '../../endpoint'
import { allGoods, saleObstacle } from '../../model/goods'
import { nextId } from '../../model/ids'
import { cancelOrder, isPaid, isUnderWay, orders } from '../../model/orders'
import { memory, type Place } from '../../world'
import { allotted, findShare, type Share, type User } from './campaigns'

/**
 * Adds a field to the notes of the order model, so that the model itself need not know about
 * gifts.
 */
declare module '../../model/orders' {
  interface OrderNotes {
    /** The coupon that reserved the gift which it buys. */
    giftCouponId?: number
  }
}

/**
 * An option as it stood when chosen, so the price stays the same for this gift even if the goods
 * change later.
 */
interface Gift extends GiftOption {
  couponId: number
  shareId: number
}

const gifts = memory((): Gift[] => [])

/** Gifts go for a tenth of their price, in whole yuan. */
const optionsOf = (place: Place, { campaign }: Share): GiftOption[] =>
  allGoods(place)
    .filter((goods) => !goods.poolId && !goods.stockType && !saleObstacle(place, goods))
    .slice(0, 3)
    .flatMap(({ id: goodsId, name: goodsName, specs }) =>
      specs.slice(0, 2).map((spec) => ({
        goodsId,
        goodsName,
        specId: spec.id,
        specName: spec.name,
        img: spec.picture,
        price: Math.ceil(spec.price / 1000) * 100,
        policyId: campaign.rechargePolicyId,
      })),
    )

/** Once its order is cancelled, a gift is merely held again. */
const orderOf = (place: Place, { couponId }: Gift) =>
  orders(place).find(
    (order) => order.notes.giftCouponId === couponId && (isUnderWay(order) || order.state === 'completed'),
  )

/**
 * An order alone is not enough; until it is paid the gift counts as held, and uses up none of the
 * right.
 */
function isBought(place: Place, gift: Gift) {
  const order = orderOf(place, gift)
  return !!order && isPaid(place, order)
}

const giftsOf = (place: Place, share: Share) => gifts(place).filter(({ shareId }) => shareId === share.id)

export const giftsBought = (place: Place, share: Share) =>
  giftsOf(place, share).filter((gift) => isBought(place, gift)).length

/**
 * The share is looked up first, then the gift within it, so a coupon of another share is not
 * found. Leaving the coupon out matches nothing and gives the same refusal.
 */
function findHeld(user: User, shareId: number, couponId?: number): Gift {
  const gift = giftsOf(user, findShare(user, shareId)).find((one) => one.couponId === couponId)
  if (!gift) throw new Refusal(404, '兑换商品不存在')
  if (isBought(user, gift)) throw new Refusal(1, '该礼品已兑换')
  return gift
}

/** A gift that is held for the user, and has no order yet. */
export function findGiftToOrder(user: User, shareId: number, couponId?: number): Gift {
  const gift = findHeld(user, shareId, couponId)
  // findHeld has ruled out paid orders, so an order found here is still waiting for its payment.
  if (orderOf(user, gift)) throw new Refusal(1, '该礼品已下单，请前往订单支付')
  return gift
}

const ofShare = { exchangeItemId: id() }

export const endpoints: Area = {
  'GET /api/policy/active/gift/summary': endpoint({
    params: ofShare,
    answer(call) {
      const share = findShare(call, call.params.exchangeItemId)
      return { packNum: allotted(share, 'gift'), packUse: giftsBought(call, share) }
    },
  }),
  'GET /api/policy/active/gift/option': endpoint({
    params: { ...ofShare, shopId: id() },
    answer: (call) => optionsOf(call, findShare(call, call.params.exchangeItemId)),
  }),
  'GET /api/policy/active/gift/record': endpoint({
    params: { ...ofShare, shopId: id() },
    answer: (call) =>
      giftsOf(call, findShare(call, call.params.exchangeItemId)).map((gift) => {
        const { shareId: _, ...told } = gift
        // The state turns to 2 only on payment, while the order id shows up as soon as there is an
        // order.
        return { ...told, giftState: isBought(call, gift) ? 2 : 1, orderId: orderOf(call, gift)?.id }
      }),
  }),
  'POST /api/policy/active/gift/cancel': endpoint({
    params: { ...ofShare, couponId: id(), orderId: optional(id()) },
    answer(call) {
      const gift = findHeld(call, call.params.exchangeItemId, call.params.couponId)
      const order = orderOf(call, gift)
      // Only an unpaid order can turn up here. It is cancelled before the gift is removed, so if
      // cancelling throws, the gift stays linked to its order.
      if (order) cancelOrder(call, order)
      // Finds the gift by identity, which works because filter and find hand on the stored object
      // itself.
      gifts(call).splice(gifts(call).indexOf(gift), 1)
    },
  }),
  'POST /api/policy/active/gift/check': endpoint({
    params: { ...ofShare, goodsId: id(), couponId: id() },
    answer(call) {
      const { exchangeItemId, couponId, goodsId } = call.params
      // A valid coupon for other goods is answered like a missing one.
      if (findGiftToOrder(call, exchangeItemId, couponId).goodsId !== goodsId)
        throw new Refusal(404, '兑换商品不存在')
    },
  }),
  'POST /api/policy/active/gift/submit': endpoint({
    params: { ...ofShare, goodsId: id(), specId: id() },
    answer(call) {
      const { exchangeItemId, goodsId, specId } = call.params
      const share = findShare(call, exchangeItemId)
      // The price is taken from the option and not from the request: a spec at 12,345 gives
      // Math.ceil(12.345) * 100 = 1,300.
      const option = optionsOf(call, share).find((one) => one.goodsId === goodsId && one.specId === specId)
      if (!option) throw new Refusal(404, '兑换商品不存在')
      const bought = giftsBought(call, share)
      if (bought >= allotted(share, 'gift')) throw new Refusal(1, '可兑换礼品数为0')
      // More gifts than bought ones means one is still open. With 4 allotted, 1 bought and 2 on
      // record, the next has to wait until the second is paid for or given up.
      if (giftsOf(call, share).length > bought) throw new Refusal(1, '请先兑换或更换已选的礼品')
      const couponId = nextId(call)
      gifts(call).push({ ...option, couponId, shareId: share.id })
      return { couponId }
    },
  }),
}
