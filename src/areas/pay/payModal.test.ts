/*
 * Takes the payment sheet from choosing a way to learning how a payment ended, with prepared
 * server answers and fake time. A test calls show() or toPay() on the mounted sheet, moves the
 * clock with pass(), then looks at the promise, the toasts and services.payments. That record is
 * shared: a payment whose end is still unknown stays in it under its subject, and a settled one is
 * gone from it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { Channel, PayWayEntry } from '@/common/api/pay'
import { HttpFailure } from '@/platform/http'
import { emit } from '@/platform/pages'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { browseWith, WECHAT } from '../../../tests/support/phone'
import { type FreshOptions, freshServices } from '../../../tests/support/services'
import { toRows } from './modal/rows'
import PayModal from './payModal.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const RESULT = '/api/scan/recharge/result'
const bank = (more: Partial<PayWayEntry>): PayWayEntry => ({ name: '银行卡', value: 'zhongjin', ...more })
const [one, two] = [{ bank_card_no: '6225 8001' }, { bank_card_no: '6217 8002' }]

function place(options: FreshOptions) {
  const fresh = freshServices({ token: 'token', ...options })
  const onOnChoose = vi.fn()
  const mounted = mountComponent<InstanceType<typeof PayModal>>(PayModal, fresh.services, {
    props: { onOnChoose },
  })
  return { ...fresh, ...mounted, sheet: mounted.exposed, onOnChoose }
}

// A card list, even an empty or null one, ends with a row for adding a card. Without a list only
// the card in bindCardInfo gets a row. Amounts are in hundredths: 1990 reads 19.90.
test.each<[PayWayEntry, string[]]>([
  [
    bank({ bindCardList: [one, two], bindCardInfo: one }),
    ['银行卡(尾号8001)', '银行卡(尾号8002)', '添加银行卡'],
  ],
  [bank({ bindCardList: [] }), ['添加银行卡']],
  [bank({ bindCardList: null }), ['添加银行卡']],
  [bank({ bindCardInfo: two }), ['银行卡(尾号8002)']],
  [bank({}), []],
  [{ name: '余额', value: 'balance', amtAvailable: 1990 }, ['余额(￥19.90)']],
])('the rows of %j', (entry, names) => {
  expect(toRows([entry]).map(({ name }) => name)).toEqual(names)
})

test('a list starts on the way that its user chose last in any sheet, and never on adding a card', async () => {
  let data: PayWayEntry[] = []
  // The sheets below share these services, since the last choice has to outlive the sheet it was
  // made in. data is read when the request comes, so layIn can change the list in between.
  const { services } = freshServices({ token: 'token', answers: { '/api/user/pay': () => ({ data }) } })
  async function layIn(ways: PayWayEntry[], tap?: string) {
    data = ways
    const onOnChoose = vi.fn()
    const { exposed, unmount } = mountComponent<InstanceType<typeof PayModal>>(PayModal, services, {
      props: { onOnChoose },
    })
    exposed.show({ show: true })
    await pass()
    if (tap) await tapText(tap)
    unmount()
    return onOnChoose.mock.lastCall?.[0]?.name ?? null
  }
  const wx: PayWayEntry = { name: 'wxpay', value: 'wxpay' }
  const ali: PayWayEntry = { name: 'alipay', value: 'alipay' }
  await layIn([wx, ali], 'alipay')
  expect(await layIn([wx, ali])).toBe('alipay')
  // The remembered choice goes with the user: after another login the list starts on its first row
  // again.
  services.token.logout()
  services.token.set('of another user')
  expect(await layIn([wx, ali])).toBe('wxpay')
  // 8002 is the third row here but the first in the next list, whose third row adds a card, so a
  // choice kept by position would miss it.
  await layIn([wx, bank({ bindCardList: [one, two] })], '8002')
  expect(await layIn([bank({ bindCardList: [two, one] }), wx])).toBe('银行卡(尾号8002)')
  expect(await layIn([wx, bank({ bindCardList: [] })])).toBe('wxpay')
  // With the row for adding a card in front, nothing is chosen; the start does not move on to
  // wxpay.
  expect(await layIn([bank({ bindCardList: [] }), wx])).toBe(null)
})

test('a browser offers none that opens another app', async () => {
  const ways = ['wxpay', 'alipay', 'alipayH5'] as const
  const answers = { '/api/user/pay': { data: ways.map((value) => ({ name: value, value })) } }
  const { sheet, device } = place({ answers })
  device.hasApp.mockReturnValue(false)
  sheet.show()
  await pass()
  expect(document.querySelector('.ways')?.textContent?.match(/\w+/g)).toEqual(['alipayH5'])
})

test('a card that was added from the open sheet is in it on the return', async () => {
  const bindCardList = [one]
  const { sheet, page } = place({ answers: { '/api/user/pay': () => ({ data: [bank({ bindCardList })] }) } })
  const way = sheet.show()
  await pass()
  await tapText('添加银行卡')
  // The server's answer holds this same array, so the push must come before onShow, which makes
  // the sheet ask for its ways again.
  bindCardList.push(two)
  emit(page, 'onShow')
  await pass()
  await tapText('8002')
  expect(await way.promise()).toMatchObject({ bindCardInfo: two })
})

// An answer with an error code rejects the promise of show(), while a timeout leaves it pending.
test.each([
  [{ code: -23, msg: '请先登录' }, 'rejected'],
  [new HttpFailure('timeout'), 'notyet'],
])('whoever asks for a way hears of %j that it is %s', async (answer, state) => {
  const { sheet } = place({ answers: { '/api/user/pay': answer } })
  const way = sheet.show()
  await pass()
  expect(way.state()).toBe(state)
})

const WAITING = Array(10).fill('waiting')
const sending = { subject: 'recharge', note: '充值 ¥5' }
const trade = { transId: 5, jumpUrl: 'https://a.test' }

// Answers that stay at "waiting" end as open within the ten seconds, and only that case keeps its
// record. The last channel gives no result, whatever the server would say.
test.each<[Channel, string[], string | undefined, string | undefined]>([
  ['wxpay', ['waiting', 'successful'], 'paid', undefined],
  ['zhongjin', ['waiting', 'failed'], 'unpaid', '支付未完成，可以重新支付'],
  ['balance', WAITING, 'open', '支付确认中，请稍后查看结果'],
  ['zjScanWxPay', ['successful'], undefined, '该方式暂不支持'],
])('%s with the answers %j is %s', async (paymentProcessType, words, end, told) => {
  const { sheet, services, feedback } = place({
    answers: { [RESULT]: () => ({ data: words.shift() ?? 'waiting' }) },
  })
  // The catch is attached at once, because a rejection during pass() would otherwise count as
  // unhandled.
  const ended = sheet.toPay({ paymentProcessType }, trade, sending).catch(() => undefined)
  await pass(10_000)
  expect(await ended).toBe(end)
  expect(feedback.toast.mock.lastCall?.[0]).toBe(told)
  expect(!!services.payments.find('recharge')).toBe(end === 'open')
})

// A cancel from the phone is checked against the server, where "successful" wins. Here "waiting"
// means unpaid, not open as it does without a cancel.
test.each([
  ['waiting', 'unpaid'],
  ['successful', 'paid'],
])('a payment that is broken off is asked after: with "%s" it is %s', async (data, end) => {
  const { sheet, services, payment } = place({ answers: { [RESULT]: { data } } })
  payment.pay.mockImplementation(async () => {
    // The record must exist by the time the phone's payment opens; its name carries the transId of
    // trade.
    expect(services.payments.find('recharge')?.name).toEqual({ trade: 5 })
    throw { errMsg: 'cancel' }
  })
  const ended = sheet.toPay({ paymentProcessType: 'alipay' }, trade, sending)
  await pass()
  expect(await ended).toBe(end)
  expect(services.payments.find('recharge')).toBeUndefined()
})

test('is known to be paid, also when another window has heard of that first', async () => {
  const results = ['waiting']
  const { sheet, services } = place({
    answers: { [RESULT]: () => ({ data: results.shift() ?? 'successful' }) },
  })
  const ended = sheet.toPay({ paymentProcessType: 'zhongjin' }, trade, sending)
  await pass()
  // Plays the other window: the sheet has used up the one "waiting", so this call hears
  // "successful" and clears the record that the sheet was working with.
  await services.payments.ask('recharge')
  expect(services.payments.find('recharge')).toBeUndefined()
  await pass(10_000)
  expect(await ended).toBe('paid')
})

test.each([
  ['遇到问题', 'open'],
  ['', 'open'],
])('the answer "%s" beside Alipay\'s page leaves the payment %s', async (answer, end) => {
  const { sheet, element } = place({ answers: { [RESULT]: { data: 'waiting' } } })
  const ended = sheet.toPay({ paymentProcessType: 'alipayH5' }, trade, sending)
  await pass()
  // Neither the button nor a click on the mask says whether money went, so the server's "waiting"
  // leaves the payment open.
  if (answer) await tapText(answer)
  else element.querySelector<HTMLElement>('.v-popup-mask')?.click()
  await pass(10_000)
  expect(await ended).toBe(end)
})

test("a browser opens Alipay's page in a window of its own", async () => {
  const { sheet, device, pages } = place({})
  device.hasApp.mockReturnValue(false)
  sheet.toPay({ paymentProcessType: 'alipayH5' }, trade, sending)
  await pass()
  expect([device.openUrl.mock.calls, pages.navigateTo.mock.calls]).toEqual([[['https://a.test']], []])
})

test("inside WeChat, Alipay's page is left to the relay", async () => {
  browseWith(WECHAT)
  const { sheet, pages, sent, services } = place({})
  const ended = sheet.toPay({ paymentProcessType: 'alipayH5' }, trade, sending)
  await pass(10_000)
  // The sheet sends no request of its own here, but the record stays, so the payment can still be
  // asked after. transId travels as chargeId, and jumpUrl is encoded.
  expect(pages.navigateTo).toHaveBeenCalledWith('/pages_third/alipay?chargeId=5&url=https%3A%2F%2Fa.test')
  expect([await ended, sent, !!services.payments.find('recharge')]).toEqual(['relayed', [], true])
})
