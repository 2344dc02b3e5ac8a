/*
 * Checks through the endpoints who may see whom in a team, when contacts are masked, and that
 * figures from different pages agree. Users are a place plus a user id; where two people must see
 * each other's changes, one is spread from the other so that both share the place.
 */
import { expect, test } from 'vitest'
import { sum } from '../../model/amounts'
import { openPlace, refusalOf } from '../../model/testing'
import { callAs } from '../../testing'

const userOf = (company: 'dealer' | 'commission', userId: number) => ({ ...openPlace(company), userId })

test('a dealer sees those below, and nobody beside or above', () => {
  const user = userOf('dealer', 2011)
  // A call that works comes first, so the refusals below can't be blamed on the dealer's own
  // access.
  expect(callAs(user, 'GET /api/agent/team/users', { user_id: 2014 })).toHaveLength(2)
  for (const user_id of [2001, 2012]) {
    expect(refusalOf(() => callAs(user, 'GET /api/agent/team/users', { user_id }))).toBe('没有权限')
    expect(refusalOf(() => callAs(user, 'GET /api/team/member/detail', { user_id }))).toBe('没有权限')
  }
})

test("a member sees no stranger's orders, and the contacts only of those invited directly", () => {
  const user = userOf('commission', 4001)
  const phoneOf = (member_user_id: number) =>
    callAs(user, 'GET /api/vip/team/member', { member_user_id }).phone
  // 4201 was invited by the viewer, 4210 only belongs to the team, so the middle four digits of
  // the latter's phone are starred.
  expect([4201, 4210].map(phoneOf)).toEqual(['13900139201', '139****9210'])
  const stranger = { ...user, userId: 4202 }
  expect(refusalOf(() => callAs(stranger, 'GET /api/vip/team/member/orders', { member_user_id: 4210 }))).toBe(
    '该成员不在您的团队中',
  )
})

test('a hidden phone or WeChat id is masked for the inviter, and for its owner whole', () => {
  const inviter = userOf('commission', 4001)
  const member = { ...inviter, userId: 4201 }
  const read = () => {
    const { phone, wx } = callAs(inviter, 'GET /api/vip/team/member', { member_user_id: 4201 })
    const { members } = callAs(inviter, 'GET /api/vip/team/under_members', { page: 1, num: 99 })
    // The WeChat id is read twice because the detail page and the list mask it through different
    // functions.
    return [phone, wx, members?.find(({ user_id }) => user_id === 4201)?.wx]
  }
  const hide = (id: number, type: 'user' | 'wx') =>
    callAs(member, 'POST /api/user/privacy/update', { id, type, state: 1 })
  // The state before hiding shows that the stars further down come from the settings.
  expect(read()).toEqual(['13900139201', 'wx_4201', 'wx_4201'])
  hide(1, 'user')
  hide(2, 'wx')
  // "wx_4201" has just seven characters, so nothing is left to show after the stars.
  expect(read()).toEqual(['139****9201', 'wx_****', 'wx_****'])
  const { user } = callAs(member, 'GET /api/vip/team/overview', {})
  expect(user).toMatchObject({ phone: '13900139201', wx: 'wx_4201' })
})

test('rows, levels, income and balance tell the same sums', () => {
  const user = userOf('commission', 4001)
  const { amt_award } = callAs(user, 'GET /api/vip/team/sales_award', {})
  // A page of 99 is meant to hold the whole team; members left on a second page would be missing
  // from the sum.
  const { members = [] } = callAs(user, 'GET /api/vip/team/under_members', { page: 1, num: 99 })
  // Without this, the comparisons that follow could pass with zeros on both sides.
  expect(amt_award).toBeGreaterThan(0)
  expect(sum(members, (row) => row.amt_award ?? 0)).toBe(amt_award)
  expect(sum(callAs(user, 'GET /api/vip/team/level_summary', {}), (row) => row.amt_award ?? 0)).toBe(
    amt_award,
  )
  // Without year, month or day nothing is filtered out, so this must equal the award for all time.
  expect(callAs(user, 'GET /api/vip/award/statistics', {}).sale_achie?.profit).toBe(amt_award)

  // Orders still awaiting their earnings must add up to the balance shown as not arrived.
  const waiting = callAs(user, 'GET /api/vip/vip_team/unarrived_orderlist_query', { page: 1, num: 99 })
  expect(sum(waiting, (order) => order.amt_total_profit ?? 0)).toBe(
    callAs(user, 'GET /api/vip/vip_balance', {}).amt_not_arrived,
  )
})

test('each figure of a dealer counts the same team', () => {
  const user = userOf('dealer', 2001)
  // Type 2 counts everyone below the dealer, without the dealer.
  const { total } = callAs(user, 'GET /api/agent/team/summary', { type: 2 })
  expect(callAs(user, 'GET /api/agent/team/stat', { type: 'fix', day: 4 }).member_num).toBe(total)
})
