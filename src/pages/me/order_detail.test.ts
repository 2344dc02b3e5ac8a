/*
 * Mounts the order detail page on faked services, taps its buttons by their text and compares the
 * requests, toasts and text that follow. `open` prepares the answers and returns readers that look
 * at the recorded calls anew each time. Many tests change an object behind the answers between two
 * taps, which stands for somebody else changing the order on the server. The payment tests go
 * through `openWith`, whose server also moves its own state when a payment is made or withdrawn.
 * Time is faked, so countdowns and late answers come only as far as a test lets time pass.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import type { MineConfig } from '@/common/api/home'
import type { OrderRecord } from '@/common/api/order'
import { md5 } from '@/common/md5'
import { HttpFailure } from '@/platform/http'
import { emit } from '@/platform/pages/stack'
import { pass, tapText, typePassword } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { type Answers, freshServices } from '../../../tests/support/services'
import OrderDetail from './order_detail.vue'

// Countdowns of 90 seconds and answers held back for a second would otherwise be waited for in
// real time.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/**
 * `query` is appended to an address that already has `id=7`, so it has to start with `&`.
 */
interface Given {
  query?: string
  mine?: MineConfig
  answers?: Answers
}

/**
 * `fields` override the default order, and `answers` override the default replies by path. Both
 * detail endpoints give the same order, so a test sees the same data whether or not a pool is
 * involved.
 */
async function open(fields: Partial<OrderRecord>, { query = '', mine, answers }: Given = {}) {
  const data = { order_id: 7, order_no: 'N7', order_type: 'common', user: { is_seller: true }, ...fields }
  const fresh = freshServices({
    token: 'token',
    answers: {
      '/api/app/config/template': { data: { app: { purpose: 'social_mall' }, mine } },
      '/api/page/extends/fields': { data: [] },
      '/api/user/profile': { data: { info: { user_id: 1 } } },
      '/api/order/detail': { data },
      '/api/policy/order/detail': { data },
      '/api/order/cancel_tips': {},
      ...answers,
    },
  })
  const mounted = mountComponent(OrderDetail, fresh.services, { url: `/pages/me/order_detail?id=7${query}` })
  await pass()
  // Leaves out whatever is only read, so an empty list means that nothing was changed on the
  // server.
  const posts = () =>
    fresh.sent.filter(({ method }) => method === 'POST').map(({ path, params }) => [path, params])
  // Counts the plain and the pool endpoint together, since both paths end alike.
  const loads = () => fresh.sent.filter(({ path }) => path.endsWith('order/detail')).length
  const toasts = () => vi.mocked(fresh.feedback.toast).mock.calls.map(([text]) => text)
  return { ...fresh, ...mounted, posts, loads, toasts, text: () => mounted.element.textContent }
}

/**
 * Setting `value` from code fires no event, so the page would not notice without the dispatched
 * one. It takes the first input in the document, which has to be the one of the open dialog.
 */
async function type(text: string) {
  const input = document.querySelector('input')
  if (input) input.value = text
  input?.dispatchEvent(new Event('input'))
  await pass()
}

const inPools = { warehouse: { hasPolicy: true } }
/**
 * 90 seconds are left, which the button shows as 01分30秒.
 */
const unpaid = { order_state: 1, pay_state: 1, pay_expire: 90 }

// The opening takes the first reply, the first return the second, which is held back, and the next
// return the third. The last return finds no reply left and gets the error.
test('a late answer puts no old state back, and a failed reload leaves the order shown', async () => {
  const replies = [{ order_state: 1, pay_state: 1 }, { order_state: 2 }, { order_state: 3 }]
  const { page, text } = await open(
    {},
    {
      answers: {
        async '/api/order/detail'() {
          const data = replies.shift()
          // This answer arrives after the one requested later, and must then be dropped.
          if (data?.order_state === 2) await new Promise((resolve) => setTimeout(resolve, 1000))
          return data ? { data } : { code: 1, msg: '系统繁忙' }
        },
      },
    },
  )
  // After 20 ms the slow answer is still under way when the next load starts; the 2000 ms let it
  // arrive.
  for (const ms of [20, 2000, 20]) {
    emit(page, 'onShow')
    await pass(ms)
  }
  expect(text()).toContain('待收货')
  expect(text()).toContain('系统繁忙')
})

test('the pay button goes when the time is up', async () => {
  const { text } = await open(unpaid)
  // A second may already have passed while the page opened.
  expect(text()).toMatch(/去支付\(01分(30|29)秒\)/)
  // One second more than the 90 that were left.
  await pass(91_000)
  expect(text()).not.toContain('去支付')
})

// The answers hold the same details in each row; only the role in the address differs.
test.each([
  ['the buyer sees', true, '&whose=me'],
  ['the seller sees', true, '&whose=seller'],
  ["their inviter doesn't see, though the server tells,", false, '&whose=other&m_id=5'],
])('%s where the goods go and what the shop was told', async (_, sees, query) => {
  // Each detail has a value of its own, so a failure shows by name what was or wasn't displayed.
  const order: Partial<OrderRecord> = {
    order_state: 3,
    address: { name: '林晓晴', phone: '13800138001' } as OrderRecord['address'],
    self_take: { reserved_phone: '13900139001', pick_up_time: '10:00' },
    logistics_type: 'store',
    intra_city: { courier: { name: '小马', phone: '13700137001' }, deliver_time: '14:00' },
    order_profile: { card: '生日快乐' },
    remark: '放门口',
    pay_order: [{ value: '/receipt.png' }],
    items: [{ id: 1, goods_id: 2, spec_id: 3, goods_name: '脐橙', remark: '要熟的', service_id: 4 }],
  }
  // A second order with another `order_source`, whose remark differs so that it can be told from
  // the first one's.
  const atTill: Partial<OrderRecord> = { order_source: 4, remark: '月底结账', items: order.items }
  let seen = ''
  for (const data of [order, atTill]) {
    // The first path answers with the same order for the inviter, so its absence from the page is
    // the page's doing. The second names the extra field `card`, under which the greeting is kept.
    const answers = {
      '/api/vip/vip_team/member_order_detail': { data: { order_id: 7, order_type: 'common', ...data } },
      '/api/page/extends/fields': { data: [{ fieldName: 'card', frontFieldName: '贺卡', visible: true }] },
    } as Answers
    const { element } = await open(data, { query, answers })
    // Without this, a page that failed to load would pass as one that hides everything.
    expect(element.textContent).toContain('脐橙')
    // The markup is searched rather than the text, because the address of the receipt picture
    // would stand in an attribute.
    seen += element.innerHTML
  }
  const placed = ['13800138001', '13900139001', '10:00', '小马', '13700137001', '14:00']
  const told = ['生日快乐', '放门口', 'receipt', '要熟的', '月底结账', '售后详情']
  // Keeps the details that were found, in their order. The buyer and the seller must see the whole
  // list and the inviter none of it, so a single leak fails.
  expect([...placed, ...told].filter((secret) => seen.includes(secret))).toEqual(
    sees ? [...placed, ...told] : [],
  )
})

// Both orders are paid alike; only `order_state` decides whether the time carries the note that
// the goods aren't ready.
test.each([
  [1, '10:00（尚未备货）'],
  [2, '10:00'],
])('nobody goes to pick up what a team may yet fail to buy: %i', async (order_state, time) => {
  const self_take = { pick_up_time: '10:00' }
  const { element } = await open({ order_type: 'group', order_state, pay_state: 3, self_take })
  expect([...element.querySelectorAll('dd')].map(({ textContent }) => textContent)).toContain(time)
})

// `is_card_order` hides the box only together with `virtual`: the third row has the same flag on a
// pick-up and still shows it.
test.each<[string, boolean, Partial<OrderRecord>]>([
  ['a service card, of which nothing is told', false, { virtual: {}, is_card_order: 1 }],
  ['a virtual goods, whose code is still to come', true, { virtual: {} }],
  ['a pick-up', true, { self_take: {}, is_card_order: 1 }],
])('the box of %s is shown: %s', async (_, isShown, order) => {
  const { text } = await open(order, { query: '&whose=me' })
  expect(text()?.includes('交易信息')).toBe(isShown)
})

// The pool of the order comes first. Only an order without one falls back on the enabled pool of
// the account, here 9.
test.each([
  ["the order's own pool", 3, '3'],
  ['the pool in use where the order names none', undefined, '9'],
])('a cancelled order releases its codes, and names %s', async (_, policy_id, policyId) => {
  // `is_binded` leads to the second request, which releases the codes, and
  // `un_support_and_logistics` to the sentence about postage in the dialog.
  const { posts, text, loads } = await open(
    { cancelable: true, is_binded: 1, un_support_and_logistics: true, policy_id },
    {
      mine: inPools,
      answers: {
        '/api/policy/bank/allaccount': { data: { policyList: [{ policyId: 9, policyEnable: 1 }] } },
        '/api/policy/order/cancel': {},
      },
    },
  )
  await tapText('取消订单')
  expect(text()).toContain('因邮费计算问题')
  await tapText('确定')
  // The order of the two matters: the codes are released after the cancelling, not before.
  expect(posts()).toEqual([
    ['/api/policy/order/cancel', { order_id: '7', orderId: '7', sure: '1', policyId }],
    ['/api/antifake/unbindlogistics', { orderId: '7' }],
  ])
  // One load opens the page, so the cancelling accounts for two more.
  expect(loads()).toBe(3)
})

// Each row holds what changes while the dialog is open: the order gets paid, or one of its items
// gets a `service_id`.
test.each<[string, string, Partial<OrderRecord>]>([
  ['the shop', 'seller', { order_state: 2, pay_state: 3 }],
  ['the superior', 'next', { pay_state: 3 }],
  [
    'the buyer',
    'me',
    { order_state: 2, pay_state: 3, items: [{ id: 1, goods_id: 2, spec_id: 3, service_id: 4 }] },
  ],
])('%s cancels no order that others have changed since it was shown', async (_, whose, changed) => {
  const isPaid = whose === 'me'
  // The answer reads this variable at each request, so assigning a new object changes what the
  // next load returns.
  let order: Partial<OrderRecord> = {
    user: { is_seller: true },
    cancelable: true,
    order_state: isPaid ? 2 : 1,
    pay_state: isPaid ? 3 : 1,
    items: [{ id: 1, goods_id: 2, spec_id: 3 }],
  }
  const answers: Answers = { '/api/order/detail': () => ({ data: { order_id: 7, ...order } }) }
  const { posts, toasts } = await open({}, { query: `&whose=${whose}`, answers })
  await tapText('取消订单')
  // The dialog still rests on the old order at this point, so confirming has to look again.
  order = { ...order, ...changed }
  await tapText('确定')
  expect([posts(), toasts()]).toEqual([[], ['内容已更新，请核对后再操作']])
})

// Both spellings must end as the same eight digits: blanks are dropped, and of a scanned address
// only its `code` is used.
test.each([
  ['typed with its blanks', '1234 5678'],
  [
    'scanned into the field',
    'https://mall.example/#/pages/order/write_off?orderId=7&orderNo=N7&code=12345678',
  ],
])('a pick-up code may be %s', async (_, entered) => {
  const answers: Answers = { '/api/order/writeOff': {} }
  const { posts } = await open({ can_write_off: true }, { query: '&whose=seller', answers })
  await tapText('核销出库')
  await type(entered)
  await tapText('确认')
  expect(posts()).toEqual([['/api/order/writeOff', { orderId: '7', orderNo: 'N7', code: '12345678' }]])
})

// In the first row the order itself forbids cancelling. In the second it allows it, but the tips
// report a related order that was delivered. Either way the button only closes the dialog.
test.each([
  [{ cancel: { status: 'show', popup_tips: '不能取消' } }, '知道了'],
  [{ cancelable: true }, '确定'],
])('%j is only told why it stays', async (fields, button) => {
  const answers = { '/api/order/cancel_tips': { data: { hasRelatedDeliveredOrder: true } } }
  const { posts } = await open(fields, { answers })
  await tapText('取消订单')
  await tapText(button)
  expect(posts()).toEqual([])
})

test.each([
  ['what else it cancels', '/api/order/cancel_tips'],
  ["the dealer's pools", '/api/policy/bank/allaccount'],
])('nothing is cancelled without %s', async (_, path) => {
  // Spread first, so that the failing path replaces this answer in the second row and stands
  // beside it in the first.
  const pools = { '/api/policy/bank/allaccount': { data: { policyList: [] } } }
  const answers = { ...pools, [path]: new HttpFailure('network') }
  const { posts, text, toasts } = await open({ cancelable: true }, { mine: inPools, answers })
  await tapText('取消订单')
  // The last value shows that the question isn't even asked: the failure comes before the dialog.
  expect([posts(), toasts(), text()?.includes('是否确定取消')]).toEqual([[], ['网络异常'], false])
})

// What is typed is the new total in yuan, while amounts travel in hundredths: of 10000, typing
// 80.1 leaves a discount of 1990.
test('a discount is the total less what is typed, and never more than the total', async () => {
  const fields = { show_order_discount: true, amt_after_discount: 10_000 }
  const { posts, text, toasts } = await open(fields, { query: '&whose=seller' })
  await tapText('整单优惠')
  // Refused are nothing at all, more than the total of 100, a leading zero and a third decimal.
  for (const typed of ['', '120', '080', '80.555']) {
    await type(typed)
    await tapText('确认')
  }
  expect(toasts()).toEqual(['请输入优惠金额', ...Array(3).fill('仅能输入不超过订单总额且2位小数内的数值')])
  await type('80.1')
  // In floating point 100 - 80.1 isn't exactly 19.9, so both the text and the request below depend
  // on rounding.
  expect(text()).toContain('优惠金额：-¥19.9')
  await tapText('确认')
  expect(posts()).toEqual([['/api/order/discount', { orderId: '7', discount: 1990 }]])
})

test('whoever has lowered the total stays while it is looked at once more', async () => {
  const order = { user: { is_seller: true }, show_order_discount: true, amt_after_discount: 10_000 }
  const detail = vi.fn<() => object>(() => ({ data: order }))
  const answers = { '/api/order/detail': detail }
  const { services } = await open({}, { query: '&whose=seller', answers })
  await tapText('整单优惠')
  await type('80')
  // From here each load of the order hangs, which catches the page in the middle of its look.
  detail.mockReturnValue(new Promise(() => {}))
  await tapText('确认')
  expect(services.loading.holdsBack).toBe(true)
})

// Typing 80 of 100 takes 2000 off. The second round finds a total of 8000, where 80 leaves no
// difference; a page that kept the old total would take off 2000 again and end at 6000.
test('a discount whose answer is lost is taken off once', async () => {
  const order = {
    order_id: 7,
    user: { is_seller: true },
    show_order_discount: true,
    amt_after_discount: 10_000,
  }
  const { text } = await open(order, {
    query: '&whose=seller',
    answers: {
      '/api/order/detail': () => ({ data: { ...order } }),
      '/api/order/discount'({ params }) {
        // The server carries the discount out before the answer gets lost, so the page sees a
        // timeout for something that was done.
        order.amt_after_discount -= Number(params.discount)
        return new HttpFailure('timeout')
      },
    },
  })
  for (let time = 0; time < 2; time++) {
    await tapText('整单优惠')
    await type('80')
    await tapText('确认')
  }
  expect(order.amt_after_discount).toBe(8000)
  expect(text()).toContain('该订单总额为80元')
})

// The total changes twice: before the dialog opens, which then shows the new one, and before it is
// confirmed, which then sends nothing.
test('a total that another phone sets meanwhile is never undercut by a difference from the old one', async () => {
  const order = { order_id: 7, user: { is_seller: true }, show_order_discount: true }
  const server = { amt_after_discount: 15_000 }
  const { text, posts, toasts } = await open(order, {
    query: '&whose=seller',
    answers: { '/api/order/detail': () => ({ data: { ...order, ...server } }), '/api/order/discount': {} },
  })
  server.amt_after_discount = 12_680
  await tapText('整单优惠')
  expect(text()).toContain('该订单总额为126.8元')
  await type('100')
  server.amt_after_discount = 11_000
  await tapText('确认')
  expect([posts(), toasts()]).toEqual([[], ['订单总额已变化，请重新输入']])
  await tapText('整单优惠')
  await tapText('确认')
  // 100 is still in the field from the first attempt, and is now taken from the new total: 11000 -
  // 10000 = 1000.
  expect(posts()).toEqual([['/api/order/discount', { orderId: '7', discount: 1000 }]])
})

test('a superior who is short of goods can copy their list', async () => {
  const fields = { order_type: 'reserve', order_state: 1, pay_state: 3, policy_id: 3 } as const
  // A list in the answer means goods that are short, so the order isn't confirmed and a dialog
  // offers the list to copy.
  const answers = { '/api/reserve/confirm': { data: ['甲缺1件', '乙缺2件'] } }
  const { sent, device, loads } = await open(fields, { query: '&whose=next', mine: inPools, answers })
  for (const button of ['确认订单', '确定', '复制并关闭']) await tapText(button)
  // The confirmation is the last request, and its header names the order's own pool.
  expect(sent.at(-1)?.headers['x-policy']).toBe('3')
  expect(device.copy).toHaveBeenCalledWith('甲缺1件\n乙缺2件')
  // Nothing was changed, so the order isn't loaded again.
  expect(loads()).toBe(1)
})

test('without couriers there is no choice, and without reasons a delivery is called off without one', async () => {
  // Answers without `data`, which must count as empty lists.
  const answers = { '/api/worker/courier/list': {}, '/api/order/cancel_deliver_reason/list': {} }
  const fields = { can_assign_courier: true, can_cancel_delivery: true }
  const { posts, toasts } = await open(fields, { query: '&whose=delivery', answers })
  for (const button of ['选择配送', '取消配送', '确定']) await tapText(button)
  expect(toasts()[0]).toBe('暂无配送')
  expect(posts()).toEqual([
    ['/api/order/cancel_delivery', { orderId: '7', cancelReasonId: 0, cancelReason: '' }],
  ])
})

test('shipping from the cloud hands the goods and the address to the checkout', async () => {
  // One piece of the second item was cancelled, so 3 of its 4 go on, without the remark that still
  // speaks of 4. The first item keeps both.
  const items = [
    { id: 1, goods_id: 2, spec_id: 3, num: 4, price: 500, remark: '礼盒4件' },
    { id: 2, goods_id: 2, spec_id: 5, num: 4, remark: '礼盒4件', order_partial_cancel_num: 1 },
  ]
  const { services, pages } = await open(
    { cw_deliverable: true, policy_id: 6, items },
    { query: '&whose=seller' },
  )
  await tapText('云仓发货')
  // Extra fields are allowed here, but the number of items and their order must match.
  expect(services.store.nowList).toMatchObject([
    {
      goods_id: 2,
      num: 4,
      remark: '礼盒4件',
      spec: { spec_id: 3, price: 500 },
      _specilObj: { sourceOrderId: '7', policy_id: 6 },
    },
    { num: 3, remark: undefined, spec: { spec_id: 5 } },
  ])
  expect(pages.navigateTo).toHaveBeenCalledWith('/pages/cart/order')
})

describe('an order that may be paid', () => {
  // Asks how a payment stands, withdraws it, and pays. The tests below compare the order in which
  // these three are sent.
  const STATE = '/api/order/pay/state'
  const CANCEL = '/api/order/pay/cancel'
  const PAY = '/api/order/pay/new'

  /** The server's state of the payment changes while the page is open. */
  async function openWith(pay_state: number, { answers, ...fields }: Partial<OrderRecord> & Given = {}) {
    // Spread last into each detail answer, so whatever a test puts in here wins over `fields`, be
    // it `pay_state` or a new `amt_total`.
    const server = { pay_state }
    const order = { order_id: 7, order_type: 'common', cancelable: true, ...unpaid, ...fields }
    const opened = await open(
      {},
      {
        answers: {
          '/api/order/detail': () => ({ data: { ...order, ...server } }),
          [STATE]: {},
          // Withdrawing makes the order unpaid again, which the page needs to see before it pays
          // anew.
          [CANCEL]: () => {
            server.pay_state = 1
            return {}
          },
          [PAY]: () => {
            server.pay_state = 3
            return { data: { order_id: 7, pay_state: 3 } }
          },
          '/api/user/pay': { data: [{ name: '支付宝', value: 'alipay' }] },
          ...answers,
        },
      },
    )
    return { ...opened, server, paths: () => opened.posts().map(([path]) => path) }
  }

  // The columns are the state when the page opens, the state at the tap, the requests and the
  // toast. An order found paid sends nothing and is still reported as a success; one in state 2 is
  // asked after and withdrawn before it is paid.
  test.each([
    ['was paid meanwhile', 1, 3, [], '支付成功'],
    ["isn't paid", 1, 1, [PAY], '支付成功'],
    ['was broken off', 2, 2, [STATE, CANCEL, PAY], '支付成功'],
  ])('and %s', async (_, before, now, sent, told) => {
    const { server, paths, toasts } = await openWith(before)
    server.pay_state = now
    await tapText('去支付')
    expect(paths()).toEqual(sent)
    expect(toasts()).toEqual([told])
  })

  test('is offered the store cards of the shop that sells it', async () => {
    const { sentTo } = await openWith(1, { shop: { shop_id: 4 } })
    await tapText('去支付')
    expect(sentTo('/api/user/pay')).toMatchObject([{ shopId: '4' }])
  })

  test('and gets another price behind the keypad is not paid before that was seen', async () => {
    const answers: Answers = {
      '/api/user/pay': { data: [{ name: '余额', value: 'balance', amtAvailable: 9000 }] },
      '/api/user/pay/success': {},
    }
    const { server, paths, toasts } = await openWith(1, { amt_total: 2810, answers })
    await tapText('去支付')
    // The price rises between the keypad's opening and the last digit. The password is still
    // checked, but no payment follows.
    Object.assign(server, { amt_total: 4280 })
    await typePassword()
    expect(paths()).toEqual(['/api/user/pay/success'])
    expect(toasts()).toEqual(['订单金额已变为¥42.80，请确认后再支付'])
  })

  test.each([1, 2])('leads to the login that lapses at look %i of a tap', async (lapse) => {
    // Starts at -1 so that the opening is look 0, and looks 1 and 2 are those of the tap.
    let looks = -1
    const data = { order_id: 7, order_type: 'common', ...unpaid }
    const answers: Answers = {
      '/api/order/detail': () => (++looks === lapse ? { code: -23, msg: '请先登录' } : { data }),
    }
    const { pages, paths } = await openWith(1, { answers })
    await tapText('去支付')
    expect([pages.navigateTo.mock.calls, paths()]).toEqual([[['/pages/login/index?back=1']], []])
  })

  test('is asked after before it is paid again, once this phone has begun to pay it', async () => {
    const { services, paths } = await openWith(1)
    // The server still says unpaid, so it is only this local note that makes the page ask and
    // withdraw first.
    services.payments.begin({ subject: 'order:7', name: { order: 7 } })
    await tapText('去支付')
    expect(paths()).toEqual([STATE, CANCEL, PAY])
  })

  test.each([
    ['is paid after all', 3, [STATE]],
    ['can be withdrawn', 1, [CANCEL, PAY]],
  ])('and is still being confirmed is paid no second time before it %s', async (_, end, sent) => {
    // Replaces the default withdrawal, so the server's state no longer moves by itself and the
    // test sets it below.
    let refusal: object = { code: 1 }
    const { server, paths, toasts } = await openWith(2, { answers: { [CANCEL]: () => refusal } })
    await tapText('去支付')
    await tapText('去支付')
    expect(toasts()).toEqual(['支付确认中，请稍后查看结果', '支付确认中，请稍后查看结果'])
    // Each tap asks, tries to withdraw, is refused and asks again; neither reaches the payment.
    expect(paths()).toEqual([STATE, CANCEL, STATE, STATE, CANCEL, STATE])
    refusal = {}
    server.pay_state = end
    // A payment that succeeds is noticed without a tap, whereas a withdrawn one has to be started
    // again by the buyer.
    if (end === 3) await pass(3000)
    else await tapText('去支付')
    expect(toasts().at(-1)).toBe('支付成功')
    // Only what came after the first six requests counts, and further questions about the state
    // may lie among them.
    expect(paths().slice(6)).toEqual(expect.arrayContaining(sent))
  })

  test('and is paid on another phone takes its pay sheet away', async () => {
    // Two ways make the sheet open for a choice; with `alipay` alone, as by default here, the tap
    // pays at once.
    const ways = ['支付宝', '微信支付'].map((name) => ({ name, value: 'alipay' }) as const)
    const answers = { '/api/user/pay': { data: ways } } as const
    const { server, page, paths, sentTo } = await openWith(1, { answers })
    await tapText('去支付')
    const sheet = () => document.querySelector<HTMLElement>('[role=dialog]')?.style.display
    expect(sheet()).toBe('')
    server.pay_state = 3
    emit(page, 'onShow')
    await pass(1000)
    // The sheet stays in the document and is only hidden, so its style is compared.
    expect([sheet(), paths()]).toEqual(['none', []])
    // It may have made the buyer a member.
    expect(sentTo('/api/user/profile')).toHaveLength(2)
  })

  // The columns are the state at opening, the state at the tap and the requests. A payment under
  // way is withdrawn before the order is cancelled, and a paid order isn't cancelled at all.
  test.each([
    [1, 1, [STATE, '/api/order/cancel']],
    [2, 2, [STATE, CANCEL, '/api/order/cancel']],
    [1, 3, [STATE]],
  ])(
    'and had the state %d is cancelled only while it is unpaid: now it has %d',
    async (before, now, sent) => {
      const { server, paths } = await openWith(before, { answers: { '/api/order/cancel': {} } })
      server.pay_state = now
      await tapText('取消订单')
      await tapText('确定')
      expect(paths()).toEqual(sent)
    },
  )

  test('offline is for its seller to confirm', async () => {
    // State 2 would normally be asked after and withdrawn; with `offline` both steps are left out.
    const { paths, text } = await openWith(2, { payment: 'offline', answers: { '/api/order/cancel': {} } })
    expect(text()).not.toContain('去支付')
    await tapText('取消订单')
    await tapText('确定')
    expect(paths()).toEqual(['/api/order/cancel'])
  })

  test("to a selling pool is paid by that pool's ways, with the password", async () => {
    const ways = '/api/policy/pay'
    const { sentTo } = await openWith(1, {
      policy_id: 3,
      payment_process_type: 'balance',
      answers: {
        [ways]: { data: [{ name: '货款余额', value: 'balance', amtAvailable: 90_000 }] },
        '/api/user/pay/success': {},
        '/api/policy/order/pay': { data: { order_id: 7, pay_state: 3 } },
      },
    })
    await tapText('去支付')
    await typePassword()
    expect(sentTo(ways)).toMatchObject([{ policyId: '3' }])
    // Exactly one payment goes to the pool's endpoint. It names the pool and carries the password
    // as a hash.
    expect(sentTo('/api/policy/order/pay')).toEqual([
      {
        policyId: '3',
        orderId: '7',
        payment: 'balance',
        payment_detail: 'balance',
        pay_password: md5('123456'),
      },
    ])
  })
})
