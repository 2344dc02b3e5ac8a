/*
 * Tests signing in, registering and moving between brands by calling the endpoints and turning the
 * tokens they return back into user ids. Places that share a `world` but differ in `tenant` play
 * several brands on one server, so a login made in one can be followed into another.
 */
import { expect, test } from 'vitest'
import { openPlace } from '../../model/testing'
import { digest } from '../../passwords'
import { tenantOfToken, userOfToken } from '../../sessions'
import { callAs } from '../../testing'
import type { Place } from '../../world'
import { findByPhone } from './login'

const LOGIN = 'POST /api/wx_app/login'
const BY_PASSWORD = { type: 'password', password: digest('velmora1') } as const

test('a sub-account signs in to the account that it belongs to', () => {
  // User id 0 stands for nobody being signed in.
  const visitor = { ...openPlace('admin'), userId: 0 }
  const logIn = (phone: string, password: string) =>
    userOfToken(visitor, callAs(visitor, LOGIN, { type: 'password', phone, password })?.token)
  expect(logIn('cangku01', BY_PASSWORD.password)).toBe(5001)
  expect(() => logIn('cangku01', digest('other'))).toThrow()
  // The end of an account name isn't enough: `01` must not find `cangku01`.
  expect(() => logIn('01', BY_PASSWORD.password)).toThrow()
})

// Both changes concern account 901, which is `cangku01`, the first of the three logins compared
// below.
test.each<[string, (owner: Place & { userId: number }) => void]>([
  ['is deleted', (owner) => callAs(owner, 'POST /api/user/sub_account/delete', { acctId: 901 })],
  [
    'gets another password',
    (owner) =>
      callAs(owner, 'POST /api/user/sub_account/modify', {
        acctId: 901,
        name: '李小仓',
        password: digest('other'),
      }),
  ],
])('a sub-account that %s is signed in nowhere any more, and all others still are', (_, change) => {
  const owner = { ...openPlace('admin'), userId: 5001 }
  // The same world with another tenant, so that one change can be seen to end logins in both
  // brands.
  const mall = { ...owner, tenant: openPlace().tenant }
  const logIn = (phone: string) => callAs({ ...owner, userId: 0 }, LOGIN, { ...BY_PASSWORD, phone })?.token
  // Signs in, enters the second brand with that token, and returns a function that counts how many
  // of the two logins still hold. Counting has to wait, because the change comes in between.
  function logins(phone: string) {
    const token = logIn(phone)
    const entered = callAs(
      owner,
      'POST /api/user/login_by_company',
      { company_id: mall.tenant.companyId },
      { 'x-user-token': token },
    )?.token
    return () => [userOfToken(owner, token), userOfToken(mall, entered)].filter(Boolean).length
  }
  const all = ['cangku01', 'caiwu2024', `${owner.tenant.people[0]?.info.phone}`].map(logins)
  change(owner)
  // The changed sub-account loses both its logins, while the other sub-account and the owner keep
  // their two.
  expect(all.map((count) => count())).toEqual([0, 2, 2])
})

test('a login is for the brand that was chosen', () => {
  // In this place several brands share the app, so the token must belong to the brand of
  // `company_id`, and leaving that out is refused.
  const visitor = { ...openPlace('live'), userId: 0 }
  const token = callAs(visitor, LOGIN, { ...BY_PASSWORD, phone: '13800138004', company_id: 1000 })?.token
  const tenant = tenantOfToken(visitor.world, token)
  expect([tenant?.code, tenant && userOfToken({ ...visitor, tenant }, token)]).toEqual(['velmora-mall', 1004])
  expect(() => callAs(visitor, LOGIN, { ...BY_PASSWORD, phone: '13800138004' })).toThrow()
})

test('who registers through the link of another joins their team, and brings them draws', () => {
  const place = openPlace('mall')
  const sharer = { ...place, userId: 1004 }
  const drawsOf = () => callAs(sharer, 'GET /api/lottery', { id: 801 })?.userLotteryInfo?.todayTotalCount ?? 0
  const before = drawsOf()
  const login = {
    type: 'captcha',
    phone: '13900001111',
    valid_code: '888888',
    invite_code: 'YX1004',
  } as const
  // Only the first time is a registration.
  for (const again of [login, login]) callAs({ ...place, userId: 0 }, LOGIN, again)
  expect(findByPhone(place, login.phone)?.info.invitor_nickname).toBe('陈掌柜')
  expect(drawsOf()).toBe(before + 2)
})

test('who enters another brand for the first time becomes its user by their phone, and the sharer’s', () => {
  const live = openPlace('live')
  const mall = { ...live, tenant: openPlace().tenant }
  const phone = '13900001111'
  callAs({ ...mall, userId: 0 }, LOGIN, { type: 'captcha', phone, valid_code: '888888' })
  const enter = (userId?: number) =>
    callAs({ ...mall, userId: userId ?? 0 }, 'POST /api/user/login_by_company', {
      company_id: live.tenant.companyId,
      invite_code: live.tenant.people[1]?.info.invite_code,
    })?.token
  // The first entry registers the user in the other brand and the second finds them by phone, so
  // both must give one id.
  const [first, again] = [1, 2].map(() => userOfToken(live, enter(findByPhone(mall, phone)?.info.user_id)))
  const newcomer = findByPhone(live, phone)?.info
  expect([first, again]).toEqual([newcomer?.user_id, newcomer?.user_id])
  expect(newcomer?.invitor_user_id).toBe(live.tenant.people[1]?.info.user_id)
  // Someone without a phone has nothing to be recognised or registered by in the other brand.
  const phoneless = mall.tenant.people.find(({ info }) => !info.phone)
  expect(() => enter(phoneless?.info.user_id)).toThrow(
    expect.objectContaining({ msg: '您还不是该品牌的用户' }),
  )
})
