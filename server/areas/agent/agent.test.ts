/*
 * Checks who may see and pass dealer applications, by calling the endpoints as different users.
 * Each test opens a dealer world of its own, so the changes of one don't reach the next.
 */
import { expect, test } from 'vitest'
import { readAccount, userAccount } from '../../model/accounts'
import { openPlace, refusal, refusalOf } from '../../model/testing'
import { me } from '../../people'
import { callAs } from '../../testing'

test('only the auditor passes an application, and its funds move once', () => {
  const place = openPlace('dealer')
  // Returns a function, since toThrow has to make the call itself.
  const pass = (userId: number) => () =>
    callAs({ ...place, userId }, 'POST /api/agent/apply_pass', { apply_id: 202100 })
  expect(pass(2021)).toThrow()
  expect(pass(2011)).toThrow()
  const { permission } = me({ ...place, userId: 2001 })
  // Changes the permission object in place, and the endpoint is expected to see it: 0 blocks the
  // auditor, 1 lets the same call through.
  Object.assign(permission ?? {}, { operate: 0 })
  expect(pass(2001)).toThrow(refusal('当前暂无账户操作权限，请联系公司'))
  Object.assign(permission ?? {}, { operate: 1 })
  pass(2001)()
  expect(pass(2001)).toThrow()
  // Read after the second attempt, so a repeated transfer would show in the total.
  expect(readAccount(place, userAccount(2021, 'common')).total).toBe(20_000)
  expect(callAs({ ...place, userId: 2021 }, 'GET /api/agent/detail', {})).toMatchObject({
    level: 3,
    activated: 1,
  })
})

test("a certificate that anybody can look up doesn't tell its dealer's identity number", () => {
  const visitor = { ...openPlace('dealer'), userId: 0 }
  for (const certiNum of ['SQ2001', 'SQ2011'])
    expect(callAs(visitor, 'GET /api/impower/qrcode/get', { certiNum }).idNum).toMatch(/^\d{4}\*{10}\d{4}$/)
})

test("another dealer's applicants and consumers stay hidden", () => {
  const stranger = { ...openPlace('dealer'), userId: 2011 }
  const consumer = { orderId: 200500, userId: 2005 }
  const attempts = [
    () => callAs(stranger, 'GET /api/agent/apply_detail', { apply_id: 202100 }),
    () => callAs(stranger, 'GET /api/invite/consumer/apply_detail', consumer),
    () => callAs(stranger, 'POST /api/invite/consumer/apply_review', { ...consumer, state: 1 }),
  ]
  // Reading and reviewing must give the same words, as if there were no such application.
  for (const attempt of attempts) expect(refusalOf(attempt)).toBe('申请不存在')
})
