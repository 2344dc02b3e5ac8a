/*
 * Checks when codes held in storage are bound to their order, freed, dropped or kept waiting. Each
 * test holds an entry, lets `settleHeldCodes` ask about the order, and compares the requests sent
 * with what storage still has under the key. The server's order states are played by the tables.
 */
import { expect, it } from 'vitest'
import type { CodeLogisticsRequest } from '@/common/api/code/shipping'
import { HttpFailure } from '@/platform/http'
import { freshServices } from '../../../tests/support/services'
import { freeCodes, holdCodes, settleHeldCodes } from './heldCodes'

const BIND = '/api/securityCode/dstribution/logistics'
const FREE = '/api/antifake/unbindlogistics'
const KEY = 'codes_to_bind'
const ORDER = '/api/order/detail'
const binding: CodeLogisticsRequest = {
  orderId: 7,
  isTransfer: 0,
  compatible: [{ specId: '1', codeId: [11] }],
}
const express = { logistics_type: 'express', number: 'SF1' } as const
const byHand = { logistics_type: 'offlineDelivery' } as const

it.each([
  ['no answer comes', new HttpFailure('timeout')],
  ['the login has lapsed', { code: -23 }],
])('binds what the phone has ended the app after, as long as %s', async (_, failure) => {
  // Two rounds fail and the third succeeds. Neither failure counts as a refusal, so the entry must
  // survive both.
  const replies: (HttpFailure | { code?: number })[] = [failure, failure, {}]
  const first = freshServices({ token: 't' })
  holdCodes(binding)
  const { services, sentTo, kept } = freshServices({
    token: 't',
    stored: Object.fromEntries(first.kept),
    answers: { [BIND]: () => replies.shift() ?? {} },
  })
  // The limit of five ends the loop if a reply is never used up; the check below then fails
  // instead of the test hanging.
  for (let show = 0; replies.length && show < 5; show++) {
    expect(kept.has(KEY)).toBe(true)
    services.token.set('t')
    await settleHeldCodes(services)
  }
  expect([sentTo(BIND).at(-1), replies, kept.has(KEY)]).toEqual([binding, [], false])
})

/**
 * Each outcome pairs what was sent with whether the entry is still stored.
 */
const bound = ['bound', false]
const waits = ['', true]
const dropped = ['', false]

it.each([
  ['to ship', express, { order_state: 2 }, waits],
  ['out of reach', express, undefined, waits],
  ['shipped in this parcel', express, { order_state: 3, logistics: { no: 'SF1' } }, bound],
  ['shipped in two', express, { order_state: 3, logistics: { no: 'SF2', list: [{ no: 'SF1' }] } }, bound],
  ["shipped in a colleague's", express, { order_state: 3, logistics: { no: 'SF2' } }, dropped],
  ['brought by the seller', byHand, { order_state: 3, logistics: { type: 'none' } }, bound],
  ['not brought', byHand, { order_state: 3, logistics: { no: 'SF2' } }, dropped],
  ["bound to a colleague's", byHand, { order_state: 3, is_binded: 1 }, dropped],
  ['cancelled', express, { order_state: 0 }, dropped],
])('codes whose waybill got no answer, with the order %s', async (_, waybill, order, outcome) => {
  const { services, sentTo, kept } = freshServices({
    token: 't',
    answers: { [ORDER]: order ? { data: order } : new HttpFailure('timeout'), [BIND]: {} },
  })
  holdCodes(binding, waybill)
  await settleHeldCodes(services)
  expect([sentTo(BIND).length ? 'bound' : '', kept.has(KEY)]).toEqual(outcome)
})

it.each([
  ['paid', { order_state: 4, pay_state: 3 }, bound],
  ['unpaid', { order_state: 1, pay_state: 1 }, waits],
  ['on credit', { order_state: 4, pay_state: 1 }, bound],
  ['cancelled', { order_state: 0, pay_state: 1 }, dropped],
])("the codes of a till's sale that is %s", async (_, order, outcome) => {
  const { services, sentTo, kept } = freshServices({
    token: 't',
    answers: { [ORDER]: { data: order }, '/api/order/pay/state': {}, [BIND]: {} },
  })
  // For a sale at the till, `isDue` asks the payments first. If they give no final word, the order
  // decides: state 4 is above 1 and binds though `pay_state` is 1, state 1 waits.
  holdCodes({ ...binding, logisticsType: 'pos' })
  await settleHeldCodes(services)
  expect([sentTo(BIND).length ? 'bound' : '', kept.has(KEY)]).toEqual(outcome)
})

// Code 1 is a refusal, so the entry is dropped at once. An empty failure tells nothing, so the
// entry stays and the order's state decides: 0 frees, 2 waits.
it.each([
  ['is cancelled', undefined, 0, 1],
  ['stays', { code: 1 }, 2, 0],
  ['was cancelled without an answer', {}, 0, 1],
  ['may not have been cancelled', {}, 2, 0],
])('an order that %s loses its codes only then', async (_, failure, order_state, freed) => {
  const { services, sentTo } = freshServices({
    token: 't',
    answers: { [ORDER]: { data: { order_state, is_binded: 1 } }, [FREE]: {} },
  })
  const cancelling = failure ? Promise.reject(failure) : Promise.resolve()
  // `freeCodes` passes the failure on to its caller, which isn't the point here.
  await freeCodes(services, 7, cancelling).catch(() => {})
  await settleHeldCodes(services)
  // After a plain cancellation `freeCodes` has already begun to send, so settling must not add a
  // second request.
  expect(sentTo(FREE)).toHaveLength(freed)
})
