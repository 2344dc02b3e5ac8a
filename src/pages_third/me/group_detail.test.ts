/*
 * Checks the page of a group or over-group team: what it says and offers in each state, how often
 * it asks the server, and where it leads. Most cases mount the page with fixed answers, let the
 * fake clock run, and then read the texts, requests or navigation. Some change the answer midway,
 * or give one that depends on the request, to stand for an order that is placed in another team.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { emit } from '@/platform/pages'
import { pass } from '../../../tests/support/hands'
import { openInShop, textsOf } from '../../../tests/support/shopping'
import { toShareInfo } from './group/team'
import GroupDetail from './group_detail.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

async function open(kind: 'group' | 'over_group', group: object, order_id?: number) {
  const path = `/api/${kind}/info` as const
  const query = kind === 'group' ? 'group_id=1' : 'market_id=1'
  // Without an `order_id` the user is no member of the team.
  const answer = { data: { group, participant: [{ type: 'leader' }], user: { order_id } } }
  const opened = openInShop(GroupDetail, `/pages_third/me/group_detail?og_id=2&${query}`, {
    answers: { '/api/group/info': answer, '/api/over_group/info': answer },
  })
  await pass()
  // Both addresses give the same answer, but only that of `kind` is counted, so asking the wrong
  // one shows up as a missing load.
  return { ...opened, loads: () => opened.sentTo(path).length }
}

// The last number includes the first load, so 3 means that the page asked twice more within eleven
// seconds. The deadline is in seconds: 90,001 are 25 hours and one second, and the last digit is
// left open because the clock is already running.
it.each([
  ['group', { state: 0, n_remain: 1 }, 5, '仅剩1个名额', ['邀请好友', '订单详情'], 1],
  ['group', { state: 0, t_deadline: 90_001 }, undefined, '25:00:0', ['我要参团'], 1],
  ['group', { state: 0, t_deadline: 4 }, undefined, '距结束还剩', ['我要参团'], 3],
  ['group', { state: 1 }, undefined, '人气太高', ['我要拼团', '随便逛逛'], 1],
  ['group', { state: -1, fail_type: 2 }, 5, '活动终止', ['随便逛逛'], 1],
  ['over_group', { state: 0, n_remain: 0 }, 5, '距结束还剩', ['订单详情'], 3],
  ['over_group', { state: 1, lottery_state: 1 }, 5, '恭喜你', ['订单详情', '随便逛逛'], 1],
  ['over_group', { state: 1, lottery_state: 0 }, 5, '未拼中，款项将退回', ['再拼一次', '随便逛逛'], 3],
] as const)(
  'shows a %s of %o, order %s',
  async (kind, group, orderId, text, controls, loadsInElevenSeconds) => {
    const { element, loads, unmount } = await open(kind, group, orderId)
    expect(element.textContent).toContain(text)
    expect(textsOf('.controls button')).toEqual(controls)
    await pass(11_000)
    unmount()
    // The count is taken only after this, so a timer that outlived the page would make it too
    // high.
    await pass(10_000)
    expect(loads()).toBe(loadsInElevenSeconds)
  },
)

it.each([
  ['', '款项将退回', '余额账户'],
  ['', '距结束还剩', '邀请好友', 3],
  ['&auto=1', '距结束还剩', '邀请好友', 3],
])(
  'with the query "%s" it shows the team in which the order is by now: %s',
  async (auto, text, control, og_id = 2) => {
    const forming = { group: { state: 0 }, user: { order_id: 5 } }
    const ended = { ...forming, group: { state: 1, lottery_state: 0 } }
    const opened = openInShop(GroupDetail, `/pages_third/me/group_detail?og_id=2&market_id=1${auto}`, {
      answers: {
        '/api/over_group/info': ({ params }) => ({
          data: params.groupId === '3' || params.auto ? forming : ended,
        }),
        '/api/order/detail': { data: { over_group: { market_id: 1, og_id } } },
      },
    })
    await pass()
    expect(opened.element.textContent).toContain(text)
    expect(opened.element.textContent).toContain(control)
    const path = emit(opened.page, 'onShareAppMessage', { from: 'menu' })?.path
    // The team's address is itself a parameter of the shared path, hence the decoding. The "&" at
    // the end keeps 2 from matching a longer id.
    expect(decodeURIComponent(path ?? '')).toContain(`og_id=${og_id}&`)
  },
)

it('sells what it recommends in the shop that is shown, and not in the head shop', async () => {
  const recommended = {
    goods_id: 5,
    shop_id: 1,
    goods_name: '蛋糕',
    group: { group_id: 7, state: 1, spec: [] },
  }
  const { element, pages } = openInShop(GroupDetail, '/pages_third/me/group_detail?og_id=2&group_id=1', {
    answers: {
      '/api/group/info': { data: { group: { state: 0 } } },
      '/api/group/list': { data: [recommended] },
    },
  })
  await pass()
  element.querySelector<HTMLElement>('.goods-cell')?.click()
  // The goods names shop 1 as its own, and that id must not get into the link.
  expect(pages.navigateTo.mock.calls).toEqual([
    ['/pages/goods/detail?goods_id=5&shop_id=&group_id=7&action=common'],
  ])
})

// The team's goods is of shop 5. If the server then answers with that shop, the cart is asked for
// once; if it answers with 9, not at all.
it.each([
  [5, 1],
  [9, 0],
])(
  'asks for the cart once if the team leads into another shop: the server answers %i',
  async (shop_id, asked) => {
    const shop = { shop: { shop_id } }
    const { sentTo } = openInShop(GroupDetail, '/pages_third/me/group_detail?og_id=2&market_id=1', {
      answers: {
        '/api/over_group/info': { data: { group: { state: 0 }, goods: { goods_id: 1, shop_id: 5 } } },
        '/api/home/conf': { data: shop },
        '/api/cart/goods/list': { data: [] },
      },
    })
    await pass(11_000)
    // Three loads of the team must not lead to three requests for the cart.
    expect(sentTo('/api/over_group/info')).toHaveLength(3)
    expect(sentTo('/api/cart/goods/list')).toHaveLength(asked)
  },
)

it('shows twenty places at most', async () => {
  await open('group', { state: 0, n_total: 25 })
  // The twenty include the leader's place and the one with the dots that stands for the rest.
  expect(textsOf('.team-places .avatar')).toHaveLength(20)
  expect(textsOf('.team-places :is(.leader, .more)')).toEqual(['团长', '...'])
})

it("shares the team with the goods' name as it is", async () => {
  const { store } = (await open('group', { state: 0 })).services
  // The company code in the expected path comes from this header.
  Object.assign(store, { queryVal: { header: 'h' } })
  // Given as a plain string, the replacement "A$&" would put the matched "%name%" back into the
  // title. The price of 990 fen becomes 9.9 yuan.
  const goods = JSON.parse('{ "goods_name": "A$&", "group": { "spec": [{ "group_price": 990 }] } }')
  const link = { og_id: '2', group_id: '1', market_id: '' }
  expect(toShareInfo({ goods, group: { state: 0, n_remain: 2 } }, link, store)).toMatchObject({
    title: '还差2人，A$&团购价9.9元',
    path: `/pages/index?invite_code=&url=${encodeURIComponent('/pages_third/me/group_detail?og_id=2&group_id=1&market_id=')}&header=h`,
  })
})

// The page shows team 2. An order in team 3 leads there, and one in team 2 leaves the page where
// it is.
it.each([
  [3, ['/pages_third/me/group_detail?group_id=1&og_id=3']],
  [2, []],
])('leads whoever has paid to the team in which their order is: %i', async (og_id, pages) => {
  const record = { pay_state: 2, group: { group_id: 1, og_id } }
  const opened = openInShop(GroupDetail, '/pages_third/me/group_detail?og_id=2&group_id=1', {
    token: 't',
    answers: {
      '/api/group/info': { data: { group: { state: 1 } } },
      '/api/order/pay/state': {},
      '/api/order/detail': () => ({ data: { ...record } }),
    },
  })
  opened.services.payments.begin({
    subject: 'order:7',
    name: { order: 7 },
    covers: ['group:2'],
    isTold: true,
  })
  await pass(4000)
  // The team is already full, so without the pending payment the button would offer a new team
  // instead.
  expect(textsOf('.controls button')).toContain('支付确认中')
  record.pay_state = 3
  await pass(4000)
  expect(opened.pages.redirectTo.mock.calls.flat()).toEqual(pages)
})
