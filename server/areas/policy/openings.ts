/*
 * Lets the holder of a share open shops for other agents, at a fee for each and within the number
 * that the share's shop right allows. An opening points to its payment and does not copy the
 * payment's state, so what a list shows is always read from there. A place is taken as soon as the
 * opening is recorded, paid or not, and only cancelling frees it. Cancelling settles the payment
 * first and keeps the record, marked as cancelled.
 */
import { type Area, endpoint, id, optional, paged, paging, Refusal, text } from '../../endpoint'
import { companyAccount } from '../../model/accounts'
import { now, timeText } from '../../model/clock'
import { activeDealer, dealers } from '../../model/dealers'
import { nextId } from '../../model/ids'
import { askProvider, closePayment, findPayment, pay, refundPayment } from '../../model/payments'
import { memory, type Place } from '../../world'
import { findWay, toShare } from '../pay/charge'
import { findTrade, payTrade, toTrade } from '../pay/trades'
import { businessWays } from '../pay/ways'
import { allotted, findShare, SHOP_RIGHT, type Share, signedUp, type User } from './campaigns'

/**
 * In hundredths of a yuan, so 300 yuan.
 */
const FEE = 30_000

/**
 * The agent's name and phone are copied in at the time of opening, while the amount and state are
 * looked up through paymentId.
 */
interface Opening {
  id: number
  shareId: number
  agent: { userId: number; name?: string; phone?: string }
  paymentId: number
  time: number
  isCancelled?: boolean
}

const openings = memory((): Opening[] => [])

const openingsOf = (place: Place, share: Share) =>
  openings(place).filter(({ shareId }) => shareId === share.id)

/** One that waits for its payment keeps its place too, and so does a sign-up. */
export const shopsOpened = (place: Place, share: Share) =>
  openingsOf(place, share).filter(({ isCancelled }) => !isCancelled).length +
  signedUp(place, share, SHOP_RIGHT)

/**
 * Leaves out the user and agents who are not activated. Adding an opening picks from the same
 * list, so it accepts nobody whom the search could not find.
 */
const otherAgents = (user: User) =>
  dealers(user)
    .filter(({ info, agent }) => agent.activated && info.user_id !== user.userId)
    .map(({ info, agent }) => ({
      userId: info.user_id,
      phone: info.phone,
      name: agent.name,
      levelName: agent.level_name,
    }))

/**
 * The state is 2 for cancelled, 1 for paid and 0 for anything else. Cancelled is tested first, so
 * it holds whatever became of the payment.
 */
function toRecord(place: Place, { id, agent, paymentId, time, isCancelled }: Opening) {
  const { state, amount } = findPayment(place, paymentId)
  return {
    activeShopId: id,
    tradeNo: paymentId,
    name: agent.name,
    phone: agent.phone,
    amount,
    state: isCancelled ? 2 : Number(state === 'paid'),
    createTime: timeText(time),
  }
}

const ofShare = { exchangeItemId: id(), activeId: id() }

export const endpoints: Area = {
  'GET /api/active/shop/packNum': endpoint({
    params: { exchangeItemId: id() },
    answer(call) {
      const share = findShare(call, call.params.exchangeItemId)
      const packNum = allotted(share, 'shop')
      const packUse = shopsOpened(call, share)
      // A share of grade B allows 4 shops; with one opening and no sign-ups, 3 are left.
      return { packNum, packUse, availableNum: packNum - packUse, amount: FEE }
    },
  }),
  'GET /api/active/shop/list': endpoint({
    params: { ...ofShare, ...paging },
    answer(call) {
      const made = openingsOf(call, findShare(call, call.params.exchangeItemId))
      return paged(made.map((opening) => toRecord(call, opening)).reverse(), call.params)
    },
  }),
  'GET /api/active/shop/agent/list': endpoint({
    params: { queryStr: text() },
    answer(call) {
      activeDealer(call)
      // Only the full name or the full phone number matches, not a part of it.
      return otherAgents(call).filter(({ name, phone }) => [name, phone].includes(call.params.queryStr))
    },
  }),
  'POST /api/active/shop/add': endpoint({
    params: {
      ...ofShare,
      userId: id(),
      phone: optional(text()),
      payment: optional(text()),
      paymentDetail: optional(text()),
    },
    answer(call) {
      const { exchangeItemId, userId, payment = '', paymentDetail = '' } = call.params
      const share = findShare(call, exchangeItemId)
      const agent = otherAgents(call).find((one) => one.userId === userId)
      if (!agent) throw new Refusal(404, '代理不存在')
      // Looks through all openings in the place, not just those of this share, so an agent has one
      // live opening at most. A cancelled one does not stand in the way.
      if (openings(call).some((one) => one.agent.userId === userId && !one.isCancelled))
        throw new Refusal(1, '该代理已有开店记录')
      if (shopsOpened(call, share) >= allotted(share, 'shop')) throw new Refusal(1, '暂无可用名额')
      // Comes after every refusal above, so no fee is asked for an opening that is then turned
      // down.
      const trade = payTrade(
        { ...call, params: { payment, paymentDetail, accountCardId: undefined, password: undefined } },
        { purpose: 'shopOpening', title: '开店费用', amount: FEE, payee: companyAccount() },
        { withoutPassword: true },
      )
      // Recorded only once payTrade has returned; if that throws, no place is taken.
      openings(call).push({
        id: nextId(call),
        shareId: share.id,
        agent,
        paymentId: Number(trade.transId),
        time: now(call),
      })
      return trade
    },
  }),
  'GET /api/common/jumpUrl': endpoint({
    params: { transId: id() },
    answer(call) {
      const payment = askProvider(call, findTrade(call, call.params.transId))
      // The way to pay is fixed here and not chosen by the caller, and the link is read only after
      // pay has run.
      pay(call, payment, toShare(findWay(businessWays(call), 'alipayH5')))
      return toTrade(call, payment).jumpUrl ?? ''
    },
  }),
  'POST /api/policy/active/shop/cancel': endpoint({
    params: { ...ofShare, activeShopId: id(), tradeNo: id() },
    answer(call) {
      const { exchangeItemId, activeShopId } = call.params
      const opening = openingsOf(call, findShare(call, exchangeItemId)).find(({ id }) => id === activeShopId)
      // Refusing a cancelled opening also keeps its fee from being refunded twice.
      if (!opening || opening.isCancelled) throw new Refusal(404, '开店记录不存在或已取消')
      // Asks the provider first, because the state that comes back decides between refunding and
      // closing.
      const payment = askProvider(call, findPayment(call, opening.paymentId))
      // A paid fee goes back in full and an open payment is closed, while one that is closed
      // already needs nothing.
      if (payment.state === 'paid') refundPayment(call, payment, payment.amount)
      else if (payment.state !== 'closed') closePayment(call, payment)
      // Set last: if the refund or the closing throws, the opening keeps its place and can be
      // cancelled again.
      opening.isCancelled = true
    },
  }),
}
