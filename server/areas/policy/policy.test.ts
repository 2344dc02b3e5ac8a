/*
 * Runs the policy endpoints from end to end on a newly opened place for each test, so no test sees
 * the records of another. Most steps go through callAs as a client's would, and refusals are
 * compared by their message. The expected numbers follow from the starting data, above all from
 * the veteran dealer's share 6011 of grade B, so changing that data changes them too.
 */
import { expect, test } from 'vitest'
import type { OrderBody } from '@/common/api/checkout'
import { readAccount, userAccount } from '../../model/accounts'
import { expectBooksInOrder, openPlace, refusalOf } from '../../model/testing'
import { callAs } from '../../testing'
import { answerSignUp } from './signUpSite'

/**
 * User 2001 is the dealer who starts with repayments and shares.
 */
const openDealer = () => ({ ...openPlace('dealer'), userId: 2001 })
/**
 * Serves several endpoints at once, which is why it carries more ids than any one of them needs.
 */
const share = { exchangeItemId: 6011, activeId: 601, shopId: 2001 }

test('shares are taken only as far as the repaid amount goes', () => {
  const user = openDealer()
  const take = (...gradeIds: number[]) =>
    refusalOf(() => callAs(user, 'POST /api/policy/active/exchange/item/save', { activeId: 601, gradeIds }))
  // The calls run in this order, and each depends on what is left. Of 12,000,000, two of grade 12
  // would take 16,000,000 and fail; 13 cannot be selected; 12 and 11 take 11,000,000; the last 11
  // needs 3,000,000 with only 1,000,000 left.
  expect([take(12, 12), take(13), take(12, 11), take(11)]).toEqual([
    '可分配金额不足',
    '该档位不可选',
    undefined,
    '可分配金额不足',
  ])
  expectBooksInOrder(user)
})

test('a held gift is ordered once, as one piece and at its own price, and giving it back ends its order', () => {
  const user = openDealer()
  const [gift] = callAs(user, 'GET /api/policy/active/gift/option', share)
  if (!gift) throw new Error('No gift is on offer')
  const { couponId } = callAs(user, 'POST /api/policy/active/gift/submit', { ...share, ...gift })
  // The second argument is there to try a coupon that was never given out.
  const body = (num: number, coupon_id = couponId): OrderBody =>
    ({
      items: [{ goods_id: gift.goodsId, spec_id: gift.specId, num }],
      type: 'purchase',
      logistics_type: 'express',
      addr_id: user.tenant.people[0]?.addresses[0]?.addr_id,
      coupon_id,
      exchange_item_id: 6011,
    }) as OrderBody
  // The order has to be placed under the pool that the gift's policyId names, here 501.
  const pool = { 'x-policy': '501' }
  const preview = (sent: OrderBody, as = user) => callAs(as, 'POST /api/order/preview', sent, pool)
  expect(preview(body(1)).amt_goods).toBe(gift.price)
  expect(refusalOf(() => preview(body(2)))).toBe('商品与所选礼品不一致')
  expect(refusalOf(() => preview(body(1, 1)))).toBe('兑换商品不存在')
  // Refused for the share and not for the gift, since another user fails at the share already.
  expect(refusalOf(() => preview(body(1), { ...user, userId: 2004 }))).toBe('权益不存在')

  // The order has to stay unpaid for what follows: a paid gift could not be given back.
  callAs(user, 'POST /api/order/create', { ...body(1), payment: 'alipayH5' }, pool)
  expect(refusalOf(() => preview(body(1)))).toBe('该礼品已下单，请前往订单支付')
  callAs(user, 'POST /api/policy/active/gift/cancel', { ...share, couponId })
  // The gift is gone altogether, not merely free to be ordered again.
  expect(callAs(user, 'GET /api/policy/active/gift/record', share)).toEqual([])
  expectBooksInOrder(user)
})

test('an opening costs its fee once, and cancelling gives fee and place back', () => {
  const user = openDealer()
  const balance = () => readAccount(user, userAccount(2001)).available
  const before = balance()
  const add = () =>
    callAs(user, 'POST /api/active/shop/add', {
      ...share,
      userId: 2004,
      payment: 'balance',
      paymentDetail: 'balance',
    })
  add()
  expect(refusalOf(add)).toBe('该代理已有开店记录')
  // One fee less after two attempts shows that the refused one cost nothing.
  expect(balance()).toBe(before - 30_000)
  // Each row brings the activeShopId and tradeNo that cancelling asks for.
  for (const row of callAs(user, 'GET /api/active/shop/list', share))
    callAs(user, 'POST /api/policy/active/shop/cancel', { ...share, ...row })
  expect([balance(), callAs(user, 'GET /api/active/shop/packNum', share).packUse]).toEqual([before, 0])
})

test('a rejected reimbursement is corrected once under its number, and only its owner reads it', () => {
  const user = openDealer()
  const right = { activeId: 601, rightId: 2 }
  const form = { comeImages: ['a'], backImages: ['b'], hotelImages: ['c'], otherImages: [], remarks: '' }
  const correct = (reimbursementNo: string) =>
    refusalOf(() =>
      callAs(user, 'POST /api/policy/reimbursement/add', {
        ...right,
        ...form,
        meetingId: 71,
        reimbursementNo,
      }),
    )
  // The calls share one place, so order matters: 91 cannot be submitted again at all, while 92 can
  // once and is then refused.
  expect(['BX00091', 'BX00092', 'BX00092'].map(correct)).toEqual([
    '该报销单不能重新提交',
    undefined,
    '该报销单不能重新提交',
  ])
  // Whoever had it open reads how it stands.
  const { state } = callAs(user, 'GET /api/policy/reimbursement/detail', { reimbursementId: 92 })
  expect(state).toBe(1)
  // The same place seen by another user, so report 91 exists but is not theirs.
  const stranger = { ...user, userId: 2004 }
  expect(
    refusalOf(() => callAs(stranger, 'GET /api/policy/reimbursement/detail', { reimbursementId: 91 })),
  ).toBe('报销单不存在')
})

// The places follow from grade B, whose size is 2: right 3 gives 2 and right 5 gives 2 * 2 = 4.
test.for([
  [{ type: 'meeting', meetingNo: 'M72' }, 3, 2],
  [{ type: 'store' }, 5, 4],
] as const)('signing up for %j uses the places of that right, and no more', ([asked, rightId, places]) => {
  const user = openDealer()
  function signUp(name: string, openUserId = 'open-2001') {
    const visit = { activeId: '601', openUserId, detailsId: 'XD6011', ...asked }
    // The JSON is percent-encoded before it becomes a parameter, so answerSignUp gets it still
    // encoded once.
    const query = new URLSearchParams({ jsonstring: encodeURIComponent(JSON.stringify(visit)) })
    return answerSignUp(user.world, query, new URLSearchParams({ name })).content
  }
  // A refused visitor takes no place, or the loop below would run out one too early.
  expect(signUp('外人', 'open-2004')).toContain('权益不存在')
  // The angle bracket in the name shows that the page does not give it back as raw markup.
  for (let at = 0; at < places; at++) expect(signUp(`<学员${at}>`)).not.toContain('<学员')
  expect(signUp('迟到的人')).toContain('名额不足')
  const [held] = callAs(user, 'GET /api/policy/active/exchange/list', share)
  // Sign-ups made on the page show up in the share's own count, and the late one has not added to
  // it.
  expect(held?.gradeList?.find(({ rightsId }) => rightsId === rightId)?.packUse).toBe(places)
})
