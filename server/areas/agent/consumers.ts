/*
 * Lets an agent turn consumers into members within a quota, and ranks shops by sales. A membership
 * comes about in three ways: by approving a waiting registration, by opening it directly after a
 * check of the phone, or by a paid order that names the consumer. The check leaves an entry in
 * openers, which the last two ways compare with the acting agent before openMembership uses it up.
 * Registrations are kept in one list per world and filtered by agent, and the quota is counted
 * from them.
 */
import {
  type Area,
  type Call,
  endpoint,
  id,
  oneOf,
  optional,
  paged,
  paging,
  Refusal,
  text,
} from '../../endpoint'
import { sum } from '../../model/amounts'
import { DAY, dayText, now } from '../../model/clock'
import { activeDealer } from '../../model/dealers'
import { allGoods } from '../../model/goods'
import { nextId } from '../../model/ids'
import { grantMembership } from '../../model/members'
import { orderPaid, orders } from '../../model/orders'
import { shops } from '../../model/shops'
import { worldOpened } from '../../model/signal'
import { me } from '../../people'
import { memory, type Place } from '../../world'
import { findByPhone, register } from '../account/login'
import { toGoodsRow } from '../goods/records'

/** So many consumers each agent may register. */
const QUOTA = 50

/**
 * State 0 waits for the agent, 1 is approved and uses up quota, -1 is refused.
 */
interface Registration {
  orderId: number
  userId: number
  agentId: number
  time: number
  state: -1 | 0 | 1
}

const registrations = memory((): Registration[] => [])
/** By user id, the agent who is about to open a membership for them. */
const openers = memory(() => new Map<number, number>())

const ownOf = (call: Call<unknown>) => {
  const agentId = activeDealer(call).info.user_id
  return registrations(call).filter((one) => one.agentId === agentId)
}
/**
 * Only approved registrations count, so waiting ones reserve nothing. Agent 2001 starts in a
 * seeded world with one waiting and one approved, which leaves 50 - 1 = 49.
 */
const quotaLeft = (call: Call<unknown>) => QUOTA - ownOf(call).filter(({ state }) => state === 1).length

function checkQuota(call: Call<unknown>) {
  if (quotaLeft(call) <= 0) throw new Refusal(409, '可用于注册消费者的库存不足')
}

/**
 * Searches the caller's own registrations only, so those of another agent are answered with the
 * same 404 as unknown ones. Order and user must both match.
 */
function findRegistration(call: Call<{ orderId: number; userId: number }>) {
  const found = ownOf(call).find(
    ({ orderId, userId }) => orderId === call.params.orderId && userId === call.params.userId,
  )
  if (!found) throw new Refusal(404, '申请不存在')
  return found
}

function toRecord(place: Place, { orderId, userId, time, state }: Registration) {
  const { avatar, nickname, phone } = me({ ...place, userId }).info
  return { orderId, userId, avatar, nickname, phone, tRegistered: dayText(time), state }
}

/**
 * Removes the opener's entry, so one check opens one membership. The registration is born approved
 * and goes to the front of the list, which counts it against the quota at once.
 */
function openMembership(place: Place, userId: number, agentId: number) {
  openers(place).delete(userId)
  grantMembership(place, me({ ...place, userId }))
  registrations(place).unshift({ orderId: nextId(place), userId, agentId, time: now(place), state: 1 })
}

// An order opens a membership only if its buyer is the agent who last checked the consumer named
// in its notes. A second paid order for the same consumer finds no entry and changes nothing.
orderPaid.listen((place, { buyerId, notes: { belongUserId } }) => {
  if (belongUserId && openers(place).get(belongUserId) === buyerId)
    openMembership(place, belongUserId, buyerId)
})

worldOpened.listen((place) => {
  if (place.tenant.config.app?.purpose !== 'dealer') return
  // The index sets time and state: 2005 (at 0) applied just now and waits, 2007 (at 1) applied
  // nine days ago and is approved.
  for (const [at, userId] of [2005, 2007].entries())
    registrations(place).push({
      orderId: userId * 100,
      userId,
      agentId: 2001,
      time: now(place) - at * 9 * DAY,
      state: at ? 1 : 0,
    })
})

const named = { orderId: id(), userId: id() }

export const endpoints: Area = {
  'GET /api/invite/consumer/apply_list': endpoint({
    answer: (call) => ({ num: quotaLeft(call), list: ownOf(call).map((one) => toRecord(call, one)) }),
  }),
  'GET /api/invite/consumer/apply_detail': endpoint({
    params: named,
    answer: (call) => toRecord(call, findRegistration(call)),
  }),
  'POST /api/invite/consumer/apply_review': endpoint({
    params: { ...named, state: oneOf(0, 1) },
    answer(call) {
      const registration = findRegistration(call)
      // Both outcomes, 1 and -1, are truthy, so a registration can be decided just once.
      if (registration.state) throw new Refusal(409, '该申请已处理')
      // The quota check and the grant come before the state is written, so a refusal leaves the
      // registration waiting.
      if (call.params.state) {
        checkQuota(call)
        grantMembership(call, me({ ...call, userId: registration.userId }))
      }
      // The request says 0 for a refusal, but a stored 0 means waiting, so it becomes -1.
      registration.state = call.params.state ? 1 : -1
    },
  }),
  'GET /api/help/open_vip/goods_list': endpoint({
    login: 'optional',
    answer: (call) =>
      allGoods(call)
        .slice(0, 4)
        .map((goods) => toGoodsRow(call, goods)),
  }),
  'GET /api/help/open_vip/check': endpoint({
    params: { phone: text(/^1\d{10}$/), name: text(), birthday: optional(text()), gender: oneOf(1, 2) },
    answer(call) {
      const { phone, name, birthday, gender } = call.params
      // Comes before the lookup, so no account is registered for an agent without quota.
      checkQuota(call)
      const known = findByPhone(call, phone)
      if (known?.info.vip_level) throw new Refusal(409, '该手机号已是会员')
      const { info } = known ?? register(call, phone, me(call).info.invite_code)
      // Only a new account takes the name, birthday and gender sent; a known one keeps its own.
      if (!known) Object.assign(info, { nickname: name, birthday, gender })
      // Overwrites an earlier agent's entry, so the last one to check a consumer is the one who
      // may open the membership.
      openers(call).set(info.user_id, call.userId)
      return { user_id: info.user_id }
    },
  }),
  'POST /api/help/directly/open_vip': endpoint({
    params: { user_id: id() },
    answer(call) {
      checkQuota(call)
      if (openers(call).get(call.params.user_id) !== call.userId) throw new Refusal(409, '请先核对会员资料')
      openMembership(call, call.params.user_id, call.userId)
    },
  }),
  'GET /api/rank_list/shop_sales/all': endpoint({
    login: 'optional',
    params: paging,
    answer(call) {
      const sold = orders(call).filter(({ state }) => ['toShip', 'shipped', 'completed'].includes(state))
      const rows = shops(call)
        .filter(({ is_delete }) => !is_delete)
        .map(({ shop_id, name, cover }) => ({
          shop_id,
          name,
          cover,
          amt_sales: sum(sold, ({ shopId, total, refunded }) => (shopId === shop_id ? total - refunded : 0)),
        }))
      return paged(
        rows.toSorted((a, b) => b.amt_sales - a.amt_sales),
        call.params,
      )
    },
  }),
}
