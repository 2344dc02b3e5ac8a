/*
 * Serves a customer's page: the profile with its editable fields, purchase figures, orders, and
 * the seller's follow-up notes. Calls resolve the customer first, by its own number or by its
 * user's, and a refusal there ends them before anything is written. Only the notes are kept here,
 * per world; field values go through `fill` and `withValues`, purchases come from `purchases`.
 * Each call is offered a second time for the enterprise chat through `external`.
 */
import type { SavedField } from '@/common/api/customer'
import {
  type Area,
  type Call,
  endpoint,
  id,
  json,
  listOf,
  optional,
  Paged,
  paged,
  paging,
  Refusal,
  text,
} from '../../endpoint'
import { DAY, dayText, now, timeText } from '../../model/clock'
import { customerByUser, customers, findCustomer } from '../../model/customers'
import { superiorOf } from '../../model/dealers'
import { worldOpened } from '../../model/signal'
import { findPerson } from '../../people'
import { memory, type Place } from '../../world'
import { toOrderRecord } from '../order/record'
import { external } from './external'
import { BASE_FIELDS, FIELDS, fill, OTHER_FIELDS, withValues } from './fields'
import { ordersOf, purchasesOf } from './purchases'

/** The newest first. */
const followUps = memory((): { customerId: number; content: string; time: number }[] => [])

const FOLLOW_UPS = ['电话回访，对上次买的商品很满意，想看看新品。', '到店体验，已加微信，约好下周再联系。']

// Each customer with an account starts with two notes, 2 and 2 + 9 = 11 days old. They are pushed
// newest first, so a customer's notes need no sorting later.
worldOpened.listen((place: Place) => {
  for (const { id: customerId } of customers(place).filter(({ userId }) => userId))
    for (const [at, content] of FOLLOW_UPS.entries())
      followUps(place).push({ customerId, content, time: now(place) - (2 + at * 9) * DAY })
})

const followed = { customer_user_id: optional(id()), external_user_id: optional(id()) }

/**
 * The external number wins when both are sent, and is looked up as the customer's own number. The
 * refusal below is for a user's number that is missing or leads to no customer.
 */
function findFollowed(call: Call<{ customer_user_id?: number; external_user_id?: number }>) {
  const { customer_user_id, external_user_id } = call.params
  const found = external_user_id
    ? findCustomer(call, external_user_id)
    : customerByUser(call, customer_user_id)
  if (!found) throw new Refusal(404, '该客户还未注册，暂不能记录')
  return found
}

const plain: Area = {
  'GET /api/customer/detail': endpoint({
    params: { customer_id: id() },
    answer(call) {
      const customer = findCustomer(call, call.params.customer_id)
      const { id, userId, belongType, alias, nickname, avatar, source } = customer
      // A customer without an account has no person; the empty object then leaves the invitor and
      // level undefined and `my_agent` false.
      const { info, agent } = findPerson(call, userId) ?? {}
      return {
        id,
        customer_id: id,
        customer_user_id: userId,
        belong_type: belongType,
        alias,
        nickname,
        avatar,
        source,
        invitor_nickname: info?.invitor_nickname,
        invitor_avatar: info?.invitor_avatar,
        vip_level_name: info?.level_name,
        my_agent: !!agent && superiorOf(call, userId ?? 0) === call.userId,
        agent_level_name: agent?.level_name,
        base_field_list: withValues(BASE_FIELDS, customer),
        other_field_list: withValues(OTHER_FIELDS, customer),
      }
    },
  }),
  'POST /api/customer/update': endpoint({
    params: { customerId: id(), param: listOf(json<SavedField>()) },
    ignored: ['external_user_id'],
    // Fields arrive by title and are turned into keys. An unknown title refuses the whole call,
    // while a field that isn't editable, such as '昵称', is skipped silently. Of a title sent twice
    // the last value counts. Nothing is written until `fill` has checked the collected values.
    answer(call) {
      const values = new Map<string, string>()
      for (const { title, value } of call.params.param) {
        const field = FIELDS.find((known) => known.title === title)
        if (!field) throw new Refusal(400, `没有字段“${title}”`)
        // A missing value becomes the empty text, which clears an optional field and is refused
        // for a required one.
        if (field.editable) values.set(field.keyFlag, String(value ?? ''))
      }
      fill(findCustomer(call, call.params.customerId), values)
    },
  }),
  'GET /api/customer/rfm': endpoint({
    params: { customer_id: id() },
    answer(call) {
      // `amount` is in cents, unlike the list's filter, which asks in yuan. Without a purchase the
      // day is empty rather than that of time zero.
      const { lastTime, count, amount } = purchasesOf(call, findCustomer(call, call.params.customer_id))
      return { recentPayTime: lastTime ? dayText(lastTime) : '', frequency: count, monetary: amount }
    },
  }),
  'GET /api/customer/order/list': endpoint({
    params: { ...paging, customer_id: id() },
    answer(call) {
      // The page is cut before the orders are converted, so only the rows shown cost a conversion;
      // the total is carried over to the new page by hand.
      const { data, total } = paged(ordersOf(call, findCustomer(call, call.params.customer_id)), call.params)
      return new Paged(
        data.map((order) => toOrderRecord(call, order)),
        total,
      )
    },
  }),
  'GET /api/customer/interaction/list': endpoint({
    params: { ...paging, ...followed },
    answer(call) {
      const { id } = findFollowed(call)
      // The order is that of the store, so whatever writes there must keep the newest in front.
      const rows = followUps(call)
        .filter(({ customerId }) => customerId === id)
        .map(({ content, time }) => ({ content, created_at: timeText(time) }))
      return paged(rows, call.params)
    },
  }),
  'POST /api/customer/interaction/create': endpoint({
    params: { ...followed, content: text(/^.{1,100}$/s) },
    answer(call) {
      // Put in front to keep that order. The customer is looked up while the note is being built,
      // so a refusal leaves the store as it was. The 100 characters may include line breaks.
      followUps(call).unshift({
        customerId: findFollowed(call).id,
        content: call.params.content,
        time: now(call),
      })
    },
  }),
}

/**
 * Wrapping the same endpoints keeps both variants alike: a change to a plain one reaches the
 * chat's too.
 */
export const endpoints: Area = {
  ...plain,
  'GET /api/customer/detail_external': external(plain['GET /api/customer/detail']),
  'POST /api/customer/update_external': external(plain['POST /api/customer/update']),
  'GET /api/customer/rfm_external': external(plain['GET /api/customer/rfm']),
  'GET /api/customer/order/list_external': external(plain['GET /api/customer/order/list']),
  'GET /api/customer/interaction/list_external': external(plain['GET /api/customer/interaction/list']),
  'POST /api/customer/interaction/create_external': external(plain['POST /api/customer/interaction/create']),
}
