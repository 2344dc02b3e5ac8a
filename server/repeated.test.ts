/*
 * Sends one call twice as the same user and compares the two answers. `twice` opens a place, makes
 * both calls in it and hands back the place with the answers: undefined for a call that went
 * through, the message for one that was refused. The calls in the table must be refused the second
 * time and leave the books in order. The last test is the counterpart: a repetition that is meant
 * must go through.
 */
import { expect, test } from 'vitest'
import type { CallName, ParamsOf } from '@/common/api'
import type { OrderBody } from '@/common/api/checkout'
import { expectBooksInOrder, openPlace, refusalOf } from './model/testing'
import { digest } from './passwords'
import { callAs } from './testing'

const password = digest('123456')
const byBalance = { payment: 'balance', payment_detail: 'balance', pay_password: password }
const order: OrderBody = { items: [{ goods_id: 10000, spec_id: 100_000, num: 1 }], logistics_type: 'express' }
const sale: OrderBody = { items: [{ goods_id: 50000, spec_id: 500_000, num: 1 }], logistics_type: 'none' }
const files = ['/media/file/1', '/media/file/2', '/media/file/3']
const store = {
  shopName: '滨江店',
  shopType: 'street',
  area: 80,
  rent: 9000,
  addressProvince: '浙江省',
  addressCity: '杭州市',
  addressCounty: '滨江区',
  addressName: '星光大道',
  addressLongitude: '120.2',
  addressLatitude: '30.2',
  addressDetail: '1号',
  aroundBusiness: ['food'],
  aroundBusinessScope: '',
  aroundBrand: '无',
  innerPicture: files,
  outerPicture: files,
  aroundPicture: files,
  video: files,
  tradeNo: '',
  payPicture: '',
  sbPicture: [],
}

/** The same call of a user, sent twice. */
function twice<C extends CallName>(userId: number, name: C, params: ParamsOf<C> & object) {
  // The thousands of the id tell the company: 5004 gives 5 and so "admin". An id that isn't
  // covered, such as 4001, gives undefined, and `openPlace` then acts as if called without an
  // argument.
  const company = { 1: 'mall', 2: 'dealer', 3: 'agent', 5: 'admin' }[Math.floor(userId / 1000)]
  const user = { ...openPlace(company), userId }
  // A refusal is turned into a value here, so that the second call is still made and both can be
  // compared.
  const send = () => refusalOf(() => callAs(user, name, params))
  return [user, [send(), send()]] as const
}

test.each([
  [
    'the lines of a cart',
    '已经下单',
    () => twice(1001, 'POST /api/order/create', { ...order, ...byBalance, addr_id: 301, source: 'cart' }),
  ],
  [
    "a customer's code",
    '付款码已使用',
    () =>
      twice(5004, 'POST /api/order/create', {
        ...sale,
        type: 'shop_pos',
        payment: 'zhongjin',
        payment_detail: 'zjReverseScanWxPay',
        reverse_scan_code: '134567890123456789',
      }),
  ],
  [
    "a deposit's voucher",
    '已入账',
    () =>
      twice(3004, 'POST /api/store/card/recharge/guide/recharge', {
        cardId: 3021,
        userId: 3006,
        amtRecharge: 5000,
        pic: '/media/file/1',
      }),
  ],
  [
    'an application for money',
    '已提交',
    () =>
      twice(2001, 'POST /api/apply/audit/submit', {
        type: 0,
        amount: 5000,
        accountType: 0,
        applyProfile: { payVoucher: '/media/file/1' },
      }),
  ],
  [
    'a claim',
    '已提交',
    () =>
      twice(2001, 'POST /api/policy/claim/voucher/submit', { exchangeItemId: 6011, voucherImages: files }),
  ],
  ['an application for a store', '已提交', () => twice(5001, 'POST /api/shopApply/add', store)],
])('the server knows again %s', (_, msg, send) => {
  // The table holds functions, so each case opens its place only when its own test runs.
  const [place, answers] = send()
  expect(answers).toEqual([undefined, expect.stringContaining(msg)])
  expectBooksInOrder(place)
})

test('what users may do twice is done twice', () => {
  // This differs from the first row of the table only by the missing `source: 'cart'`. Without it
  // nothing marks the second order as a repetition, for a user may well buy the same goods again.
  const [, answers] = twice(1001, 'POST /api/order/create', { ...order, ...byBalance, addr_id: 301 })
  expect(answers).toEqual([undefined, undefined])
})
