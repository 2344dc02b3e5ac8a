/*
 * Lists the movements of stored-value cards, page by page, for one card, for one activity or for
 * one user on one card. Nothing is stored here: movementsOf derives the movements from the
 * accounts, newest first, and they are then shaped into one of two record forms. The first two
 * routes find the card through the staff member's workplace, the last one among the cards that the
 * asked user holds.
 */
import type { CardFlowRecord, StoreFlowRecord } from '@/common/api/storeCard/flows'
import { type Area, endpoint, id, oneOf, optional, paged, paging, text } from '../../endpoint'
import { timeText } from '../../model/clock'
import { findPerson } from '../../people'
import type { Place } from '../../world'
import { type Movement, movementsOf } from './books'
import { askedHolder, cardsOf, findCard } from './cards'
import { findActivity, findStoreCard } from './staff'

const nameOf = (place: Place, userId?: number) => findPerson(place, userId)?.info.nickname

const factsOf = (place: Place, { operatorId, time, remark, pic }: Movement) => ({
  operatorName: nameOf(place, operatorId),
  tradeTime: timeText(time),
  remark,
  pic,
})

/**
 * The first change counts the bonus in and the second is the bonus alone: 30_000 with a bonus of
 * 6000 gives 36_000 and 6000.
 */
function toStoreFlow(place: Place, movement: Movement): StoreFlowRecord {
  const { type, source, amount, bonus = 0, userId } = movement
  return {
    operateType: type,
    rechargeType: source,
    userName: nameOf(place, userId),
    rechargeAccountChange: amount + bonus,
    returnAccountChange: bonus,
    ...factsOf(place, movement),
  }
}

/**
 * Unlike in a Movement, the amount here includes the bonus.
 */
function toCardFlow(place: Place, movement: Movement): CardFlowRecord {
  const { type, amount, bonus = 0 } = movement
  return { type, amount: amount + bonus, giveAmount: bonus, ...factsOf(place, movement) }
}

/**
 * The fixed width with the largest unit first lets the bounds be compared with tradeTime as plain
 * strings.
 */
const moment = optional(text(/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/))

export const endpoints: Area = {
  'GET /api/store/card/store/flow/list': endpoint({
    params: {
      ...paging,
      cardId: id(),
      operateState: oneOf(1),
      username: optional(text()),
      operateType: optional(oneOf('recharge', 'pay', 'refund')),
      rechargeType: optional(oneOf('common', 'redeem', 'proxy')),
      rechargeBeginTime: moment,
      rechargeEndTime: moment,
    },
    answer(call) {
      const {
        cardId,
        username = '',
        operateType,
        rechargeType,
        rechargeBeginTime,
        rechargeEndTime,
      } = call.params
      // A filter that wasn't given lets everything pass. The username may be part of the holder's
      // or the operator's name, and both time bounds are inclusive.
      const isAsked = ({ tradeTime = '', ...flow }: StoreFlowRecord) =>
        [
          [flow.userName, flow.operatorName].some((name) => name?.includes(username)),
          !operateType || flow.operateType === operateType,
          !rechargeType || flow.rechargeType === rechargeType,
          !rechargeBeginTime || tradeTime >= rechargeBeginTime,
          !rechargeEndTime || tradeTime <= rechargeEndTime,
        ].every(Boolean)
      // Filtering comes after the conversion, as names and time texts exist only in the records,
      // and before paging, so that pages are cut from the matches.
      const flows = movementsOf(call, findStoreCard(call, cardId)).map((one) => toStoreFlow(call, one))
      return paged(flows.filter(isAsked), call.params)
    },
  }),
  'GET /api/store/activity/flow/list': endpoint({
    params: { ...paging, cardId: id(), activityId: id() },
    answer(call) {
      const { card, activity } = findActivity(call, call.params)
      // Payments and refunds carry no note, hence no activityId, and drop out.
      const brought = movementsOf(call, card).filter(({ activityId }) => activityId === activity.id)
      return paged(
        brought.map((one) => toStoreFlow(call, one)),
        call.params,
      )
    },
  }),
  'GET /api/store/card/user/flow/list': endpoint({
    params: { ...paging, cardId: id(), userId: optional(id()) },
    answer(call) {
      // Zero stands for a customer without an account. cardsOf finds no card for it, so findCard
      // refuses.
      const userId = askedHolder(call, call.params.userId) ?? 0
      const movements = movementsOf(call, findCard(cardsOf(call, userId), call.params.cardId), [userId])
      return paged(
        movements.map((one) => toCardFlow(call, one)),
        call.params,
      )
    },
  }),
}
