/*
 * Finds a seller's customers by many filters, lists the member levels to choose from, and lets
 * staff add a customer by hand. The list takes the caller's customers, keeps those that pass
 * `matches`, turns them into rows and pages them. Adding runs in a strict order: collect the
 * values, look for a duplicate, check them on a draft, then find or register the account, and
 * store the customer last.
 */
import type { CustomerRow, ExtendFieldValue, FilterRange } from '@/common/api/customer'
import {
  type Area,
  endpoint,
  json,
  listOf,
  oneOf,
  optional,
  paged,
  paging,
  Refusal,
  text,
  type Values,
} from '../../endpoint'
import { dayText, now } from '../../model/clock'
import { type Customer, customers, customersOf, seededSellers } from '../../model/customers'
import { nextId } from '../../model/ids'
import { findPerson, me, people } from '../../people'
import type { Place } from '../../world'
import { findByPhone, register } from '../account/login'
import type { Viewer } from '../order/roles'
import { FIELDS, fill } from './fields'
import { labelsOn } from './labels'
import { purchasesOf } from './purchases'

const ids = optional(text(/^\d+(,\d+)*$/))
/**
 * The fixed width lets days be compared as text.
 */
const day = optional(text(/^\d{4}-\d\d-\d\d$/))
const least = optional(text(/^\d+(\.\d+)?$/))

const filter = {
  name: optional(text()),
  consume_frequency: least,
  consume_volume: least,
  level_id_list: ids,
  label_id_list: ids,
  enterprise_label_list: ids,
  latest_consume_start_time: day,
  latest_consume_end_time: day,
  join_start_time: day,
  join_end_time: day,
  bind_start_time: day,
  bind_end_time: day,
  upgrade_start_time: day,
  upgrade_end_time: day,
}

/**
 * A customer must pass all filters, and one that wasn't sent lets everybody through: an empty name
 * is part of any name, and the least count and sum fall back to 0.
 */
function matches(place: Place, customer: Customer, asked: Values<typeof filter>) {
  const { alias, nickname, phone, userId } = customer
  const { lastTime, count, amount } = purchasesOf(place, customer)
  const labelIds = labelsOn(place, customer).map(({ id }) => id)
  // One hit is enough: asked for '3,7', a customer holding only 7 passes. Held numbers are turned
  // into text, since the wanted ones are pieces of text and would never equal a number.
  const hasAny = (wanted: string | undefined, held: unknown[]) =>
    !wanted || held.some((id) => wanted.split(',').includes(String(id)))
  function isWithin(range: FilterRange, time?: number) {
    const [start, end] = [asked[`${range}_start_time`], asked[`${range}_end_time`]]
    // A customer without this time, say one who never bought, passes only while neither end is
    // asked for.
    if (!time) return !start && !end
    // Both ends are inclusive: the time is cut to its day, so a purchase late on the end day still
    // counts.
    return (!start || dayText(time) >= start) && (!end || dayText(time) <= end)
  }
  return [
    [alias, nickname, phone].some((known) => known.includes(asked.name ?? '')),
    hasAny(asked.level_id_list, [findPerson(place, userId)?.info.vip_level]),
    hasAny(asked.label_id_list, labelIds),
    hasAny(asked.enterprise_label_list, labelIds),
    count >= Number(asked.consume_frequency ?? 0),
    amount / 100 >= Number(asked.consume_volume ?? 0),
    isWithin('latest_consume', lastTime),
    isWithin('join', customer.joinTime),
    isWithin('bind', customer.bindTime),
    isWithin('upgrade', customer.upgradeTime),
  ].every(Boolean)
}

function toRow(place: Place, customer: Customer): CustomerRow {
  const { id, alias, nickname, avatar } = customer
  return {
    customer_id: id,
    alias,
    nickname,
    avatar,
    labels: labelsOn(place, customer).map(({ name, sellerId, isFixed }) => ({
      name,
      is_agent: sellerId ? 1 : 0,
      editable: isFixed ? 0 : 1,
    })),
  }
}

const isStaff = (user: Viewer) => seededSellers(user).includes(user.userId)

export const endpoints: Area = {
  'GET /api/customer/list': endpoint({
    params: { ...paging, ...filter },
    answer(call) {
      const found = customersOf(call).filter((customer) => matches(call, customer, call.params))
      return paged(
        found.map((customer) => toRow(call, customer)),
        call.params,
      )
    },
  }),
  'GET /api/customer/level/list': endpoint({
    answer(call) {
      // The map leaves one entry per level, with the name of the last person seen on it. Levels
      // without a name are dropped below.
      const names = new Map(people(call).map(({ info }) => [Number(info.vip_level), info.level_name]))
      return [...names]
        .flatMap(([level_id, level_name]) => (level_name ? [{ level_id, level_name }] : []))
        .sort((a, b) => a.level_id - b.level_id)
    },
  }),
  'GET /api/shop/user/permissions': endpoint({
    // Only the sellers that the world starts with get these permissions; creating a customer
    // checks the same condition again.
    answer: (call) =>
      ['addShopUser', 'depositStoreCard'].map((code) => ({ list: [{ code, state: isStaff(call) }] })),
  }),
  'POST /api/shop/user/create': endpoint({
    params: { pageName: oneOf('create_customer'), extFields: listOf(json<ExtendFieldValue>()) },
    answer(call) {
      if (!isStaff(call)) throw new Refusal(403, '没有新增客户的权限')
      // Both start empty so that `fill` meets them and refuses if they weren't sent; an absent key
      // would pass as unchanged.
      const values = new Map([
        ['nickname', ''],
        ['phone', ''],
      ])
      for (const { fieldName, fieldValue } of call.params.extFields)
        if (FIELDS.some(({ keyFlag }) => keyFlag === fieldName))
          values.set(fieldName, String(fieldValue ?? ''))
      const phone = values.get('phone')
      // Looks only among the seller's own customers, so two sellers may each have a customer with
      // the same phone.
      if (customersOf(call).some((known) => known.phone === phone))
        throw new Refusal(400, '该手机号的客户已存在')
      const customer: Customer = {
        id: nextId(call),
        sellerId: call.userId,
        belongType: 1,
        alias: '',
        nickname: '',
        phone: '',
        avatar: '',
        source: '手动添加',
        joinTime: now(call),
        bindTime: now(call),
        details: {},
      }
      // Works on a draft that isn't stored yet. It has to precede `register`, or a malformed phone
      // would leave an account behind without a customer.
      fill(customer, values)
      const known = findByPhone(call, customer.phone)
      const { info } = known ?? register(call, customer.phone, me(call).info.invite_code)
      // Someone who already has an account keeps the nickname there; the one typed by the seller
      // then stands only on the customer. A new account is registered with the seller's invite
      // code and takes the typed one.
      if (!known) info.nickname = customer.nickname
      customers(call).unshift({ ...customer, userId: info.user_id, avatar: info.avatar ?? '' })
    },
  }),
}
