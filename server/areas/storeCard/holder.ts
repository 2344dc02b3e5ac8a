/*
 * Serves the holder's side of the cards: showing them, buying a recharge and redeeming pass-codes.
 * A purchase runs in two steps: rechargeCard checks the chosen rule and starts a trade that
 * carries the rule's id, and the listener on paymentPaid later looks that id up to add the bonus,
 * coupons and member level. Pass-codes need no payment and go straight to topUp.
 */
import { type Area, type Call, endpoint, id, optional, Refusal, text, type Values } from '../../endpoint'
import { sum } from '../../model/amounts'
import { setLevel } from '../../model/members'
import { paymentPaid } from '../../model/payments'
import { currentShop } from '../../model/shops'
import { findPerson } from '../../people'
import { memory } from '../../world'
import { giveCoupons } from '../coupon'
import { external } from '../customer/external'
import type { Viewer } from '../order/roles'
import { payTrade, type tradeParams } from '../pay/trades'
import { noteTopUp, topUp } from './books'
import {
  askedHolder,
  balanceOf,
  type Card,
  cardAccount,
  cards,
  cardsOf,
  findCard,
  findOwnCard,
  isValidIn,
  toStoreCard,
} from './cards'
import { offersOf, ruleOf, toRechargeRule } from './offers'

type Recharge = Values<typeof tradeParams> & { storeCardId?: number; ruleId?: number; amount: number }

/**
 * The amount comes from the payer, so it must equal the rule's: rule 21 costs 10_000, and a
 * request for 1 is refused. The payee is the card's account, so the payment itself brings the
 * principal.
 */
export function rechargeCard(call: Call<Recharge>) {
  const { storeCardId, ruleId, amount } = call.params
  const card = findOwnCard(call, storeCardId)
  const { running, own } = offersOf(call, card)
  // The card's own rules are an empty list while an activity runs, so their ids are refused then.
  const rule = [...running.flatMap(({ rules }) => rules), ...own].find(({ id }) => id === ruleId)
  if (!rule) throw new Refusal(1, '该充值方案已失效')
  if (amount !== rule.amount) throw new Refusal(400, '支付金额与充值方案不一致')
  const payee = cardAccount(card, call.userId)
  return payTrade(call, { purpose: 'storeCard', subjectId: rule.id, title: '储值卡充值', amount, payee })
}

// Payments for other purposes arrive here too and are passed over. noteTopUp marks the first flow
// of the card's account, so the paid money must have been posted before this runs. The level is
// set only if it is higher than the payer's present one.
paymentPaid.listen((place, { purpose, subjectId, payerId, payee }) => {
  if (purpose !== 'storeCard') return
  // ruleOf also finds rules of activities that have ended since the payment began. Without a rule
  // the bonus is undefined, which noteTopUp posts as 0.
  const { bonus, activityId, couponIds = [], level = 0 } = ruleOf(place, subjectId) ?? {}
  noteTopUp(place, findCard(cards(place), payee.poolId), payerId, { source: 'common', bonus, activityId })
  giveCoupons({ ...place, userId: payerId }, couponIds)
  const payer = findPerson(place, payerId)
  if (payer && level > (payer.info.vip_level ?? 0)) setLevel(place, payer, level)
})

/** The pass-codes that are still to be had, with their fen. Each serves once, on any card. */
const passCodes = memory(() => new Map(Object.entries({ CARD10: 1000, CARD50: 5000, CARD100: 10_000 })))

function readCodes(holder: Viewer, typed: string) {
  // Upper case comes before the Set, so 'CARD10 card10 NONE' makes two codes, one valid and one
  // invalid, worth 1000 fen. Blank input gives null, from which the Set is empty.
  const codes = [...new Set(typed.toUpperCase().match(/\S+/g))]
  const valid = codes.filter((code) => passCodes(holder).has(code))
  return {
    valid,
    invalid: codes.length - valid.length,
    fen: sum(valid, (code) => passCodes(holder).get(code) ?? 0),
  }
}

const toHeld = (holder: Viewer, card: Card) =>
  toStoreCard(holder, card, balanceOf(holder, card, holder.userId))

const plain: Area = {
  'GET /api/store/card/user/cards': endpoint({
    params: { userId: optional(id()) },
    answer(call) {
      const userId = askedHolder(call, call.params.userId) ?? 0
      // The asked user's id replaces the caller's, or toHeld would read the balance of the
      // seller's own account.
      return cardsOf(call, userId).map((card) => toHeld({ ...call, userId }, card))
    },
  }),
}

export const endpoints: Area = {
  ...plain,
  'GET /api/store/card/user/cards_external': external(plain['GET /api/store/card/user/cards']),
  'GET /api/store/card/self': endpoint({
    answer(call) {
      // Called once for each list. Only single_shop cards of another shop fall into the second
      // one.
      const held = (isHere: boolean) =>
        cardsOf(call, call.userId)
          .filter((card) => isValidIn(card, currentShop(call).shop_id) === isHere)
          .map((card) => toHeld(call, card))
      return { currStoreCard: { storeCardList: held(true) }, otherStoreCard: held(false) }
    },
  }),
  'GET /api/store/card/recharge/detail': endpoint({
    params: { cardId: id() },
    answer(call) {
      const card = findOwnCard(call, call.params.cardId)
      const { running, own } = offersOf(call, card)
      const activityList = running.map(({ id, name, rules }) => ({
        activityId: id,
        activityName: name,
        activityRule: rules.map(toRechargeRule),
      }))
      return { ...toHeld(call, card), activityList, storeRule: own.map(toRechargeRule) }
    },
  }),
  'POST /api/store/card/redeem_code/query': endpoint({
    params: { cardId: id(), codeName: text() },
    answer(call) {
      // Called for its refusal alone, when the caller doesn't hold the card.
      findOwnCard(call, call.params.cardId)
      const { valid, invalid, fen } = readCodes(call, call.params.codeName)
      return { scuessCodeNum: valid.length, failCodeNum: invalid, moneyNum: fen }
    },
  }),
  'POST /api/store/card/redeem_code/submit': endpoint({
    params: { cardId: id(), codeList: text() },
    answer(call) {
      const card = findOwnCard(call, call.params.cardId)
      const { valid, fen } = readCodes(call, call.params.codeList)
      // Invalid codes next to a valid one are passed over; the request is refused when none is
      // valid.
      if (!valid.length) throw new Refusal(1, '口令无效或已被兑换')
      topUp(call, card, call.userId, fen, { source: 'redeem' })
      // The codes go after the money has been posted, so a topUp that throws leaves them to be
      // used.
      for (const code of valid) passCodes(call).delete(code)
    },
  }),
}
