// @vitest-environment node
import { afterEach, expect, test } from 'vitest'
import { readAccount } from '../../model/accounts'
import { expectBooksInOrder, openPlace, refusal } from '../../model/testing'
import { me } from '../../people'
import { type Errand, errandsWanted } from '../../providers'
import { callAs } from '../../testing'
import type { Place } from '../../world'
import { rechargeApplications } from '../wallet/applying'
import { SAMPLES } from './profiles'

let place: Place
// The hook checks whichever place the last test put into the shared variable, so a test has to
// assign place and not declare a local one of its own.
afterEach(() => expectBooksInOrder(place))

/**
 * Puts another user into the same place, so that several people act on one shared state within a
 * test.
 */
const as = (userId: number) => ({ ...place, userId })

test('a finance application is credited once, out of the account of its reviewer alone, and hidden from strangers', () => {
  place = openPlace('dealer')
  // The seeds number finance applications from companyId + 871 upwards, so this id depends on
  // their order there.
  const applyId = 2871
  const application = rechargeApplications(place).find(({ id }) => id === applyId)
  if (!application) throw new Error('The seed is missing')
  const { account, amount } = application
  // Reads the applicant's account and then the same kind of account with user 2001 as owner.
  // Spreading the key keeps its other parts, so a pool account would be compared with one of the
  // same pool.
  const funds = () =>
    [account, { ...account, owner: 'user:2001' as const }].map((key) => readAccount(place, key).available)
  const accept = (userId: number) =>
    callAs(as(userId), 'POST /api/apply/audit/reviewer/submit', { applyId, type: 1 })
  // Taken before the refused attempts, so the last expectation also shows that none of those moved
  // money.
  const [theirs = 0, own = 0] = funds()

  expect(() => callAs(as(2008), 'GET /api/apply/audit/detail', { applyId })).toThrow(refusal('申请不存在'))
  expect(() => accept(application.userId)).toThrow(refusal('无权审核该申请'))
  const { permission } = me(as(2001))
  // The object that me hands out is changed in place, and the refusal below shows that the
  // endpoint reads that same object. Without a permission the change would land in a throwaway
  // object and the next expectation would fail.
  Object.assign(permission ?? {}, { operate: 0 })
  expect(() => accept(2001)).toThrow(refusal('当前暂无账户操作权限，请联系公司'))
  Object.assign(permission ?? {}, { operate: 1 })
  accept(2001)
  // The second attempt comes from the rightful reviewer with the permission restored, so the state
  // of the application is what stops it.
  expect(() => accept(2001)).toThrow(refusal('该申请已处理'))
  expect(funds()).toEqual([theirs + amount, own - amount])
})

test("only one's own open account is bound, and none in its place", () => {
  place = openPlace('agent')
  // Returns a function that has not run yet, because toThrow must make the call itself. Where
  // binding should succeed, the test adds a second pair of brackets.
  const bind = (userId: number, id: number) => () => callAs(as(userId), 'POST /api/bind/account', { id })
  // The seeds give 3861 and 3862 to the main user as open accounts and 3863 as a rejected one.
  expect(bind(3008, 3861)).toThrow(refusal('账户不存在'))
  expect(bind(3001, 3863)).toThrow(refusal('该账户还未开通，不能绑定'))
  bind(3001, 3861)()
  expect(bind(3001, 3862)).toThrow(refusal('已绑定其他收款账户，不能更换'))
  // Binding the account that is bound already goes through without a refusal, unlike changing to
  // 3862.
  bind(3001, 3861)()
})

test('whoever needs an account is led to its form, and to what a review has refused', () => {
  place = openPlace('agent')
  const newcomer = as(3006)
  const leads = () => callAs(newcomer, 'GET /api/user/config/check', {}).url
  const apply = () => callAs(newcomer, 'POST /api/open/account', SAMPLES.person)
  // Plays the provider: the listeners fill the array with open errands, and ending the right one
  // delivers the outcome. If none matches, nothing happens and the next expectation on leads
  // fails.
  function review(outcome: string) {
    const errands: Errand[] = []
    errandsWanted.tell(place, errands)
    errands.find(({ title }) => title.startsWith('开户审核'))?.end(outcome)
  }
  expect(leads()).toBe('/pages_third/account/open?typeId=0')
  apply()
  // While the form waits for its review there is nowhere to lead the user, hence the empty
  // address.
  expect(leads()).toBe('')
  review('rejected')
  const remark = encodeURIComponent('证件信息与银行账户信息不一致')
  expect(leads()).toBe(`/pages_third/account/result?status=2&typeId=0&remark=${remark}`)
  // A rejected form does not bar a new one, so the same sample is sent again.
  apply()
  review('open')
  expect(leads()).toBe('')
})

test('an account that the channel refuses while it is being signed gets no further code', () => {
  place = openPlace('agent')
  const { merchantId = '', merchantName = '' } = callAs(as(3001), 'GET /api/account/detail', { id: 3862 })
  const askCode = () => callAs(as(3001), 'POST /api/signing', { merchantId, merchantName })
  // This first request passes without a refusal, which ties the one expected below to the rejected
  // review.
  askCode()
  const errands: Errand[] = []
  errandsWanted.tell(place, errands)
  errands.find(({ title }) => title.startsWith('签约前复核'))?.end('rejected')
  // Compares the code alone, so the wording of the refusal is free to change.
  expect(askCode).toThrow(expect.objectContaining({ code: 10000 }))
})
