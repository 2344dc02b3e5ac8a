import type { StoreCard } from '@/common/api/storeCard'
import { Refusal } from '../../endpoint'
import { readAccount, userAccount } from '../../model/accounts'
import { customerByUser, findCustomer } from '../../model/customers'
import { currentShop, findShop } from '../../model/shops'
import { memory, type Place } from '../../world'
import type { Viewer } from '../order/roles'

export interface Card {
  /** Also names its holders' accounts. */
  id: number
  name: string
  type: 'every_shop' | 'single_shop' | 'cross_shop'
  /** Has issued it. */
  shopId: number
  isRechargeable: boolean
  /** None: it pays for all goods. */
  goodsIds?: number[]
  holderIds: number[]
}

export const cards = memory(({ companyId: first }): Card[] => {
  const usual = { shopId: first + 1, isRechargeable: true, holderIds: [first + 1, first + 6] }
  return [
    { ...usual, id: first + 21, name: '通用储值卡', type: 'every_shop' },
    {
      ...usual,
      id: first + 22,
      name: '生日礼卡',
      type: 'cross_shop',
      isRechargeable: false,
      goodsIds: [0, 1, 2, 3].map((number) => first * 10 + number),
      holderIds: [first + 1],
    },
    { ...usual, id: first + 23, name: '门店畅享卡', type: 'single_shop', shopId: first + 2 },
  ]
})

export const cardAccount = (card: Card, userId: number) => userAccount(userId, 'storeCard', card.id)

export const cardsOf = (place: Place, userId?: number) =>
  cards(place).filter(({ holderIds }) => userId && holderIds.includes(userId))

export const isValidIn = (card: Card, shopId: number) => card.type !== 'single_shop' || card.shopId === shopId

export const paysFor = ({ goodsIds }: Card, goodsId: number) => !goodsIds || goodsIds.includes(goodsId)

export function findCard(among: Card[], cardId?: number): Card {
  const found = among.find(({ id }) => id === cardId)
  if (!found) throw new Refusal(404, '储值卡不存在')
  return found
}

export const findOwnCard = (holder: Viewer, cardId?: number) =>
  findCard(cardsOf(holder, holder.userId), cardId)

/** The user that a seller asks about. A customer without an account is named by the record's id, and is none. */
export const askedHolder = (seller: Viewer, askedId?: number) =>
  askedId === undefined
    ? seller.userId
    : (customerByUser(seller, askedId) ?? findCustomer(seller, askedId)).userId

/** What is to be paid. Without a shop, it is bought in the one that the payer is in. */
export interface Purchase {
  /** None for something else, such as a form's fee. */
  goodsIds?: number[]
  shopId?: number
}

/** Why the card can't pay. */
export function hindranceOf(holder: Viewer, card: Card, { goodsIds = [], shopId }: Purchase = {}) {
  if (!isValidIn(card, shopId ?? currentShop(holder).shop_id))
    return `该卡仅限${findShop(holder, card.shopId).name}使用`
  if (card.goodsIds && !goodsIds.length) return '该卡仅限购买指定商品'
  if (goodsIds.some((goodsId) => !paysFor(card, goodsId))) return '订单中有该卡不适用的商品'
}

const TYPE_TIPS = {
  every_shop: '通卡可在全部门店使用。',
  single_shop: '单店卡只能在发卡门店使用。',
  cross_shop: '跨店卡可在总部指定的多家门店使用。',
}

export const balanceOf = (place: Place, card: Card, userId: number) =>
  readAccount(place, cardAccount(card, userId)).available

export const toStoreCard = (place: Place, card: Card, amount: number): StoreCard => ({
  cardId: card.id,
  cardName: card.name,
  cardType: card.type,
  amount,
  shopName: findShop(place, card.shopId).name,
  rechargeEnable: card.isRechargeable,
  goodsApplyType: card.goodsIds ? 'goods' : 'all',
  goodsApplyList: card.goodsIds ?? [],
  flowAmountTips: '客户为该卡储值的累计金额，不含赠金。',
  cardTypeTips: TYPE_TIPS[card.type],
})
