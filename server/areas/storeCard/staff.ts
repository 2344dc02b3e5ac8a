/*
 * Serves the staff's side of the cards: lists with totals, recharge activities with their results,
 * and deposits taken at the counter. Cards are looked up through the caller's workplace, except
 * for a deposit, which starts from the customer's cards and checks the shop afterwards. Totals are
 * summed from accounts and movements on each request. Two routes change something: participation
 * edits the activity's set of shops, which offersOf reads, and a deposit posts money through
 * topUp.
 */
import type { CardActivity } from '@/common/api/storeCard'
import {
  type Area,
  endpoint,
  flag,
  id,
  oneOf,
  optional,
  Paged,
  paged,
  paging,
  Refusal,
  text,
} from '../../endpoint'
import { checkWhole, sum } from '../../model/amounts'
import { allGoods } from '../../model/goods'
import { toGoodsRow } from '../goods/records'
import type { Viewer } from '../order/roles'
import { findWorkplace } from '../store/guides'
import { type Movement, movementsOf, topUp } from './books'
import { askedHolder, balanceOf, type Card, cards, cardsOf, findCard, isValidIn, toStoreCard } from './cards'
import { type Activity, activitiesOf, stateOf, toRechargeRule } from './offers'

/**
 * In fen, so 50_000 yuan.
 */
const MOST_DEPOSIT = 5_000_000

/**
 * Leaves out single_shop cards that another shop has issued.
 */
function storeCards(staff: Viewer) {
  const { shopId } = findWorkplace(staff)
  return cards(staff).filter((card) => isValidIn(card, shopId))
}

/**
 * A card that isn't valid in the workplace is refused just like one that doesn't exist.
 */
export const findStoreCard = (staff: Viewer, cardId: number) => findCard(storeCards(staff), cardId)

/**
 * The activity is sought among those of this card, so the id of another card's activity is
 * refused.
 */
export function findActivity(staff: Viewer, { cardId, activityId }: { cardId: number; activityId: number }) {
  const card = findStoreCard(staff, cardId)
  const activity = activitiesOf(staff, card).find(({ id }) => id === activityId)
  if (!activity) throw new Refusal(404, '活动不存在')
  return { card, activity }
}

/**
 * The amount is what all holders have together, where a holder's own view shows one balance.
 */
const withAllBalances = (staff: Viewer, card: Card) =>
  toStoreCard(
    staff,
    card,
    sum(card.holderIds, (userId) => balanceOf(staff, card, userId)),
  )

/**
 * Counts the movements whose note names the activity. As amount is without the bonus, the two sums
 * don't overlap: two holders who each paid 50_000 and got 8000 make 100_000, 16_000 and a
 * userCount of 2.
 */
function toCardActivity(staff: Viewer, card: Card, activity: Activity): CardActivity {
  const brought = movementsOf(staff, card).filter(({ activityId }) => activityId === activity.id)
  return {
    activityId: activity.id,
    activityName: activity.name,
    activityState: stateOf(staff, activity),
    timeLimit: { beginTime: activity.begin, endTime: activity.end },
    participated: activity.shopIds.has(findWorkplace(staff).shopId),
    activityRule: activity.rules.map(toRechargeRule),
    rechargeAmount: sum(brought, ({ amount }) => amount),
    rechargeAmountTips: '客户通过该活动实际支付的金额。',
    giveAmount: sum(brought, ({ bonus = 0 }) => bonus),
    giveAmountTips: '该活动送出的赠金，不含优惠券。',
    userCount: new Set(brought.map(({ userId }) => userId)).size,
    userCountTips: '同一客户多次储值只计一人。',
  }
}

export const endpoints: Area = {
  'GET /api/store/card': endpoint({
    params: paging,
    answer: (call) =>
      paged(
        storeCards(call).map((card) => withAllBalances(call, card)),
        call.params,
      ),
  }),
  'GET /api/store/card/detail': endpoint({
    params: { cardId: id() },
    answer: (call) => withAllBalances(call, findStoreCard(call, call.params.cardId)),
  }),
  'GET /api/store/card/flowAmount': endpoint({
    params: { cardId: id() },
    // Redeemed codes and counter deposits count as well, since each has a note and so the type
    // recharge. Bonuses, payments and refunds don't.
    answer: (call) =>
      sum(movementsOf(call, findStoreCard(call, call.params.cardId)), ({ type, amount }) =>
        type === 'recharge' ? amount : 0,
      ),
  }),
  'GET /api/store/card/apply/goods/list': endpoint({
    params: { ...paging, goodsApplyType: optional(oneOf('all', 'goods')), bizIds: optional(text()) },
    answer(call) {
      // '10000,10001' becomes two numbers. The ids are ignored when the type is 'all'; in other
      // cases, also without a type, they pick the goods.
      const ids = (call.params.bizIds ?? '').split(',').map(Number)
      const named = allGoods(call).filter(
        ({ id }) => call.params.goodsApplyType === 'all' || ids.includes(id),
      )
      // Goods that are off sale go before paging, so they take no place on a page.
      const { data, total } = paged(
        named.filter(({ isOnSale }) => isOnSale),
        call.params,
      )
      // Only the rows of this page are converted, and the total is carried over from the paging
      // above.
      return new Paged(
        data.map((goods) => toGoodsRow(call, goods)),
        total,
      )
    },
  }),
  'GET /api/store/activity/list': endpoint({
    params: { cardId: id(), activityState: oneOf(0, 1, 2) },
    answer(call) {
      const card = findStoreCard(call, call.params.cardId)
      return activitiesOf(call, card)
        .filter((activity) => stateOf(call, activity) === call.params.activityState)
        .map((activity) => toCardActivity(call, card, activity))
    },
  }),
  'GET /api/store/activity/detail': endpoint({
    params: { cardId: id(), activityId: id() },
    answer(call) {
      const { card, activity } = findActivity(call, call.params)
      return toCardActivity(call, card, activity)
    },
  }),
  'POST /api/store/activity/participation': endpoint({
    params: { cardId: id(), activityId: id(), participate: flag() },
    answer(call) {
      const { activity } = findActivity(call, call.params)
      // An activity that hasn't begun yet can be joined or left ahead of time.
      if (stateOf(call, activity) === 2) throw new Refusal(1, '活动已结束')
      // Changes the kept Set itself, so the store's offers follow at once: after leaving, holders
      // there get the card's own rules unless another activity runs. Repeating a request changes
      // nothing, as a Set holds a shop once.
      activity.shopIds[call.params.participate ? 'add' : 'delete'](findWorkplace(call).shopId)
    },
  }),
  'POST /api/store/card/recharge/guide/recharge': endpoint({
    params: {
      cardId: id(),
      userId: id(),
      amtRecharge: id(),
      pic: optional(text()),
      remark: optional(text(/^.{1,100}$/s)),
    },
    answer(call) {
      const { cardId, amtRecharge, pic, remark } = call.params
      // Zero stands for a customer without an account, who holds no cards, so the next line
      // refuses.
      const userId = askedHolder(call, call.params.userId) ?? 0
      const card = findCard(cardsOf(call, userId), cardId)
      // Holding the card isn't enough: a customer may have a single_shop card that another shop
      // issued.
      if (!isValidIn(card, findWorkplace(call).shopId)) throw new Refusal(403, '该卡只能在发卡门店储值')
      checkWhole(amtRecharge, '金额', 1)
      if (amtRecharge > MOST_DEPOSIT) throw new Refusal(400, '单笔储值不能超过5万元')
      // A deposit by staff has no bonus and a Movement's amount is without one, so the two amounts
      // compare directly.
      const isBooked = (one: Movement) => one.pic === pic && one.amount === amtRecharge
      // The same picture with the same amount counts as a repeat on this user's card. Without a
      // picture nothing is compared, and equal deposits are all booked.
      if (pic && movementsOf(call, card, [userId]).some(isBooked))
        throw new Refusal(1, '该凭证对应的储值已入账，请勿重复提交')
      // The source 'proxy' makes topUp take the money from OUTSIDE, and operatorId later gives the
      // flow its operatorName.
      topUp(call, card, userId, amtRecharge, { source: 'proxy', operatorId: call.userId, pic, remark })
    },
  }),
}
