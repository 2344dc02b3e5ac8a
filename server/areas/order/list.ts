import {
  type Area,
  type Call,
  endpoint,
  flag,
  id,
  oneOf,
  optional,
  Paged,
  paged,
  paging,
  text,
} from '../../endpoint'
import { type Order, orders } from '../../model/orders'
import { stands } from './lines'
import { isTillSale } from './notes'
import { payStateOf, toOrderRecord } from './record'
import {
  hidesGoods,
  isBuyer,
  isDealersOrder,
  isInTeam,
  isOnlineSale,
  isParty,
  isSeller,
  type Viewer,
} from './roles'
import { STAGES } from './stages'

type Scope = (viewer: Viewer, order: Order) => boolean

interface Query {
  page?: number
  num?: number
  order_type?: keyof typeof STAGES
  orderType?: keyof typeof STAGES
  query_str?: string
  queryStr?: string
  policyId?: number
  type?: 'shop_pos'
}

const keyOf = <Key extends string>(table: Record<Key, unknown>) =>
  optional(oneOf(...(Object.keys(table) as Key[])))

const GROUP_STATES = { all: undefined, joining: 0, success: 1, failue: -1 }
const TILL_STATES = { all: [1, 2, 3, 4], to_gathering: [1, 2], already_gathering: [3], refunded: [4] }
const RESALE_STATES = {
  to_resale: ({ state, notes }: Order) => state === 'waiting' && !notes.resale?.isOffered,
  resaling: ({ state, notes }: Order) => state === 'waiting' && !!notes.resale?.isOffered,
  success: ({ state }: Order) => state === 'completed',
}

const type = optional(oneOf('shop_pos'))
const plain = { ...paging, order_type: keyOf(STAGES), query_str: optional(text()) }
const camel = { ...paging, queryStr: optional(text()) }
const inPools = { ...camel, orderType: keyOf(STAGES), policyId: optional(id()) }

/** Of an order in a group or a crowd: 0 under way, 1 succeeded, -1 failed. */
function marketStateOf({ state, times, notes }: Order) {
  if (state === 'failed') return -1
  if (times.toShip || notes.resale) return 1
  return state === 'waiting' ? 0 : undefined
}

const hasMarketState = (order: Order, wanted?: number) =>
  wanted === undefined || marketStateOf(order) === wanted

function mentions(viewer: Viewer, order: Order, words: string) {
  const { no, delivery, lines } = order
  const phone = isParty(viewer, order) ? (delivery.address?.phone ?? delivery.phone) : undefined
  const names = hidesGoods(viewer, order) ? [] : lines.map(({ goodsName }) => goodsName)
  return [no, phone, ...names].some((field) => field?.includes(words))
}

/** A page of the orders in a scope, the newest first. */
function list(call: Call<Query>, isInScope: Scope) {
  const { order_type, orderType, query_str, queryStr, policyId, type } = call.params
  const isAtStage = STAGES[order_type ?? orderType ?? 'all']
  const found = orders(call)
    .filter(
      (order) =>
        isAtStage(order, call) && (!policyId || order.poolId === policyId) && (!type || isTillSale(order)),
    )
    .filter((order) => isInScope(call, order) && mentions(call, order, query_str ?? queryStr ?? ''))
    .sort((a, b) => b.placedTime - a.placedTime || b.id - a.id)
  const { data, total } = paged(found, call.params)
  return new Paged(
    data.map((order) => toOrderRecord(call, order)),
    total,
  )
}

const isFromMember: Scope = (viewer, order) => isSeller(viewer, order) && isDealersOrder(order)
const isPassedOn: Scope = (viewer, order) => isBuyer(viewer, order) && order.kind === 'transfer'

export const endpoints: Area = {
  'GET /api/order/list': endpoint({
    params: {
      ...plain,
      type,
      market_type: optional(oneOf('group', 'crowd')),
      market_state: optional(oneOf(-1, 0, 1)),
    },
    answer(call) {
      const { market_type, market_state } = call.params
      const isInMarket = (order: Order) =>
        !market_type || (order.kind === market_type && hasMarketState(order, market_state))
      return list(call, (viewer, order) => isBuyer(viewer, order) && isInMarket(order))
    },
  }),
  'GET /api/over/order/group/list': endpoint({
    params: { ...camel, groupState: keyOf(GROUP_STATES) },
    answer(call) {
      const wanted = GROUP_STATES[call.params.groupState ?? 'all']
      return list(
        call,
        (viewer, order) =>
          isBuyer(viewer, order) && order.kind === 'over_group' && hasMarketState(order, wanted),
      )
    },
  }),
  'GET /api/order/resale/list': endpoint({
    params: { ...camel, resaleState: keyOf(RESALE_STATES) },
    answer(call) {
      const { resaleState } = call.params
      const isWanted = resaleState ? RESALE_STATES[resaleState] : () => true
      return list(call, (viewer, order) => isBuyer(viewer, order) && !!order.notes.resale && isWanted(order))
    },
  }),
  'GET /api/vip/team/orders': endpoint({
    params: plain,
    answer: (call) => list(call, (viewer, { buyerId }) => isInTeam(viewer, buyerId)),
  }),
  'GET /api/agent/order/list': endpoint({
    params: {
      ...plain,
      type,
      pay_state: keyOf(TILL_STATES),
      query_team: optional(flag()),
      app_type: optional(oneOf('agent')),
    },
    answer(call) {
      const { type, pay_state = 'all', query_team } = call.params
      // Nobody collects the money of a sale that has ended without any.
      const isWanted = (order: Order) => pay_state !== 'to_gathering' || stands(order)
      const isAtTill: Scope = (viewer, order) =>
        isSeller(viewer, order) &&
        isWanted(order) &&
        TILL_STATES[pay_state].includes(payStateOf(viewer, order))
      const isSold = type ? isAtTill : isOnlineSale
      return list(
        call,
        (viewer, order) => isSold(viewer, order) && (!query_team || isInTeam(viewer, order.buyerId)),
      )
    },
  }),
  'GET /api/order/deliver/list': endpoint({
    params: plain,
    answer: (call) =>
      list(call, (viewer, order) => isSeller(viewer, order) && order.delivery.way === 'store'),
  }),
  'GET /api/reserve/list': endpoint({ params: plain, answer: (call) => list(call, isFromMember) }),
  'GET /api/order/transfer/list': endpoint({ params: plain, answer: (call) => list(call, isPassedOn) }),

  'GET /api/policy/order/list': endpoint({
    params: { ...inPools, type },
    answer: (call) => list(call, isBuyer),
  }),
  'GET /api/policy/order/reserve/list': endpoint({
    params: inPools,
    answer: (call) => list(call, isFromMember),
  }),
  'GET /api/policy/order/transfer/list': endpoint({
    params: inPools,
    answer: (call) => list(call, isPassedOn),
  }),
}
