/*
 * Runs the store endpoints through callAs and checks sales figures, the invitation and dismissal
 * of a guide, the rights that guard the figures, and the shop an agent's app opens in. beforeEach
 * replaces the shared place, and the helpers read it when they are called, so a helper called
 * after passTime works with the new day. Refusals are compared by message through refusalOf, where
 * undefined means that the call went through.
 */
import { beforeEach, expect, test } from 'vitest'
import { DAY, dayText, now } from '../../model/clock'
import { findGoods } from '../../model/goods'
import { openPlace, passTime, refusalOf } from '../../model/testing'
import { callAs } from '../../testing'
import type { Place } from '../../world'

const [SHOP, MANAGER, CLERK, STRANGER] = [5002, 5004, 5006, 5008]

let place: Place
beforeEach(() => {
  place = openPlace('admin')
  passTime(place, 400 * DAY)
})

const user = (userId = MANAGER) => ({ ...place, userId })
/**
 * A missing spec fails the test here, so callers need no check of their own.
 */
const spec = () => findGoods(place, 50_000).specs[0] ?? expect.unreachable()
const today = () => ({ beginDate: dayText(now(place)), endDate: dayText(now(place)) })

/**
 * The request names no price, so the tests take the expected amounts from the spec. A refused sale
 * throws, which is why trySale wraps this in refusalOf.
 */
function sell(num: number, more: { vip_user_id?: number; guider_ids?: number[] } = {}, cashierId = MANAGER) {
  const items = [{ shop_id: SHOP, goods_id: 50_000, spec_id: spec().id, num }]
  const cash = { payment: 'offline', payment_detail: 'cash' }
  callAs(user(cashierId), 'POST /api/order/create', {
    type: 'shop_pos',
    logistics_type: 'none',
    items,
    ...cash,
    ...more,
  })
}

test("sales at the till show in the store's figures, beside those of the period before", () => {
  // Has to be read before passTime, since the same call afterwards gives the next day.
  const yesterday = dayText(now(place))
  sell(1, { vip_user_id: 5001 })
  passTime(place, DAY)
  sell(1, { vip_user_id: STRANGER, guider_ids: [CLERK] })
  sell(2, { vip_user_id: 5001 })
  const { price } = spec()

  const [top] = callAs(user(), 'GET /api/shop/data/business/index', today())
  // Today's two sales hold 1 + 2 = 3 pieces, and the one-day period before holds the single piece
  // sold first.
  expect(top).toMatchObject({ top: true, value: 3 * price, lastValue: price })
  const trend = callAs(user(), 'GET /api/shop/data/business/history', { ...today(), beginDate: yesterday })
  // Orders are counted here and not pieces, so today gives 2 although 3 pieces were sold.
  expect(trend.map(({ orderNum }) => orderNum)).toEqual([1, 2])
  expect(callAs(user(), 'GET /api/shop/data/goods', { ...today(), indexType: 'saleNum' })).toMatchObject([
    { value: 3 },
  ])
  const members = (guideId?: number) =>
    callAs(user(), 'GET /api/shop/data/vip', { ...today(), guideId }).map(({ name }) => name)
  // Without an index the ranking goes by amount, so the buyer of two pieces precedes the buyer of
  // one. With the clerk as guide, just the sale that names the clerk in guider_ids is left.
  expect([members(), members(CLERK)]).toEqual([['林晓晴', '吴桐'], ['吴桐']])
})

test('an invited guide sells until the manager takes the right away or removes them, and invites them anew', () => {
  const url = `/pages_third/shop/shoppers_invite?sid=${SHOP}`
  function invite() {
    // The whole page is parsed as a query, so the path and sid melt into one odd first key. The
    // parameters after the first & still come out right.
    const link = new URLSearchParams(callAs(user(), 'POST /api/shop/manage/qrcode', { url }).page)
    return { shopId: SHOP, inviteCode: `${link.get('invite_code')}`, ddl: `${link.get('ddl')}` }
  }
  // Made 8 days before the second one, so its 7 days are over by the time it is used.
  const old = invite()
  passTime(place, 8 * DAY)
  const invitation = invite()
  const join = (more = {}) =>
    refusalOf(() =>
      callAs(user(STRANGER), 'POST /api/shop/manage/guide/create', {
        ...invitation,
        name: '吴桐',
        phone: '1',
        ...more,
      }),
    )
  const trySale = () => refusalOf(() => sell(1, {}, STRANGER))

  expect(join({ inviteCode: 'YX5006' })).toMatch('邀请无效')
  expect(join({ ddl: undefined })).toMatch('邀请无效')
  // A plausible future time is refused too, because ddl has to equal one that was recorded for the
  // store.
  expect(join({ ddl: `${Math.floor(now(place) / 1000) + 60}` })).toMatch('邀请无效')
  expect(join(old)).toMatch('已过期')
  // The elements run from left to right: the first call joins, the second finds the user already
  // on the staff, and the sale then succeeds.
  expect([join(), join(), trySale()]).toEqual([undefined, '您已是该门店的员工', undefined])

  const off = { id: 1, state: 0, userId: STRANGER } as const
  expect(refusalOf(() => callAs(user(CLERK), 'POST /api/shop/manage/guide/permission/update', off))).toBe(
    '暂无权限',
  )
  callAs(user(), 'POST /api/shop/manage/guide/permission/update', off)
  expect(trySale()).toMatch('开单收款')
  callAs(user(), 'POST /api/shop/manage/guide/delete', { userId: STRANGER })
  expect(trySale()).toBe('您不是该门店的员工')
  // The dismissal closed the earlier invitation to this user, while a newly made one starts with
  // nobody shut out.
  expect([join(), join(invite())]).toEqual(['邀请无效，请联系店长重新邀请', undefined])
})

test.each([
  ['business/index', 3],
  ['business/history', 3],
  ['vip', 4],
  ['goods', 5],
] as const)('the figures of %s are only for staff who have the right', (path, id) => {
  const ask = (userId: number) => {
    // The data endpoints take no shop id and use the shop the user is in, so the switch comes
    // first. It stands outside refusalOf, so a refused switch would fail the test.
    callAs(user(userId), 'POST /api/shop/switch', { shopId: SHOP })
    return refusalOf(() => callAs(user(userId), `GET /api/shop/data/${path}`, today()))
  }
  expect([ask(CLERK), ask(STRANGER)]).toEqual([undefined, '您不是该门店的员工'])
  callAs(user(), 'POST /api/shop/manage/guide/permission/update', { id, state: 0, userId: CLERK })
  expect(ask(CLERK)).toMatch('请联系店长')
})

test("an agent's app opens in the shop that was switched to, whose figures it is given", () => {
  const agent = { ...openPlace('agent'), userId: 3004 }
  const opened = () => callAs(agent, 'GET /api/shop/info', {}).shop?.shop_id
  expect(opened()).toBe(3002)
  callAs(agent, 'POST /api/shop/switch', { shopId: 3009 })
  expect(opened()).toBe(3009)
})
