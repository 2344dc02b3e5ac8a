/*
 * Works out by which ways a user can pay, and shapes them into the entries that the app shows. The
 * company's type picks the channels, `toWays` turns each into none, one or several ways, and
 * `orderWays` then adds stored money or puts a pool's account in place of the balance. Charging
 * looks up the request in these same lists, so a way that is left out here can't be used to pay
 * either.
 */
import type { CompanyType } from '@/common/api/home'
import type { Channel, PayWayEntry } from '@/common/api/pay'
import { type Area, type Call, endpoint, id, optional, Refusal, text } from '../../endpoint'
import { type AccountKey, readAccount, shopAccount, userAccount } from '../../model/accounts'
import { type Card, maskedNumber, quickCardsOf } from '../../model/bankCards'
import { CHANNELS } from '../../model/payments'
import { pools } from '../../model/pools'
import { findOwnShop } from '../../model/shops'
import type { Place } from '../../world'
import { cardAccount, cardsOf, hindranceOf, type Purchase } from '../storeCard/cards'

export type Payer = Place & { userId: number }

/** A way that is on offer to one user. */
export interface Way {
  name: string
  channel: Channel
  /**
   * `payment` and `detail` together name the way in a request; several ways may share one
   * `payment`.
   */
  payment: string
  detail: string
  /**
   * Set where the money comes from an account kept here; ways through an outside provider have
   * none.
   */
  account?: AccountKey
  /**
   * An empty list means that the way needs a card and the user has none; undefined means that it
   * needs no card.
   */
  cards?: Card[]
  hindrance?: string
}

const AT_THE_TILL: Channel[] = ['zjReverseScanWxPay', 'zjScanWxPay', 'ZjScanAliPay', 'offline']
const FOR_BUSINESS: Channel[] = ['wxpay', 'alipay', 'alipayH5', 'balance', 'zhongjin']

/** Outside ways stand first: the app charges a combination from its last way to its first. */
const FOR_ORDERS: Record<CompanyType, Channel[]> = {
  social_mall: ['wxpay', 'alipay', 'zhongjin', 'balance', 'storeCard'],
  dealer: ['alipayH5', 'zhongjin', 'balance', 'offline'],
  agent: [
    'wxpay',
    'zjScanWxPay',
    'ZjScanAliPay',
    'zjReverseScanWxPay',
    'balance',
    'shopBalance',
    'storeCard',
  ],
  commission: ['wxpay', 'alipayH5', 'balance'],
  admin: ['wxpay', 'balance'],
  live: ['wxpay', 'alipay', 'balance'],
}

/**
 * A tenant without an app or a purpose counts as `social_mall`.
 */
const companyType = ({ tenant }: Place) => tenant.config.app?.purpose ?? 'social_mall'

export const paysInMiniProgram = (place: Place) => companyType(place) === 'commission'

function toWays(payer: Payer, channel: Channel, purchase?: Purchase): Way | Way[] {
  // Channels that begin with "zj", in either case, share the payment `zhongjin` and are told apart
  // by detail: `ZjScanAliPay` becomes `zhongjin` with the detail `ZjScanAliPay`.
  const payment = /^zj/i.test(channel) ? 'zhongjin' : channel
  const way = { name: CHANNELS[channel].name, channel, payment, detail: channel }
  switch (channel) {
    case 'balance':
      return { ...way, account: userAccount(payer.userId) }
    case 'shopBalance': {
      const shop = findOwnShop(payer)
      // A user without a shop gets an empty list, which `flatMap` in `offer` drops.
      return shop ? { ...way, account: shopAccount(shop.shop_id) } : []
    }
    case 'storeCard':
      // Each card is a way of its own, so a card with id 7 has the detail `storeCard_7`. A card
      // that can't pay stays in the list with its hindrance, so the app can show why.
      return cardsOf(payer, payer.userId).map((card) => ({
        ...way,
        name: card.name,
        detail: `storeCard_${card.id}`,
        account: cardAccount(card, payer.userId),
        hindrance: hindranceOf(payer, card, purchase),
      }))
    case 'zhongjin':
      // Offered even without a bound card; `toShare` refuses it then.
      return { ...way, cards: quickCardsOf(payer) }
    default:
      return way
  }
}

const offer = (payer: Payer, channels: Channel[], purchase?: Purchase) =>
  channels.flatMap((channel) => toWays(payer, channel, purchase))

export const tillWays = (payer: Payer) => offer(payer, AT_THE_TILL)
export const businessWays = (payer: Payer) => offer(payer, FOR_BUSINESS)

/** What a deposit plan has brought buys goods, and nothing else. */
function storedWays(payer: Payer): Way[] {
  const account = userAccount(payer.userId, 'stored')
  // An empty account gives no way at all, rather than one that shows 0.
  if (!readAccount(payer, account).total) return []
  return [{ name: '储值余额', channel: 'balance', payment: 'balance', detail: 'stored', account }]
}

/** Under a pool the pool's account takes the place of the balance. */
export function orderWays(payer: Payer, poolId?: number, purchase?: Purchase): Way[] {
  const ways = offer(payer, FOR_ORDERS[companyType(payer)], purchase)
  // Stored money is added only outside a pool, and stands last.
  if (!poolId) return [...ways, ...storedWays(payer)]
  const pool = pools(payer).find(({ id }) => id === poolId)
  if (!pool) throw new Refusal(404, '政策不存在')
  // A pool without funds of its own leaves the user's main balance in place.
  if (!pool.hasFunds) return ways
  const account = userAccount(payer.userId, 'pool', poolId)
  // Only the name and the account change. Payment and detail stay `balance`, so a request for
  // `balance` under this pool draws on the pool's account.
  return ways.map((way) => (way.channel === 'balance' ? { ...way, name: `${pool.name}余额`, account } : way))
}

/**
 * Optional fields appear only where they apply. `isUnion` is absent for `offline` and false for
 * `shopBalance`; `bindCardInfo` is the first card, or null if the way takes cards and none is
 * bound.
 */
export function toEntry(place: Place, way: Way): PayWayEntry {
  const { name, channel, payment, detail, account, cards, hindrance } = way
  const funds = account && readAccount(place, account)
  const bindCardList = cards?.map((card) => ({ account_card_id: card.id, bank_card_no: maskedNumber(card) }))
  return {
    name,
    payment,
    paymentDetail: detail,
    paymentProcessType: processTypeOf(channel),
    ...(channel !== 'offline' && { isUnion: channel !== 'shopBalance' }),
    ...(funds && { amtAvailable: funds.available, isCredit: funds.credit > 0, amtCredit: funds.credit }),
    ...(bindCardList && { bindCardList, bindCardInfo: bindCardList[0] ?? null }),
    ...(channel === 'storeCard' && {
      available: !hindrance,
      notAvailableReason: hindrance,
      paymentLimitCount: 1,
    }),
  }
}

/**
 * A store card goes by the process type of the balance; its own channel still shows in `payment`.
 */
export const processTypeOf = (channel: Channel) => (channel === 'storeCard' ? 'balance' : channel)

const toEntries = (call: Call<unknown>, ways: Way[]) => ways.map((way) => toEntry(call, way))

const query = {
  businessType: optional(id()),
  goodsIds: optional(text()),
  transType: optional(text()),
  shopId: optional(id()),
}

function askedWays(call: Call<{ goodsIds?: string; shopId?: number }>, poolId?: number) {
  const { goodsIds, shopId } = call.params
  // "3,5" becomes [3, 5]. Without `goodsIds` the list stays undefined, which is not the same as an
  // empty one.
  return orderWays(call, poolId, { goodsIds: goodsIds?.split(',').map(Number), shopId })
}

export const endpoints: Area = {
  'GET /api/user/pay': endpoint({
    params: query,
    answer(call) {
      // The till comes first: with `shop_pos` a `businessType` has no effect.
      if (call.params.transType === 'shop_pos') return toEntries(call, tillWays(call))
      return toEntries(call, call.params.businessType ? businessWays(call) : askedWays(call))
    },
  }),
  'GET /api/policy/pay': endpoint({
    params: { ...query, policyId: optional(id()) },
    answer: (call) => toEntries(call, askedWays(call, call.params.policyId)),
  }),
  'GET /api/policy/gift/pay': endpoint({
    params: { ...query, policyId: optional(id()) },
    // Keeps only ways that draw on an account, so outside providers, bank cards and offline
    // payment drop out.
    answer: (call) =>
      toEntries(
        call,
        askedWays(call, call.params.policyId).filter(({ account }) => account),
      ),
  }),
  'GET /api/config/pay/new': endpoint({
    // No purchase is passed, so the hindrance of a store card is judged without goods or shop.
    answer: (call) => toEntries(call, orderWays(call)),
  }),
}
