/*
 * Logs visits to shops and serves them to sellers as a radar, either one by one or gathered by
 * chat group. Visits enter through keep, from recordVisit while the program runs and from the
 * listener that seeds a new world, and keep puts each at the front with a higher id than the last.
 * Reading starts at visitsTo, which narrows the log to one seller. From there rows are paged by
 * behind, and toAction gives them names and day labels. Paging relies on ids falling from front to
 * back, so the order of insertion matters.
 */
import type { RadarAction } from '@/common/api/customer/radar'
import { type Area, endpoint, id, optional, Paged, paging, Refusal } from '../../endpoint'
import { DAY, dayText, HOUR, now, timeText } from '../../model/clock'
import { customerByUser, customersOf, findCustomer, nameOf, seededSellers } from '../../model/customers'
import { allGoods } from '../../model/goods'
import { shops } from '../../model/shops'
import { worldOpened } from '../../model/signal'
import { findPerson, people } from '../../people'
import { memory, type Place } from '../../world'
import type { Viewer } from '../order/roles'
import { external } from './external'

interface Visit {
  id: number
  sellerId: number
  customerId?: number
  userId?: number
  /** The chat group whose link was followed. */
  groupId?: number
  deed: string
  time: number
}

/** The newest first. */
const visits = memory((): Visit[] => [])

/**
 * The id is one more than the current length, so ids stay unique as long as visits are never
 * removed. It is worked out before unshift runs, which gives the first visit id 1.
 */
const keep = (place: Place, visit: Omit<Visit, 'id'>) =>
  visits(place).unshift({ ...visit, id: visits(place).length + 1 })

/**
 * Known goods win over the type. An id that matches no goods falls through to the type, as if none
 * had been given.
 */
function deedOf(place: Place, type: string, goodsId?: number) {
  const goods = allGoods(place).find(({ id }) => id === goodsId)
  if (goods) return `查看了商品「${goods.name}」`
  if (type === 'auth') return '绑定了手机号'
  return type.startsWith('live') ? '观看了你分享的直播' : '访问了你的店铺'
}

/** Shows on the radar of the shop's owner and of whoever shared the link. */
export function recordVisit(
  visitor: Viewer,
  told: { type: string; shop_id: number; goods_id?: number; invite_code?: string },
) {
  const { userId } = visitor
  const owner = shops(visitor).find(({ shop_id }) => shop_id === told.shop_id)
  // The code is tested for being present first. Otherwise a visit without one would match the
  // first person who has no invite code either.
  const sharer = people(visitor).find(({ info }) => told.invite_code && info.invite_code === told.invite_code)
  const deed = deedOf(visitor, told.type, told.goods_id)
  // The set records one visit, not two, when the owner also shared the link. A missing owner or
  // sharer becomes NaN here, which the check below drops together with sellers visiting by their
  // own link.
  for (const sellerId of new Set([Number(owner?.user_id), Number(sharer?.info.user_id)])) {
    if (!sellerId || sellerId === userId) continue
    // Looked up as the seller, since the same visitor can be a different customer to each of them.
    // The userId is kept as well, so that toAction can still name a visitor who is no customer.
    const customerId = customerByUser({ ...visitor, userId: sellerId }, userId)?.id
    keep(visitor, { sellerId, customerId, userId, deed, time: now(visitor) })
  }
}

worldOpened.listen((place: Place) => {
  for (const sellerId of seededSellers(place)) {
    const known = customersOf({ ...place, userId: sellerId })
    // Counts down so that the oldest visit is kept first and the newest ends up in front: 35 lies
    // 175.3 hours back, 0 only 18 minutes.
    for (let at = 35; at >= 0; at--) {
      // Every seventh visit has no customer, and those divisible by three otherwise go to the
      // first one, who thus has several visits to list.
      const customerId = at % 7 === 2 ? undefined : known[at % 3 ? at % 11 : 0]?.id
      const deed = deedOf(place, 'shop', at % 4 === 1 ? undefined : allGoods(place)[at % 6]?.id)
      // Even visits belong to one of three groups, with the higher id for the more recent: seller
      // 7 gets 73 for visits 0 to 10, 72 for 12 to 22 and 71 for 24 to 34.
      const groupId = at % 2 ? undefined : sellerId * 10 + 3 - Math.floor(at / 12)
      keep(place, { sellerId, customerId, groupId, deed, time: now(place) - (at * 5 + 0.3) * HOUR })
    }
  }
})

const visitsTo = (seller: Viewer) => visits(seller).filter(({ sellerId }) => sellerId === seller.userId)

function toAction(seller: Viewer, { id, customerId, userId, deed, time }: Visit): RadarAction {
  const customer = customerId ? findCustomer(seller, customerId) : undefined
  const user = findPerson(seller, userId)?.info
  // Keyed by the day's text, so a time is matched by calendar day and not by hours passed. Older
  // days find no label and show their date.
  const recent = { [dayText(now(seller))]: '今天', [dayText(now(seller) - DAY)]: '昨天' }
  return {
    act_id: id,
    customer_id: customerId,
    desc: deed,
    t_visit: timeText(time),
    alias: customer ? nameOf(customer) : (user?.nickname ?? '访客'),
    avatar: (customer ?? user)?.avatar,
    time: recent[dayText(time)] ?? dayText(time),
  }
}

function groupsOf(seller: Viewer) {
  // Returning an empty list for a missing groupId makes flatMap leave that visit out. The set
  // keeps the order of first sight, so the group with the newest visit leads.
  const groupIds = new Set(visitsTo(seller).flatMap(({ groupId }) => groupId ?? []))
  return [...groupIds].map((id) => {
    const all = visitsTo(seller).filter(({ groupId }) => groupId === id)
    // Keeps the newest visit of each customer. Visits without a customer share the undefined id
    // and so count as one, in num too.
    const list = all
      .filter((visit, at) => all.findIndex(({ customerId }) => customerId === visit.customerId) === at)
      .map((visit) => toAction(seller, visit))
    // The last visit is the oldest, and the share is put an hour before it.
    const t_share = timeText((all.at(-1)?.time ?? 0) - HOUR).slice(0, 16)
    const avatar = list.slice(0, 5).map((one) => one.avatar ?? '')
    return { row: { g_id: id, group_id: id, t_share, avatar, num: list.length }, list }
  })
}

const byCursor = { ...paging, last_id: optional(id()) }

/** The rows behind the cursor, so that a new visit shifts no page. */
function behind<Row>(rows: Row[], idOf: (row: Row) => number, asked: { last_id?: number; num?: number }) {
  // Without a cursor, infinity lets the first page start at the newest row. The total counts all
  // rows, not just those behind the cursor.
  const { last_id = Number.POSITIVE_INFINITY, num = 10 } = asked
  return new Paged(rows.filter((row) => idOf(row) < last_id).slice(0, num), rows.length)
}

const plain: Area = {
  'GET /api/radar/action/list': endpoint({
    params: { ...byCursor, customer_id: optional(id()) },
    answer(call) {
      const only = call.params.customer_id && findCustomer(call, call.params.customer_id).id
      const found = visitsTo(call).filter(({ customerId }) => !only || customerId === only)
      // Pages before converting, so that customers and people are looked up for one page only.
      const { data, total } = behind(found, ({ id }) => id, call.params)
      return new Paged(
        data.map((visit) => toAction(call, visit)),
        total,
      )
    },
  }),
  'GET /api/radar/group/action/list': endpoint({
    params: byCursor,
    answer(call) {
      const rows = groupsOf(call).map(({ row }) => row)
      return behind(rows, ({ g_id }) => g_id, call.params)
    },
  }),
  'GET /api/radar/group/action/detail': endpoint({
    params: { group_id: optional(id()) },
    answer(call) {
      const group = groupsOf(call).find(({ row }) => row.group_id === call.params.group_id)
      if (!group) throw new Refusal(404, '该群暂无访问记录')
      return { ...group.row, list: group.list }
    },
  }),
}

export const endpoints: Area = {
  ...plain,
  'GET /api/radar/action/list_external': external(plain['GET /api/radar/action/list']),
}
