/*
 * Drives the mounted checkout page against scripted server answers and checks what it shows and
 * which requests it sends. A helper fills the store, mounts the page and waits for the first
 * preview to go out; the tests then tap buttons by their text, wait for texts and compare the
 * request bodies in the order of sending. Orders are refused with 库存不足 unless a test scripts
 * another answer, so that text is the sign that an order really went out. Answers given as
 * functions run at each request, so changing a variable between two steps changes the server. A
 * Deferred holds an answer back until the test has done something in between.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import type { CheckoutLine, SpecialOrderContext, Unsupported } from '@/common/api/cart'
import type { HomeConfig, MineConfig } from '@/common/api/home'
import type { PresentEntry } from '@/common/api/market'
import type { DeliverySwitches } from '@/common/api/shop'
import { Deferred } from '@/common/deferred'
import { platform } from '@/platform'
import { HttpFailure } from '@/platform/http'
import { emit } from '@/platform/pages'
import { typePassword } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { type Answer, type Answers, freshServices, type SentRequest } from '../../../tests/support/services'
import Checkout from './order.vue'

// Some tests fake Date. The real clock has to be back even after a failed one, or the next test
// would inherit the fake.
afterEach(() => void vi.useRealTimers())

/**
 * The buyer's default address. Tests choose another one by spreading this with a new addr_id, so
 * the id alone tells in a request body which address was priced.
 */
const home = {
  addr_id: 1,
  name: '林晓晴',
  phone: '13800138001',
  province: '浙',
  city: '杭',
  county: '西',
  detail: '路',
}
/**
 * Spec ids follow from goods ids: goods 2 has spec 20, which is what the refusals below name.
 * Prices are in hundredths, so 5000 is shown as 50. The extra fields are spread last and replace
 * whole fields: who passes a spec must give its id as well.
 */
const line = (id: number, more?: Partial<CheckoutLine>): CheckoutLine => ({
  goods_id: id,
  goods_name: `商品${id}`,
  num: 1,
  spec: { spec_id: id * 10, price: 5000 },
  ...more,
})
/**
 * A gift that costs nothing but takes a real-name record. It is goods 2 with spec 20, the same
 * pair as line(2), so a refusal of that pair can name either, depending on what the order holds.
 */
const importedGift: PresentEntry = {
  goods_id: 2,
  id_required: 1,
  num: 1,
  spec: { spec_id: 20, price: 0 },
  _specs: [],
  is_present: true,
  _check: true,
  _disabled: null,
}

/**
 * What a test may vary. A preview given here is placed before the other answers, so an entry for
 * the same path among those would win.
 */
interface Given {
  preview?: Answer<'/api/order/preview'>
  answers?: Answers
  lines?: CheckoutLine[]
  purpose?: 'dealer'
  mine?: MineConfig
  query?: string
  /** How the shop's goods can travel. */
  ships?: DeliverySwitches
  /** Of the inviter whom the buyer has agreed to take. */
  shareCode?: string
  /** The pools have come before the checkout opens. */
  knowsPools?: boolean
  /** What the window has kept through a reload: the company's configuration and the shop have yet to come. */
  stored?: Record<string, unknown>
}

/**
 * Resolves once the first preview has been sent, not once it is answered. A test can therefore act
 * while the first price is still on its way, and has to wait for a text when it needs the price.
 */
async function open(given: Given) {
  const { preview = { data: { amt_total: 5000 } }, answers, lines, purpose, mine, query = '' } = given
  const config: HomeConfig = { app: { purpose: purpose ?? 'social_mall' }, mine }
  const shop = { shop_id: 1, name: '旗舰店', config: given.ships }
  const { services, sent, sentTo, feedback, pages, kept } = freshServices({
    token: 'test',
    stored: given.stored,
    answers: {
      '/api/app/config/template': { data: config },
      '/api/home/conf': { data: { shop } },
      '/api/user/profile': { data: { info: { user_id: 1, phone: home.phone } } },
      '/api/user/address/default/info': { data: home },
      '/api/user/pay': { data: [{ name: '支付宝', value: 'alipay' }] },
      '/api/order/preview': preview,
      '/api/order/create': { code: 1, msg: '库存不足' },
      ...answers,
    },
  })
  const { store } = services
  // After a reload nothing is put into the store by hand: goods, shop and configuration must come
  // from what was stored and from the answers. Lines and share code given together with stored
  // values are ignored.
  if (!given.stored) {
    store.homeConfig = config
    store.shop = shop
    store.shareCode = given.shareCode ?? null
    // Only a missing list gets the default goods; an empty one stays empty and gives a checkout
    // without goods.
    store.setNowList(lines ?? [line(1)])
  }
  // Has to come before mounting, or the page would open without the pools and the two cases of
  // knowing them would be the same.
  if (given.knowsPools) await services.warehouse.getPolicy()
  const { element, page } = mountComponent(Checkout, services, { url: `/pages/cart/order${query}` })
  // Reads the log anew at each call, in the order of sending. The path must match exactly, so
  // calls below /api/order/pay aren't counted, nor are orders that go by another route.
  const bodies = (call: string) =>
    sent.filter(({ path }) => path === `/api/order/${call}`).map(({ params }) => params)
  // textContent joins neighbouring elements without a gap, so a name, a price and a number are
  // looked for as one string. The wait ends at the first match: a text that was there before
  // proves nothing about a later step.
  const shows = (text: string) => vi.waitFor(() => expect(element.textContent).toContain(text))
  async function tap(text: string) {
    // The whole text of the button must match, apart from outer spaces, and the last such button
    // in the document is taken. It is looked up again at each try, since the page may render it
    // late.
    const find = () =>
      [...element.querySelectorAll('button')].findLast((one) => one.textContent?.trim() === text)
    const button = await vi.waitUntil(find)
    button.click()
  }
  // Without goods nothing is priced, and waiting for a preview would run into the timeout.
  if (store.nowList.length) await vi.waitUntil(() => bodies('preview').length)
  return { services, sent, sentTo, kept, store, element, page, pages, feedback, bodies, shows, tap }
}

test('an address chosen during the first preview is priced, and only its answer counts', async () => {
  const late = new Deferred<{ data: { amt_total: number } }>()
  // The answer for address 1 is held back, while that for address 2 comes at once, so the two
  // arrive in the reverse order of asking.
  const preview = ({ params }: SentRequest) =>
    params.addr_id === 1 ? late.promise() : { data: { amt_total: 7700 } }
  const { store, shows } = await open({ preview })
  store.setAddress({ ...home, addr_id: 2 })
  await shows('合计：77')
  // Had the late answer counted, the total would fall from 77 to 1.
  late.resolve({ data: { amt_total: 100 } })
  // Gives the late answer a turn to reach the page. Without it the last check would pass on the
  // text that is still there from before.
  await new Promise((resolve) => setTimeout(resolve))
  await shows('合计：77')
})

test('goods of another shop are picked up there, in its ways', async () => {
  const address = { province: '浙江省', city: '杭州市', county: '西湖区', detail: '文三路1号' }
  const other = { shop_id: 2, name: '分店', address, config: { logistics_self_take: 1 } }
  const answers = { '/api/home/conf': { data: { shop: other } } }
  // The line names shop 2 while the store is in shop 1. That difference is what makes the checkout
  // load the other shop.
  const { store, sentTo, shows, tap } = await open({ answers, lines: [line(1, { shop_id: 2 })] })
  await shows('分店')
  await tap('自提')
  await shows('文三路1号')
  // Exactly one request for the ways to pay, and that for the shop of the goods: none may go out
  // for shop 1 first.
  expect(sentTo('/api/user/pay')).toMatchObject([{ shopId: '2' }])
  // The checkout works with the other shop for itself and leaves the one the buyer is browsing in
  // as it was.
  expect(store.shop?.shop_id).toBe(1)
})

test("what a team buys isn't ready at the time that is chosen for its pick-up", async () => {
  const lines = [line(1, { _group: { group_id: 1, duration: 24 } })]
  const { element, shows, tap } = await open({ lines, ships: { logistics_self_take: 1 } })
  await shows('开团24小时内')
  // The hint about the chosen time belongs to picking up only. Checking that it is absent first
  // makes its appearance after the tap mean something.
  expect(element.textContent).not.toContain('所选时间')
  await tap('自提')
  await shows('成功后才开始备货，所选时间仅供商家参考。')
})

test('a coupon of the address that does not fit is tried once and dropped', async () => {
  const preview = { data: { coupon_list: [{ coupon_id: 5, available: false }] } }
  const { bodies, shows } = await open({ preview, query: '?s=cart&couponId=5' })
  await shows('支付宝')
  // The first preview goes without a coupon and brings the list, the second tries coupon 5, and
  // the third drops it as the answer still calls it unavailable. A fourth would mean that it is
  // tried in a loop.
  expect(bodies('preview').map(({ coupon_id }) => coupon_id)).toEqual(['', 5, ''])
})

test('a coupon that another way of delivery makes fit is chosen then', async () => {
  const { store, bodies, shows } = await open({
    preview({ params }) {
      // The coupon fits address 2 only, whether or not it is sent along.
      return { data: { amt_total: 5000, coupon_list: [{ coupon_id: 5, available: params.addr_id === 2 }] } }
    },
    query: '?couponId=5',
  })
  await shows('支付宝')
  store.setAddress({ ...home, addr_id: 2 })
  await vi.waitUntil(() => bodies('preview').length === 5)
  // At address 1 the coupon is tried and dropped, which takes three previews. Address 2 is priced
  // without it first; that answer lists it as available, so the fifth preview brings it back.
  expect(bodies('preview').map(({ coupon_id }) => coupon_id)).toEqual(['', 5, '', '', 5])
})

test('a coupon that another address rules out is back with the former one, and is tried once', async () => {
  const { store, bodies, shows } = await open({
    // It is listed as available until the order is priced with it.
    preview({ params: { addr_id, coupon_id } }) {
      return {
        data: { amt_total: 5000, coupon_list: [{ coupon_id: 5, available: addr_id === 1 || !coupon_id }] },
      }
    },
    query: '?couponId=5',
  })
  await shows('支付宝')
  // The second number is the total of previews so far, not those of one address: two at address 1,
  // then two more, three more and two more.
  for (const [addr_id, previews] of [
    [2, 4],
    [3, 7],
    [1, 9],
  ] as const) {
    store.setAddress({ ...home, addr_id })
    await vi.waitUntil(() => bodies('preview').length === previews)
  }
  // Each entry is the address and the coupon, so '2 ' is address 2 without one. Address 2 is first
  // priced with the coupon still chosen. After the drop its answer lists the coupon as available
  // again, yet it isn't tried a second time there; a new address allows one new try.
  expect(bodies('preview').map((body) => `${body.addr_id} ${body.coupon_id}`)).toEqual([
    '1 ',
    '1 5',
    '2 5',
    '2 ',
    '3 ',
    '3 5',
    '3 ',
    '1 ',
    '1 5',
  ])
})

// Four ways of naming one coupon, which must all end at coupon 6. In the second the link's own
// couponId is 5, and the offer decides against it.
test.each([
  ["the user's copy", 'couponId=31'],
  ['another copy of the same coupon', 'couponId=5&offerId=6'],
  ['its offer', 'couponId=6'],
  ['the live that it was chosen in', '', { scene: 'live', offerId: 6 }],
])('the coupon to be used is chosen by %s', async (_, named, _specilObj?: SpecialOrderContext) => {
  // Coupon 5 is the user's copy 30 and coupon 6 is copy 31, so the 31 of the first case can only
  // be meant as a copy.
  const coupon_list = [5, 6].map((coupon_id) => ({ coupon_id, coupon_user_id: coupon_id + 25, available: 1 }))
  const { bodies, shows } = await open({
    preview: { data: { coupon_list } },
    query: `?s=cart&${named}`,
    lines: [line(1, { _specilObj })],
  })
  await shows('支付宝')
  // Whatever the link named, the server is sent the coupon's own id, and coupon 5 isn't tried on
  // the way.
  expect(bodies('preview').map(({ coupon_id }) => coupon_id)).toEqual(['', 6])
})

/**
 * Opens the list by the row that shows the coupon's name and taps the first card, which takes off
 * a coupon that is chosen. It needs a coupon named 满减券 that is already in use. If the row isn't
 * there, nothing is tapped and the wait for the card times out.
 */
async function takeOffCoupon(element: Element) {
  const rows = [...element.querySelectorAll('button')]
  rows.find(({ textContent }) => textContent?.includes('满减券'))?.click()
  const card = await vi.waitUntil(() => element.querySelector<HTMLElement>('.coupon'))
  card.click()
}

test('a coupon with which the server prices nothing can be taken off', async () => {
  const coupon_list = [{ coupon_id: 5, coupon_name: '满减券', available: 1 }]
  const { element, shows, tap } = await open({
    // The refusal carries no coupon list. The buyer can only get at the coupon if the page still
    // has the list from the preview before it.
    preview: ({ params }) =>
      params.coupon_id ? { code: 1, msg: '优惠券已失效' } : { data: { amt_total: 5000, coupon_list } },
    query: '?couponId=5',
  })
  await shows('优惠券已失效')
  await takeOffCoupon(element)
  await shows('合计：50')
  // The new total and the end of the old error are awaited separately, as the total alone wouldn't
  // show that the error has left the page.
  await vi.waitFor(() => expect(element.textContent).not.toContain('优惠券已失效'))
  await tap('提交订单')
  await shows('库存不足')
})

test('no more points are used than the order was priced with', async () => {
  const coupon_list = [{ coupon_id: 5, coupon_name: '满减券', available: 1 }]
  // Points pay for a fifth of what is left to pay.
  const { element, bodies, shows, tap } = await open({
    preview({ params }) {
      // With the coupon 4000 is due and 800 points may be used; without it 5000 and 1000. The
      // server takes no more than a fifth, whatever number is sent.
      const due = params.coupon_id ? 4000 : 5000
      const integral_info = { available: 1, score: due / 5, amount: due / 5 }
      const amt_total = due - Math.min(Number(params.point_num), due / 5)
      return { data: { amt_total, coupon_list, integral_info } }
    },
    query: '?couponId=5',
  })
  await shows('合计：40')
  element.querySelector<HTMLElement>('[role="switch"]')?.click()
  await shows('合计：32')
  await takeOffCoupon(element)
  // Taking the coupon off while 800 points are chosen gives 5000 - 800 = 4200 and a new offer of
  // 1000. The page must ask once more with 1000 to arrive at 4000, so 40 is shown only after that
  // second round.
  await shows('合计：40')
  await tap('提交订单')
  await shows('库存不足')
  // Compares the last preview with the order: the points that are placed must be those that the
  // shown total was worked out with.
  const [priced, placed] = [bodies('preview').at(-1), bodies('create')[0]].map((body) => body?.point_num)
  expect([priced, placed]).toEqual([1000, 1000])
})

test('points whose offer keeps changing are spent as they were priced', async () => {
  let score = 0
  const { element, bodies, shows, tap } = await open({
    preview({ params }) {
      // Each answer offers 100 points more than the one before, so the page can never catch up by
      // asking again.
      score += 100
      const integral_info = { available: 1, score, amount: score }
      return { data: { amt_total: 5000 - Number(params.point_num), integral_info } }
    },
  })
  await shows('合计：50')
  element.querySelector<HTMLElement>('[role="switch"]')?.click()
  await shows('合计：48')
  // Turning points on asks with the 100 offered first. That answer offers 200, which is asked for
  // once, and the following offer of 300 is left alone. Without that limit the previews would go
  // on without end.
  expect(bodies('preview').map(({ point_num }) => point_num)).toEqual([0, 100, 200])
  await tap('提交订单')
  await shows('库存不足')
  // By now 300 or more have been offered, but the total of 48 stands for 200.
  expect(bodies('create')[0]?.point_num).toBe(200)
})

test('points that a fallen price has no room for are refused once', async () => {
  let price = 5000
  // A function, since the limit follows the price: 1000 points at 5000, and 800 at 4000.
  const most = () => price / 5
  const { element, bodies, shows, tap } = await open({
    preview({ params }) {
      const integral_info = { available: 1, score: most(), amount: most() }
      return { data: { amt_total: price - Math.min(Number(params.point_num), most()), integral_info } }
    },
    answers: {
      '/api/order/create': ({ params }) =>
        params.point_num === most() ? { code: 1, msg: '库存不足' } : { code: 1, msg: '积分抵扣已变化' },
    },
  })
  await shows('合计：50')
  element.querySelector<HTMLElement>('[role="switch"]')?.click()
  await shows('合计：40')
  // The page still shows 40 with 1000 points. Submitting prices the order again with those 1000,
  // and the server takes only 800 of them: 4000 - 800 = 3200.
  price = 4000
  await tap('提交订单')
  await shows('合计：32')
  await shows('积分抵扣已变化')
  await tap('提交订单')
  await shows('库存不足')
  // A total that falls from 40 to 32 doesn't hold the first order up, so it goes out with 1000
  // points and is refused. The second must carry the 800 of the new offer, or it would be refused
  // for ever.
  expect(bodies('create').map(({ point_num }) => point_num)).toEqual([1000, 800])
})

test('an offer that has ended since the goods were chosen is told, and its row shows the price of now', async () => {
  const { feedback, shows } = await open({
    preview: { data: { amt_goods: 14_000, amt_total: 13_000 } },
    lines: [line(1, { num: 2, spec: { spec_id: 10, price: 2800 } }), line(2, { num: 1 })],
    answers: {
      '/api/goods/detail': ({ params }) => {
        const id = Number(params.goods_id)
        // Goods 1 was chosen at 2800 and now costs 4500; goods 2 is still at 5000. So 2 x 4500 +
        // 5000 makes the 14000 that the preview gives for the goods.
        return { data: { goods_id: id, spec: [{ spec_id: id * 10, price: id === 1 ? 4500 : 5000 }] } }
      },
    },
  })
  // The name 商品1, the price 45 and x2, run together by textContent.
  await shows('商品145x2')
  await vi.waitFor(() => expect(feedback.toast).toHaveBeenCalledWith(expect.stringContaining('¥130.00')))
})

test('an order waits for its price, carries its context, and tells why it was refused', async () => {
  const price = new Deferred<{ data: { amt_total: number } }>()
  // The scene is 0 so that the body below shows it isn't dropped as an empty value. The address is
  // number 9, unlike the default one, which must not be used.
  const _specilObj = { scene: 0, foreignId: 4, address: { ...home, addr_id: 9 }, sourceOrderId: 77 }
  const { bodies, shows, tap } = await open({
    preview: () => price.promise(),
    lines: [line(1, { _specilObj })],
  })
  // The tap comes before any price is known. It has to be remembered: the order goes out after the
  // answer, without a second tap.
  await tap('提交订单')
  price.resolve({ data: { amt_total: 5000 } })
  await shows('库存不足')
  expect(bodies('create')).toEqual([
    {
      items: [{ goods_id: 1, spec_id: 10, num: 1, remark: '' }],
      type: 'agent',
      source_order_id: 77,
      scene: 0,
      foreign_id: 4,
      source: '',
      logistics_type: 'express',
      addr_id: 9,
      coupon_id: '',
      point_num: 0,
      remark: '',
      payment: 'alipay',
      payment_detail: 'alipay',
    },
  ])
})

test('picked-up goods are booked into the store that is named last', async () => {
  // Both requests for the ways to pay wait for this one promise: that of the opened page, and that
  // of the submission.
  const late = new Deferred<void>()
  const ways = { data: [{ name: '支付宝', value: 'alipay' }] }
  const shops = [8, 9].map((shop_id) => ({ shop_id, shop_name: `${shop_id}号店` }))
  const { element, sentTo, feedback, bodies, shows, tap } = await open({
    mine: { order: { showSelectStore: 1 } },
    lines: [line(1, { _specilObj: { order_type: 'agent' } })],
    answers: {
      '/api/manager/shops': { data: shops },
      '/api/user/pay': () => late.promise().then(() => ways),
    },
  })
  // Waits for the second store before counting the radio buttons, as an index into a list that is
  // still loading could pick nothing. The choice counts only after 确定.
  async function choose(at: number) {
    await shows('9号店')
    element.querySelectorAll<HTMLElement>('[role=radio]')[at]?.click()
    await tap('确定')
  }
  await shows('确认收货入库到门店')
  element.querySelector<HTMLElement>('[role=switch]')?.click()
  // The switch is on but no store is named yet, so this tap leads to the choice instead of an
  // order.
  await tap('提交订单')
  await shows('请选择入库门店')
  await choose(0)
  await tap('提交订单')
  // The second request shows that the submission with store 8 is under way and held up. Only then
  // does the buyer change to store 9.
  await vi.waitUntil(() => sentTo('/api/user/pay').length === 2)
  await tap('8号店')
  await choose(1)
  late.resolve()
  // The held-up submission may end in a message or in an order. Waiting for either lets an order
  // with the wrong store reach the last check instead of ending in a timeout.
  await vi.waitUntil(() => feedback.toast.mock.calls.length || bodies('create').length)
  await tap('提交订单')
  await vi.waitUntil(() => bodies('create').length)
  // Exactly one order, for store 9. Store 8 was right when the submission began, but not when it
  // went out.
  expect(bodies('create')).toMatchObject([{ inStockShopId: 9 }])
})

// Four shapes of an answer that gives no order to place: an error code, no data at all, a limit on
// purchases, and a lack of balance. The last two come as successful answers, so the code alone
// doesn't tell.
test.each<[string, Given['preview']]>([
  ['系统繁忙', { code: 1, msg: '系统繁忙' }],
  ['请稍后重试', { data: null }],
  ['每人限购1件', { data: { purchase_limit_msg: '每人限购1件' } }],
  ['余额不足，请找上级充值', { data: { policy_balance_lack: true } }],
])('under the standing error %s, submitting previews again', async (error, preview) => {
  const { bodies, shows, tap } = await open({ preview })
  await shows(error)
  await tap('提交订单')
  // The tap asks the server again rather than repeating the old error, since the cause may have
  // gone.
  await vi.waitUntil(() => bodies('preview').length === 2)
  expect(bodies('create')).toEqual([])
})

// Each case lacks one thing that an order needs. The real-name record is missing in three ways:
// the list is empty, the list can't be had, or only a gift in the order asks for it. A failed list
// must stop the order just like an empty one.
test.each<[string, Given]>([
  ['点击去签约>>>', { preview: { code: -30, msg: '请先签约' } }],
  ['由于地址行政区划更新', { preview: { data: { wrong_address: {} } } }],
  ['请选择收货地址', { answers: { '/api/user/address/default/info': { data: null } } }],
  [
    '您未选择安装方式,请选择后提交',
    {
      mine: { order: { assemblyMethods: { title: '安装方式', arr: ['上门'] } } },
      preview: { data: { order_item_list: [{ orderItemSupportRemark: 1 }] } },
    },
  ],
  [
    '请选择用途',
    {
      answers: {
        '/api/page/extends/fields': {
          data: [{ fieldName: 'use', frontFieldName: '用途', visible: 1, required: 1 }],
        },
      },
    },
  ],
  [
    '实名认证',
    { lines: [line(1, { id_required: 1 })], answers: { '/api/user/realname/list': { data: [] } } },
  ],
  [
    '实名认证',
    {
      lines: [line(1, { id_required: 1 })],
      answers: { '/api/user/realname/list': { code: 1, msg: '无记录' } },
    },
  ],
  [
    '实名认证',
    {
      lines: [line(1, { _common_market: { _present: { present_all_num: 1, list: [importedGift] } } })],
      answers: { '/api/user/realname/list': { data: [] } },
    },
  ],
])('submitting stops at %s', async (text, given) => {
  const { bodies, shows, tap } = await open(given)
  // Once the ways to pay are there, they can't be what stops the submission.
  await shows('支付宝')
  await tap('提交订单')
  await shows(text)
  expect(bodies('create')).toEqual([])
})

test('who orders to an address that was changed elsewhere sees it first', async () => {
  // The page opens with the default address, whose detail is 路, while asking for that address by
  // itself gives 新街, as if it had been edited on another device.
  const detail = vi.fn(() => ({ data: { ...home, detail: '新街' } }))
  const { bodies, shows, tap, feedback } = await open({ answers: { '/api/user/address/detail': detail } })
  await shows('支付宝')
  await tap('提交订单')
  await shows('新街')
  await vi.waitUntil(() => feedback.toast.mock.calls.length)
  expect(feedback.toast.mock.calls).toEqual([['收货地址已变化，请确认后再提交']])
  expect(bodies('create')).toEqual([])
  await tap('提交订单')
  await vi.waitUntil(() => bodies('create').length)
  // The second tap asks again, but now compares with the address that was taken over and shown,
  // finds no difference and lets the order go.
  expect(detail).toHaveBeenCalledTimes(2)
})

// The last column is how often the address is asked after. A request that fails must not block the
// order. An order with its own address, or with virtual goods that aren't sent, makes no request
// at all.
test.each<[string, Given, number]>([
  ['nobody knows how it is now', {}, 1],
  ['the order brings its own', { lines: [line(1, { _specilObj: { address: home, sourceOrderId: 7 } })] }, 0],
  ['none is needed', { lines: [line(1, { feature: 'virtual' })], ships: { logistics_express: 0 } }, 0],
])('the address holds no order up where %s', async (_, given, asked) => {
  const { bodies, sentTo, shows, tap } = await open({
    ...given,
    answers: { '/api/user/address/detail': () => new HttpFailure('timeout') },
  })
  await shows('支付宝')
  await tap('提交订单')
  await vi.waitUntil(() => bodies('create').length)
  expect(sentTo('/api/user/address/detail')).toHaveLength(asked)
})

// The goods and the spec are the same in both lines, so only the position tells them apart. The
// server's second item asks for a remark, hence the link ends in at=1, counted from 0.
test('of two lines with the same spec, each opens its own packaging', async () => {
  const { pages, shows, tap } = await open({
    lines: [line(1), line(1)],
    mine: { order: { assemblyMethods: { title: '包装方式', ph: '请选择', arr: ['礼盒'] } } },
    preview: { data: { order_item_list: [{}, { orderItemSupportRemark: 1 }] } },
  })
  await shows('包装方式')
  await tap('包装方式 请选择')
  await vi.waitFor(() => expect(pages.navigateTo.mock.calls.join()).toMatch(/order_remark\?id=1&.*at=1$/))
})

test('back from signing the contract, the order is priced anew, with what was typed', async () => {
  let isSigned = true
  const preview = () =>
    isSigned
      ? { data: { amt_total: 5000, order_item_list: [{ orderItemSupportRemark: 1 }] } }
      : { code: -30, msg: '请先签约' }
  const { services, element, page, bodies, shows } = await open({ preview })
  await shows('合计：50')
  const remark = element.querySelector<HTMLInputElement>('input[placeholder*="商品备注"]')
  if (!remark) throw new Error('No remark')
  // Setting the value alone tells Vue nothing; the input event is what brings the text into the
  // page's state.
  remark.value = '刻字'
  remark.dispatchEvent(new Event('input'))
  // Nothing has been noted as changed, so showing the page again must not price the order: the
  // count of previews stays at 1.
  emit(page, 'onShow')
  await shows('合计：50')
  expect(bodies('preview')).toHaveLength(1)

  for (const [signed, text] of [
    [false, '请先签约'],
    [true, '合计：50'],
  ] as const) {
    isSigned = signed
    // This is what makes the next onShow ask for a price. The first round meets the unsigned
    // contract, the second the signed one.
    services.changes.note()
    emit(page, 'onShow')
    await shows(text)
  }
  await vi.waitFor(() => expect(element.textContent).not.toContain('请先签约'))
  const items = bodies('preview').flatMap((body) => body.items as { remark?: string }[])
  // One item per preview. The first was priced before anything was typed; the remark then survives
  // the refused preview and goes along with the one after it.
  expect(items.map((item) => item.remark)).toEqual([undefined, '刻字', '刻字'])
})

test('refused lines are removed on request, and the buyer submits anew', async () => {
  const preview = { data: { unsupported: [{ goods_id: 2, spec_id: 20, msg: '已售罄' }] } }
  const { store, sentTo, bodies, shows, tap } = await open({ preview, lines: [line(1), line(2)] })
  await shows('已售罄')
  await tap('提交订单')
  await tap('确定')
  // Confirming the removal prices what is left but places nothing: the buyer hasn't seen the new
  // total yet.
  await vi.waitUntil(() => bodies('preview').length === 2)
  expect(store.nowList.map(({ goods_id }) => goods_id)).toEqual([1])
  expect(bodies('create')).toEqual([])
  // What is sold out may have ruled out a store card.
  expect(sentTo('/api/user/pay').map(({ goodsIds }) => goodsIds)).toEqual(['1,2', '1'])
})

// The refusal is about the delivery, not the stock. Removing the line would lose goods that could
// still be picked up, so the buyer is only told to change the way.
test('what a shop only hands over stays in an order that was to be sent, for another way of delivery', async () => {
  const preview = { data: { unsupported: [{ goods_id: 1, spec_id: 10, msg: '不支持配送' }] } }
  const { store, shows, tap } = await open({ preview })
  await shows('不支持配送')
  await tap('提交订单')
  await shows('请更换配送方式')
  await tap('知道了')
  expect(store.nowList).toHaveLength(1)
})

test('the real-name record is that of the consignee, where the company wants it so', async () => {
  // The default record belongs to somebody else, and the fitting name has a space in front. The
  // match with the consignee must beat is_default and ignore the space.
  const list = [
    { realname_id: 1, username: '林建国', id_card: '1', is_default: 1 },
    { realname_id: 2, username: ' 林晓晴', id_card: '2', is_default: 0 },
  ]
  const { bodies, shows, tap } = await open({
    lines: [line(1, { id_required: 1 })],
    mine: { real: { nameRequieAddress: 1 } },
    answers: { '/api/user/realname/list': { data: list } },
  })
  await tap('提交订单')
  await shows('库存不足')
  expect(bodies('create')).toMatchObject([{ realname_id: 2, id_card: '2' }])
})

test("a member's order is shipped whole or not at all", async () => {
  const preview = { data: { unsupported: [{ goods_id: 2, spec_id: 20, msg: '库存不足' }] } }
  // Only the first line names a source order, yet that binds the whole order: the refused second
  // line may not be removed either.
  const lines = [line(1, { _specilObj: { sourceOrderId: 9 } }), line(2)]
  const { store, bodies, shows, tap } = await open({ preview, lines })
  await shows('库存不足')
  await tap('提交订单')
  await shows('一次发齐')
  await tap('知道了')
  expect(store.nowList).toHaveLength(2)
  expect(bodies('create')).toEqual([])
})

/**
 * A dealer with two pools that are both enabled; the tests expect 5 to be the one in use unless
 * something says otherwise. The ways to pay come from the pool's own path here.
 */
const DEALER: Given = {
  purpose: 'dealer',
  mine: { warehouse: { hasPolicy: true, showBtn: 1 } },
  answers: {
    '/api/policy/bank/allaccount': {
      data: { policyList: [5, 6].map((policyId) => ({ policyId, policyEnable: 1 })) },
    },
    '/api/policy/pay': { data: [{ name: '支付宝', value: 'alipay' }] },
  },
}

test.each<[string, Partial<CheckoutLine>, string]>([
  ['the pool in use', {}, '5'],
  ["the order's own pool", { _specilObj: { sourceOrderId: 9, policy_id: 7 } }, '7'],
])('whatever is looked at meanwhile, an order stays in %s and out of the cloud', async (_, more, pool) => {
  const { services, sent, page, shows, tap } = await open({ ...DEALER, lines: [line(1, more)] })
  await shows('支付宝')
  // The page has asked for the ways before. Counting from here makes the wait below end only at a
  // request that follows the changes.
  const before = sent.length
  // Everything the dealer could switch elsewhere is switched at once: the pool, the kind of stock
  // and the address. Only the address may have an effect on this order.
  services.warehouse.setPolicy({ policyId: 6 })
  services.warehouse.setDHType('online')
  services.store.setAddress({ ...home, addr_id: 2 })
  emit(page, 'onShow')
  await vi.waitUntil(() => sent.slice(before).some(({ path }) => path === '/api/policy/pay'))
  await tap('提交订单')
  await vi.waitUntil(() => sent.some(({ path }) => path.endsWith('create')))
  // Collects the requests of other order routes as well, so that one that slips into the cloud
  // adds a path to the set and fails the comparison.
  const orders = sent.filter(({ path }) => /preview|create|commit|policy\/pay/.test(path))
  expect(new Set(orders.map(({ path }) => path))).toEqual(
    new Set(['/api/order/preview', '/api/policy/pay', '/api/order/create']),
  )
  // Previews and orders name the pool in a header, the ways to pay in a parameter. Read together
  // they must give a single pool, before and after the switches.
  expect(new Set(orders.map(({ headers, params }) => headers['x-policy'] ?? params.policyId))).toEqual(
    new Set([pool]),
  )
})

// The goods names pool 6 while 5 is in use. When the pools are still unknown at the opening, the
// page must not ask for a price or for ways in pool 5 first.
test.each([false, true])(
  'a goods is bought from its own pool, with the pools known: %s',
  async (knowsPools) => {
    const { sent } = await open({ ...DEALER, knowsPools, lines: [line(1, { policy_id: 6 })] })
    const ways = await vi.waitUntil(() => sent.find(({ path }) => path === '/api/policy/pay'))
    const priced = sent.find(({ path }) => path === '/api/order/preview')
    expect([ways.params.policyId, priced?.headers['x-policy']]).toEqual(['6', '6'])
  },
)

test('a purchase that is made above the checkout, in another shop, leaves it its goods and its shop', async () => {
  const { store, element, page, bodies, shows, tap } = await open({})
  await shows('共1件')
  emit(page, 'onHide')
  // The store now holds what another checkout needs: a different shop, other goods, three pieces
  // and another address. This page is hidden and has to keep its own copy of all that.
  store.shop = { shop_id: 2, name: '分店', config: { logistics_store: 1 } }
  store.setNowList([line(2, { num: 3, _specilObj: { address: { ...home, addr_id: 9 } } })])
  // If the page followed the store it would render anew in this tick, and the next line would see
  // 共3件.
  await nextTick()
  expect(element.textContent).toContain('共1件')
  store.setNowList([])
  emit(page, 'onShow')
  await shows('旗舰店')
  // Coming back to unchanged goods needs no new price.
  expect(bodies('preview')).toHaveLength(1)
  await tap('提交订单')
  await shows('库存不足')
  expect(bodies('create')).toMatchObject([{ items: [{ goods_id: 1 }], logistics_type: 'express' }])
})

// The dealer's stored choice is online in each case, and the goods decide against it or go along.
// Local stock keeps the ordinary path; goods with only a pool of their own still go by the reserve
// path, but in pool 6 instead of 5.
test.each<[string, Partial<CheckoutLine>, string, string]>([
  [
    'shipped on never go into the cloud',
    { _specilObj: { sourceOrderId: 9, policy_id: 7, address: home } },
    '/api/order/preview',
    '7',
  ],
  ['bought at once stay in their own stock', { stock_type: 'local' }, '/api/order/preview', '5'],
  ['bought at once stay in their own pool', { policy_id: 6 }, '/api/reserve/preview', '6'],
])('goods that are %s, wherever the dealer else buys', async (_, more, path, pool) => {
  // Set up by hand because this needs stored values and a filled store at the same time, and the
  // shared helper does only one of the two.
  const { services, sent } = freshServices({
    token: 'test',
    stored: { dhType: 'online' },
    answers: {
      ...DEALER.answers,
      '/api/user/profile': { data: { info: { user_id: 1 } } },
      '/api/order/preview': { data: {} },
    },
  })
  services.store.homeConfig = { app: { purpose: 'dealer' }, mine: DEALER.mine }
  services.store.shop = { shop_id: 1 }
  services.store.setNowList([line(1, more)])
  mountComponent(Checkout, services, { url: '/pages/cart/order' })
  const preview = await vi.waitUntil(() => sent.find(({ path }) => path.endsWith('/preview')))
  expect(preview).toMatchObject({ path, headers: { 'x-policy': pool } })
})

test.each(['before the buyer pays', 'while the ways stand open', 'behind the keypad'])(
  'a price that changes %s is shown first',
  async (when) => {
    // Only Date is faked. Timers stay real, so the waits below still run.
    vi.useFakeTimers({ toFake: ['Date'] })
    let price = 2810
    const change = () => {
      price = 4280
    }
    const { services, page, bodies, shows, tap } = await open({
      preview: () => ({ data: { amt_goods: price, amt_total: price } }),
      lines: [line(1, { spec: { spec_id: 10, price: 2810 } })],
      answers: {
        '/api/user/pay': {
          data: ['balance', 'alipay'].map((value) => ({ name: value, value, amtAvailable: 9000 })),
        },
        '/api/password/state': { data: { payment: true } },
        '/api/user/pay/success': {},
        '/api/goods/detail': () => ({ data: { goods_id: 1, spec: [{ spec_id: 10, price }] } }),
      },
    })
    await shows('合计：28.1')
    // The price rises at one of three moments, and the rest of the path is the same: the sheet
    // opens, the password is typed, and nothing may be ordered at a price the buyer hasn't seen.
    if (when === 'before the buyer pays') change()
    await tap('提交订单')
    await shows('立即支付')
    if (when === 'while the ways stand open') change()
    await tap('立即支付')
    await vi.waitUntil(() => document.querySelector('[aria-label="支付密码"]'))
    if (when === 'behind the keypad') {
      // Here the page behind the keypad is priced anew and shows 42.8 already. The password was
      // asked for at 28.1, however, so typing it must still not place the order.
      change()
      emit(page, 'onHide')
      services.changes.note()
      emit(page, 'onShow')
      await shows('合计：42.8')
    }
    await typePassword()
    await shows('合计：42.8')
    await shows('商品142.8x1')
    // The password alone has bought nothing. The second round, at the price now shown, is the one
    // that may order.
    expect(bodies('create')).toEqual([])
    await tap('提交订单')
    await tap('立即支付')
    await vi.waitUntil(() => document.querySelector('[aria-label="支付密码"]'))
    await typePassword()
    await vi.waitUntil(() => bodies('create').length)
  },
)

test.each([
  // The page has asked for them, too.
  ['the ways to pay are on their way', '/api/user/pay', 2],
  ['an earlier payment is asked after', '/api/order/pay/state', 1],
])('no order goes to the address before, if another is chosen while %s', async (_, path, calls) => {
  const late = new Deferred<void>()
  const ways = { data: [{ name: '支付宝', value: 'alipay' }] }
  const { services, store, sent, feedback, bodies, shows, tap } = await open({
    answers: {
      '/api/order/detail': { data: { pay_state: 1 } },
      '/api/order/pay/state': {},
      // Comes after the fixed answers, so where the path is that of the payment state it replaces
      // the empty one above.
      [path]: () => late.promise().then(() => ways),
    },
  })
  await shows('合计：50')
  // An earlier payment that is still open. It gives the submission something to ask the server
  // about, which is where the second case is held up.
  services.payments.begin({ subject: 'order:5', name: { order: 5 } })
  await tap('提交订单')
  // Holds until the submission itself is waiting. In the first case the page's own request is the
  // first call, so only the second belongs to the tap.
  await vi.waitUntil(() => sent.filter((call) => call.path === path).length === calls)
  store.setAddress({ ...home, addr_id: 2 })
  await vi.waitUntil(() => bodies('preview').length === 2)
  late.resolve()
  await vi.waitUntil(() => feedback.toast.mock.calls.length || bodies('create').length)
  await tap('提交订单')
  await shows('库存不足')
  // One order only, and to address 2: the submission that began with address 1 must not go on once
  // its answer arrives.
  expect(bodies('create')).toMatchObject([{ addr_id: 2 }])
})

test('a price that has risen since the tap is shown first, where no sheet shows it', async () => {
  const { element, bodies, shows, tap, feedback } = await open({
    preview: ({ params }) => ({
      data: {
        amt_total: params.point_num ? 4900 : 5000,
        integral_info: { available: 1, score: 100, amount: 100 },
      },
    }),
  })
  await shows('合计：50')
  const points = element.querySelector<HTMLElement>('[role="switch"]')
  points?.click()
  await shows('合计：49')
  // Points go off and the order is submitted without waiting, so the buyer has last seen 49 while
  // the order now costs 50. With alipay as the only way no sheet would show the difference, hence
  // the message.
  points?.click()
  await tap('提交订单')
  await vi.waitFor(() => expect(feedback.toast).toHaveBeenCalledWith(expect.stringContaining('¥50.00')))
  expect(bodies('create')).toEqual([])
})

test('a balance that somebody else has spent meanwhile is chosen no longer once it was refused', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  let amtAvailable = 9000
  const { bodies, shows, tap } = await open({
    answers: {
      '/api/user/pay': () => ({
        data: ['balance', 'alipay'].map((value) => ({ name: value, value, amtAvailable })),
      }),
      '/api/password/state': { data: { payment: true } },
      '/api/user/pay/success': {},
    },
  })
  await shows('合计：50')
  await tap('提交订单')
  await shows('剩余￥90')
  // The sheet has shown 90 by now. The balance is spent between that and the tap, so the page
  // can't know of it before the order is refused.
  amtAvailable = 0
  await tap('立即支付')
  await vi.waitUntil(() => document.querySelector('[aria-label="支付密码"]'))
  await typePassword()
  await shows('库存不足')
  // After a refusal the ways must be asked for again. With the earlier answer the sheet would
  // offer 90 once more.
  await tap('提交订单')
  await shows('剩余￥0')
  expect(bodies('create')).toHaveLength(1)
})

test('an order that costs less because a goods is sold out meanwhile is shown first', async () => {
  let isSoldOut = false
  const { bodies, shows, tap } = await open({
    lines: [line(1), line(2)],
    // The total halves because goods 2 no longer counts. A lower price alone lets an order pass,
    // as it does with points; here the order has lost goods, so it is shown first.
    preview: () => ({
      data: isSoldOut
        ? { amt_total: 5000, unsupported: [{ goods_id: 2, spec_id: 20, msg: '已售罄' }] }
        : { amt_total: 10_000 },
    }),
  })
  await shows('合计：100')
  isSoldOut = true
  await tap('提交订单')
  await shows('合计：50')
  // The buyer has now seen 50, but the refused line is still in the order. The second tap
  // therefore leads to the question about it and not to an order.
  await tap('提交订单')
  await shows('部分商品不支持下单')
  expect(bodies('create')).toEqual([])
})

test('a gift that has gone, and changes no price, is named', async () => {
  // The answers hold this very array, so pushing into it later changes what the next preview says.
  const unsupported: Unsupported[] = []
  const list = [{ ...importedGift, goods_name: '保温杯', id_required: 0 as const }]
  const { element, feedback, shows, tap } = await open({
    lines: [line(1, { _common_market: { market_type: 'present', _present: { present_all_num: 1, list } } })],
    preview: () => ({ data: { amt_total: 5000, unsupported } }),
  })
  await shows('保温杯')
  await shows('合计：50')
  unsupported.push({ goods_id: 2, spec_id: 20, msg: '已赠完' })
  await tap('提交订单')
  // The total stays at 50, so comparing prices would notice nothing. The message has to name the
  // gift, and it may come only once.
  await vi.waitFor(() => expect(feedback.toast.mock.calls).toEqual([['“保温杯”已赠完']]))
  expect(element.querySelector('.gift')?.textContent).toContain('已赠完')
})

test('a login that has lapsed is asked for whatever the buyer taps, and once', async () => {
  let isLapsed = false
  const { services, element, page, pages, bodies, shows, tap } = await open({
    ships: { logistics_self_take: 1 },
    preview: () => (isLapsed ? { code: -23, msg: '请先登录' } : { data: { amt_total: 5000 } }),
  })
  await shows('支付宝')
  isLapsed = true
  // The arguments of one call. The whole list is compared after each tap, so a second login page
  // for the same tap would fail.
  const LOGIN = ['/pages/login/index?back=1']
  await tap('提交订单')
  await vi.waitFor(() => expect(pages.navigateTo.mock.calls).toEqual([LOGIN]))
  // Back without a login.
  emit(page, 'onHide')
  emit(page, 'onShow')
  // Changing the delivery needs a new price, which meets the lapsed login again. Having sent the
  // buyer to the login once before must not keep the page silent now.
  await tap('自提')
  await vi.waitFor(() => expect(pages.navigateTo.mock.calls).toEqual([LOGIN, LOGIN]))
  await tap('提交订单')
  await vi.waitFor(() => expect(pages.navigateTo.mock.calls).toEqual([LOGIN, LOGIN, LOGIN]))
  isLapsed = false
  services.token.set('again')
  // With a new token, coming back prices the order by itself, and the next tap places it.
  emit(page, 'onShow')
  await vi.waitFor(() => expect(element.textContent).toContain('合计：50'))
  await tap('提交订单')
  await vi.waitUntil(() => bodies('create').length)
})

test('a login that lapses as the order goes out is followed by one that leads back to the checkout', async () => {
  const { store, pages, shows, tap } = await open({
    answers: { '/api/order/create': { code: -23, msg: '请先登录' } },
  })
  await shows('支付宝')
  // The buyer has signed in since the start.
  store.setLoginStatus(2)
  await tap('提交订单')
  await vi.waitUntil(() => pages.navigateTo.mock.calls.length)
  expect(pages.navigateTo.mock.calls[0]).toEqual(['/pages/login/index?back=1'])
})

test('a login that lapses as the ways to pay are asked for is offered at the tap that lacks them', async () => {
  // A queue: the request of the opened page is refused, the next one gets the ways.
  const ways = [{ code: -23, msg: '请先登录' }, { data: [{ name: '支付宝', value: 'alipay' as const }] }]
  const { services, page, pages, bodies, shows, tap } = await open({
    answers: { '/api/user/pay': () => ways.shift() ?? {} },
  })
  await vi.waitUntil(() => !services.token.token)
  // The token is gone, but the buyer hasn't tapped anything that needs it. The page waits for that
  // tap before it leads away.
  expect(pages.navigateTo).not.toHaveBeenCalled()
  await tap('提交订单')
  await vi.waitFor(() => expect(pages.navigateTo.mock.calls).toEqual([['/pages/login/index?back=1']]))
  services.token.set('again')
  emit(page, 'onShow')
  await shows('支付宝')
  await tap('提交订单')
  await vi.waitUntil(() => bodies('create').length)
})

test('an order whose price gets no answer stays as it is, and goes at the next tap', async () => {
  let asked = 0
  const { bodies, shows, tap, feedback } = await open({
    // The first preview opens the page, the second belongs to the first tap and fails, and the
    // third belongs to the second tap.
    preview: () => (++asked === 2 ? new HttpFailure('network') : { data: { amt_total: 5000 } }),
  })
  await shows('合计：50')
  await tap('提交订单')
  await vi.waitFor(() => expect(feedback.toast).toHaveBeenCalledOnce())
  // The failed request takes nothing from the page: the last total stays, and with it the way to
  // try again.
  await shows('合计：50')
  expect(bodies('create')).toEqual([])
  await tap('提交订单')
  await vi.waitUntil(() => bodies('create').length)
})

test('a price that is asked for on submitting gives way to what the buyer has changed meanwhile', async () => {
  const late = new Deferred<void>()
  let asked = 0
  const { bodies, shows, tap, element, feedback } = await open({
    async preview({ params }) {
      // Holds only the preview of the submission. The one that follows the switch is the third and
      // is answered at once.
      if (++asked === 2) await late.promise()
      const integral_info = { available: 1, score: 100, amount: 100 }
      return { data: { amt_total: params.point_num ? 4900 : 5000, integral_info } }
    },
  })
  await shows('合计：50')
  await tap('提交订单')
  await vi.waitUntil(() => asked === 2)
  element.querySelector<HTMLElement>('[role="switch"]')?.click()
  await shows('合计：49')
  // This answer was asked for without points and says 5000. It comes last but is out of date, so
  // 49 has to stay, and the order isn't placed either.
  late.resolve()
  await vi.waitFor(() => expect(feedback.toast).toHaveBeenCalledWith(expect.stringContaining('¥49.00')))
  await shows('合计：49')
  expect(bodies('create')).toEqual([])
})

test('a page that the phone has dropped finds its goods again until it is left, whatever is ordered above it', async () => {
  await open({ lines: [line(1), line(2, { shop_id: 1, num: 3 })] })
  const kept = () => platform.windowStorage.get('checkout_1')
  // What the first page kept is read before the second one opens. The empty list has no effect
  // here, as stored values keep the helper from filling the store.
  const { page, store, shows, bodies } = await open({ lines: [], stored: { checkout_1: kept() } })
  await shows('合计：50')
  expect(bodies('preview')[0]?.items).toMatchObject([{ goods_id: 1 }, { goods_id: 2, num: 3 }])
  emit(page, 'onHide')
  // An order placed by another page while this one is hidden. It must not clear the entry, which
  // still belongs to a checkout that is open.
  store.emmit.fire('order')
  expect(kept()).toMatchObject({ lines: [{ goods_id: 1 }, { goods_id: 2 }] })
  emit(page, 'onUnload')
  await nextTick()
  // Leaving the page ends the need for the entry. If it stayed, goods that are done with could
  // turn up again.
  expect(kept()).toBeUndefined()
})

test('what is kept of an order for a reload holds no number of the card that is to pay it', async () => {
  const bindCardInfo = { bank_card_no: '6228480402560001' }
  const ways = { data: [{ name: '银行卡', value: 'zhongjin' as const, bindCardInfo }] }
  const { element, kept, shows } = await open({ answers: { '/api/user/pay': ways } })
  await shows('银行卡')
  const remark = element.querySelector<HTMLInputElement>('input[placeholder*="特殊要求"]')
  if (remark) remark.value = '放门口'
  remark?.dispatchEvent(new Event('input'))
  const written = () => JSON.stringify([...kept])
  // The remark proves that the order has been written. Without that wait the check for the card
  // number would pass simply because nothing was kept yet.
  await vi.waitFor(() => expect(written()).toContain('放门口'))
  expect(written()).not.toContain(bindCardInfo.bank_card_no)
})

test('a page that is loaded anew before its code had come finds its goods and their inviter, too', async () => {
  // No page is mounted here: the store alone has to keep the goods and the share code, since the
  // reload comes before the checkout has run.
  const { services, kept } = freshServices()
  services.store.shareCode = 'A1'
  services.store.setNowList([line(1)])
  const { shows, bodies } = await open({ stored: Object.fromEntries(kept) })
  await shows('合计：50')
  expect(bodies('preview')).toMatchObject([{ items: [{ goods_id: 1 }], share_code: 'A1' }])
})

/**
 * The coupon is taken off first, while it is in use, and the remark is typed last. The wait in
 * between makes sure that picking up has reached the server before the page is dropped.
 */
async function choosePickUp({ element, bodies, tap }: Awaited<ReturnType<typeof open>>) {
  await takeOffCoupon(element)
  await tap('自提')
  await vi.waitUntil(() => bodies('preview').at(-1)?.logistics_type === 'selfTake')
  const remark = element.querySelector<HTMLInputElement>('input[placeholder*="特殊要求"]')
  if (remark) remark.value = '放门口'
  remark?.dispatchEvent(new Event('input'))
}

test.each<[string, Given, Record<string, unknown>, typeof choosePickUp?]>([
  [
    'picked up, without the coupon that was taken off, and for its inviter',
    {
      shareCode: 'A1',
      query: '?s=cart&couponId=5',
      ships: { logistics_self_take: 1 },
      preview: {
        data: { amt_total: 5000, coupon_list: [{ coupon_id: 5, coupon_name: '满减券', available: 1 }] },
      },
    },
    { share_code: 'A1', coupon_id: '', remark: '放门口', logistics_type: 'selfTake' },
    choosePickUp,
  ],
  ["for a dealer's own stock", { ...DEALER, lines: [line(1, { policy_id: 6 })] }, { type: 'purchase' }],
])(
  'what is ordered after a reload is what was to be ordered before: %s',
  async (_, given, wanted, choose) => {
    // Runs the same before and after the reload. The last request that ends in create is taken,
    // whichever route it goes by, and the pool is read from its header.
    async function order({ sent, shows, tap }: Awaited<ReturnType<typeof open>>) {
      await shows('支付宝')
      await tap('提交订单')
      await shows('库存不足')
      const { params, headers } = sent.findLast(({ path }) => path.endsWith('create')) ?? {}
      return { params, pool: headers?.['x-policy'] }
    }
    const before = await open(given)
    await before.shows('支付宝')
    await choose?.(before)
    const ordered = await order(before)
    expect(ordered.params).toMatchObject(wanted)
    // The same link opens the page again, with couponId=5 still in it, so the coupon that was
    // taken off has to stay off because of what was kept. The whole body is compared, not just the
    // wanted fields.
    expect(await order(await open({ ...given, stored: Object.fromEntries(before.kept) }))).toEqual(ordered)
  },
)

test('without goods, the way leads to the cart', async () => {
  const { shows, tap, pages } = await open({ lines: [] })
  await shows('没有要结算的商品')
  await tap('去购物车')
  // A redirect takes the place of the checkout, so going back from the cart doesn't lead to the
  // empty page again.
  await vi.waitFor(() => expect(pages.redirectTo).toHaveBeenCalledWith('/pages/cart/index'))
})

// The columns are the state of the earlier payments, the buyer's answer, the orders sent and the
// pages opened. In state 2 the buyer is asked: yes orders, no leads to another page, and closing
// the question does neither. In state 3 nothing is asked and the order goes.
test.each([
  [2, true, 1, 0],
  [2, false, 0, 1],
  // Who goes back to the checkout isn't led to another page.
  [2, undefined, 0, 0],
  [3, false, 1, 0],
])(
  'only what is still being paid for takes intent to buy it again: %i, %s',
  async (pay_state, isSure, orders, looks) => {
    const answers = { '/api/order/pay/state': {}, '/api/order/detail': { data: { pay_state } } }
    const { services, feedback, pages, bodies, shows, tap } = await open({ answers })
    await shows('支付宝')
    // Two earlier payments cover the same goods, yet the buyer may be asked only once.
    for (const order of [5, 6])
      services.payments.begin({ subject: `order:${order}`, name: { order }, covers: ['goods:1'] })
    feedback.modal.mockResolvedValue(isSure)
    await tap('提交订单')
    await vi.waitUntil(() => bodies('create').length || feedback.modal.mock.calls.length)
    await vi.waitFor(() => expect(bodies('create')).toHaveLength(orders))
    const told = feedback.modal.mock.calls.map(([{ content }]) => content)
    expect(told).toEqual(pay_state === 2 ? [expect.stringContaining('“商品1”有一笔支付正在确认中')] : [])
    expect(pages.navigateTo).toHaveBeenCalledTimes(looks)
  },
)

test('fields that come only at the tap go with the order at once', async () => {
  // The page's own request for the fields fails; the one made by the tap succeeds.
  const answers = [new HttpFailure('timeout'), { data: [{ fieldName: 'wrap', frontFieldName: '包装' }] }]
  const { sentTo, bodies, shows, tap } = await open({
    answers: {
      '/api/page/extends/fields': () => {
        const answer = answers.shift()
        // The failure is taken off the queue first and then thrown, so the next request gets the
        // next answer.
        if (answer instanceof Error) throw answer
        return answer ?? {}
      },
    },
  })
  await shows('合计：50')
  await tap('提交订单')
  await shows('库存不足')
  expect(sentTo('/api/page/extends/fields')).toHaveLength(2)
  // The field isn't required, so nothing holds the order up. The empty profile shows that the
  // fields were known when it went out, and a single tap was enough.
  expect(bodies('create')).toMatchObject([{ order_profile: {} }])
})

test('what an address chosen at the last moment rules out is not left off the order unasked', async () => {
  const FIELDS = '/api/page/extends/fields'
  const late = new Deferred<object>()
  // The second answer is still a promise, which keeps the submission waiting while the address
  // changes.
  const answers = [new HttpFailure('timeout'), late.promise()]
  const { store, sentTo, bodies, shows, tap, feedback } = await open({
    lines: [line(1), line(2)],
    preview({ params: { addr_id, items } }) {
      if (addr_id !== 2) return { data: { amt_total: 10_000 } }
      // Goods 2 is refused at address 2 as long as it is in the order. An order without it would
      // be accepted, so leaving it off silently would succeed.
      const isWhole = (items as object[]).length > 1
      return { data: { amt_total: 5000, unsupported: isWhole ? [{ goods_id: 2, spec_id: 20 }] : [] } }
    },
    answers: { [FIELDS]: () => answers.shift() ?? {} },
  })
  await shows('合计：100')
  await tap('提交订单')
  // The submission is now waiting for the fields, with both goods priced at 100 for address 1.
  await vi.waitUntil(() => sentTo(FIELDS).length === 2)
  store.setAddress({ ...home, addr_id: 2 })
  await shows('合计：50')
  late.resolve({ data: [] })
  // Waits for whichever comes, an order or a message, so that an order sent without goods 2 is
  // caught by the check below.
  await vi.waitUntil(() => bodies('create').length || feedback.toast.mock.calls.length)
  expect(bodies('create')).toEqual([])
})
