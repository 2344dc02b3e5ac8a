/*
 * Checks how the live area ranks rows, writes durations and picks a coupon's button, then works
 * the mounted goods panel through its visible texts. For the panel, `open` mounts it with canned
 * answers per path, shows it, and hands back the requests sent, the messages heard and the
 * rendered text. Messages are compared as tuples whose first number is a kind from `PANEL`: 1 is a
 * push, 2 a purchase.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import type { LiveCoupon } from '@/common/api/live/records'
import { HttpFailure } from '@/platform/http'
import { chooseAbove, pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { type Answers, freshServices } from '../../../tests/support/services'
import LiveGoodsModal from './liveGoodsModal.vue'
import { viewersButton } from './panel/coupons'
import { withRanks } from './ranking'
import { durationText } from './texts'

test('equal counts share a rank', () => {
  expect(withRanks([10, 8, 8, 5].map((num) => ({ num }))).map(({ _index }) => _index)).toEqual([1, 2, 2, 4])
})

// Exactly 86,400 seconds still read as 24 hours. Only above that is a day split off: 90,000 is
// 86,400 + 3,600, so one day and one hour.
test.each([
  [3725, '01:02:05'],
  [86_400, '24:00:00'],
  [90_000, '01天 01:00:00'],
  [null, '00:00:00'],
])('%s seconds read %s', (seconds, text) => expect(durationText(seconds)).toBe(text))

// With none left, `whileLeft` keeps the text but drops the action, so even a coupon in state 0
// can't be used. State 4 has no entry for viewers and falls back to the default text, which is
// neither greyed nor given an action.
test.each([
  [0, 5, { text: '去使用', isGreyed: false, action: 'use' }],
  [0, 0, { text: '去使用', isGreyed: true }],
  [9, 0, { text: '立即领取', isGreyed: true }],
  [2, 5, { text: '已领取', isGreyed: true }],
  [4, 5, { text: '已领完', isGreyed: false }],
])("a viewer's coupon in state %s with %s left", (state, n_coupon_remain, button) => {
  expect(viewersButton({ coupon_id: 1, state, n_coupon_remain })).toEqual(button)
})

describe('the panel', () => {
  beforeEach(() => void vi.useFakeTimers())
  afterEach(() => void vi.useRealTimers())

  // Both off the shelf and sold out: `obstacleOf` looks at the state first and answers '已下架'.
  const cream = { goodsId: 1, goodsName: '面霜', state: 2, isSoldOut: 1 }
  const soap = { goodsId: 2, goodsName: '香皂' }
  const coupon = (state?: number): LiveCoupon => ({ coupon_id: 7, state, n_coupon_remain: 3 })

  async function open(props: object, answers: Answers, options?: object) {
    const fresh = freshServices({ token: 'token', answers })
    const heard = vi.fn()
    // A test's own props come last and replace these defaults.
    const given = {
      roomId: 5,
      liveId: 6,
      listItemData: [cream],
      preItemData: [soap],
      onPushMsg: heard,
      ...props,
    }
    const { exposed, element } = mountComponent<InstanceType<typeof LiveGoodsModal>>(
      LiveGoodsModal,
      fresh.services,
      {
        props: given,
      },
    )
    exposed.show(options)
    await pass()
    return { ...fresh, heard, panel: exposed, text: () => element.textContent }
  }

  test('pushes from either shelf, and sends and adds coupons', async () => {
    const { heard, text, sent } = await open(
      { streamer: true, pushedGoods: new Set([soap.goodsId]) },
      {
        '/api/live/coupon/anchor_list': { data: [coupon()] },
        '/api/live/coupon/send': {},
        '/api/live/coupon/add': {},
      },
    )
    await tapText('再次推送')
    await tapText('正式货架')
    expect(text()).toContain('已下架')
    await tapText('推送')
    // The third value tells the shelves apart: 13 for the goods from `preItemData`, 0 for those
    // from `listItemData`.
    expect(heard.mock.calls).toEqual([
      [1, soap, 13],
      [1, cream, 0],
    ])

    await tapText('发券')
    await tapText('立即发券')
    expect(text()).toContain('再次发券')
    await tapText('添加')
    await tapText('添加')
    chooseAbove('chooseLiveCoupon', ['7', '8'])
    await pass()
    // The second `anchor_list` shows that the coupons are loaded again once the chosen ones are
    // added.
    expect(sent.map(({ path }) => path.split('/').at(-1))).toEqual([
      'anchor_list',
      'send',
      'add',
      'anchor_list',
    ])
  })

  test("shows a coupon's goods until it opens without one", async () => {
    const { heard, text, panel } = await open(
      { streamer: false },
      {
        '/api/live/coupon/user_list': { data: [coupon(0)] },
        '/api/live/coupon/coupon_goods_list': { data: [soap] },
      },
      { onlyCoupon: true },
    )
    expect(text()).toContain('领取优惠券 · 1')
    await tapText('去使用')
    await tapText('用券购买')
    // Opened without options, the panel forgets the coupon: the next purchase carries `undefined`
    // in place of 7.
    panel.show()
    await pass()
    await tapText('去购买')
    expect(heard.mock.calls).toEqual([
      [2, soap, 7],
      [2, cream, undefined],
    ])
  })

  // States 0 and 10 are those that `isOwned` accepts. In state 9 the coupon isn't the viewer's
  // yet, but its id is handed on all the same, as the string it came in as.
  test.each([
    [0, '用券购买'],
    [10, '用券购买'],
    [9, '去购买'],
  ])('buys with a coupon in state %i by "%s", and hands it on', async (state, button) => {
    const { heard } = await open(
      { streamer: false },
      {
        '/api/live/coupon/user_list': { data: [coupon(state)] },
        '/api/live/coupon/coupon_goods_list': { data: [soap] },
      },
      { couponId: '7' },
    )
    await tapText(button)
    expect(heard.mock.calls).toEqual([[2, soap, '7']])
  })

  test.each([
    ['succeeds', {}, 9, '已领取'],
    ['is refused', { code: 1 }, 9, '立即领取'],
    ['gets no answer, but is done,', new HttpFailure('timeout'), 0, '去使用'],
  ])('after a take that %s the button tells so', async (_, answer, after, button) => {
    let state = 9
    const answers: Answers = {
      '/api/live/coupon/user_list': () => ({ data: [coupon(state)] }),
      '/api/live/coupon/fetch'() {
        // Set before the answer is given, even when that is a failure, so a later `user_list`
        // request already sees the new state.
        state = after
        return answer
      },
    }
    const { text } = await open({ streamer: false }, answers, { onlyCoupon: true })
    await tapText('立即领取')
    expect(text()).toContain(button)
  })

  test('asks for no coupons in a playback', async () => {
    const { text, sent } = await open({ streamer: false, isPlacBack: true }, {}, { onlyCoupon: true })
    expect([text()?.includes('暂无优惠券'), sent]).toEqual([true, []])
  })
})
