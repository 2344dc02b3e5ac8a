/*
 * Books codes that go out or come back without an order, together with the stock they stand for.
 * The booking endpoints go through `bookAll`, which finds the codes and then runs `send` or
 * `takeBack` on each within one `atomically`. Both end in `moveCode`, which adds the hop that a
 * later return, the record list and the scan checks read. When a dealer's world opens, the same
 * two functions book a few sample moves in the past.
 */
import type { CodeOfSpec } from '@/common/api/code'
import { type Area, endpoint, id, oneOf, optional, paged, paging, Refusal, text } from '../../endpoint'
import { atomically } from '../../model/atomically'
import { ago, DAY, timeText } from '../../model/clock'
import { type Code, checkHeld, findCode, findCodeById, type Hop, hops, moveCode } from '../../model/codes'
import { directsOf } from '../../model/dealers'
import { allGoods, findGoods } from '../../model/goods'
import { findOwnShop } from '../../model/shops'
import { worldOpened } from '../../model/signal'
import { localStock, ownShelf, postStock, stockOf } from '../../model/stock'
import { me } from '../../people'
import type { Viewer } from '../order/roles'
import { codeIds, findCodes, hopToUndo, nameOf, toScannedCode } from './checks'

const REASONS = { out: '扫码销售出库', self: '自用扫码出库', distribution: '扫码分销出库' }

/**
 * The moves are the keys of `REASONS`, so a new one can't be sent before it has a stock reason.
 */
type Sending = Pick<Hop, 'receiverId' | 'buyerName'> & { move: keyof typeof REASONS }

/**
 * Stock leaves the seller's shelf for the receiver's own stock. A sale or self-use names no
 * receiver, so `to` is undefined and the goods just leave.
 */
function send(seller: Viewer, code: Code, sending: Sending) {
  checkHeld(seller, code, seller.userId)
  const from = ownShelf(seller, code.goods)
  const to = sending.receiverId ? localStock(sending.receiverId) : undefined
  moveCode(seller, code, {
    ...sending,
    senderId: seller.userId,
    stock: { from, to, reason: REASONS[sending.move] },
  })
}

/** The goods of an order come back into stock with its after-sale, not here. */
function takeBack(seller: Viewer, code: Code) {
  // Turns the last hop round: what went from the seller to agent 7 comes back from agent 7's
  // stock. A hop booked with an order carries no `stock`, so then the code alone moves. Self-used
  // goods come back from the seller, and those of a buyer known by name alone from sender 0.
  const { receiverId, buyerName, move, stock } = hopToUndo(seller, code)
  moveCode(seller, code, {
    move: 'return',
    receiverId: seller.userId,
    buyerName,
    senderId: receiverId ?? (move === 'self' ? seller.userId : 0),
    stock: stock && { from: stock.to, to: stock.from, reason: '扫码退货入库' },
  })
}

/**
 * Codes are found and checked against each other before the first is booked, and a repeated id
 * counts once. If `book` refuses one of them, the earlier ones are undone too.
 */
function bookAll(seller: Viewer, given: CodeOfSpec[], book: (code: Code) => void) {
  const codes = findCodes(
    seller,
    given.map(({ codeId }) => Number(codeId)),
  )
  if (!codes.length) throw new Refusal(400, '请先扫码')
  atomically(seller, () => codes.forEach(book))
}

const agentsOf = (seller: Viewer) => directsOf(seller, seller.userId).filter(({ agent }) => agent.activated)

// Of the dealers' second goods, box 91 is sold, 92 used up and 93 with an agent; piece 97 went out and came back.
worldOpened.listen((place) => {
  // Callbacks get a place without a user, and `send` and `takeBack` need one as the sender.
  const seller = { ...place, userId: place.tenant.companyId + 1 }
  const specId = allGoods(place)[1]?.specs[0]?.id
  const receiverId = agentsOf(seller)[0]?.info.user_id
  if (place.tenant.config.app?.purpose !== 'dealer' || !specId || !receiverId) return
  const sendings: [string, Sending][] = [
    [`B${specId}N91`, { move: 'out', buyerName: '周女士' }],
    [`B${specId}N92`, { move: 'self' }],
    [`B${specId}N93`, { move: 'distribution', receiverId }],
    [`P${specId}N97`, { move: 'out', buyerName: '王先生' }],
  ]
  // The first sending lies 6 days back and the last 3, so the return of piece 97, a day back,
  // comes after its sale.
  for (const [at, [value, sending]] of sendings.entries())
    ago(place, (6 - at) * DAY, () => {
      const code = findCode(place, value)
      // Goods are bought in first, by as many pieces as the code counts, so that the sending has
      // stock to take.
      postStock(place, { to: localStock(seller.userId), specId, count: code.count, reason: '采购入库' })
      send(seller, code, sending)
    })
  ago(place, DAY, () => {
    takeBack(seller, findCode(place, `P${specId}N97`))
    // Writes off the returned piece, which takes the stock back to where it was before the return.
    postStock(place, { from: localStock(seller.userId), specId, count: 1, reason: '报损' })
  })
})

export const endpoints: Area = {
  'GET /api/antifake/display/shipmentCode': endpoint({
    answer: (call) => ({ showSalesCode: !!me(call).agent || !!findOwnShop(call) }),
  }),
  'GET /api/securityCode/getgoodsbyid': endpoint({
    params: { goodsId: id(), specId: id() },
    answer(call) {
      // The shelf is chosen by the goods, so one lookup serves all their specs.
      const goods = findGoods(call, call.params.goodsId)
      const shelf = ownShelf(call, goods)
      return {
        specs: goods.specs.map(({ id }) => ({ spec_id: id, spec_stock_num: stockOf(call, shelf, id) })),
      }
    },
  }),
  'POST /api/securityCode/mix/logistics': endpoint({
    params: { codeIds, logisticsType: oneOf('out', 'self'), buyerName: optional(text(/^.{1,20}$/)) },
    ignored: ['sellerUserId'],
    answer(call) {
      const { logisticsType: move, buyerName } = call.params
      if (move === 'out' && !buyerName) throw new Refusal(400, '请填写购买人姓名')
      bookAll(call, call.params.codeIds, (code) => send(call, code, { move, buyerName }))
    },
  }),
  'POST /api/securityCode/split/distribution/logistics': endpoint({
    params: { codeIds, buyerUserId: id() },
    ignored: ['sellerUserId'],
    answer(call) {
      const receiverId = call.params.buyerUserId
      // Tested before a code is touched; an agent who isn't activated is refused like a stranger.
      if (!agentsOf(call).some(({ info }) => info.user_id === receiverId))
        throw new Refusal(1, '对方不是您的代理')
      bookAll(call, call.params.codeIds, (code) => send(call, code, { move: 'distribution', receiverId }))
    },
  }),
  'POST /api/securityCode/return/logistics': endpoint({
    params: { codeIds },
    answer: (call) => bookAll(call, call.params.codeIds, (code) => takeBack(call, code)),
  }),
  'GET /api/securityCode/logistics/record/list': endpoint({
    params: { ...paging, type: oneOf('out', 'distribution', 'return') },
    answer(call) {
      const { type } = call.params
      // Self-use is listed under 'out'. A return belongs to whoever got the goods back, the other
      // moves to whoever sent them. Hops of orders, 'sell' and 'pos', match none of the three
      // types.
      const isListed = ({ move, senderId, receiverId }: Hop) =>
        (move === 'self' ? 'out' : move) === type &&
        (type === 'return' ? receiverId : senderId) === call.userId
      const rows = hops(call)
        .filter(isListed)
        .map(({ id, codeId, move, time, buyerName, senderId, receiverId }) => {
          const { sn, unit, scanCount, goodsName, specName, pic } = toScannedCode(findCodeById(call, codeId))
          // Names the other side: for a return that is the sender, since the receiver is the user
          // who took the goods back.
          const userName = buyerName ?? nameOf(call, move === 'return' ? senderId : receiverId)
          return {
            id,
            logistics: move,
            time: timeText(time),
            userName,
            sn,
            unit,
            scanCount,
            goodsName,
            specName,
            pic,
          }
        })
      // `reverse` works in place, but on the new array that `map` made, so the world's own list of
      // hops keeps its order.
      return paged(rows.reverse(), call.params)
    },
  }),
  'GET /api/agent/list/new': endpoint({
    params: { ...paging, queryStr: optional(text()) },
    answer(call) {
      const { queryStr = '' } = call.params
      const rows = agentsOf(call).map(({ info: { user_id: userId, phone, avatar }, agent }) => ({
        userId,
        phone,
        avatar,
        name: agent.name,
        levelName: agent.level_name,
      }))
      return paged(
        rows.filter(({ name, phone }) => `${name} ${phone}`.includes(queryStr)),
        call.params,
      )
    },
  }),
}
