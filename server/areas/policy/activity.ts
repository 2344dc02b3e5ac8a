/*
 * Lets a dealer turn money repaid into a campaign's pool into shares of that campaign's grades.
 * Each paid recharge of a pool is recorded as a repayment, and taking a share spends from the sum
 * of those. A share then brings rights, and its gift-pack part is posted at once as money into a
 * pool account. What is left of either sum is not stored but worked out anew from repayments,
 * shares and orders on each request.
 */
import type { ActivityRight, ExchangeItem } from '@/common/api/policy/activity'
import { type Area, endpoint, id, listOf, Paged, paged, paging, Refusal } from '../../endpoint'
import { companyAccount, postMoney, userAccount } from '../../model/accounts'
import { sum } from '../../model/amounts'
import { now, timeText } from '../../model/clock'
import { nextId } from '../../model/ids'
import { isPaid, orders, paymentOf } from '../../model/orders'
import { paymentPaid } from '../../model/payments'
import type { Place } from '../../world'
import { originOf } from '../pay/charge'
import {
  allotted,
  type Campaign,
  findCampaign,
  type Grade,
  repayments,
  type Share,
  SIGN_UP_PAGE,
  shares,
  sharesIn,
  signedUp,
  type User,
} from './campaigns'
import { giftsBought } from './gifts'
import { shopsOpened } from './openings'
import { vouchersUsed } from './vouchers'

/**
 * Right types that have a count of their own; the others are counted by their sign-ups.
 */
const USED: Record<string, (place: Place, share: Share) => number> = {
  gift: giftsBought,
  shop: shopsOpened,
  voucher: vouchersUsed,
}

/**
 * The fallback applies only to types without an entry in USED, since a count of 0 is not nullish
 * and stands.
 */
export const placesUsed = (place: Place, share: Share, { rightsId, rightsType = '' }: ActivityRight) =>
  USED[rightsType]?.(place, share) ?? signedUp(place, share, rightsId)

/**
 * The labels become the keys of the summary answer, and the values must match the rightsType of
 * the grades' rights.
 */
const TOTALS = { 礼包: 'bag', 会议: 'meeting', 礼品: 'gift', 开店: 'shop', 凭证: 'voucher' }

/**
 * A common campaign takes the full amount of a grade, any other type only the down payment: grade
 * B costs 8,000,000 in the one and 800,000 in the other.
 */
const costOf = ({ activeType }: Campaign, grade: Grade) =>
  activeType === 'common' ? grade.gradeAmt : grade.downPayment

/**
 * The bag right counts in yuan while accounts count in hundredths, so 1,600 becomes 160,000.
 */
const packOf = (share: Share) => allotted(share, 'bag') * 100

/**
 * Repayments carry a pool and no campaign, so two campaigns with the same rechargePolicyId would
 * count the same money.
 */
const repaidInto = (user: User, { rechargePolicyId }: Campaign) =>
  repayments(user).filter(({ userId, poolId }) => userId === user.userId && poolId === rechargePolicyId)

const totalRepaid = (user: User, campaign: Campaign) =>
  sum(repaidInto(user, campaign), ({ amount }) => amount)

/**
 * With 20,000,000 repaid into pool 501 and one share of grade B in campaign 601, 12,000,000 is
 * left.
 */
const amountLeft = (user: User, campaign: Campaign) =>
  totalRepaid(user, campaign) - sum(sharesIn(user, campaign), ({ grade }) => costOf(campaign, grade))

/** Orders under the campaign's pools use the gift-pack money first. */
function packMoney(user: User, campaign: Campaign) {
  // Orders that buy a reserved gift are left out below, as they belong to the gift right and not
  // to the pack.
  const granted = sum(sharesIn(user, campaign), packOf)
  const paid = orders(user).filter(
    (order) =>
      order.buyerId === user.userId &&
      !order.notes.giftCouponId &&
      campaign.rightsPolicyList.includes(order.poolId) &&
      isPaid(user, order),
  )
  // Orders can share one payment, and the set makes its amount count once.
  const payments = [...new Set(paid.map((order) => paymentOf(user, order)))]
  // Payments beyond the pack came from other money, so the used part stops at what was granted and
  // the available part never drops below zero.
  const usedAmount = Math.min(
    granted,
    sum(payments, ({ amount }) => amount),
  )
  return { granted, usedAmount, availableAmount: granted - usedAmount }
}

function toExchangeItem(place: Place, share: Share): ExchangeItem {
  const { gradeName, gradeAmt, downPayment, rightsList } = share.grade
  const toRight = (right: ActivityRight) => ({
    ...right,
    packUse: placesUsed(place, share, right),
    state: share.campaign.state === 1,
  })
  return {
    exchangeItemId: share.id,
    exchangeItemNo: `XD${share.id}`,
    exchangeTime: timeText(share.time),
    gradeName,
    gradeAmt,
    downPayment,
    gradeList: rightsList.map(toRight),
  }
}

paymentPaid.listen((place, { id, purpose, payerId, payee: { poolId }, amount }) => {
  // Recharges without a pool belong to no campaign and are passed over.
  if (purpose === 'recharge' && poolId)
    repayments(place).push({ id, userId: payerId, poolId, amount, time: now(place) })
})

const ofActivity = { activeId: id() }

export const endpoints: Area = {
  'GET /api/policy/active/info': endpoint({
    params: ofActivity,
    answer(call) {
      const campaign = findCampaign(call, call.params.activeId)
      const { id: _, grades, ...told } = campaign
      // The granted sum is split off because it only decides whether there is a pack to list at
      // all.
      const { granted, ...pack } = packMoney(call, campaign)
      return {
        ...told,
        totalRecharge: totalRepaid(call, campaign),
        availableAmount: amountLeft(call, campaign),
        availablePack: pack.availableAmount,
        usedPack: pack.usedAmount,
        bagUsages: granted ? [{ name: '选档礼包款', ...pack }] : [],
        meetingUrl: originOf(call) + SIGN_UP_PAGE,
        gradeList: grades,
      }
    },
  }),
  'GET /api/policy/active/exchange/summary': endpoint({
    params: ofActivity,
    answer(call) {
      const held = sharesIn(call, findCampaign(call, call.params.activeId)).flatMap(
        ({ grade }) => grade.rightsList,
      )
      const totalOf = (kind: string) => sum(held, (right) => (right.rightsType === kind ? right.packNum : 0))
      return Object.fromEntries(Object.entries(TOTALS).map(([label, kind]) => [label, totalOf(kind)]))
    },
  }),
  'GET /api/policy/active/exchange/list': endpoint({
    params: ofActivity,
    answer: (call) =>
      sharesIn(call, findCampaign(call, call.params.activeId)).map((share) => toExchangeItem(call, share)),
  }),
  'POST /api/policy/active/exchange/item/save': endpoint({
    params: { ...ofActivity, gradeIds: listOf(id()) },
    answer(call) {
      const campaign = findCampaign(call, call.params.activeId)
      if (campaign.state !== 1) throw new Refusal(1, '活动已结束')
      // An id listed twice gives two entries here and so two shares, each with its own id and
      // cost.
      const chosen = call.params.gradeIds.map((wanted) => {
        const grade = campaign.grades.find(({ gradeId }) => gradeId === wanted)
        if (!grade?.selectable) throw new Refusal(1, '该档位不可选')
        return grade
      })
      if (!chosen.length) throw new Refusal(400, '请选择档位')
      // The choice is weighed as a whole: either all grades are taken or none.
      if (sum(chosen, (grade) => costOf(campaign, grade)) > amountLeft(call, campaign))
        throw new Refusal(1, '可分配金额不足')
      const taken = chosen.map((grade) => ({
        id: nextId(call),
        userId: call.userId,
        campaign,
        grade,
        time: now(call),
      }))
      // The pack goes into the first pool of the list, although orders under any of the listed
      // pools count as using it.
      const to = userAccount(call.userId, 'pool', campaign.rightsPolicyList[0])
      // Posting comes before recording, so a posting that throws leaves no shares behind.
      postMoney(call, { from: companyAccount(), to, amount: sum(taken, packOf), reason: '选档礼包款' })
      shares(call).push(...taken)
    },
  }),
  'GET /api/policy/active/recharge/list': endpoint({
    params: { ...ofActivity, ...paging },
    answer(call) {
      const campaign = findCampaign(call, call.params.activeId)
      // Repayments are appended as they are paid, so the reversed copy shows the latest first.
      const { data, total } = paged(repaidInto(call, campaign).toReversed(), call.params)
      const items = data.map(({ id, amount, time }) => ({
        id,
        amount,
        title: '充值回款',
        createTime: timeText(time),
      }))
      return new Paged({ activeName: campaign.activeName, items }, total)
    },
  }),
}
