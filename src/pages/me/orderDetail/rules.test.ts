/*
 * Pins down which role, buttons, links, sums and texts an order leads to. Small builders make a
 * minimal record, line or view, and each case adds the fields that matter to it, so a row of a
 * table reads as input and expected result. Buttons are compared as one string of their texts,
 * which checks presence, absence and order at once. Shared fixtures are spread into new objects,
 * so one case doesn't affect the next.
 */
import { expect, test } from 'vitest'
import { timeLeftText, unitText } from '@/areas/order/texts'
import type { OrderLine, OrderRecord } from '@/common/api/order'
import { getOrderStateDesc } from '@/common/filters/order'
import { type BarView, barButtons } from './buttons'
import { channelText, noLogisticsText, shippingText, specText, sumsOf } from './texts'
import { roleOf } from './view'

type Fields = Partial<OrderRecord>

/**
 * The given fields come last and win, so a case can replace even `order_type`.
 */
const record = (fields: Fields): OrderRecord => ({ order_id: 7, order_type: 'common', ...fields })
const line = (fields: Partial<OrderLine>): OrderLine => ({ id: 1, goods_id: 2, spec_id: 3, ...fields })
/**
 * `fields` go into the order, `more` beside it. No level is set by default, so rules about levels
 * matter only where a case gives one.
 */
const view = (fields: Fields, more?: Partial<BarView>): BarView => ({
  order: record(fields),
  orderId: '7',
  whose: 'me',
  mine: {},
  companyType: 'social_mall',
  ...more,
})

/**
 * Needed for the side of a seller or superior: without it `roleOf` falls back to the buyer in
 * those contexts.
 */
const sold = { user: { is_seller: true } }

// 'resale' gives the buyer even with `is_seller`, as contexts on the buyer's side don't look at
// that flag. 'constructor' is a name that plain objects inherit; the Map of contexts has no such
// key, so no role comes out.
test.each<[string, Fields, Partial<BarView>, string | undefined]>([
  ['resale', sold, {}, 'buyer'],
  ['me', { order_source: 6 }, {}, undefined],
  ['next', sold, {}, 'superior'],
  ['transfer', {}, {}, 'buyer'],
  ['delivery', sold, {}, 'seller'],
  ['seller', {}, {}, 'buyer'],
  ['seller', sold, { isWxwork: true }, undefined],
  ['other', sold, {}, undefined],
  ['constructor', sold, {}, undefined],
])('the context "%s" with %j and %j gives the role %s', (whose, fields, more, role) => {
  expect(roleOf(view(fields, { whose, ...more }))).toBe(role)
})

const unpaid: Fields = { order_state: 1, pay_state: 1, pay_expire: 125, cancelable: true }
const shipped: Fields = {
  order_state: 3,
  pay_state: 3,
  has_after_sale: true,
  logistics: { type: 'express' },
  items: [line({ is_supported: true })],
}
/**
 * An empty `over_group` is enough to bring up the group details: the row tests that the object is
 * there, not its ids.
 */
const drawn: Fields = { order_type: 'over_group', order_state: 1, pay_state: 3, over_group: {} }
/**
 * Both ways of shipping are on, so a case shows what `consignable` or the viewer's context takes
 * away.
 */
const toShip: Fields = { ...sold, order_state: 2, pay_state: 3, cw_deliverable: true, deliverable: true }
const onCredit: Fields = { ...sold, order_source: 4, order_state: 4 }
const dealer: Partial<BarView> = { companyType: 'dealer', level: 2 }
const superior = { ...dealer, whose: 'next' }
const seller = { whose: 'seller' }
/**
 * Makes `multiple_deliver_state` count: with state 1 the shipped order loses 确认收货.
 */
const inParts = { mine: { order: { multiDelivery: true } } }

// In 'drawn', resale state 1 puts 我要转售 in place of 拼团详情, and 3725 seconds are 1 hour, 2 minutes
// and 5 seconds. The cases with `onCredit` differ only in `payment`: at `pay_state` 2 the money is
// still to be collected with 'zj', but not with 'offline'.
test.each<[string, Fields, Partial<BarView>, string]>([
  ['unpaid', unpaid, { secondsLeft: 125 }, '取消订单 联系客服 去支付(02分05秒)'],
  ['its time is up', { ...unpaid, cancel: { status: 'hide' } }, { isDvBo: true }, ''],
  ['shipped', shipped, {}, '联系客服 申请售后 确认收货'],
  ['partly shipped', { ...shipped, multiple_deliver_state: 1 }, inParts, '发货记录 联系客服 申请售后'],
  [
    'a ticket',
    { ...shipped, relation: {}, items: [line({ is_supported: 1, virtual_type: 4 })] },
    { liveId: 5 },
    '返回直播间 联系客服',
  ],
  [
    'refunded',
    { order_state: -1, order_type: 'group', pay_state: 4, group: {} },
    {},
    '退款进度 联系客服 拼团详情',
  ],
  ['not reviewed', { remark_state: 0 }, { mine: { detail: { showComment: 1 } } }, '去评价 联系客服'],
  ['drawn', { ...drawn, resale_state: 1 }, { secondsLeft: 3725 }, '联系客服 我要转售 直接发货(01时02分05秒)'],
  ['on offer', { ...drawn, resale_state: 2 }, {}, '联系客服 拼团详情'],
  ["a dealer's", { order_state: 0, pay_state: 4 }, dealer, '联系导师'],
  ['a level without calls', {}, { ...dealer, mine: { warehouse: { hideOrderLinkLevel: [2] } } }, ''],
  ['to ship', toShip, seller, '云仓发货 本地发货'],
  ['consigned', { ...toShip, consignable: true, consigned: true }, seller, '已代发'],
  [
    'a card on credit',
    { ...sold, order_source: 4, order_state: 3, pay_state: 1, can_write_off: 1, is_card_order: 1 },
    seller,
    '核销 立即收款',
  ],
  ['whose code nobody scanned', { ...onCredit, pay_state: 2, payment: 'zj' }, seller, '立即收款'],
  ['whose money was handed over', { ...onCredit, pay_state: 2, payment: 'offline' }, seller, ''],
  ['unpaid, for its seller', { ...sold, ...unpaid }, { ...seller, secondsLeft: 9 }, '取消订单'],
  [
    'to confirm',
    { ...sold, order_type: 'reserve', order_state: 1, pay_state: 3 },
    superior,
    '联系成员 确认订单',
  ],
  ['to pass on', { ...toShip, order_type: 'purchase' }, superior, '联系成员 转单 云仓发货 本地发货'],
  [
    'with bound codes',
    { ...toShip, order_type: 'transfer', is_binded: 1 },
    superior,
    '联系成员 云仓发货 本地发货',
  ],
  [
    'passed on',
    { ...toShip, order_type: 'transfer', has_transferred: 1 },
    { ...dealer, whose: 'transfer' },
    '联系成员 转单记录',
  ],
])('the buttons of an order: %s', (_, fields, more, texts) => {
  // An empty expected string stands for a bar without buttons.
  expect(
    barButtons(view(fields, more))
      .map(({ text }) => text)
      .join(' '),
  ).toBe(texts)
})

test('what is handed over against a code can only be refunded', () => {
  // Starts from the shipped order because that meets the conditions of 申请售后. If the button were
  // gone, the link would be undefined and the comparison would fail.
  const linkOf = (fields: Fields) =>
    barButtons(view({ ...shipped, ...fields })).find(({ text }) => text === '申请售后')?.link
  expect(linkOf({})).toBe('/pages_sub/order/choose_apply?id=7&launchType=common&ot=common')
  // `virtual: {}` holds no code; its presence alone changes the page and adds the type.
  expect(linkOf({ virtual: {} })).toBe(
    '/pages_sub/order/order_apply?id=7&type=refund&launchType=common&ot=common',
  )
})

test('the sums are those of the bill, or goods, freight and discount', () => {
  // Name, sign and amount are joined, so a wrong sign shows up. A row without a name reads just
  // '-200'.
  const rows = (fields: Fields) =>
    sumsOf(record(fields)).map(({ name = '', sign, amount }) => name + sign + amount)
  const amounts = { amt_goods: 900, amt_logistics: 60, amt_discount: 20 }
  // The first row has no sign though it is positive, and neither has the 0. The three amounts of
  // the order don't appear, as the bill replaces them.
  expect(rows({ ...amounts, bill: [{ amount: 1000 }, { amount: -200 }, { amount: 0 }] })).toEqual([
    '1000',
    '-200',
    '0',
  ])
  expect(rows(amounts)).toEqual(['商品金额900', '运费+60', '优惠-20'])
  // A pick-up has no freight row. Missing amounts count as 0, and a discount of 0 gets no minus.
  expect(rows({ self_take: {} })).toEqual(['商品金额0', '优惠0'])
})

/**
 * Sets 'pre_sell' for its cases, as any other market type gives an empty text.
 */
const preSale = (fields: Partial<OrderLine>) => shippingText(line({ market_type: 'pre_sell', ...fields }))
const box = { num: 2, unit: '箱', convert_unit: '盒' }

// A price of 1990 reads 19.9元, so prices are in hundredths. 90,061 seconds are a day, an hour, a
// minute and a second: the expected text leaves the day out, while exactly 86,400 reads as 24
// hours.
test.each([
  [preSale({ deliver_type: 2, deliver_days: 15, pay_tern: 2 }), '付尾款后15天内'],
  [preSale({ deliver_type: 3, deliver_days: 7, pay_tern: 1 }), '付款后7天后'],
  [preSale({ deliver_type: 1, deliver_time: '2020-03-08 10:00:00' }), '2020.03.08'],
  [unitText({ num: 27, sale_unit_list: [box, { num: 3, unit: '盒' }] }), '已购买2箱3盒，共27盒'],
  [unitText({ num: 2, sale_unit_list: [box] }), '已购买2盒'],
  [specText(record({ crowd: {} }), line({ price: 1990, spec_name: '红' })), '19.9元支持，红'],
  [channelText(record({ payment_process_type: 'unionPay', pay_state: 2 })), ''],
  [
    noLogisticsText(record({ pay_state: 3, items: [line({ goods_trade_type: 'hongkong' })] })),
    '您购买的商品正在清关中，请耐心等待',
  ],
  [timeLeftText(90_061), '(01时01分01秒)'],
  [timeLeftText(86_400), '(24时00分00秒)'],
  [getOrderStateDesc({ order_state: 4, post_sale: { switch: 2, state: 'handle_refused' } }), '已拒绝'],
])('a text reads "%s"', (text, expected) => expect(text).toBe(expected))
