/*
 * Opens the payment result page with a query and prepared server answers, then checks its title,
 * its message, the requests it sends and where its buttons lead. The query and the order may
 * disagree about the payment, and many cases settle which of them counts. Since the clock is
 * faked, a test can change the order's record between two waits and watch the page find out by
 * asking again.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { OrderRecord } from '@/common/api/order'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { type Answers, freshServices } from '../../../tests/support/services'
import Success from './success.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/**
 * Without `data` the order request is refused with code 1. `more` is spread last, so its answer
 * for the order replaces that one, as the tests with a changing record need.
 */
async function open(query: string, data?: Partial<OrderRecord>, more?: Answers) {
  const answers = { '/api/order/detail': data ? { data } : { code: 1 }, ...more }
  const fresh = freshServices({ token: 'token', answers })
  // Runs before the page is mounted, so the tests that count two profile requests see one from
  // here and one from the page. A failure is ignored, as the other tests prepare no profile.
  await fresh.services.store.getProfile().catch(() => {})
  const mounted = mountComponent(Success, fresh.services, { url: `/pages/cart/success?${query}` })
  await pass()
  return { ...fresh, ...mounted }
}

const PROFILE: Answers = { '/api/user/profile': { data: { info: { user_id: 1 } } } }

/** A member's order counts as paid before the superior has confirmed that. */
const OFFLINE = { pay_state: 3, order_state: 1, payment: 'offline' }

// In the first row 'null' stands for no id, so no order is asked for, and '%E4', which is no
// complete UTF-8 sequence, is shown as it came. Further down the order corrects the query: a 1
// there gives way to the order's 3, and a 3 gives way to a closed order. Only when the query says
// 3 does an order still at 2 count as a success; with a 1 it is being confirmed.
test.each<[string, Partial<OrderRecord> | undefined, string, string, string[]]>([
  ['id=null&pay_state=1&err=%E4', undefined, '支付失败', '%E4', []],
  ['id=7&pay_state=1&err=a%20%26b', undefined, '支付失败', 'a &b', ['detail']],
  ['id=7&pay_state=1', { pay_state: 3, order_type: 'reserve' }, '下单成功', '您已下单成功', ['detail']],
  ['id=7&pay_state=3', { pay_state: 2, logistics_type: 'selfTake' }, '下单成功', '等您来取', ['detail']],
  ['id=7&pay_state=1', { pay_state: 2 }, '支付确认中', '请勿重复支付', ['detail']],
  ['id=7&pay_state=2&err=a', OFFLINE, '下单成功', 'a', ['detail']],
  ['id=7&pay_state=2', { ...OFFLINE, pay_state: 2 }, '下单成功', '等待商家确认收款', ['detail']],
  ['id=7&pay_state=3', { logistics_type: 'none' }, '下单成功', '您已下单成功', ['detail']],
  ['id=7&pay_state=3', { order_state: -2, pay_state: 4 }, '支付失败', '订单已关闭', ['detail']],
])('%s with the order %j', async (query, order, title, message, calls) => {
  const { page, element, sent } = await open(query, order)
  expect(page.window.title).toBe(title)
  expect(element.querySelector('h2')?.textContent).toContain(message)
  // Keeps what follows /api/order/ and drops the other paths, so ['detail'] also proves that the
  // order was asked for once.
  expect(sent.flatMap(({ path }) => path.match(/(?<=^\/api\/order\/).*/) ?? [])).toEqual(calls)
})

test('a payment whose notice is late turns into a success', async () => {
  // The answer below hands out this object anew at each request, so raising pay_state later is
  // what the next request sees.
  const record = { pay_state: 2 }
  const { element, sentTo } = await open('id=7&pay_state=2', undefined, {
    '/api/order/detail': () => ({ data: record }),
    '/api/order/pay/state': {},
    ...PROFILE,
  })
  await pass(4000)
  expect(element.textContent).toContain('请勿重复支付')
  record.pay_state = 3
  await pass(4000)
  expect(element.textContent).toContain('您已成功下单')
  // It may have made the buyer a member.
  expect(sentTo('/api/user/profile')).toHaveLength(2)
})

test('what may have been paid is not called a failure while its order is merely unpaid', async () => {
  const { services, element } = await open(
    'id=7&pay_state=2',
    { pay_state: 1 },
    { '/api/order/pay/state': {} },
  )
  // With a payment begun for order 7, the order's pay_state of 1 is no proof of failure, so even
  // after 8 seconds the page warns against paying twice.
  services.payments.begin({ subject: 'order:7', name: { order: 7 } })
  await pass(8000)
  expect(element.textContent).toContain('请勿重复支付')
})

test('who has opened a team is led to it, to ask friends', async () => {
  const order = {
    order_type: 'group',
    order_state: 1,
    pay_state: 3,
    group: { group_id: 1, og_id: 2 },
  } as const
  const { pages, element } = await open('id=7&pay_state=3', order)
  expect(element.querySelector('h2')?.textContent).toContain('邀请好友')
  await tapText('拼团详情')
  expect(pages.redirectTo).toHaveBeenCalledWith('/pages_third/me/group_detail?group_id=1&og_id=2')
})

// An empty n_split_order is read as 0 and so becomes 1: the order is whole, and its amt_total of
// 4321 shows as 43.21. With 2 the id covers just a part, so the button opens the list and no sum
// is shown.
test.each([
  ['', '查看订单', '/pages/me/order_detail?id=7', true],
  ['2', '查看订单', '/pages/me/order_list?w=me&t=all', false],
  ['1', '返回直播间', '/pages_sub/live/notice?id=9', true],
])('split into "%s", %s opens %s, and its sum stands there: %s', async (split, button, address, isWhole) => {
  const order = { pay_state: 3, amt_total: 4321, items: [{ virtual_type: 4 }] } as OrderRecord
  const live = { '/api/order/preacquaint': { data: { preacquaintId: 9 } } }
  const { pages, element } = await open(`id=7&pay_state=3&n_split_order=${split}`, order, live)
  expect(element.textContent?.includes('43.21')).toBe(isWhole)
  await tapText(button)
  expect(pages.redirectTo).toHaveBeenCalledWith(address)
})

test('a new member who has to sign is led there, once the server has heard of the payment', async () => {
  // Each answer is a copy of this record, so a change to it reaches the page only through another
  // request.
  const record = { pay_state: 1, items: [{ goods_type: 'vip' }] } as OrderRecord
  const { pages, services, sentTo } = await open('id=7&pay_state=3', undefined, {
    '/api/order/detail': () => ({ data: { ...record } }),
    '/api/order/pay/state': {},
    '/api/bank/accountinfo/get': { data: { withdraw_type: 10, new_cash_out: false, type: 3 } },
    '/api/user/electric_sign/state': { data: { state: 0 } },
    ...PROFILE,
  })
  services.payments.begin({ subject: 'order:7', name: { order: 7 }, isTold: true })
  await pass(4000)
  // The query already says 3, but the order still says 1, so the account must not be asked about
  // yet.
  expect(sentTo('/api/bank/accountinfo/get')).toEqual([])
  record.pay_state = 3
  await pass(8000)
  expect(sentTo('/api/user/profile')).toHaveLength(2)
  await tapText('立即电签')
  expect(pages.navigateTo).toHaveBeenCalledWith('/pages_four/member/bind_card?t=10&ac=3')
  expect(sentTo('/api/bank/accountinfo/get')).toHaveLength(1)
})
