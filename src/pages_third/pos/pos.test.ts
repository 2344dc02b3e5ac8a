/*
 * Drives the till's pages against canned server answers and a storage the tests can read, from the
 * bill through checkout to the taking of money. A test usually seeds the storage with a bill or a
 * hand-over, mounts a page, taps by visible text, lets time pass, and then compares the requests
 * sent, the storage kept and the text shown. Several pages mounted on the same services play a
 * page stack or a reload, because they share storage, token and events. Answers given as functions
 * are worked out per request, so a test can change an object midway to play a customer who pays or
 * a stock that runs out. The bill functions are also tested directly, without a page.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { type Component, nextTick } from 'vue'
import type { OrderPreview } from '@/common/api/checkout'
// Compiled here, or the chooser would have to do it within a test's patience.
import '@/areas/goods/chooser/chooserSheet.vue'
import { platform } from '@/platform'
import { HttpFailure } from '@/platform/http'
import { emit } from '@/platform/pages'
import { chooseAbove, pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { type FreshOptions, freshServices } from '../../../tests/support/services'
import Barcode from './barcode.vue'
import {
  addCode,
  type BillTerms,
  beginBill,
  closeBill,
  keepTerms,
  openOrders,
  type PosLine,
  parkBill,
  parkedBill,
  readBill,
  readTerms,
  settleParked,
  unparkBill,
  writeBill,
} from './bill'
import Choose from './choose.vue'
import StoreNote from './component/storeNote.vue'
import Confirm from './confirm.vue'
import Bill from './index.vue'
import Money from './money.vue'
import { chargedCode, type HandOver, objectionTo, type Sale, writeHandOver } from './sale'

// With fake timers a setTimeout in an answer or a page fires when a test moves the clock, so
// minutes of polling take no real time. The void drops the return value, since Vitest would take a
// function returned from beforeEach as a cleanup.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/**
 * These paths are used both as keys of the canned answers and as arguments of sentTo, so they have
 * to match what the pages request letter for letter.
 */
const CREATE = '/api/order/create'
const DETAIL = '/api/order/detail'
const ORDERS = '/api/agent/order/list'
const STATE = '/api/order/pay/state'
const CANCEL = '/api/order/pay/cancel'
const BIND = '/api/securityCode/dstribution/logistics'

/**
 * Builds a line of one piece at 1250 fen, that is ¥12.50. Each further argument becomes a scanned
 * code of that spec: line(1, 11) carries code 11, while line(1) has an empty codeList and so
 * leaves nothing to bind after the sale.
 */
const line = (specId: number, ...codeIds: number[]): PosLine => ({
  specId,
  goodsId: 1,
  price: 1250,
  available: 5,
  num: 1,
  codeList: codeIds.map((codeId) => ({
    codeId,
    specId,
    sn: '',
    codeValue: '',
    scanCount: 1,
    subCode: [],
    close: true,
  })),
})

/** What the till keeps of an order that a phone may still pay. */
const parked = (lines: PosLine[], terms?: object) => ({
  pos_open_orders: [7],
  pos_parked: { orderId: 7, lines, terms },
})

/**
 * Creates services with a login, unless the given options bring their own token, mounts the page
 * at a URL with the query and lets the first requests settle. The options are copied one level
 * deep, so the answers object stays the caller's own and can be changed later in a test.
 */
async function open(component: Component, query: string, given: FreshOptions) {
  const fresh = freshServices({ token: 'token', ...given })
  const mounted = mountComponent(component, fresh.services, { url: `/pages_third/pos/page?${query}` })
  await pass()
  return { ...fresh, ...mounted }
}

/**
 * Types the received cash in yuan. Setting the value alone raises no event, so the input event has
 * to be sent by hand. If the field is absent, expect.unreachable fails the test at that spot.
 */
async function receive(yuan: string) {
  const input = document.querySelector<HTMLInputElement>('[aria-label=实收金额]') ?? expect.unreachable()
  input.value = yuan
  input.dispatchEvent(new Event('input'))
  await pass()
}

// The typed amount is in yuan and the goods amount in fen. "0.5" is 50 fen and fits into 80, an
// empty field raises no objection, and "0.81" is one fen too much. "1" would exceed 80 fen too,
// yet the message about whole yuan wins, so that check has to come before the comparison with the
// goods.
test.each([
  ['0.5', undefined],
  ['', undefined],
  ['0.123', '请输入正确的抹零金额'],
  ['1', '抹零仅能抹角和分'],
  ['0.81', '抹零金额不能大于商品金额'],
])('small change of "%s" on 80 fen', (smallChange, objection) => {
  const sale: Sale = {
    lines: [line(1)],
    guides: [],
    member: null,
    isOnCredit: false,
    remark: '',
    waivesChange: true,
    smallChange,
  }
  expect(objectionTo(sale, { amt_goods: 80 })).toBe(objection)
})

/**
 * Answers for the app, shop and user requests. Tests spread it first, so an answer of their own
 * under the same path replaces it.
 */
const USER = {
  '/api/app/config/template': { data: {} },
  '/api/home/conf': { data: { shop: { shop_id: 1 } } },
  '/api/radar/action': {},
  '/api/user/profile': {
    data: { info: { user_id: 3, phone: '13800138000', vip_auth: 1, invitor_user_id: 9 } },
  },
}
/**
 * A line whose specId is the name of the goods, which lets a test recognise it in a request by
 * spec_id. It has no codeList unless one is passed, and costs ¥10 a piece.
 */
const goods = (goodsName: string, more: Partial<PosLine>): PosLine => ({
  specId: goodsName,
  goodsId: 1,
  goodsName,
  price: 1000,
  available: 5,
  num: 1,
  ...more,
})

// Three lines cover the cases: enough stock, too little stock, and no stock but a scanned code.
// The third is sold although available is 0, because the piece is in the cashier's hand. The short
// line stays out of the total and out of the preview's items.
test('what is short is neither counted nor sold, and the cashier is told', async () => {
  const { element, services, sentTo } = await open(Bill, '', {
    stored: {
      pos_visit: 1,
      pos_list: [
        goods('洁面乳', { num: 3 }),
        goods('面膜', { num: 9, available: 2 }),
        // The cashier holds what was scanned.
        goods('精华', { available: 0, codeValue: 'P1N1', codeList: [] }),
      ],
    },
    answers: { ...USER, ...CHECKOUT, '/api/user/pay': { data: [] } },
  })
  // Three at ¥10 plus the scanned one at ¥10 make 40. The nine short pieces would have added
  // another 90.
  expect(element.querySelector('.bar-total')?.textContent).toContain('40')
  const { modal } = platform.feedback
  // The refusal holds for one call. The second tap meets the default answer of the mock, with
  // which the page goes on to checkout.
  vi.mocked(modal).mockResolvedValueOnce(false)
  await tapText('选好了')
  await pass()
  expect(vi.mocked(modal).mock.lastCall?.[0].content).toMatch(/面膜只剩2件/)
  expect(platform.pages.navigateTo).not.toHaveBeenCalled()
  await tapText('选好了')
  await pass()
  expect(platform.pages.navigateTo).toHaveBeenCalledOnce()
  mountComponent(Confirm, services)
  await pass()
  expect(sentTo('/api/order/preview')).toMatchObject([
    { items: [{ spec_id: '洁面乳' }, { spec_id: '精华' }] },
  ])
})

// An empty field may just be a quantity about to be retyped, so leaving it restores the 3. A typed
// 0 is a decision and removes the line.
test('a quantity that is emptied keeps its line on the bill, and 0 takes it off', async () => {
  const { element } = await open(Bill, '', {
    stored: { pos_visit: 1, pos_list: [goods('洁面乳', { num: 3 })] },
    answers: USER,
  })
  const nums = []
  for (const typed of ['', '0']) {
    // The field is looked up in every round, since a re-render after the first one may have put
    // another element in its place.
    const field = element.querySelector<HTMLInputElement>('[aria-label=数量]') ?? expect.unreachable()
    field.value = typed
    field.dispatchEvent(new Event('input'))
    field.dispatchEvent(new Event('blur'))
    await pass()
    nums.push(readBill().map(({ num }) => num))
  }
  expect(nums).toEqual([[3], []])
})

test('a scan is read as a bar code unless the cashier has chosen the other, and a sold bill offers both', async () => {
  const { element, sentTo } = await open(Bill, '', {
    answers: {
      ...USER,
      '/api/goods/override/spec/detail': { data: { specId: 1, goodsId: 1, stockDto: { nAvailable: 3 } } },
      '/api/securityCode/scan': { data: { specId: 1, goodsId: 1, sn: 'S1', codeId: 4, scanCount: 1 } },
      '/api/securityCode/subSn/get': { data: {} },
    },
  })
  const entry = '商品二维码开单'
  vi.mocked(platform.scanner.scan).mockResolvedValue('P1N1')
  await tapText('点击添加')
  await pass()
  // Once a line is on the bill, the entry for the other kind of code is gone. It is back after
  // closeBill, which the next tap relies on.
  expect([readBill(), element.textContent?.includes(entry)]).toMatchObject([[{ specId: 1, num: 1 }], false])
  closeBill()
  await pass()
  await tapText(entry)
  await pass()
  expect(readBill()).toMatchObject([{ codeId: 4, num: 1 }])
  closeBill()
  await pass()
  await tapText('点击添加')
  await pass()
  // The first and third scans ask by bar code, the second asks for a piece's own code. Two
  // requests therefore show that the choice of the other kind ended with the bill it was made for.
  expect(sentTo('/api/goods/override/spec/detail')).toHaveLength(2)
})

test.each([
  ['is no code of a piece', '商品二维码开单', '微信:A1-B2', {}, '二维码错误'],
  ['finds no shop', '商品条码开单', '6901', { '/api/home/conf': new HttpFailure('timeout') }, '网络异常'],
])(
  'the cashier is held up by what a scanner reads and the bill lacks: it %s',
  async (_, entry, text, failing, why) => {
    await open(Bill, '', { answers: { ...USER, ...failing } })
    // The camera is cancelled, so the tap merely chooses how codes are read. The text then arrives
    // through the getScanUrl event, the way of a scanner that works without the camera.
    vi.mocked(platform.scanner.scan).mockRejectedValue('cancel')
    await tapText(entry)
    platform.events.emit('getScanUrl', text)
    await pass()
    // Comparing the whole list of calls proves that there was exactly one dialog. It names the
    // text that was read, so the cashier knows which piece is missing from the bill.
    expect(vi.mocked(platform.feedback.modal).mock.calls).toMatchObject([[{ content: `${text}：${why}` }]])
  },
)

// pos_scans holds a text that was read before the page opened. The line with virtualType 1 makes
// this a bill of services, so the waiting text has to be dropped with a message and without asking
// the server for a spec.
test('what was scanned before the bill became one of services is refused aloud', async () => {
  const { sentTo, feedback } = await open(Bill, '', {
    stored: { pos_visit: 1, pos_list: [goods('洗剪吹', { virtualType: 1 })], pos_scans: ['6901'] },
    answers: USER,
  })
  expect(feedback.toast).toHaveBeenCalledWith('服务开单不能扫码添加商品')
  expect(sentTo('/api/goods/override/spec/detail')).toEqual([])
})

// addCode changes the lines in place. Two pieces counted by bar code plus two distinct codes give
// 4, because a piece identified by its own code counts as a further one and does not take the
// place of one already counted.
test('a piece that is scanned by its own code is added to those of the bar code', () => {
  const lines = [{ ...line(1), num: 2 }]
  for (const [at, sn] of ['S1', 'S2'].entries())
    addCode(lines, { sn, codeId: at, goodsId: 1, specId: 1, scanCount: 1 }, sn)
  expect(lines).toMatchObject([{ num: 4, codeList: [{ sn: 'S1' }, { sn: 'S2' }] }])
})

test('a bar code that is scanned after a delivery counts with the stock of now', async () => {
  // The answer copies this object for each request, so raising the stock below does not reach the
  // line that is already on the bill. What the page shows after the second scan can come just from
  // the new answer.
  const stockDto = { nAvailable: 0 }
  const { element } = await open(Bill, '', {
    answers: {
      ...USER,
      '/api/goods/override/spec/detail': () => ({
        data: { specId: 1, goodsId: 1, commonPrice: 1250, stockDto: { ...stockDto } },
      }),
    },
  })
  vi.mocked(platform.scanner.scan).mockResolvedValue('6901')
  await tapText('点击添加')
  await pass()
  expect(element.textContent).toContain('只剩0件')
  stockDto.nAvailable = 8
  await tapText('扫码')
  await pass()
  expect(element.textContent).not.toContain('只剩')
  // The second scan makes it 2 × ¥12.50. While the stock was 0 the line was short, so the first
  // piece enters the total now as well.
  expect(element.querySelector('.bar-total')?.textContent).toContain('25.00')
})

test('the till sells pieces: its chooser offers no boxes, and adds as many as were chosen', async () => {
  const specs = ['小瓶', '大瓶'].map((spec_name, at) => ({
    spec_id: at + 1,
    spec_name,
    price: 1000,
    n_available: 30,
  }))
  // The box contains the same spec 1 at its own price of 11000. If the chooser let the unit
  // through, the line could end up with that price instead of the 1000 of a piece.
  const box = { unit_id: 8, unit_name: '箱', spec_list: [{ spec_id: 1, price: 11_000, n_available: 2 }] }
  const { element } = await open(Barcode, '', {
    stored: { pos_list: [goods('牛奶', { specId: 1, num: 3 })] },
    answers: {
      ...USER,
      '/api/goods/list': { data: [{ goods_id: 1, goods_name: '牛奶', spec: specs }] },
      '/api/goods/detail': { data: { goods_id: 1, spec: specs, unit_list: [box] } },
    },
  })
  await tapText('添加')
  // The chooser opens as a sheet and loads the goods first. vi.waitFor moves the fake clock
  // between its tries, so timers on the way there still fire.
  await vi.waitFor(() => expect(element.textContent).toContain('大瓶'))
  await tapText('小瓶')
  expect(element.textContent).not.toContain('箱')
  element.querySelector<HTMLElement>('[aria-label=增加]')?.click()
  await tapText('完成')
  await pass()
  // The chooser starts at one piece and a tap on the plus makes two. Added to the 3 already on the
  // bill that gives 5, so the choice is added to the quantity and does not replace it.
  expect(readBill()).toMatchObject([{ specId: 1, price: 1000, num: 5 }])
})

test('a reload at checkout keeps the bill, and the next visit begins anew', async () => {
  const { services, element } = await open(Bill, '', {
    stored: { pos_visit: 1, pos_list: [goods('精华', { codeValue: 'P1N1', codeList: [] })] },
    answers: USER,
  })
  expect(element.textContent).toMatch(/精华.*调整/)
  // The number of the visit decides whether a stored bill still counts. Mounting with the same
  // number is a reload and keeps the lines; a changed number is a new visit and empties them.
  platform.storage.set('pos_visit', 2)
  const next = mountComponent(Bill, services)
  await pass()
  expect(next.element.textContent).toContain('暂无开单商品')
})

// The waiver is the part below a full yuan: 1250 fen gives 50, and 1180 gives 80. Once ¥0.30 is
// typed it stays 30, although 1290 would give 90. The answer lowers amt_total by the waiver but
// leaves amt_goods whole, so the full amount stays known after a waiver.
test('the small change follows each preview until an amount is typed', async () => {
  const due = { amount: 1250 }
  const { sentTo } = await open(Confirm, '', {
    stored: { pos_list: [line(1)] },
    answers: {
      ...CHECKOUT,
      '/api/user/pay': { data: [] },
      '/api/order/preview': ({ params: { small_change_discount: waived } }) => ({
        data: { amt_total: due.amount - Number(waived ?? 0), amt_goods: due.amount },
      }),
    },
  })
  const waived = () => sentTo('/api/order/preview').at(-1)?.small_change_discount
  await tapText('抹零')
  expect(waived()).toBe(50)
  due.amount = 1180
  // A choice of member, even of none, makes checkout ask for a new preview, which then brings the
  // changed amount.
  chooseAbove('setHuiyuan', null)
  await pass()
  expect(waived()).toBe(80)
  const input = document.querySelector<HTMLInputElement>('[aria-label=金额]') ?? expect.unreachable()
  input.value = '0.3'
  input.dispatchEvent(new Event('input'))
  due.amount = 1290
  chooseAbove('setHuiyuan', null)
  await pass()
  expect(waived()).toBe(30)
})

test('a login that lapses as the checkout opens leads to the next one, and the sale is its clerk’s', async () => {
  const login = { lapsed: true }
  // Reads the flag at the time of each request, so that the same paths fail before the login and
  // answer after it.
  const unlessLapsed = (data: object) => () => (login.lapsed ? { code: -23, msg: '请先登录' } : { data })
  const { element, pages, page, services, sentTo } = await open(Confirm, '', {
    stored: { pos_list: [line(1)] },
    answers: {
      ...CHECKOUT,
      '/api/user/pay': { data: [] },
      '/api/worker/guide/curr': unlessLapsed({ userId: 3, name: '小陈', identity: 'clerk' }),
      '/api/order/preview': unlessLapsed({ amt_total: 1250 }),
    },
  })
  const opened = () => pages.navigateTo.mock.calls
  // Both the clerk and the preview request are refused, yet the login page opens once. Without
  // that guard two login pages would lie on top of each other.
  expect(opened()).toEqual([['/pages/login/index?back=1']])
  emit(page, 'onHide')
  emit(page, 'onShow')
  await tapText('重新计算')
  expect(opened()).toHaveLength(2)
  emit(page, 'onHide')
  login.lapsed = false
  // A new token followed by onShow is how the page learns of a login made elsewhere. It then has
  // to load the clerk again as well as the price, or the order would go out without the guider.
  services.token.set('next')
  emit(page, 'onShow')
  await pass()
  expect(element.textContent).toMatch(/小陈.*收款￥12.5/)
  await tapText('收款')
  expect(sentTo('/api/order/preview').at(-1)).toMatchObject({ guider_ids: [3] })
})

test('the cash to collect is that of the preview which the tap has begun', async () => {
  // The answer is cloned when the request is made, not when it arrives 500 ms later. A change made
  // in between shows up in the following preview, just as with a server that has already read its
  // price.
  const answer: { data: OrderPreview } = { data: { amt_total: 1250 } }
  const { kept } = await open(Confirm, '', {
    stored: { pos_list: [line(1)] },
    answers: {
      '/api/order/config': { data: {} },
      '/api/worker/guide/curr': { data: { userId: 3, identity: 'clerk' } },
      '/api/user/pay': { data: [{ name: '线下支付', payment: 'offline', paymentDetail: 'offline' }] },
      '/api/order/preview': () => new Promise((resolve) => setTimeout(resolve, 500, structuredClone(answer))),
    },
  })
  await pass(500)
  answer.data.amt_total = 1300
  await tapText('收款￥12.5')
  // The tap starts a fresh preview, and the ways to pay are held back until it is in. Offering
  // them sooner would hand the old 1250 over to the cash page instead of 1300.
  expect(document.body.textContent).not.toContain('线下支付')
  await pass(500)
  await tapText('线下支付')
  expect(kept.get('pos_pay')).toMatchObject({ obj: { guider_ids: [3] }, result: { amt_total: 1300 } })
})

test("a price that changes while the customer's code is scanned is not charged before it was told", async () => {
  const due = { amt_total: 2810 }
  const { feedback, sentTo } = await open(Confirm, '', {
    stored: { pos_list: [line(1)] },
    answers: {
      ...CHECKOUT,
      '/api/user/pay': {
        data: [{ name: '扫码收款', payment: 'wxpay', paymentDetail: 'zjReverseScanWxPay' }],
      },
      '/api/order/preview': () => ({ data: { ...due } }),
      '/api/order/create': { data: { order_id: 7 } },
    },
  })
  // The price rises from ¥28.10 to ¥42.80 while the camera is open, which is after checkout has
  // shown its amount and before it makes the order.
  vi.mocked(platform.scanner.scan).mockImplementation(async () => {
    due.amt_total = 4280
    return '134567'
  })
  // The first round sends no order, because the amount differs from the one shown. In the second
  // the cashier has seen ¥42.80 and it still holds, so the order is made.
  for (const charged of [0, 1]) {
    await tapText('收款')
    await tapText('扫码收款')
    await pass()
    expect(sentTo('/api/order/create')).toHaveLength(charged)
  }
  expect(feedback.toast).toHaveBeenCalledWith('应收金额已变为¥42.80，请确认后再收款')
})

const SOLD_OUT = { amt_total: 1250, unsupported: [{ spec_id: 2, msg: '库存仅剩0件' }] }

// Both rows end in the same question, whether the stock ran out before the first tap or during a
// scan. The preview reports spec 2 as long as more than one item is asked for, and is content once
// the order is down to spec 1.
test.each([
  ['at checkout', true],
  ['while the payment code is scanned', false],
])('what sells out %s is left off the order only if the cashier agrees', async (_, isOutBefore) => {
  const stock = { isOut: false }
  const { sentTo } = await openCheckout(TWO_LINES, {
    '/api/order/preview': ({ params: { items } }) => ({
      data: stock.isOut && (items as object[]).length > 1 ? SOLD_OUT : { amt_total: 1250 },
    }),
    [CREATE]: { data: { order_id: 7 } },
  })
  vi.mocked(platform.scanner.scan).mockImplementation(async () => {
    stock.isOut = true
    return '134567'
  })
  // In the second row the first attempt runs up to the scan, where the stock runs out. That
  // attempt must not leave an order behind, which the check for no CREATE request below covers
  // too.
  if (isOutBefore) stock.isOut = true
  else for (const button of ['收款￥', '扫码收款']) await tapText(button)
  await pass()
  await tapText('收款￥')
  expect(document.body.textContent).toContain('是否先移出')
  expect(sentTo(CREATE)).toEqual([])
  await tapText('确认')
  await tapText('扫码收款')
  await pass()
  expect(sentTo(CREATE)).toMatchObject([{ items: [{ spec_id: 1 }] }])
})

// The cash page asks for a preview of its own before it makes an order. If that lists something as
// unsupported, the page goes back to checkout, where the cashier can drop the line, and no order
// is made for a part of the goods.
test('cash for what has sold out meanwhile is not taken: checkout asks first', async () => {
  const obj = { payment: 'offline', payment_detail: 'offline', items: [{ spec_id: 1 }, { spec_id: 2 }] }
  const { sentTo, pages, feedback } = await open(Money, '', {
    stored: {
      pos_list: [line(1), goods('面膜', { specId: 2 })],
      pos_pay: { obj, result: { amt_total: 1250 } },
    },
    answers: { '/api/order/preview': { data: SOLD_OUT }, [CREATE]: { data: { order_id: 7 } } },
  })
  await tapText('确定')
  await pass()
  expect(feedback.toast).toHaveBeenCalledWith('面膜库存仅剩0件，请重新收款')
  expect([sentTo(CREATE), pages.navigateBack.mock.calls.length]).toEqual([[], 1])
})

test('cash is taken once, and a shortfall only after the question', async () => {
  const obj = { payment: 'offline', payment_detail: 'offline', items: [{ spec_id: 1 }] }
  const { sentTo, element } = await open(Money, '', {
    stored: { pos_list: [line(1)], pos_pay: { obj, result: { amt_total: 9990 } } },
    answers: {
      '/api/order/preview': { data: { amt_total: 9990 } },
      // The order takes 500 ms to be made, so the second tap on the button falls into that time
      // and would make a second order if the first were not remembered.
      [CREATE]: () => new Promise((resolve) => setTimeout(resolve, 500, { data: { order_id: 7 } })),
      [DETAIL]: { data: { order_id: 7, pay_state: 3 } },
    },
  })
  await receive('50')
  await tapText('确定')
  // 9990 fen are due and 5000 were received, so 49.9 yuan are missing. Declining the question must
  // leave no order, and with 100 yuan the change is 0.10.
  expect(document.body.textContent).toContain('少49.9元')
  await tapText('取消')
  await pass(500)
  expect(sentTo(CREATE)).toEqual([])

  await receive('100')
  expect(element.querySelector('.change')?.textContent).toBe('0.10')
  await tapText('确定')
  await tapText('确定')
  await pass(1000)
  // Checkout hands over the payment detail "offline", and the cash page replaces it by the way the
  // money was taken, here "cash". The bill has no scanned codes, hence no binding.
  expect(sentTo(CREATE)).toEqual([{ ...obj, payment_detail: 'cash' }])
  expect([element.textContent?.includes('收款成功'), sentTo(BIND)]).toEqual([true, []])
})

// A price that fell is told just like one that rose, because the change to give back differs
// either way. The first tap merely updates the amount: 5000 − 4280 leaves 7.20. The second tap
// makes the order.
test.each([
  ['risen', 2810],
  ['fallen', 4990],
])('cash is taken for the price of the moment, which the cashier sees first: it has %s', async (_, seen) => {
  const obj = { payment: 'offline', payment_detail: 'offline', items: [{ spec_id: 1 }] }
  const { sentTo, element, feedback } = await open(Money, '', {
    stored: { pos_list: [line(1)], pos_pay: { obj, result: { amt_total: seen } } },
    answers: { '/api/order/preview': { data: { amt_total: 4280 } }, [CREATE]: { data: { order_id: 7 } } },
  })
  await receive('50')
  await tapText('确定')
  expect(feedback.toast).toHaveBeenCalledWith('应收金额已变为¥42.80，请确认后再收款')
  expect([element.querySelector('.change')?.textContent, sentTo(CREATE)]).toEqual(['7.20', []])
  await tapText('确定')
  expect(sentTo(CREATE)).toHaveLength(1)
})

test('who looks into another app whether the money has come finds how it was taken, also after a reload', async () => {
  const obj = { payment: 'offline', payment_detail: 'offline', items: [{ spec_id: 1 }] }
  const { services, sentTo } = await open(Money, '', {
    stored: { pos_list: [line(1)], pos_pay: { obj, result: { amt_total: 1990 } } },
    answers: { '/api/order/preview': { data: { amt_total: 1990 } }, [CREATE]: { data: { order_id: 7 } } },
  })
  await tapText('现金收款')
  await tapText('自有微信收款')
  await tapText('确定')
  // A second Money on the same services plays the reload. What the first component held in its own
  // state is not available to it, so the chosen way of payment has to be in the hand-over that was
  // kept.
  mountComponent(Money, services)
  await tapText('确定')
  await pass()
  expect(sentTo(CREATE)).toMatchObject([{ payment_detail: 'selfWxPay' }])
})

/**
 * Makes an answer that arrives after the given time on the fake clock. Each request starts its own
 * timer, so a test can step in while one is still open.
 */
const late =
  <T>(ms: number, data: T) =>
  () =>
    new Promise<{ data: T }>((resolve) => setTimeout(resolve, ms, { data }))
/**
 * The price is 0 unless a test replaces the preview. Test bodies further up may use this constant
 * because they run after the whole module is loaded; the tables of test.each are evaluated at once
 * and need their constants declared above them.
 */
const CHECKOUT = {
  '/api/order/config': { data: {} },
  '/api/worker/guide/curr': { data: { userId: 3 } },
  '/api/order/preview': { data: { amt_total: 0 } },
}

// The order is made at 500 ms and its detail arrives at 1000 ms. Leaving after 100 ms falls into
// the first request, leaving after 600 ms into the second. In both cases the sale has to be
// finished without its page: bill emptied, hand-over removed, code 11 bound once.
test.each([
  ['made', 100],
  ['asked for', 600],
])('cash whose page is left while the order is %s is not sold again', async (_, leftAfter) => {
  const obj = { payment: 'offline', payment_detail: 'offline', items: [{ spec_id: 1 }] }
  const { sentTo, kept, services, element, page } = await open(Bill, '', {
    answers: {
      ...CHECKOUT,
      '/api/order/preview': { data: { amt_total: 1250 } },
      '/api/user/pay': { data: [] },
      [CREATE]: late(500, { order_id: 7 }),
      [DETAIL]: late(500, { order_id: 7, pay_state: 3 }),
      [BIND]: {},
    },
  })
  writeBill([{ ...line(1, 11), goodsName: '洁面乳' }])
  writeHandOver({ obj, result: { amt_total: 1250 } } as HandOver)
  for (const hooks of page.listeners) hooks.onShow?.()
  await pass()
  expect(element.textContent).toContain('洁面乳')
  const checkout = mountComponent(Confirm, services)
  const money = mountComponent(Money, services)
  await pass()
  await tapText('确定')
  await pass(leftAfter)
  money.unmount()
  // After the cash page is gone, checkout is the page on top. Its onShow must find that the sale
  // is over and go back once, as a checkout left open could sell the same bill again.
  vi.mocked(platform.pages.current).mockReturnValue(checkout.page)
  for (const hooks of checkout.page.listeners) hooks.onShow?.()
  await pass(2000)
  expect([readBill(), kept.has('pos_pay'), sentTo(BIND).length]).toEqual([[], false, 1])
  expect(platform.pages.navigateBack).toHaveBeenCalledOnce()
  expect(element.textContent).not.toContain('洁面乳')
})

test('an order is followed although checkout was left while it was made', async () => {
  const { unmount } = await open(Confirm, '', {
    stored: { pos_list: [line(1)] },
    answers: {
      ...CHECKOUT,
      '/api/user/pay': { data: [{ name: '付款码', payment: 'zj', paymentDetail: 'zjReverseScanWxPay' }] },
      [CREATE]: late(500, { order_id: 7 }),
    },
  })
  await tapText('收款￥0')
  await pass()
  await tapText('付款码')
  // The page is unmounted while the order is still being made. Its answer has to open the cash
  // page nevertheless, because otherwise nobody would follow a payment that may already be under
  // way.
  unmount()
  await pass(1000)
  expect(vi.mocked(platform.pages.navigateTo).mock.lastCall?.[0]).toBe('/pages_third/pos/money?id=7')
})

// With creditPay the order already exists, so the money goes to /api/order/pay/new with the id
// from the query, which is why it is the string "7". The bill in the storage belongs to another
// sale; its code 11 must not be bound to this order.
test('a settlement pays the order that is there, and binds no codes', async () => {
  const { sentTo } = await open(Money, 'id=7&creditPay=1', {
    stored: {
      pos_list: [line(1, 11)],
      pos_pay: { obj: { payment_detail: 'offline' }, result: { amt_total: 1 } },
    },
    answers: {
      '/api/order/pay/new': { data: {} },
      [DETAIL]: { data: { order_id: 7, pay_state: 3, items: [{ spec_id: 1 }] } },
    },
  })
  await tapText('确定')
  await pass()
  expect(sentTo('/api/order/pay/new')).toMatchObject([{ order_id: '7', payment_detail: 'cash' }])
  expect([sentTo(DETAIL).length, sentTo(CREATE), sentTo(BIND)]).toEqual([1, [], []])
})

test('a payment that never comes is asked for 11 times and then cancelled', async () => {
  const { sentTo, element } = await open(Money, 'id=7', {
    answers: { [DETAIL]: { data: { order_id: 7, pay_state: 2, amt_total: 1990 } }, [CANCEL]: {} },
  })
  await pass(30_000)
  // Detail requests less state requests gives the number of polls, because one detail request is
  // deducted for each state request. After the eleventh the payment is withdrawn once, and the
  // amount shown is that of the order, 1990 fen.
  expect([sentTo(DETAIL).length - sentTo(STATE).length, sentTo(CANCEL).length]).toEqual([11, 1])
  expect(element.textContent).toMatch(/收款失败\s*¥?19\.90/)
})

test.each([
  ['network drops', new HttpFailure('network')],
  ['login lapses', { code: -23, msg: '请先登录' }],
])('cash whose %s after the order is still being confirmed, and never withdrawn', async (_, failure) => {
  const obj = { payment: 'offline', payment_detail: 'offline', items: [{ spec_id: 1, num: 1 }] }
  const record = { order_id: 7, pay_state: 2 }
  let isOver = false
  const { sentTo, element, services } = await open(Money, '', {
    stored: { pos_list: [line(1, 11)], pos_pay: { obj, result: { amt_total: 1990 } } },
    answers: {
      '/api/order/preview': { data: { amt_total: 1990 } },
      [CREATE]: { data: { order_id: 7 } },
      // Fails until isOver is set and then returns a copy of the record, so a later change of
      // pay_state reaches the page through its next request and in no other way.
      [DETAIL]: () => (isOver ? { data: { ...record } } : failure),
      [STATE]: {},
      [BIND]: {},
    },
  })
  await tapText('确定')
  await pass(15_000)
  isOver = true
  services.token.set('next')
  await pass(5000)
  // Cash is already in the drawer, so neither fifteen seconds of failures nor an unpaid state may
  // lead to a withdrawal. The page keeps asking until the order counts as paid, and then binds the
  // code once.
  expect(element.textContent).toContain('收款确认中')
  record.pay_state = 3
  await pass(5000)
  expect(element.textContent).toContain('收款成功')
  expect([sentTo(CREATE).length, sentTo(CANCEL), sentTo(BIND).length]).toEqual([1, [], 1])
})

test('codes of a sale that was left are bound by the next visit of the till, once it is paid', async () => {
  const record = { order_id: 7, pay_state: 2 }
  const answers: FreshOptions['answers'] = {
    ...CHECKOUT,
    '/api/user/pay': { data: [{ name: '收款码', payment: 'zj', paymentDetail: 'zjScanWxPay' }] },
    [CREATE]: { data: { order_id: 7, pay_state: 2, scan_img_url: 'code.png' } },
    [STATE]: {},
    [DETAIL]: () => ({ data: { ...record } }),
    [BIND]: {},
  }
  const { services, kept, sentTo } = await open(Confirm, '', { stored: { pos_list: [line(1, 11)] }, answers })
  await tapText('收款￥0')
  await pass()
  await tapText('收款码')
  await pass()
  // As soon as the order exists its lines leave the bill, so the next customer starts with an
  // empty one. The codes therefore have to be kept elsewhere until the payment is known.
  expect(kept.has('pos_list')).toBe(false)
  // The first visit finds the order unpaid and must not bind anything. Unmounting at once leaves
  // the second visit to ask again on its own.
  mountComponent(Bill, services).unmount()
  await pass()
  expect(sentTo(BIND)).toEqual([])
  record.pay_state = 3
  mountComponent(Bill, services)
  await pass()
  expect(sentTo(BIND)).toMatchObject([{ orderId: 7, compatible: [{ specId: '1', codeId: [11] }] }])
})

test('a payment that can only be withdrawn later is given up then', async () => {
  const answers = { [DETAIL]: { data: { order_id: 7, pay_state: 2 } }, [STATE]: {}, [CANCEL]: { code: 1 } }
  const { element, sentTo } = await open(Money, 'id=7', { answers })
  await pass(20_000)
  expect(element.textContent).toContain('收款确认中')
  // The answers object is shared with the services, so replacing an entry takes effect from the
  // next request. The page keeps trying to withdraw while it is refused, and stops once that
  // succeeds, as the unchanged count of requests shows.
  Object.assign(answers, { [CANCEL]: {} })
  await pass(4000)
  expect(element.textContent).toContain('收款失败')
  const cancels = sentTo(CANCEL).length
  await pass(10_000)
  expect(sentTo(CANCEL)).toHaveLength(cancels)
})

test('a failed sale that is paid from the page of its order is a success on the return, and withdrawn only once', async () => {
  const order = { order_id: 7, order_state: 1, pay_state: 2 }
  const { element, page, sentTo } = await open(Money, 'id=7', {
    answers: { [DETAIL]: () => ({ data: { ...order } }), [STATE]: {}, [CANCEL]: {} },
  })
  await pass(20_000)
  const shown = []
  // The failure on the screen is not final: each onShow asks for the order again. With state 2 it
  // stays a failure and is not withdrawn a second time; with state 3 it turns into a success.
  for (const pay_state of [2, 3]) {
    order.pay_state = pay_state
    emit(page, 'onShow')
    await pass(5000)
    shown.push(element.textContent?.match(/收款(失败|成功)/)?.[0])
  }
  expect([shown, sentTo(CANCEL).length]).toEqual([['收款失败', '收款成功'], 1])
})

/** An order whose code the customer is to scan, as a server keeps it. */
function payeeOrder() {
  // The state that all the answers below share. A test changes pay_state to play the customer's
  // payment, and order_state shows whether the till has cancelled the order.
  const order = { order_id: 7, order_state: 1, pay_state: 2 }
  const answers: FreshOptions['answers'] = {
    ...USER,
    ...CHECKOUT,
    '/api/order/preview': { data: { amt_total: 1250 } },
    '/api/user/pay': { data: [{ name: '收款码', payment: 'zj', paymentDetail: 'zjScanWxPay' }] },
    [CREATE]: { data: { order_id: 7, pay_state: 2, scan_img_url: 'code.png' } },
    // A copy, since a page holding the object itself would see a payment without asking for it.
    [DETAIL]: () => ({ data: { ...order } }),
    [STATE]: {},
    // Withdrawing the payment leaves order_state alone; the order is closed just by
    // /api/order/cancel. Both are refused once the order is paid, so a till that comes too late
    // learns that the money has arrived.
    [CANCEL]: () => (order.pay_state === 3 ? { code: 1, msg: '订单已支付' } : {}),
    [BIND]: {},
    '/api/order/cancel': () => {
      if (order.pay_state === 3) return { code: 1, msg: '订单已支付' }
      order.order_state = 0
      return {}
    },
  }
  return { order, answers }
}

test.each([
  ['shown and is withdrawn', 'zjScanWxPay', {}, true],
  ['shown and is paid in the same moment', 'zjScanWxPay', { pay_state: 3 }, false],
  ['scanned and the bank declines', 'zjReverseScanWxPay', {}, true],
  ['scanned and the customer pays in their app', 'zjReverseScanWxPay', { pay_state: 3 }, false],
])(
  'the bill of a code that is %s can come back only if nobody can pay it',
  async (_, way, change, isBack) => {
    const { order, answers } = payeeOrder()
    // The server sends scan_img_url just for a code the customer scans. It then appears as img in
    // the URL of the cash page, which tells a code on display from one that the cashier has
    // scanned.
    const isShown = way === 'zjScanWxPay'
    Object.assign(answers, {
      '/api/user/pay': { data: [{ name: '收款码', payment: 'zj', paymentDetail: way }] },
      [CREATE]: { data: { order_id: 7, pay_state: 2, ...(isShown && { scan_img_url: 'code.png' }) } },
    })
    const till = await open(Bill, '', {
      stored: { pos_visit: 1, pos_list: [{ ...line(1, 11), goodsName: '洁面乳' }] },
      answers,
    })
    const checkout = mountComponent(Confirm, till.services)
    await pass()
    chooseAbove('setHuiyuan', { userId: 8, vipName: '吴桐' })
    await pass()
    vi.mocked(platform.scanner.scan).mockResolvedValue('134567')
    await tapText('收款￥')
    await tapText('收款码')
    await pass()
    checkout.unmount()
    // The bill stays mounted underneath but hidden, as in a real page stack. It has to hold back
    // from asking about the order until it is shown again.
    till.page.state.shown = false
    const url = `/pages_third/pos/money?id=7${isShown ? '&img=code.png' : ''}`
    const money = mountComponent(Money, till.services, { url })
    await pass(20_000)
    if (!isShown) expect(money.element.textContent).toContain('收款失败')
    // While the cash page is open, even after a failure, the bill is not given back and the order
    // is not cancelled, because the customer could still pay it.
    expect([readBill(), till.sentTo('/api/order/cancel')]).toEqual([[], []])
    Object.assign(order, change)
    money.unmount()
    till.page.state.shown = true
    await pass(5000)
    expect([till.element.textContent?.includes('上一单未付款'), readBill()]).toEqual([isBack, []])
    if (isBack) await tapText('恢复账单')
    expect(till.element.textContent?.includes('洁面乳')).toBe(isBack)
    // An unpaid order is cancelled before its bill is offered, so nobody can pay for goods that
    // are being sold anew. A paid one stays open and has its code bound. The chosen member returns
    // together with the lines.
    expect([order.order_state, till.sentTo(BIND).length]).toEqual(isBack ? [0, 0] : [1, 1])
    const next = mountComponent(Confirm, till.services)
    await pass()
    expect(next.element.textContent?.includes('吴桐')).toBe(isBack)
  },
)

test.each([
  ['the same customer', '恢复账单', [1, 2]],
  ['the next one', '不恢复', [2]],
])(
  'what is scanned after an unpaid code waits until the cashier has said whose it is: of %s',
  async (_, answer, sold) => {
    const { answers } = payeeOrder()
    const till = await open(Bill, '', {
      stored: { pos_visit: 1, ...parked([line(1)]) },
      answers: Object.assign(answers, {
        '/api/goods/override/spec/detail': { data: { specId: 2, stockDto: { nAvailable: 3 } } },
      }),
    })
    till.page.state.shown = false
    const money = mountComponent(Money, till.services, { url: '/pages_third/pos/money?id=7&img=code.png' })
    await pass()
    platform.events.emit('getScanUrl', '6902')
    expect(till.feedback.toast).toHaveBeenLastCalledWith('添加商品请返回开单')
    money.unmount()
    till.page.state.shown = true
    // A mere tick, without the time that the requests need, so that the mask can be seen while the
    // earlier order is still being settled.
    await nextTick()
    // Nor does a hand begin another one meanwhile.
    expect(till.services.loading.mask).toBe(true)
    platform.events.emit('getScanUrl', '6902')
    await pass(5000)
    expect([till.services.loading.mask, readBill()]).toEqual([false, []])
    platform.events.emit('getScanUrl', '6902')
    await tapText(answer)
    await pass()
    expect(readBill().map(({ specId }) => specId)).toEqual(sold)
    // The text is scanned three times: over the cash page, under the mask and while the question
    // is open. The first was refused aloud and does not count; the other two wait for the answer
    // and make a quantity of 2.
    expect(readBill().at(-1)?.num).toBe(2)
  },
)

const CASH = { obj: { payment: 'offline', payment_detail: 'offline' }, result: { amt_total: 1250 } }

// The last column is the order_state expected after leaving. A declined payment code leaves nobody
// with the money, so its order is closed. In the other two rows the cashier has confirmed cash,
// and closing the order would lose a sale that was paid for.
test.each([
  ['a payment code that the bank declines', 'id=7', parked([line(1)]), 0],
  ['cash without a confirmation', '', { pos_pay: { ...CASH, obj: { ...CASH.obj, items: [] } } }, 1],
  ['the settlement of a sale on credit', 'id=7&creditPay=1', { pos_pay: CASH }, 1],
])(
  'whoever leaves %s unpaid cancels its order only if nobody has the money',
  async (_, query, stored, state) => {
    const { order, answers } = payeeOrder()
    Object.assign(answers, { [CREATE]: { data: { order_id: 7 } }, '/api/order/pay/new': {} })
    const { unmount } = await open(Money, query, { stored, answers })
    if (query !== 'id=7') await tapText('确定')
    await pass(20_000)
    // Twenty seconds of waiting do not close the order in any row. For the declined code it is the
    // leaving that does.
    expect(order.order_state).toBe(1)
    unmount()
    await pass(5000)
    expect(order.order_state).toBe(state)
  },
)

test.each([
  ['is on the bill', () => {}, [{ specId: 2 }]],
  [
    'has paid by a code, too',
    () => {
      // The second argument says whether the order was paid. Parking takes the lines off the bill
      // and a paid order does not bring them back, so this customer's bill is empty afterwards.
      parkBill(8)
      unparkBill(8, true)
    },
    [],
  ],
])(
  'an order that could not be cancelled at once is cancelled although the next customer %s, and brings no bill back',
  async (_, goOn, bill) => {
    const { order, answers } = payeeOrder()
    const till = await open(Bill, '', {
      stored: { pos_visit: 1, ...parked([line(1)]) },
      answers: Object.assign(answers, {
        [CANCEL]: { code: 1, msg: '支付结果确认中' },
        '/api/goods/override/spec/detail': { data: { specId: 2, stockDto: { nAvailable: 3 } } },
      }),
    })
    platform.events.emit('getScanUrl', '6902')
    await pass(10_000)
    // The withdrawal is still refused here, so the order stays open, while the next customer's
    // goods are taken on as usual.
    expect([order.order_state, readBill()]).toMatchObject([1, [{ specId: 2 }]])
    goOn()
    Object.assign(answers, { [CANCEL]: {} })
    await pass(5000)
    // Once the withdrawal is accepted the old order is closed in the background. Its bill is not
    // offered any more, since the till has moved on to another customer, and a message is all the
    // cashier gets.
    expect([order.order_state, readBill()]).toMatchObject([0, bill])
    expect(till.feedback.toast).toHaveBeenLastCalledWith('之前的扫码订单：已取消收款')
    expect(till.element.textContent).not.toContain('上一单未付款')
  },
)

// Cash may be taken just where the earlier order could be closed. In the last row the withdrawal
// itself is accepted, but the order has been paid meanwhile and refuses to be cancelled, so the
// success of the withdrawal alone does not decide.
test.each([
  ['surely cancelled', {}, {}, 1],
  ['still being confirmed', {}, { code: 1, msg: '支付结果确认中' }, 0],
  ['scanned, which the server has yet to hear', { pay_state: 1 }, { code: 1, msg: '没有支付中的订单' }, 0],
  ['paid while the cashier was asked', { pay_state: 3 }, {}, 0],
])('cash beside an earlier order for a code that is %s', async (_, meanwhile, cancelled, made) => {
  const obj = { payment: 'offline', payment_detail: 'offline', items: [{ spec_id: 1, num: 1 }] }
  const { order, answers } = payeeOrder()
  const { sentTo } = await open(Money, '', {
    stored: {
      pos_list: [line(1)],
      pos_pay: { obj, result: { amt_total: 1250 } },
      payments_under_way: [{ subject: 'sale:1x1', note: '收款 ¥12.5', since: Date.now() }],
    },
    answers: {
      ...answers,
      [CANCEL]: cancelled,
      [ORDERS]: { data: [{ ...order, items: [{ spec_id: 1, num: 1 }] }] },
    },
  })
  // The order changes while the question is open, so what the page knew before asking is out of
  // date. It has to rely on the answers it gets after the cashier's yes.
  vi.mocked(platform.feedback.modal).mockImplementationOnce(async () => {
    Object.assign(order, meanwhile)
    return true
  })
  await tapText('确定')
  await pass()
  // The two values go together: where a new order is made the old one has state 0, and where none
  // is made the old one stays open.
  expect([order.order_state, sentTo(CREATE).length]).toEqual([1 - made, made])
})

test("a bill that comes back behind the camera doesn't mix with the one begun there", async () => {
  const lines = [goods('洁面乳', {})]
  const terms = { member: { userId: 8, vipName: '吴桐' }, guides: [] }
  await open(Bill, '', {
    stored: { pos_visit: 1, ...parked(lines, terms) },
    answers: {
      ...USER,
      '/api/goods/override/spec/detail': {
        data: { specId: 2, goodsName: '面膜', stockDto: { nAvailable: 3 } },
      },
    },
  })
  vi.mocked(platform.scanner.scan).mockImplementation(async () => {
    // The unpaid order is settled while the camera is open, before the scanned text is returned.
    // Neither the old lines nor the old member may slip into the bill that the scan begins.
    unparkBill(7, false)
    return '6902'
  })
  await tapText('点击添加')
  await pass()
  expect([readBill(), readTerms()]).toMatchObject([[{ goodsName: '面膜' }], undefined])
})

// parkBill takes spec 1 off the bill, and unparkBill with false reports its order as unpaid. The
// lines return if the bill is still empty in the same visit; a bill of spec 2, a second parked one
// or a new visit each keep them away.
test.each<[string, () => void, number | undefined]>([
  ['no other was begun', () => {}, 1],
  ['the next customer has one', () => writeBill([line(2)]), 2],
  [
    "the next customer's is parked too",
    () => {
      writeBill([line(2)])
      parkBill(8)
    },
    undefined,
  ],
  ['the till was opened anew', () => beginBill(2), undefined],
])('where %s, a bill that comes back replaces none', (_, goOn, onTheBill) => {
  freshServices({ stored: { pos_visit: 1, pos_list: [line(1)] } })
  parkBill(7)
  goOn()
  unparkBill(7, false)
  // This is the cashier's yes to restoring the bill. It is given just where a bill is on offer,
  // and the other rows have to show that none is.
  if (parkedBill()?.isUnpaid) settleParked(true)
  expect(readBill()[0]?.specId).toBe(onTheBill)
})

test.each<[string, PosLine[], () => void, number | undefined]>([
  ['nothing else was sold', [line(1)], () => {}, 1],
  ['the next customer has a bill', [line(1)], () => writeBill([line(2)]), undefined],
  ['the next one had one before it', [], () => {}, undefined],
  ['the till was opened anew', [line(1)], () => beginBill(2), undefined],
])(
  'where %s, an order that an earlier release has left to a phone is still followed',
  (_, lines, goOn, comesBack) => {
    // pos_parked is stored without the pos_open_orders list that parked() adds. The order has to
    // be followed all the same, even if its lines can no longer be given back.
    freshServices({ stored: { pos_visit: 1, pos_parked: { orderId: 7, lines } } })
    goOn()
    expect(openOrders()).toEqual([7])
    unparkBill(7, false)
    expect([openOrders(), parkedBill()?.lines[0]?.specId]).toEqual([[], comesBack])
  },
)

test('each phone that is scanned while a member is chosen is looked for', async () => {
  const { sentTo } = await open(Choose, '', { answers: { '/api/vip/list': { data: [] } } })
  for (const phone of ['13800138000', '13900139000']) {
    platform.events.emit('getScanUrl', phone)
    await pass()
    // Looks at the latest request, so the second phone has to cause a search of its own and the
    // result of the first must not end the listening.
    expect(sentTo('/api/vip/list').at(-1)).toMatchObject({ phone })
  }
})

const [MAIN, RIVERSIDE] = [
  { shop_id: 4, name: '总店' },
  { shop_id: 5, name: '滨江店' },
]

// The whole text is compared, so with one store the component must render nothing. With two it
// names the store given by /api/shop/info, not simply the list.
test.each([
  ['in one store', [MAIN], ''],
  ['in two stores', [MAIN, RIVERSIDE], '正在为「总店」开单'],
])('who works %s is told for which one they sell only if there is another', async (_, data, note) => {
  const { element } = await open(StoreNote, '', {
    answers: {
      '/api/app/config/template': { data: { app: { purpose: 'agent' } } },
      '/api/shop/info': { data: { shop: MAIN } },
      '/api/radar/action': {},
      '/api/seller/shops': { data },
    },
  })
  await pass()
  expect(element.textContent).toBe(note)
})

test("what was settled for one customer's bill is not the next one's", () => {
  freshServices()
  const terms: BillTerms = {
    guides: [],
    member: { userId: 8 },
    isOnCredit: false,
    waivesChange: false,
    smallChange: '',
    remark: '',
  }
  // A bill ends either by closeBill or by losing its last line. Terms kept while the bill is empty
  // are ignored, or a late answer at checkout would give the next customer the member chosen for
  // this one.
  for (const end of [closeBill, () => writeBill([])]) {
    writeBill([line(1)])
    keepTerms(terms)
    expect(readTerms()).toEqual(terms)
    end()
    // Checkout may still hear a late answer.
    keepTerms(terms)
    writeBill([line(2)])
    expect(readTerms()).toBeUndefined()
  }
})

// The cashier's answer decides: "true" means it is the same sale, so no second order is made;
// "false" means another customer, so cash may go on; undefined is a dialog that was merely closed,
// and then nothing happens.
test.each([
  ['zjScanWxPay', 'the same customer', true, 'code.png'],
  ['zjReverseScanWxPay', 'the next customer', false, undefined],
  ['zjReverseScanWxPay', 'a cashier who only goes back', undefined, undefined],
])(
  'goods that are scanned again while a phone may still pay them (%s) cost %s no cash before the cashier was asked',
  async (paymentDetail, _, isKnown, scan_img_url) => {
    const { answers } = payeeOrder()
    const { services, sentTo, kept, unmount } = await open(Confirm, '', {
      stored: { pos_list: [line(1)] },
      answers: {
        ...answers,
        '/api/user/pay': {
          data: [
            { name: '手机支付', payment: 'zj', paymentDetail },
            { name: '线下支付', payment: 'offline', paymentDetail: 'offline' },
          ],
        },
        [CREATE]: { data: { order_id: 7, pay_state: 2, scan_img_url } },
        [CANCEL]: { code: 1, msg: '支付结果确认中' },
        // Others have sold more since.
        [ORDERS]: { data: [] },
      },
    })
    vi.mocked(platform.scanner.scan).mockResolvedValue('134567')
    await tapText('收款￥')
    await tapText('手机支付')
    await pass()
    unmount()
    // Removes what the first sale handed over, so a pos_pay found at the end can just come from
    // the second one.
    kept.delete('pos_pay')
    const { modal } = platform.feedback
    expect(modal).not.toHaveBeenCalled()

    writeBill([line(1)])
    mountComponent(Confirm, services)
    await pass()
    vi.mocked(modal).mockResolvedValueOnce(isKnown)
    await tapText('收款￥')
    if (isKnown === false) await tapText('线下支付')
    await pass()
    expect(vi.mocked(modal).mock.calls).toMatchObject([[{ confirmText: '是这一单' }]])
    // The single CREATE request is that of the first payment. Choosing cash makes no order at
    // checkout yet; it hands the sale over to the cash page, which is seen from pos_pay.
    expect([sentTo(CREATE).length, kept.has('pos_pay')]).toEqual([1, isKnown === false])
  },
)

test('what is scanned beside a sale that is paid is on the next bill, but for the payment code that is read twice', async () => {
  const { order, answers } = payeeOrder()
  const till = await open(Bill, '', {
    stored: { pos_visit: 1 },
    answers: Object.assign(answers, {
      '/api/goods/override/spec/detail': { data: { specId: 2, stockDto: { nAvailable: 3 } } },
    }),
  })
  till.page.state.shown = false
  // Records the payment code that was just charged. A scanner often reads it twice, and the second
  // reading must neither count as goods nor raise the message about adding them.
  chargedCode(till.services).text = '134567'
  const money = mountComponent(Money, till.services, { url: '/pages_third/pos/money?id=7' })
  await pass()
  platform.events.emit('getScanUrl', '134567')
  expect(till.feedback.toast).not.toHaveBeenCalled()
  platform.events.emit('getScanUrl', '6902')
  expect(till.feedback.toast).toHaveBeenLastCalledWith('添加商品请返回开单')
  order.pay_state = 3
  await pass(2000)
  expect(money.element.textContent).toContain('收款成功')
  // After the success the payment code is still ignored, but the goods are kept for the next bill.
  // The reading of 6902 during the payment was refused, which is why the bill ends up with a
  // quantity of 1.
  for (const text of ['134567', '6902']) platform.events.emit('getScanUrl', text)
  await pass()
  // The way home would lose them.
  expect([...money.element.querySelectorAll('button')].map(({ textContent }) => textContent)).toEqual([
    '继续开单',
  ])
  money.unmount()
  till.page.state.shown = true
  emit(till.page, 'onShow')
  await pass()
  expect(till.sentTo('/api/goods/override/spec/detail')).toMatchObject([{ sku: '6902' }])
  expect(readBill()).toMatchObject([{ specId: 2, num: 1 }])
})

test("a code that was shown for long may have been scanned in the end: its order isn't cancelled at once", async () => {
  const { order, answers } = payeeOrder()
  // The server hears of the payment late.
  Object.assign(order, { pay_state: 1 })
  const { unmount } = await open(Money, 'id=7&img=code.png', {
    stored: parked([line(1)]),
    answers: { ...answers, [CANCEL]: { code: 1, msg: '支付结果确认中' } },
  })
  await pass(180_000)
  unmount()
  await pass(1000)
  // The withdrawal is refused, so the customer may have paid although the till has not heard of
  // it. The order stays open and its lines do not return to the bill.
  expect([order.order_state, readBill()]).toEqual([1, []])
})

test('a till that is loaded anew offers no bill before its first payment surely ends', async () => {
  const { order, answers } = payeeOrder()
  const refused = { code: 1, msg: '支付结果确认中' }
  const { element } = await open(Bill, '', {
    stored: { pos_visit: 1, ...parked([{ ...line(1), goodsName: '洁面乳' }]) },
    answers: Object.assign(answers, { [CANCEL]: refused }),
  })
  await pass(10_000)
  expect(element.textContent).toContain('收款确认中')
  // It is cancelled, but no answer tells.
  Object.assign(answers, {
    [CANCEL]: {},
    '/api/order/cancel': () => {
      // The cancellation takes effect on the server but its answer is lost, so the till cannot yet
      // tell that the order is closed.
      order.order_state = 0
      return new HttpFailure('timeout')
    },
  })
  // Runs the clock until the server has closed the order, in small steps so as to stop right after
  // it. At that moment the bill must still be empty; it is offered a little later, when a further
  // request has told how the order stands.
  while (order.order_state) await pass(100)
  expect(readBill()).toEqual([])
  await pass(4000)
  await tapText('恢复账单')
  expect(element.textContent).toContain('洁面乳')
})

// A server may call an order unpaid until the money comes.
test.each([1, 2])(
  'a code for the customer, whose order has the state %d, is shown and followed until its page is left',
  async (pay_state) => {
    const { element, sentTo, unmount } = await open(Money, 'id=7&img=code.png', {
      stored: { pos_pay: { obj: { payment_detail: 'zjScanWxPay' }, result: { amt_total: 1250 } } },
      answers: { [DETAIL]: { data: { order_id: 7, pay_state } }, [STATE]: {}, [CANCEL]: {} },
    })
    await pass(20_500)
    expect(element.textContent).toContain('让客户扫一扫收款码')
    const polls = () => sentTo(DETAIL).length - sentTo(STATE).length
    const asked = polls()
    unmount()
    await pass(5000)
    // Without a code on display the polling ends after 11 requests. A code that is still shown can
    // be paid at any time, so it has to go on for longer, until leaving the page stops it and
    // withdraws the payment once.
    expect(asked).toBeGreaterThan(11)
    expect([polls(), sentTo(CANCEL).length]).toEqual([asked, 1])
  },
)

test('a login that lapses while a customer pays by the code is offered, and the money is seen after it', async () => {
  const { order, answers } = payeeOrder()
  const login = { lapsed: false }
  const { element, pages, page, services } = await open(Money, 'id=7&img=code.png', {
    stored: { pos_pay: { obj: { payment_detail: 'zjScanWxPay' }, result: { amt_total: 1250 } } },
    answers: {
      ...answers,
      [DETAIL]: () => (login.lapsed ? { code: -23, msg: '请先登录' } : { data: { ...order } }),
    },
  })
  login.lapsed = true
  await pass(5000)
  // Polling continues into the lapsed login for five seconds, yet the login page is opened once
  // and not for every refused request.
  expect(pages.navigateTo.mock.calls).toEqual([['/pages/login/index?back=1']])
  emit(page, 'onHide')
  Object.assign(order, { pay_state: 3 })
  login.lapsed = false
  services.token.set('next')
  emit(page, 'onShow')
  await pass(5000)
  expect(element.textContent).toContain('收款成功')
})

test('a credit sale binds the codes of the specs that were ordered, and no others', async () => {
  const obj = {
    payment: 'none',
    vip_user_id: 8,
    vip_user_name: '吴桐',
    items: [{ spec_id: 10 }, { spec_id: 9 }],
  }
  const { sentTo } = await open(Money, '', {
    stored: { pos_list: [line(10, 12, 11), line(5, 51), line(9, 91)], pos_pay: { obj, result: {} } },
    answers: { [CREATE]: { data: { order_id: 7 } }, [BIND]: {} },
  })
  // Code 51 belongs to spec 5, which is on the bill but not in the order, so it is left out. The
  // list is compared by position: spec 9 comes before 10, in the ascending order in which an
  // object lists integer-like keys, while the codes of a spec keep the order of the scans, 12
  // before 11.
  const compatible = [
    { specId: '9', codeId: [91] },
    { specId: '10', codeId: [12, 11] },
  ]
  expect(sentTo(BIND)).toMatchObject([{ orderId: 7, buyerUserId: 8, buyerName: '吴桐', compatible }])
})

/**
 * No amount is due at the till, so opening the cash page makes the order at once, without a tap.
 */
const CREDIT_SALE = { obj: { payment: 'none', items: [{ spec_id: 1, num: 1 }] }, result: {} }

test('a credit sale whose answer is lost is found among the orders by the next visit', async () => {
  const stored = { pos_list: [line(1, 11)], pos_pay: CREDIT_SALE }
  const first = await open(Money, '', { stored, answers: { [CREATE]: new HttpFailure('timeout') } })
  expect(first.element.textContent).toContain('没有收到下单结果')
  // New services that receive nothing but the kept storage, like a browser after a reload. The
  // order with the same items is taken as the one whose answer was lost; creating it again would
  // sell the goods twice.
  const reloaded = await open(Money, '', {
    stored: Object.fromEntries(first.kept),
    answers: { [ORDERS]: { data: [{ order_id: 7, items: [{ spec_id: 1, num: 1 }] }] }, [BIND]: {} },
  })
  await pass()
  expect([first.sentTo(CREATE).length, reloaded.sentTo(CREATE)]).toEqual([1, []])
  expect(reloaded.sentTo(BIND)).toMatchObject([{ orderId: 7, compatible: [{ specId: '1', codeId: [11] }] }])
  expect(reloaded.element.textContent).toContain('赊销成功')
})

/**
 * The answers of a test are spread last and so replace the defaults. The one way to pay is a scan
 * of the customer's code, which lets a test reach the order with two taps.
 */
const openCheckout = (stored: Record<string, unknown>, answers: FreshOptions['answers']) =>
  open(Confirm, '', {
    stored,
    answers: {
      ...CHECKOUT,
      '/api/user/pay': {
        data: [{ name: '扫码收款', payment: 'zhongjin', paymentDetail: 'zjReverseScanWxPay' }],
      },
      '/api/order/preview': { data: { amt_total: 1990 } },
      ...answers,
    },
  })

const TWO_LINES = { pos_list: [line(1), line(2)] }

// An order counts as possibly the lost one if its items match, it is not cancelled and its time
// fits. Three seconds before the attempt still fit, as two clocks may differ; two minutes before
// do not. Without a time the cashier has to be asked about it, too. In the other rows the question
// asks for a check by hand instead.
test.each([
  ['is of that moment', { t_created: '2026-12-28 10:04:57' }, {}, '是这一单'],
  ['has no time', {}, {}, '是这一单'],
  ['has been cancelled', { order_state: 0 }, {}, '已核对，继续'],
  ['is the customer before', { t_created: '2026-12-28 10:03:00' }, {}, '已核对，继续'],
  ['has one line less than the bill has by now', {}, TWO_LINES, '已核对，继续'],
])('no member pays twice unasked after a lost answer: an order %s', async (_, order, since, confirmText) => {
  // t_created carries no time zone, and the rows fit this clock when read as +08:00.
  vi.setSystemTime('2026-12-28T10:05:00+08:00')
  const first = await openCheckout({ pos_list: [line(1)] }, { [CREATE]: new HttpFailure('timeout') })
  chooseAbove('setHuiyuan', { userId: 8, vipName: '吴桐' })
  vi.mocked(platform.scanner.scan).mockResolvedValue('134567')
  for (const button of ['收款￥', '扫码收款']) await tapText(button)
  await pass()
  expect(first.sentTo(CREATE)).toMatchObject([{ vip_user_id: 8 }])
  first.unmount()

  // The second checkout knows the first attempt from the kept storage alone. In the last row
  // pos_list is replaced by two lines, so the order of one line no longer matches the bill.
  const { element, sentTo } = await openCheckout(
    { ...Object.fromEntries(first.kept), ...since },
    {
      [ORDERS]: { data: [{ order_id: 7, pay_state: 3, items: [{ spec_id: 1, num: 1 }], ...order }] },
      // It was the last piece.
      '/api/order/preview': { data: { amt_total: 0, unsupported: [{ spec_id: 1, msg: '库存仅剩0件' }] } },
    },
  )
  expect(element.textContent).toContain('吴桐')
  const { modal } = platform.feedback
  // The question stays unanswered for good. If an order were made before the cashier had decided,
  // the last check would find it.
  vi.mocked(modal).mockReturnValue(new Promise(() => {}))
  await tapText('收款￥')
  expect(vi.mocked(modal).mock.lastCall?.[0]).toMatchObject({ confirmText })
  // An order without a time or a name must not put the word "undefined" in front of the cashier.
  expect(vi.mocked(modal).mock.lastCall?.[0].content).not.toContain('undefined')
  expect(sentTo(CREATE)).toEqual([])
})

test('of two tills that sell the same goods, each finds its own sale after a lost answer', async () => {
  vi.setSystemTime('2026-12-28T10:05:00+08:00')
  const sale = { pay_state: 3, items: [{ spec_id: 1, num: 1 }], shop: { name: '滨江店' } }
  // The attempt began at 10:05:00. Orders 7 and 8 follow within a minute and are both possible;
  // order 9 is four minutes later and is not asked about.
  const payments_under_way = [{ subject: 'sale:1x1', note: '收款 ¥12.5', since: Date.now() }]
  await openCheckout(
    { pos_list: [line(1)], payments_under_way },
    {
      [ORDERS]: {
        data: [
          { ...sale, order_id: 9, t_created: '2026-12-28 10:09:00' },
          { ...sale, order_id: 8, t_created: '2026-12-28 10:05:40', collect_nick_name: '小李' },
          { ...sale, order_id: 7, t_created: '2026-12-28 10:05:01', guiders: [{ name: '小陈' }] },
        ],
      },
    },
  )
  const { modal } = platform.feedback
  vi.mocked(modal).mockResolvedValueOnce(false).mockResolvedValueOnce(true)
  await tapText('收款￥')
  await pass()
  // The orders are asked about one by one in the order of the list, with the time, the store and
  // the person, so that the cashier can tell the tills apart. After the no to order 8, the yes to
  // order 7 opens the page that follows it.
  expect(vi.mocked(modal).mock.calls.map(([{ content }]) => content)).toEqual([
    expect.stringMatching(/10:05:40，滨江店，收款人：小李/),
    expect.stringMatching(/10:05:01，滨江店，导购：小陈/),
  ])
  expect(platform.pages.redirectTo).toHaveBeenCalledWith('/pages_third/pos/money?id=7')
})

test('a refused credit sale stays handed over', async () => {
  const { kept } = await open(Money, '', {
    stored: { pos_list: [line(1)], pos_pay: CREDIT_SALE },
    answers: { [CREATE]: { code: 1, msg: '库存不足' } },
  })
  // A refusal is a clear answer: no order exists, so the sale can be tried again. toEqual also
  // ensures that the attempt left nothing extra in the hand-over.
  expect(kept.get('pos_pay')).toEqual(CREDIT_SALE)
})
