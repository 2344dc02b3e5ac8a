/*
 * Lists the after-sales pages, from choosing a kind of request through its form to its detail,
 * negotiation and refund, with a few opened on missing or malformed parameters.
 */
import type { Addresses } from '.'

const form = (query: string) => `/pages_sub/order/order_apply?${query}`

/**
 * Plain objects inherit the key `constructor`, so a bare lookup by that type would find a value
 * nobody defined.
 */
export const addresses: Addresses = [
  '/pages_sub/order/choose_apply?id=100003&launchType=common&ot=common',
  '/pages_sub/order/choose_apply?types=%',
  form('id=100003&type=refund&launchType=common'),
  form('id=100004&type=exchange&launchType=common'),
  form('sid=100094&type=returned&launchType=again'),
  form('id=x&type=constructor'),
  ...[100086, 100090, 100091, 100093, 100097].map((id) => `/pages_sub/order/order_after?id=${id}`),
  { address: '/pages_sub/order/order_after?id=200092', company: 'dealer' },
  '/pages_sub/order/negotiation?id=100095',
  '/pages_sub/order/refund?id=100006',
  '/pages_sub/order/refund',
  '/pages/me/apply_list',
  '/pages_third/me/transfer_order_after?id=100090',
]
