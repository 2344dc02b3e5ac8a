/*
 * Mounts the payment sheet with simulated services, uses it as a buyer would, and checks which
 * requests were posted, which page followed and what was told. `place` builds the services, mounts
 * the sheet and loads the ways to pay; its `show` asks for a payment and hands back the outcome
 * while that may still be pending. From there a test taps texts, types the password and moves the
 * clock with `pass`. The first group covers orders that are placed by paying, a later one covers
 * orders that exist already, and between and after them come tests of choosing a way, of balances
 * and of bindings. Amounts are in fen, so 6000 shows as 60.00.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { h, reactive, ref } from 'vue'
import type { HomeConfig } from '@/common/api/home'
import type { Channel, PayAnswer, PayWayEntry } from '@/common/api/pay'
import type { Deferred } from '@/common/deferred'
import { md5 } from '@/common/md5'
import { useAction } from '@/components/action/action'
import { HttpFailure } from '@/platform/http'
import { pass, tapText, typePassword } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { browseWith, WECHAT } from '../../../tests/support/phone'
import { type Answers, type FreshOptions, freshServices } from '../../../tests/support/services'
import PayDialog from './payDialog.vue'
import type { PayRequest } from './types'

// Polls and slow answers run on timers. With a clock moved by hand, two minutes of polling pass at
// once and the number of reads is exact.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/**
 * These paths serve twice: as keys of the prepared answers in `place`, and as the filter by which
 * `sentTo` counts requests.
 */
const PAY = '/api/order/pay/new'
const CANCEL = '/api/order/pay/cancel'
const ORDER = '/api/order/detail'
const STATE = '/api/order/pay/state'
/**
 * What `show` asks for by default. A test that needs `mayGo` or `transId` spreads it into a new
 * object, so that nothing leaks into the next test.
 */
const request: PayRequest = { url: PAY, data: { order_id: 7 }, cfg: { type: 'post', isJson: true } }
const wxpay = { mch_id: 'm', nonce_str: 'n', paysign: 's', timestamp: '1', package: 'p', signtype: 'MD5' }

/**
 * The name shown is the channel's own code, so one word serves to tap the row and to recognise the
 * posted `payment`.
 */
const way = (value: Channel, more?: Partial<PayWayEntry>): PayWayEntry => ({ name: value, value, ...more })
/**
 * `isUnion` lets the balance pay a part and another way the rest. `more` may give another
 * `payment`, such as storeCard, while the row's name stays "balance" and can still be tapped by
 * it.
 */
const balance = (amtAvailable: number, more?: Partial<PayWayEntry>) =>
  way('balance', { amtAvailable, isUnion: true, ...more })

interface Given extends Pick<FreshOptions, 'answers' | 'config'> {
  /** The selling pool that pays. */
  policyId?: number
  /**
   * Laid over the default answer to the payment, which is order 7 with `pay_state` 2. A field
   * given as undefined therefore removes the default.
   */
  answer?: PayAnswer
  /**
   * Merged by key, not deeply: a `result` given here replaces the default one, `n_split_order`
   * included.
   */
  props?: Record<string, unknown>
  home?: HomeConfig
  /** Whether WeChat and Alipay can be opened. */
  hasApps?: boolean
}

/**
 * Returns once the ways have been asked for and had time to arrive, so a test can call `show`
 * straight away. With the defaults, the user is bound to WeChat, has level 2, and owes 6000 for
 * one order.
 */
async function place(
  ways: PayWayEntry[],
  { answer, answers, props: more, config, home = {}, policyId, hasApps = true }: Given = {},
) {
  // The test's own `answers` are spread last and win over the defaults, also over the one built
  // from `answer`.
  const fresh = freshServices({
    token: 'token',
    config,
    answers: {
      '/api/app/config/template': { data: home },
      '/api/user/profile': { data: { info: { user_id: 1, open: 'wx', vip_level: 2 } } },
      '/api/user/pay': { data: ways },
      '/api/user/pay/success': {},
      [PAY]: { data: { order_id: 7, pay_state: 2, ...answer } },
      [CANCEL]: {},
      [ORDER]: { data: { order_id: 7, pay_state: 2 } },
      [STATE]: {},
      ...answers,
    },
  })
  fresh.device.hasApp.mockReturnValue(hasApps)
  // The home configuration is awaited before the sheet is mounted, so that the sheet finds it
  // there from the start.
  await fresh.services.store.getHomeConfig()
  // Reactive, since some tests change the total while the sheet is open and expect it to follow.
  const props = reactive({ result: { amt_total: 6000, n_split_order: 1 }, ...more })
  const { exposed: sheet, page } = mountComponent<InstanceType<typeof PayDialog>>(PayDialog, fresh.services, {
    props,
  })
  sheet.initChoose({ url: '/api/user/pay', obj: { businessType: 0, policyId } })
  await pass()
  return {
    ...fresh,
    sheet,
    props,
    page,
    // Doesn't wait for the payment to end. It gives the sheet time to act, then returns the
    // outcome, whose state may still be "notyet".
    async show(given = request) {
      const outcome: Pick<Deferred<void, string>, 'state' | 'promise'> = sheet.show(given)
      await pass()
      return outcome
    },
  }
}

/**
 * Where a new order leads. In these addresses and in the order's answers, `pay_state` 3 is paid, 2
 * is not known yet and 1 is unpaid.
 */
const SUCCESS = '/pages/cart/success?id=7&pay_state=3&n_split_order=1'
const DETAIL = '/pages/me/order_detail?id=7'
/**
 * `err` must be given as it stands in the address, already encoded: "a &b" is expected as
 * "a%20%26b".
 */
const failure = (state: number, err = '') =>
  `/pages/cart/success?id=7&pay_state=${state}&err=${err}&n_split_order=1`
const OPEN = '/pages/cart/success?id=7&pay_state=2&n_split_order=1'
const UNPAID: Answers = { [ORDER]: { data: { order_id: 7, pay_state: 1 } } }
const PAID: Answers = { [ORDER]: { data: { order_id: 7, pay_state: 3 } } }
/**
 * The withdrawal gets no answer, so nobody knows whether the order can still be paid, and the
 * payment has to count as open.
 */
const NO_CANCEL: Answers = { [CANCEL]: new HttpFailure('timeout') }
/**
 * Here the server does answer, and refuses to withdraw. What follows then depends on what the
 * order itself says.
 */
const NOT_YET = { [CANCEL]: { code: 1, msg: '支付结果确认中' } }
/**
 * Sends the user to the mini program, which gives no word back. The sheet asks instead, and `user`
 * names the button tapped on return.
 */
const MINI = { wxpay: { ...wxpay, isJumpMini: true } }
const PAGE = { sign_param: 'https://pay.test/1' }
const CODE = { scan_img_url: 'code.png' }

const ORDERS = '/pages/me/order_list?w=me&t=all'
/** The server makes two orders of one checkout. */
const SPLIT: Given = { props: { result: { amt_total: 6000, n_split_order: 2 } } }
/**
 * An answer of the order's details. `og_id` is taken out because it belongs inside `group`: 3
 * gives `group: { group_id: 1, og_id: 3 }`, and without it there is no group at all.
 */
const inOrder = ({
  og_id,
  ...fields
}: {
  og_id?: number
  order_state?: number
  pay_state: number
}): Answers => ({
  [ORDER]: { data: { order_id: 7, ...fields, ...(og_id && { group: { group_id: 1, og_id } }) } },
})

interface Road extends Given {
  /** The button that the user taps on return, or how the phone's own payment ends. */
  user?: string
  /**
   * Runs the case in WeChat's browser, where the Alipay page is reached through the relay page.
   */
  inWeChat?: boolean
}

describe('a new order', () => {
  // The last two columns count the extra reads of the order and the withdrawals. An order that
  // stays at 2 is read 10 times after a password payment and then left open, without a withdrawal;
  // if it says unpaid, the 10 reads are followed by one withdrawal. In the first row the phone
  // would refuse, yet the payment succeeds: an answer that says paid must not open the phone's
  // payment.
  test.each<[channel: Channel, road: Road, page: string, polls: number, cancels: number]>([
    ['wxpay', { answer: { pay_state: 3 }, user: 'refuses' }, SUCCESS, 0, 0],
    ['wxpay', { answer: { wxpay } }, SUCCESS, 0, 0],
    ['wxpay', { answer: { wxpay }, user: 'refuses' }, DETAIL, 0, 1],
    ['wxpay', { answer: { wxpay }, user: 'refuses', answers: NO_CANCEL }, OPEN, 0, 1],
    ['wxpay', { answer: { wxpay }, user: 'refuses', answers: NOT_YET }, DETAIL, 0, 1],
    ['wxpay', { answer: { pay_state: 1, errmsg_pay: 'a &b' } }, failure(1, 'a%20%26b'), 0, 0],
    ['wxpay', { answer: MINI, user: '支付成功' }, OPEN, 1, 0],
    ['wxpay', { answer: MINI, user: '遇到问题', answers: PAID }, SUCCESS, 1, 0],
    ['wxpay', { answer: MINI, user: '遇到问题', answers: UNPAID }, DETAIL, 0, 1],
    ['wxpay', { answer: MINI, user: '遇到问题', answers: { ...UNPAID, ...NOT_YET } }, OPEN, 0, 1],
    ['alipay', { answer: { sign_param: 'order' } }, SUCCESS, 0, 0],
    ['alipay', { answer: { sign_param: 'order' }, user: 'refuses' }, DETAIL, 0, 1],
    ['alipayH5', { answer: PAGE, user: '支付成功' }, OPEN, 1, 0],
    ['alipayH5', { answer: PAGE, user: '遇到问题' }, DETAIL, 0, 1],
    ['alipayH5', { answer: PAGE, user: '遇到问题', answers: PAID }, SUCCESS, 1, 0],
    ['alipayH5', { answer: PAGE, user: '遇到问题', answers: NO_CANCEL }, OPEN, 0, 1],
    [
      'alipayH5',
      { answer: PAGE, inWeChat: true },
      '/pages_third/alipay?url=https%3A%2F%2Fpay.test%2F1&orderId=7&n_split_order=1',
      0,
      0,
    ],
    ['zhongjin', {}, OPEN, 10, 0],
    ['zhongjin', { answers: UNPAID }, DETAIL, 10, 1],
    ['zhongjin', { answers: PAID }, SUCCESS, 1, 0],
    ['zhongjin', { answer: { pay_state: 0 } }, failure(0), 0, 0],
    ['zjScanWxPay', { answer: CODE }, DETAIL, 240, 1],
    ['zjScanWxPay', { answer: CODE, user: '关闭' }, DETAIL, 1, 1],
    ['zjScanWxPay', { answer: CODE, user: '已完成支付' }, OPEN, 4, 0],
    ['ZjScanAliPay', { answer: CODE, answers: PAID }, SUCCESS, 1, 0],
    ['ZjScanAliPay', {}, DETAIL, 0, 1],
    ['zjReverseScanWxPay', {}, OPEN, 10, 0],
    ['balance', { answer: { pay_state: 1 } }, OPEN, 10, 0],
    ['balance', { answer: { pay_state: undefined } }, SUCCESS, 0, 0],
    ['shopBalance', { answer: { pay_state: 1 } }, failure(1), 0, 0],
  ])('by %s with %j ends on %s', async (channel, road, page, polls, cancels) => {
    // Comes before `place`, so that the sheet is mounted in the browser it is to be tested in.
    if (road.inWeChat) browseWith(WECHAT)
    // One entry fits all channels: 9000 covers the 6000 due, and the bound card spares zhongjin
    // the detour of binding one.
    const entry = way(channel, { amtAvailable: 9000, bindCardInfo: { bank_card_no: '8001' } })
    const { show, sentTo, pages, payment, scanner, feedback } = await place([entry], road)
    // Used by zjReverseScanWxPay, which needs the payer's code before it can post anything.
    scanner.scan.mockResolvedValue('code')
    if (road.user === 'refuses') payment.pay.mockRejectedValue({ errMsg: 'cancel' })
    const outcome = await show()
    // These two ask for the password before they post. The other channels in the table don't.
    if (['balance', 'zhongjin'].includes(channel)) await typePassword()
    if (road.user && road.user !== 'refuses') await tapText(road.user)
    // Must outlast the longest row, where the payee's code is shown for 240 reads before the order
    // is withdrawn.
    await pass(130_000)

    // Compares the whole list of calls, so a second redirect fails the test as well as a wrong
    // one.
    expect(pages.redirectTo.mock.calls).toEqual([[page]])
    // Asks for "resolved" rather than "rejected" as the opposite, because a payment handed to the
    // relay page settles nothing: `tell` leaves its outcome pending.
    expect(outcome.state() === 'resolved').toBe(page === SUCCESS)
    // The order's own page doesn't say how the payment went, so a toast has to. The result pages
    // carry the state in their address and need none.
    expect(feedback.toast.mock.calls.flat().includes('支付未完成，可以重新支付')).toBe(page === DETAIL)
    // Whoever has the server ask the provider reads the order once more.
    const read = sentTo(ORDER).length - sentTo(STATE).length
    expect([read, sentTo(CANCEL).length]).toEqual([polls, cancels])
    // Asking again after the page has given way must not place the order a second time.
    await show()
    expect(sentTo(PAY)).toHaveLength(1)
  })

  // The third value is the page that the opener wants after a payment. It is used in the first
  // row, whose group has no `og_id`; the others lead to a page that the answer itself names.
  test.each<[PayAnswer, string, string?]>([
    [{ group: { group_id: 1 } }, '/pages_sub/done', '/pages_sub/done'],
    [
      { free_map: { redirect_url: 'https://a.test/?b=1' } },
      '/pages/home/webview?src=https%3A%2F%2Fa.test%2F%3Fb%3D1',
    ],
    [{ group: { group_id: 1, og_id: 2 } }, '/pages_third/me/group_detail?group_id=1&og_id=2'],
    [{ over_group: { market_id: 1, og_id: 2 } }, '/pages_third/me/group_detail?auto=1&market_id=1&og_id=2'],
  ])('paid with %j leads to %s', async (answer, expected, page) => {
    // With `pay_state` 3 the payment is over when the answer comes, so no channel runs and only
    // the choice of the page is tested.
    const given = { answer: { ...answer, pay_state: 3 }, props: { specilObj: { page } } }
    const { show, pages } = await place([way('alipay')], given)
    await show()
    expect(pages.redirectTo).toHaveBeenCalledWith(expected)
  })

  // Here the order, read after the payment, says something else than the answer or the buyer did.
  // In the first row the answer names group 2 and the order group 3, and the page must show 3.
  // `told` is a toast that must be among those shown; without it, toasts aren't checked.
  test.each<[what: string, channel: Channel, road: Road, page: string, told?: string]>([
    [
      'in another group, as the last place was taken meanwhile',
      'wxpay',
      { answer: { wxpay, group: { group_id: 1, og_id: 2 } }, answers: inOrder({ pay_state: 3, og_id: 3 }) },
      '/pages_third/me/group_detail?group_id=1&og_id=3',
    ],
    [
      'closed, as its time to be paid was up',
      'wxpay',
      { answer: { wxpay }, user: 'refuses', answers: inOrder({ order_state: -2, pay_state: 1 }) },
      DETAIL,
      '订单已关闭，如已付款将原路退回',
    ],
    [
      'unpaid for now, though its buyer says otherwise',
      'wxpay',
      { answer: MINI, user: '支付成功', answers: UNPAID },
      DETAIL,
      '支付确认中，请稍后查看结果',
    ],
    [
      'one of several, which wait in the list',
      'wxpay',
      { ...SPLIT, answer: { wxpay }, user: 'refuses' },
      ORDERS,
    ],
    [
      'the only one of several that the mini program has paid',
      'wxpay',
      { ...SPLIT, answer: MINI, user: '支付成功', answers: PAID },
      ORDERS,
      '请继续支付其余订单',
    ],
  ])('may turn out to be %s', async (_, channel, road, page, told) => {
    const { show, pages, payment, feedback } = await place([way(channel)], road)
    if (road.user === 'refuses') payment.pay.mockRejectedValue({ errMsg: 'cancel' })
    await show()
    if (road.user && road.user !== 'refuses') await tapText(road.user)
    await pass(1000)
    expect(pages.redirectTo.mock.calls).toEqual([[page]])
    // Looks for the words among all toasts, as others may be shown too.
    if (told) expect(feedback.toast.mock.calls.flat()).toContain(told)
  })

  test.each<[Channel, Given]>([
    ['zhongjin', { answers: PAID }],
    ['ZjScanAliPay', { answer: CODE, answers: PAID }],
    ['balance', { answers: PAID }],
    ['balance', { answer: { pay_state: undefined } }],
  ])('that %s has paid is under way no more: what it buys can be bought again', async (channel, given) => {
    // The goods matter here: a new order is noted together with what it covers, and that note is
    // what `find` looks up below.
    const props = { result: { amt_total: 6000, orderList: [{ goods_id: 5 }] } }
    const entry = way(channel, { amtAvailable: 9000, bindCardInfo: { bank_card_no: '8001' } })
    const { show, services } = await place([entry], { props, ...given })
    const outcome = await show()
    // The payee's code is the one way here that is shown without a password.
    if (channel !== 'ZjScanAliPay') await typePassword()
    await pass(1000)
    // Were the note left behind, `find` would still return the payment for goods 5, and buying
    // them again would look like paying twice.
    expect([outcome.state(), services.payments.find('goods:5')]).toEqual(['resolved', undefined])
  })

  test('is placed once, however often it is asked for while the server or the user takes time', async () => {
    // Answers after 1000 ms. The third argument of `setTimeout` is passed on to `answer`, which
    // resolves the promise with it.
    const slowly = () =>
      new Promise<object>((answer) => setTimeout(answer, 1000, { data: { order_id: 7, ...PAGE } }))
    const { show, sheet, sentTo } = await place([way('alipayH5'), way('wxpay')], {
      answers: { [PAY]: slowly },
    })
    const first = await show()
    const button = [...document.querySelectorAll('button')].find((one) => one.textContent === '立即支付')
    // Eight turns of 300 ms make 2400 ms. The early ones fall in the second the server takes, the
    // later ones in the time the user spends on the Alipay page, so both waits are covered.
    for (let turn = 0; turn < 8; turn++) {
      // Two clicks in one go, before anything can be redrawn. They also have to come before the
      // check below: `begin` hands out the same outcome only while `send` is busy.
      button?.click()
      button?.click()
      await pass(300)
      expect(sheet.show(request)).toBe(first)
    }
    expect(sentTo(PAY)).toHaveLength(1)
  })

  test.each([
    [PAID, SUCCESS],
    [{}, OPEN],
  ])(
    'is asked after when the user is back from WeChat without a word: with %j',
    async (answers, expected) => {
      const { show, page, pages, payment, sentTo } = await place([way('wxpay')], {
        answer: { wxpay },
        answers,
      })
      // A promise that never settles: WeChat was opened and the phone never says how it ended.
      payment.pay.mockReturnValue(new Promise(() => {}))
      await show()
      // The page is first hidden, then shown again. The check at the start of each turn proves
      // that nothing happens while the user is away, even after 5 seconds.
      for (const shown of [false, true]) {
        expect(pages.redirectTo).not.toHaveBeenCalled()
        page.state.shown = shown
        await pass(5000)
      }
      // No withdrawal may be sent: the user hasn't broken anything off, and the order may well be
      // paid.
      expect([pages.redirectTo.mock.calls, sentTo(CANCEL)]).toEqual([[[expected]], []])
      // Where a reload in the meantime would have led.
      expect(pages.setAddress.mock.calls).toEqual([[DETAIL, page]])
    },
  )

  test('whose answer is lost uses up what was chosen, and leads to the orders, where it may be', async () => {
    const { show, sentTo, pages, services } = await place([way('alipay')], {
      answers: { [PAY]: new HttpFailure('timeout') },
    })
    const useUp = vi.fn()
    // Listens before the payment starts, since the event is fired while `show` runs.
    services.store.emmit.on('order', useUp)
    await show()
    await show()
    // The second `show` must neither post nor fire again. The order may exist, so what was chosen
    // for it is used up once, and the user is sent to the list to look.
    expect(useUp).toHaveBeenCalledOnce()
    expect(sentTo(PAY)).toHaveLength(1)
    expect(pages.redirectTo.mock.calls).toEqual([['/pages/me/order_list?w=me&t=all']])
  })

  test('that is refused leaves the page free for another try', async () => {
    const { show, sentTo, pages } = await place([way('alipay')], {
      answers: { [PAY]: { code: 1, msg: '库存不足' } },
    })
    // The server's own words reach whoever asked for the payment. Unlike a lost answer, a refusal
    // proves that there is no order, so a second try is posted.
    await expect((await show()).promise()).rejects.toBe('库存不足')
    await show()
    expect(sentTo(PAY)).toHaveLength(2)
    expect(pages.redirectTo).not.toHaveBeenCalled()
  })
})

test.each(['balance', 'storeCard'])(
  'shares follow a total that changes, and the mini program charges what the %s leaves',
  async (payment) => {
    // Holds less than the total, so it can only pay a share. Its row is still named "balance" when
    // it is a store card.
    const account = balance(3000, { payment, available: true })
    const { show, sentTo, props, services } = await place([way('wxpay'), account], { answer: MINI })
    const launch = vi.spyOn(services.wechat, 'payMiniPro')
    await show()
    await tapText('balance')
    // Changed after the balance was picked. The share of WeChat must be worked out anew: 4990 -
    // 3000 = 1990.
    props.result.amt_total = 4990
    await pass()
    await tapText('立即支付')
    await typePassword()
    // The whole body is compared, so nothing but the order, the password's hash and the shares may
    // be posted. The shares add up to the new total of 4990.
    expect(sentTo(PAY)).toEqual([
      {
        order_id: 7,
        pay_password: md5('123456'),
        payment: 'unionPay',
        payment_detail: 'unionPay',
        union_pay_params: [
          { payment, payment_detail: 'balance', amount: 3000 },
          { payment: 'wxpay', payment_detail: 'wxpay', amount: 1990 },
        ],
      },
    ])
    // The mini program takes yuan and gets the share alone: 1990 fen become 19.9, not 49.9.
    expect(launch.mock.calls[0]?.[0]).toMatchObject({ order_id: 7, total: 19.9 })
  },
)

// A lower price needs no new consent when one way pays it all, so 5999 goes. Shares of 3000 and
// 3000 no longer add up to 5999, so only exactly 6000 goes.
test.each([
  ['one way', 6001, false],
  ['one way', 5999, true],
  ['shares', 5999, false],
  ['shares', 6000, true],
])('what was to cost 6000, paid by %s, goes at %i: %s', async (by, price, goes) => {
  const ways = [way('wxpay'), balance(3000)]
  const { show, sentTo } = await place(by === 'shares' ? ways : ways.slice(0, 1), {
    answer: { pay_state: 3 },
  })
  // Plays the page that asks for the price once more just before posting, and passes the new total
  // to the consent check.
  await show({ ...request, mayGo: async (isAgreed) => isAgreed(price) })
  // A single way is paid with at once. With a choice of ways, the sheet waits for the taps.
  if (by === 'shares') {
    for (const text of ['balance', '立即支付']) await tapText(text)
    await typePassword()
  }
  expect(sentTo(PAY)).toHaveLength(goes ? 1 : 0)
})

// The current page is swapped inside `mayGo`, the last wait before posting. It returns true, so
// the refusal can't come from the price: `send` stops because the page is no longer the one it
// began on.
test('whoever has left while the price was asked for once more has sent nothing', async () => {
  const { show, sentTo, pages } = await place([way('alipay')])
  async function mayGo() {
    pages.current.mockReturnValue(undefined)
    return true
  }
  const outcome = await show({ ...request, mayGo })
  expect([outcome.state(), sentTo(PAY)]).toEqual(['rejected', []])
})

// The sum beside the code must be what is charged through it: the lowered 5999 in the first row,
// and 6000 - 3000 in the second.
test.each<[what: string, ways: PayWayEntry[], price: number, shown: string]>([
  ['a price that has fallen', [], 5999, '59.99'],
  ['what the balance leaves', [balance(3000)], 6000, '30.00'],
])("the payee's code comes with %s", async (_, others, price, shown) => {
  const { show } = await place([way('zjScanWxPay'), ...others], { answer: CODE })
  await show({ ...request, mayGo: async (isAgreed) => isAgreed(price) })
  if (others.length) {
    for (const text of ['balance', '立即支付']) await tapText(text)
    await typePassword()
  }
  expect(document.querySelector('.payee-code')?.parentElement?.textContent).toContain(shown)
})

test("the payee's code goes once its order has another price", async () => {
  let amt_total: number | undefined = 6000
  // A function, so that each read of the order sees the amount as it is at that moment.
  const answers = { [ORDER]: () => ({ data: { order_id: 7, pay_state: 1, amt_total } }) }
  const { show, sentTo, feedback } = await place([way('zjScanWxPay')], { answer: CODE, answers })
  const outcome = await show()
  // The loop assigns the outer variable. Neither an order that names no amount nor one with the
  // same amount may end the payment.
  for (amt_total of [undefined, 6000]) await pass(500)
  expect([outcome.state(), sentTo(CANCEL)]).toEqual(['notyet', []])
  amt_total = 5000
  await pass(1500)
  expect([outcome.state(), sentTo(CANCEL).length]).toEqual(['rejected', 1])
  // Exactly one toast: the reason takes the place of the usual words for an unpaid order, rather
  // than being added to them.
  expect(feedback.toast.mock.calls.map(([text]) => text)).toEqual(['订单金额已变为¥50.00，请重新支付'])
})

// The new ways arrive between the tap and the password, and the balance among them could pay too.
// What the user tapped must win over whatever the sheet would pick afresh.
test('the way that the password was asked for pays, though the ways are loaded anew meanwhile', async () => {
  const card = way('zhongjin', { bindCardInfo: { bank_card_no: '8001' } })
  const { show, sheet, sentTo } = await place([card, balance(9000)])
  await show()
  await tapText('zhongjin')
  await tapText('立即支付')
  sheet.initChoose({ url: '/api/user/pay' })
  await pass()
  await typePassword()
  expect(sentTo(PAY)).toMatchObject([{ payment: 'zhongjin' }])
})

// A tapped way is kept as long as it is offered, wherever it stands in the list. Otherwise a
// balance that covers the total goes before the ways listed ahead of it.
test.each<[tapped: string, offered: Channel[], payment: Channel]>([
  ['wxpay', ['alipay', 'balance', 'wxpay'], 'wxpay'],
  ['wxpay', ['alipay', 'balance'], 'balance'],
  ['', ['alipay', 'balance', 'wxpay'], 'balance'],
])('with %j tapped and %j on offer on the return, %s pays', async (tapped, offered, payment) => {
  // Read anew by each request, so changing the variable changes what the next `initChoose` brings.
  let ways = [way('alipay'), way('wxpay')]
  const { sheet, show, sentTo } = await place([], { answers: { '/api/user/pay': () => ({ data: ways }) } })
  await show()
  if (tapped) await tapText(tapped)
  ways = offered.map((name) => (name === 'balance' ? balance(9000) : way(name)))
  sheet.initChoose({ url: '/api/user/pay' })
  await pass()
  await tapText('立即支付')
  if (payment === 'balance') await typePassword()
  expect(sentTo(PAY)).toMatchObject([{ payment }])
})

describe('a balance that is too small', () => {
  // The braces are filled in with the pool that the payment is for: 6 in these tests, not the 5 in
  // use.
  const recharge = '/pages_sub/account/recharge?policy_id={_policy_id_}'
  /** Pool 5 is the one in use, and the payment is for pool 6. */
  const dealer = (policy: object, url?: string): Given => ({
    policyId: 6,
    home: {
      app: { purpose: 'dealer' },
      mine: {
        warehouse: { hasPolicy: 1 },
        order: url ? { balanceNotEnoughAction: [{ level: [9] }, { url }] } : {},
      },
    },
    answers: {
      '/api/policy/bank/allaccount': {
        data: {
          policyList: [
            { policyId: 5, policyEnable: 1 },
            { policyId: 6, policyEnable: 1, ...policy },
          ],
        },
      },
    },
  })

  const expired = { payment: 'storeCard', available: false, notAvailableReason: '储值卡已过期' }
  // 5999 is one fen short of the total. An expired card is refused although it holds 9000, and the
  // server's reason is told in place of the general one.
  test.each<[string, PayWayEntry[]]>([
    ['可用余额不足，请更换支付方式', [balance(5999)]],
    ['可用余额不足，请更换支付方式', [balance(0)]],
    ['储值卡已过期', [balance(9000, expired)]],
    ['暂无支付方式', []],
  ])('pays nothing, and says so: %s', async (told, ways) => {
    const onPick = vi.fn()
    const { show, sentTo, feedback } = await place(ways, { props: { 'onUpdate:payNowObj': onPick } })
    // The checkout's row names the way.
    expect(onPick.mock.calls.map(([{ name }]) => !!name)).toEqual(ways.map(() => true))
    await show()
    expect(feedback.toast).toHaveBeenCalledWith(told)
    expect(sentTo(PAY)).toEqual([])
  })

  // Funds and credit count together, and just enough is enough: 1000 + 5000 and 0 + 6000 both
  // reach 6000. In the last row the way names no credit, and it comes from the policy of pool 6.
  test.each<[PayWayEntry, Given]>([
    [balance(1000, { isCredit: true, amtCredit: 5000 }), {}],
    [balance(0, { isCredit: true, amtCredit: 6000 }), {}],
    [balance(1000), dealer({ isCredit: true, amtCredit: 5000, amtAvailable: 1000 })],
  ])('pays on credit', async (entry, given) => {
    const { show, sentTo } = await place([entry], given)
    await show()
    await typePassword()
    expect(sentTo(PAY)).toHaveLength(1)
  })

  // Without an address set up, the account page opens. With one, the entry for level 9 is passed
  // over, as the user has level 2, and the next applies. A pool whose `recharge` is 0 opens
  // nothing.
  test.each([
    [dealer({}), ['/pages_sub/account/index?name=policy']],
    [dealer({ recharge: 1 }, recharge), ['/pages_sub/account/recharge?policy_id=6']],
    [dealer({ recharge: 0 }, recharge), []],
  ])('leads a dealer to the funds', async (given, opened) => {
    const { show, pages } = await place([balance(1000)], given)
    await show()
    await tapText('确定')
    expect(pages.navigateTo.mock.calls.flat()).toEqual(opened)
  })

  test("needn't hold the freight under a selling policy", async () => {
    // 11000 less the freight of 1000 leaves 10000, exactly what the balance holds.
    const props = { result: { amt_total: 11_000, amt_logistics: 1000 } }
    const { show, services, sentTo } = await place([balance(10_000)], { ...dealer({}), props })
    await services.warehouse.getPolicy()
    await show()
    await typePassword()
    expect(sentTo(PAY)).toHaveLength(1)
  })
})

test('a missing binding is offered in place of the payment', async () => {
  // This profile has no `open`, so WeChat has to be bound first. The zhongjin entry has no card,
  // and leads to the page that binds one.
  const answers = { '/api/user/profile': { data: { info: { user_id: 1 } } }, '/api/wx_app/phone/auth': {} }
  const { show, sentTo, pages } = await place([way('wxpay'), way('zhongjin')], { answers })
  await show()
  await tapText('立即支付')
  await tapText('去绑定')
  expect(sentTo('/api/wx_app/phone/auth')).toEqual([{ code: 'test-code' }])
  await show()
  await tapText('zhongjin')
  await tapText('立即支付')
  await tapText('确定')
  expect(pages.navigateTo).toHaveBeenCalledWith('/pages_four/member/bind_card?t=4')
  // Binding doesn't go on to pay by itself: after both detours nothing has been posted.
  expect(sentTo(PAY)).toEqual([])
})

test('what no browser can open is offered only for an order that costs nothing', async () => {
  const { props, show, sentTo } = await place(
    [way('wxpay'), way('alipay'), way('alipayH5'), way('zhongjin')],
    {
      hasApps: false,
      answers: { '/api/user/profile': { data: { info: { user_id: 1 } } } },
    },
  )
  await show()
  // Takes the first word of each row as its name. The argument narrows the rows down, for instance
  // to the checked ones.
  const rows = (state: string) =>
    [...document.querySelectorAll(`[role=checkbox]${state}`)].map((row) => row.textContent?.match(/\w+/)?.[0])
  // The total goes back and forth on the same sheet, so rows must come back as well as go. A
  // single fen is enough to take them away.
  for (const [amt_total, ways] of [
    [6000, ['alipayH5', 'zhongjin']],
    [0, ['wxpay', 'alipay', 'alipayH5', 'zhongjin']],
    [1, ['alipayH5', 'zhongjin']],
    [0, ['wxpay', 'alipay', 'alipayH5', 'zhongjin']],
  ] as const) {
    props.result = { amt_total, n_split_order: 1 }
    await pass()
    // The first row on offer is the checked one after each change, also when the row checked
    // before has gone.
    expect([rows(''), rows('[aria-checked=true]')]).toEqual([ways, [ways[0]]])
  }
  // The last total was 0, so WeChat is posted although no app opens it and the user isn't bound to
  // it.
  await tapText('立即支付')
  expect(sentTo(PAY)).toMatchObject([{ payment: 'wxpay' }])
})

test("a page's button works again after a question that was never answered", async () => {
  const { services, sent } = freshServices({
    token: 'token',
    answers: {
      '/api/user/pay': { data: [balance(9000)] },
      '/api/password/state': { data: { payment: false } },
    },
  })
  // A page with a button of its own, since the point is how the sheet's outcome acts on the action
  // that waits for it.
  const page = {
    setup() {
      const sheet = ref<InstanceType<typeof PayDialog>>()
      const submit = useAction(async ({ ask }) => {
        await ask(sheet.value?.initChoose({ url: '/api/user/pay' }))
        await ask(sheet.value?.show(request))
      })
      return () => [
        h('button', { onClick: submit }, '提交订单'),
        h(PayDialog, { ref: sheet, result: { amt_total: 1 } }),
      ]
    },
  }
  mountComponent(page, services)
  for (const text of ['提交订单', '取消', '提交订单']) await tapText(text)
  // The second request proves that the button got through again. Had the cancelled question left
  // the outcome pending, the action would still be busy.
  expect(sent.filter(({ path }) => path === '/api/password/state')).toHaveLength(2)
})

test('the only online way can be picked again after an offline one', async () => {
  const { show, sheet, sentTo } = await place([way('alipay'), way('offline')])
  sheet.showOfflie()
  await pass()
  await tapText('确定')
  await show()
  expect(sentTo(PAY)).toMatchObject([{ payment: 'alipay' }])
})

test('where all ways are offline, the buyer is told to choose one', async () => {
  const { show, feedback } = await place([way('offline')])
  await show()
  // With offline ways alone nothing is picked for the buyer, so there is nothing to pay with yet.
  expect(feedback.toast).toHaveBeenLastCalledWith('请选择支付方式')
})

// The first name is the way picked already, so only what follows it is tapped. With the balance
// added, 3000 comes from there and a password is needed.
test.each([
  [['zjReverseScanWxPay'], undefined],
  [['zjReverseScanWxPay', 'balance'], md5('123456')],
])("a payer's code is scanned last, and pays with %j", async (tapped, pay_password) => {
  const { show, sentTo, scanner } = await place([way('zjReverseScanWxPay'), balance(3000), way('alipay')])
  // The first scan is broken off, the second gives the code. So the first turn must post nothing
  // and leave the button usable.
  scanner.scan.mockRejectedValueOnce('cancel').mockResolvedValue('code')
  await show()
  for (const text of tapped.slice(1)) await tapText(text)
  for (const posted of [0, 1]) {
    await tapText('立即支付')
    if (pay_password) {
      // Before the password is typed, the scanner has been called only in earlier turns: 0 times,
      // then once. That puts the scan after the password.
      expect(scanner.scan).toHaveBeenCalledTimes(posted)
      await typePassword()
    }
    expect(sentTo(PAY)).toHaveLength(posted)
  }
  expect(sentTo(PAY)).toMatchObject([{ reverse_scan_code: 'code', ...(pay_password && { pay_password }) }])
})

test('an offline way stays picked while it is on offer', async () => {
  let ways = [way('alipay'), way('offline')]
  const onPick = vi.fn()
  const { sheet } = await place([], {
    answers: { '/api/user/pay': () => ({ data: ways }) },
    props: { 'onUpdate:payNowObj': onPick },
  })
  sheet.showOfflie()
  await pass()
  const options = [...document.querySelectorAll<HTMLElement>('[role=option]')]
  options.find(({ textContent }) => textContent?.includes('offline'))?.click()
  await pass(1000)
  await tapText('确定')
  for (const offered of ['offline', 'alipay']) {
    // The first round keeps both ways and merely turns their order around, so the offline pick
    // must hold. The second round leaves alipay alone, and the pick has to move to it.
    ways = ways.filter((one) => one.name === offered || offered === 'offline').reverse()
    sheet.initChoose({ url: '/api/user/pay' })
    await pass()
    expect(onPick).toHaveBeenLastCalledWith(expect.objectContaining({ payment: offered }))
  }
})

test('ways that failed to load are asked for again', async () => {
  // The failure goes to the load in `place`, the ways to the retry that `show` brings about.
  const replies = [{ code: 1 }, { data: [way('alipay')] }]
  const { show, sentTo } = await place([], { answers: { '/api/user/pay': () => replies.shift() ?? {} } })
  await show()
  expect(sentTo(PAY)).toHaveLength(1)
})

describe('an order that exists', () => {
  // The order is there already, so the page isn't left after a payment. What counts in this group
  // is the outcome that the opener gets.
  const props = { isOrder: false }
  const SHARES = '/api/order/unionPay/state'
  // Of the states, 1 is paid and 0 is being paid. With any other, the share is free to be paid.
  const share = (code: string, amtPaid: number, payState: number) => ({
    name: code,
    payment: code,
    paymentDetail: code,
    paymentProcessType: code,
    amtPaid,
    payState,
  })
  // 4000 of the 6000 are paid, so 2000 is the rest that the tests below expect to be posted.
  const halfPaid = {
    data: { amount: 2000, unionPayResults: [share('balance', 4000, 1), share('wxpay', 2000, 2)] },
  }

  test.each([
    [[], 'wxpay'],
    [['更改组合支付方式', 'alipay'], 'alipay'],
  ])('is paid only for its rest after %j', async (taps, payment) => {
    // The answer carries what either channel needs, so the same one serves the kept way and the
    // changed one.
    const given = { props, answer: { wxpay, sign_param: 'order' }, answers: { [SHARES]: halfPaid } }
    const { sheet, sentTo, pages } = await place([way('wxpay'), way('alipay')], given)
    const outcome = sheet.getErrorPay({ order_id: 7, payment: 'unionPay' }, request)
    await pass()
    for (const text of [...taps, '立即支付']) await tapText(text)
    // Only the open share is posted: the balance's 4000 must not be charged again.
    const union_pay_params = [{ payment, payment_detail: payment, amount: 2000 }]
    expect(sentTo(PAY)).toEqual([
      { order_id: 7, payment: 'unionPay', payment_detail: 'unionPay', union_pay_params },
    ])
    expect(outcome.state()).toBe('resolved')
    expect(pages.redirectTo).not.toHaveBeenCalled()
  })

  test('is paid in another way for the share that WeChat was to pay, where nothing opens WeChat', async () => {
    const given = { props, hasApps: false, answers: { [SHARES]: halfPaid } }
    const { sheet, sentTo } = await place([way('wxpay'), way('alipayH5')], given)
    sheet.getErrorPay({ order_id: 7, payment: 'unionPay' }, request)
    await pass()
    await tapText('立即支付')
    // The share still names wxpay, which can't be opened here. The button must post nothing until
    // another way is chosen.
    expect(sentTo(PAY)).toEqual([])
    for (const text of ['alipayH5', '立即支付']) await tapText(text)
    expect(sentTo(PAY)).toMatchObject([{ union_pay_params: [{ payment: 'alipayH5', amount: 2000 }] }])
  })

  test("scans the payer's code for a share that is to be paid with it", async () => {
    const data = { amount: 2000, unionPayResults: [share('zjReverseScanWxPay', 2000, 2)] }
    // No ways are loaded at all. That a code must be scanned has to follow from the share itself.
    const { sheet, sentTo, scanner } = await place([], { props, answers: { [SHARES]: { data } } })
    scanner.scan.mockResolvedValue('code')
    sheet.getErrorPay({ order_id: 7, payment: 'unionPay' }, request)
    await pass()
    await tapText('立即支付')
    expect(sentTo(PAY)).toMatchObject([{ reverse_scan_code: 'code' }])
  })

  test('has paid its freight under a selling policy, when the rest is asked for', async () => {
    const { sheet, services, sentTo } = await place([way('wxpay'), way('alipay')], {
      props: { ...props, result: { amt_total: 6000, amt_logistics: 800 } },
      home: { app: { purpose: 'dealer' } },
      answers: { [SHARES]: halfPaid },
    })
    // Under this policy the freight may be left out of what a balance must hold. The rest is still
    // 2000, not 2000 - 800.
    services.warehouse.setPolicy({ policyId: 6 })
    sheet.getErrorPay({ order_id: 7, payment: 'unionPay' }, request)
    await pass()
    for (const text of ['更改组合支付方式', 'alipay', '立即支付']) await tapText(text)
    expect(sentTo(PAY)).toMatchObject([{ union_pay_params: [{ amount: 2000 }] }])
  })

  // `loadRest` settles both without opening the sheet. Nothing left to pay counts as paid; missing
  // data gives NaN, which is neither zero nor above it, and so is an error.
  test.each([
    [{ amount: 0 }, 'resolved'],
    [null, 'rejected'],
  ])('with the rest %j is %s at once', async (data, state) => {
    const { sheet } = await place([], { props, answers: { [SHARES]: { data } } })
    const outcome = sheet.getErrorPay({ order_id: 7, payment: 'unionPay' }, request)
    await pass()
    expect(outcome.state()).toBe(state)
  })

  // Unlike a new order, this one has a number to ask by. So the lost answer is followed by reading
  // the order, and the page stays.
  test.each([
    [3, 'resolved'],
    [1, 'rejected'],
  ])(
    'is asked after when the answer of its payment is lost: with the state %d it is %s',
    async (pay_state, state) => {
      const answers = {
        [PAY]: new HttpFailure('timeout'),
        [ORDER]: { data: { order_id: 7, pay_state } },
      }
      const { show, pages } = await place([way('shopBalance', { amtAvailable: 9000 })], { props, answers })
      const outcome = await show()
      await pass(5000)
      expect(outcome.state()).toBe(state)
      expect(pages.redirectTo).not.toHaveBeenCalled()
    },
  )

  // A share in state 0 is first withdrawn. As the server refuses, the money may still arrive, and
  // offering the share again could charge it twice.
  test('pays no share again that is still being paid', async () => {
    const beingPaid = {
      data: { amount: 2000, unionPayResults: [share('balance', 4000, 1), share('wxpay', 2000, 0)] },
    }
    const { sheet, sentTo } = await place([way('wxpay')], {
      props,
      answers: { [SHARES]: beingPaid, [CANCEL]: { code: 1, msg: '支付结果确认中' } },
    })
    const outcome = sheet.getErrorPay({ order_id: 7, payment: 'unionPay' }, request)
    await expect(outcome.promise()).rejects.toContain('支付确认中')
    expect(sentTo(PAY)).toEqual([])
  })

  test('has an outcome of its own for each payment', async () => {
    const states = [3, 1]
    const answers = { [PAY]: () => ({ data: { pay_state: states.shift() } }) }
    const { show } = await place([way('wxpay')], { props, answers })
    // The second payment ends differently from the first and must not reach back into the outcome
    // already handed out.
    const [first, second] = [await show(), await show()]
    expect([first.state(), second.state()]).toEqual(['resolved', 'rejected'])
  })

  test('is confirmed by its transaction, where it has one', async () => {
    // The transaction is open at the first read and paid at the second. The order is never read,
    // as the transaction is the more exact answer.
    const states = [0, 1]
    const answers = { '/api/order/pay/new/getPay': () => ({ data: { state: states.shift() } }) }
    const { show, sentTo } = await place([way('zjScanWxPay')], { props, answer: CODE, answers })
    const outcome = await show({ ...request, transId: 9 })
    expect(outcome.state()).toBe('notyet')
    await pass(500)
    expect([outcome.state(), sentTo(ORDER)]).toEqual(['resolved', []])
  })

  test('is known to be paid by its transaction, also when the app has heard of that first', async () => {
    const answers = { '/api/order/pay/new/getPay': { data: { state: 1 } } }
    const { show, services, payment } = await place([way('alipay')], {
      props,
      answer: { sign_param: 'order' },
      answers,
    })
    // While the phone's payment is open, the app asks about all payments and learns that this one
    // is paid; only then does the phone report a failure. The outcome must follow the server, even
    // though the note may be gone by then.
    payment.pay.mockImplementation(async () => {
      await services.payments.askAll()
      throw { errMsg: 'requestPayment:fail' }
    })
    const outcome = await show({ ...request, transId: 9 })
    await pass()
    expect(outcome.state()).toBe('resolved')
  })

  test('names its sum before it asks for the password, where the page shows none', async () => {
    // A single balance that suffices would go straight to the password. `alwaysOpens` shows the
    // sheet first, so that the user sees the sum.
    const given = { props: { ...props, alwaysOpens: true } }
    const { show, sentTo } = await place([balance(9000)], given)
    await show()
    expect(document.body.textContent).toContain('60.00')
    await tapText('立即支付')
    await typePassword()
    expect(sentTo(PAY)).toMatchObject([{ payment: 'balance' }])

    const without = await place([], given)
    await without.show()
    expect(without.feedback.toast).toHaveBeenCalledWith('暂无支付方式')
  })

  test('is handed to the cashier when it is a credit sale', async () => {
    const { show, kept, pages, sentTo } = await place([way('offline')], {
      props: { ...props, creditPay: true },
    })
    await show()
    // The cash page takes its data from storage, so the chosen way and the total must be kept
    // there, while nothing is posted here.
    expect(kept.get('pos_pay')).toEqual({ obj: { payment_detail: 'offline' }, result: { amt_total: 6000 } })
    expect(pages.navigateTo).toHaveBeenCalledWith('/pages_third/pos/money?id=7&creditPay=1')
    expect(sentTo(PAY)).toEqual([])
  })

  test('can be paid in another way by a cashier who has looked at the cash page', async () => {
    const { show, sentTo } = await place([way('alipay'), way('offline')], {
      props: { ...props, creditPay: true },
    })
    // Choosing cash opens the cashier's page without settling a payment. On return the sheet must
    // open again and accept another way.
    await show()
    for (const text of ['offline', '立即支付']) await tapText(text)
    await show()
    for (const text of ['alipay', '立即支付']) await tapText(text)
    expect(sentTo(PAY)).toMatchObject([{ payment: 'alipay' }])
  })
})

test('ways that came only on a retry reach the page too, and pay once', async () => {
  let isDown = true
  const ways = [way('alipay'), way('offline')]
  const { sheet, sentTo } = await place([], {
    answers: { '/api/user/pay': () => (isDown ? { code: 1, msg: '服务繁忙' } : { data: ways }) },
  })
  // Kept without waiting: the load fails at first, and the same outcome must still be settled by
  // the retry that a later `show` causes.
  const loaded = sheet.initChoose({ url: '/api/user/pay' })
  sheet.show({ ...request })
  await pass()
  isDown = false
  sheet.show({ ...request })
  await pass()
  expect(await loaded.promise()).toEqual({ hasOfflinePay: true })
  // Two calls of `show` and a late load could each lead to a payment, but only one may be posted.
  expect(sentTo(PAY)).toHaveLength(1)
})
