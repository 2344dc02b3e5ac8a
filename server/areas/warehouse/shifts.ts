/*
 * Moves cloud stock to a member from the company or from another member, and finds the members a
 * dealer may choose. shiftStock posts the stock and records the shift; the move endpoint, first
 * purchases and the seeds all go through it. The recorded shifts are read again by the stock log,
 * which tells them to both sides.
 */
import { type Area, type Call, endpoint, id, optional, paged, paging, Refusal, text } from '../../endpoint'
import { now } from '../../model/clock'
import { activeDealer, type Dealer, dealers, teamOf } from '../../model/dealers'
import { poolOf } from '../../model/pools'
import { cloudStock, postStock } from '../../model/stock'
import { checkPayPassword } from '../../passwords'
import { memory, type Place } from '../../world'
import { checkOwnShop, goodsRule, readItems, type User } from './holdings'

export interface Shift {
  /** None: the company. */
  senderId?: number
  receiverId: number
  poolId?: number
  items: { specId: number; count: number }[]
  time: number
}

export const shifts = memory((): Shift[] => [])

export function shiftStock(place: Place, shift: Omit<Shift, 'time'>) {
  const { senderId, receiverId, poolId, items } = shift
  // Both ends use the same poolId, so stock changes its holder but never its pool. Without a
  // sender there is no source account to take from.
  const ends = {
    from: senderId ? cloudStock(senderId, poolId) : undefined,
    to: cloudStock(receiverId, poolId),
  }
  postStock(place, ...items.map((item) => ({ ...item, ...ends, reason: '移仓' })))
  // Recorded after the posting, so a posting that throws leaves no shift behind.
  shifts(place).push({ ...shift, time: now(place) })
}

const others = (user: User) =>
  dealers(user).filter(({ agent, info }) => agent.activated && info.user_id !== user.userId)

function juniors(user: User) {
  // Called for its check alone; the result is not used.
  activeDealer(user)
  const team = teamOf(user, user.userId)
  return others(user).filter(({ info }) => team.has(info.user_id))
}

const search = { ...paging, name: optional(text()), phone: optional(text()), customerType: optional(text()) }

// Dealers sell through shops that they share, so a member's warehouse goes by the member's own id.
function listMembers(
  found: Dealer[],
  { params }: Call<{ name?: string; phone?: string; page?: number; num?: number }>,
) {
  const { name = '', phone } = params
  // A phone must match in full and makes the name irrelevant. Otherwise the name may be part of an
  // agent's name or a complete phone number. An empty name matches every agent who has one.
  const rows = found
    .filter(({ agent, info }) =>
      phone ? info.phone === phone : agent.name?.includes(name) || info.phone === name,
    )
    .map(({ agent, info }) => ({
      userId: info.user_id,
      shopId: info.user_id,
      name: agent.name,
      nameLevel: agent.level_name,
      phone: info.phone,
      pic: info.avatar,
    }))
  return paged(rows, params)
}

export const endpoints: Area = {
  'GET /api/team/junior/list': endpoint({
    params: search,
    answer: (call) => listMembers(juniors(call), call),
  }),
  'GET /api/team/parallel/list': endpoint({
    params: { ...search, type: optional(id()) },
    answer(call) {
      // Peers are listed only when a name is given; without it the list is empty, while the junior
      // list then shows the whole activated team.
      const { level } = activeDealer(call).agent
      return listMembers(
        others(call).filter(({ agent }) => call.params.name && agent.level === level),
        call,
      )
    },
  }),
  'POST /api/agent/stock/move': endpoint({
    params: { sender_shop_id: id(), receiver_shop_id: id(), goods: goodsRule, pay_password: text() },
    answer(call) {
      const { sender_shop_id, receiver_shop_id: receiverId, goods, pay_password } = call.params
      checkOwnShop(call, sender_shop_id)
      // The receiver_shop_id holds a member's user id, as listMembers hands it out under shopId,
      // while sender_shop_id is compared with the dealer's real shop. Looking the receiver up
      // among the juniors also rules out the user and members not activated.
      if (!juniors(call).some(({ info }) => info.user_id === receiverId))
        throw new Refusal(403, '只能移仓给自己的成员')
      checkPayPassword(call, pay_password)
      // The items are read before shiftStock starts, so a bad count is refused before any stock
      // moves.
      shiftStock(call, {
        senderId: call.userId,
        receiverId,
        poolId: poolOf(call)?.id,
        items: readItems(call, goods),
      })
    },
  }),
}
